#pragma once

#include "engine/OrderedMap.h"
#include "engine/Result.h"
#include "level/BuilderGroup.h"
#include "level/BuilderItem.h"

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace warren {

struct TileObject;

// The catalogue of everything that levels can contain. Levels store only names, so an object's kind
// always comes from here.
//
// The catalogue starts with content/catalogue.json. Entries from the server replace it, except for the kind of shipped
// objects, on which code and hashes of stored levels rely. Copy an item to edit it: returned items never change.
// New objects have no id until they are put into a level.
namespace LocalBuilderItemManager {

using Item = std::shared_ptr<const BuilderItem>;
using Group = std::shared_ptr<const BuilderGroup>;

// Loads the catalogue that ships with the program.
[[nodiscard]] std::optional<Failure> LoadShipped();

// IsShipped() and RestoreKind() may be called on any thread.
bool IsShipped(std::string_view name);
// Resets the kind of a shipped item to that of the shipped catalogue. Does nothing for other items.
void RestoreKind(BuilderItem& item);

// CacheBuilderItemByName() replaces the catalogue's items, and CacheBuilderGroupByName() its groups. Both keep the
// order of the map. An empty map changes nothing.
void CacheBuilderItemByName(const OrderedMap<BuilderItem>& builderItemByName);
void CacheBuilderGroupByName(const OrderedMap<BuilderGroup>& builderGroupByName);
void AddBuilderItemIfMissing(const BuilderItem& item);

const std::vector<Item>& BuilderItems();
const std::vector<Group>& BuilderGroups();
std::vector<std::string> EntityNames();

// Null if the item or group is unknown.
Item GetBuilderItem(std::string_view name);
Item GetBuilderItemById(std::string_view id);
Item GetBuilderItemByStoreProductId(std::string_view id);
Group GetBuilderGroup(std::string_view name);

// The item's family: the first group with this item that isn't a special group (see `BuilderGroup`). Null if there is
// none.
Group GetFamilyBuilderGroup(std::string_view entityName);

// The id is empty for an unknown name.
std::vector<std::string> GetBuilderItemIds(const std::vector<std::string>& names);

bool IsBuilderItemUnlockable(std::string_view name);

// Creates a new object without an id. Logs an unknown name, and returns null.
std::shared_ptr<TileObject> GetTileObject(std::string_view name);

// Creates an object of the first matching item; null if there is none. Without a material or element, any matches.
std::shared_ptr<TileObject> GetTileObject(TileObjectType type, int32_t subType,
                                          std::optional<MaterialType> materialType = {},
                                          std::optional<ElementalType> elementalType = {});
std::shared_ptr<TileObject> GetObstacleObject(ObstacleType type, MaterialType materialType);
std::shared_ptr<TileObject> GetObstacleObject(ObstacleType type, ElementalType elementalType);

// Creates one object for each matching item, in the order of the catalogue.
std::vector<std::shared_ptr<TileObject>> GetTileObjects(TileObjectType type, int32_t subType);

// Empty for an unknown name, which isn't logged.
std::optional<TileObjectKind> FindKind(std::string_view name);

// Sets the object's kind by its name. Logs an unknown name, and leaves the object as it is.
void ApplyReferenceData(TileObject& object);

} // namespace LocalBuilderItemManager

} // namespace warren
