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

// The catalogue of what levels are made of. It is the only source of what an object is: levels store just the name.
//
// There is one for the program. content/catalogue.json fills it first, and whatever the server sends replaces that.
// Only what a thing of that file is stays as it ships, also when the server doesn't know it: the game's code and the
// hashes of stored levels rely on it. What is handed out never changes; who wants to edit an item copies it. No look-up
// draws a random id: an object gets one when it is put into a level or comes to life.
namespace LocalBuilderItemManager {

using Item = std::shared_ptr<const BuilderItem>;
using Group = std::shared_ptr<const BuilderGroup>;

// The catalogue that ships with the program.
[[nodiscard]] std::optional<Failure> LoadShipped();

// These two also on other threads.
bool IsShipped(std::string_view name);
// Whatever it says, a thing that ships with the program is what it is there.
void RestoreKind(BuilderItem& item);

// The order of the map is that of the catalogue. An empty map changes nothing.
void CacheBuilderItemByName(const OrderedMap<BuilderItem>& builderItemByName);
void CacheBuilderGroupByName(const OrderedMap<BuilderGroup>& builderGroupByName);
void AddBuilderItemIfMissing(const BuilderItem& item);

const std::vector<Item>& BuilderItems();
const std::vector<Group>& BuilderGroups();
std::vector<std::string> EntityNames();

// Null for what is unknown.
Item GetBuilderItem(std::string_view name);
Item GetBuilderItemById(std::string_view id);
Item GetBuilderItemByStoreProductId(std::string_view id);
Group GetBuilderGroup(std::string_view name);

// The first group that is not special and holds the item.
Group GetFamilyBuilderGroup(std::string_view entityName);

// An empty id for an unknown name.
std::vector<std::string> GetBuilderItemIds(const std::vector<std::string>& names);

bool IsBuilderItemUnlockable(std::string_view name);

// New objects without an id. An unknown name is reported and gives null.
std::shared_ptr<TileObject> GetTileObject(std::string_view name);

// Of the first item in the catalogue that matches, null when none does. A material or element that is not given may be
// any.
std::shared_ptr<TileObject> GetTileObject(TileObjectType type, int32_t subType,
                                          std::optional<MaterialType> materialType = {},
                                          std::optional<ElementalType> elementalType = {});
std::shared_ptr<TileObject> GetObstacleObject(ObstacleType type, MaterialType materialType);
std::shared_ptr<TileObject> GetObstacleObject(ObstacleType type, ElementalType elementalType);

// One of every item that matches, in the order of the catalogue.
std::vector<std::shared_ptr<TileObject>> GetTileObjects(TileObjectType type, int32_t subType);

// Nothing, and no report, for an unknown name.
std::optional<TileObjectKind> FindKind(std::string_view name);

// Fills in the kind by the name. An unknown name is reported, and the object stays as it is.
void ApplyReferenceData(TileObject& object);

} // namespace LocalBuilderItemManager

} // namespace warren
