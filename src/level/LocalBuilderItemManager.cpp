/*
 * Keeps the game's items and groups in one process-wide catalogue, with lists for their order and
 * maps for lookup. Two stores work together: the shipped data, read once and then constant, and
 * the current catalogue, which the Cache functions refill. Whatever enters the current catalogue
 * as an item passes through RestoreKind(), which overwrites its kind with the shipped one. Until
 * LoadShipped() or a Cache function has run, lookups by name find nothing.
 */
#include "level/LocalBuilderItemManager.h"

#include "core/Logger.h"
#include "engine/RecordFile.h"
#include "engine/Resources.h"
#include "engine/TextMap.h"
#include "level/TileObject.h"

#include <algorithm>

namespace warren {

namespace {

struct ReferenceData {
    OrderedMap<BuilderItem> builderItemByName;
    OrderedMap<BuilderGroup> builderGroupByName;
};

} // namespace

template<> Record<ReferenceData> Describe() {
    return {
        {"builderItemByName", &ReferenceData::builderItemByName},
        {"builderGroupByName", &ReferenceData::builderGroupByName},
    };
}

namespace LocalBuilderItemManager {

namespace {

// The maps point to the same objects as the lists, so a change to a list has to be made in its
// maps as well. Items and groups are refilled independently of each other.
struct Catalogue {
    std::vector<Item> items;
    std::vector<Group> groups;
    TextMap<Item> itemByName;
    TextMap<Item> itemById;
    TextMap<Item> itemByStoreProduct;
    TextMap<Group> groupByName;
};

Catalogue& Shared() {
    static Catalogue catalogue;
    return catalogue;
}

// Read on first use and kept until the program ends. A failure is kept too, so a later call
// doesn't try again. Since the data is constant and the initialization of a local static is
// thread-safe, the functions that use nothing else can run on any thread.
const Result<ReferenceData>& Shipped() {
    static const Result<ReferenceData> data = ReadRecord<ReferenceData>(*Resources::PathOf("catalogue.json"));
    return data;
}

// If the shipped catalogue couldn't be read, no name counts as shipped, and RestoreKind() changes
// nothing.
const BuilderItem* FindShipped(std::string_view name) {
    return Shipped() ? Shipped()->builderItemByName.Find(name) : nullptr;
}

void Add(const std::string& name, BuilderItem item) {
    // The key of the map decides the name, whatever the item itself says. It must be set before
    // RestoreKind(), which looks the item up by name.
    item.name = name;
    RestoreKind(item);
    Catalogue& catalogue = Shared();
    // The item is final from here on, as it's shared as const. Callers that hold it keep it alive
    // even after the catalogue is cleared.
    const Item& added = catalogue.items.emplace_back(std::make_shared<BuilderItem>(std::move(item)));
    catalogue.itemByName[name] = added;
    catalogue.itemById[added->id] = added;
    if (!added->storeProduct.empty())
        catalogue.itemByStoreProduct[added->storeProduct] = added;
}

template<class Value> Value Find(const TextMap<Value>& index, std::string_view key) {
    const auto entry = index.find(key);
    return entry == index.end() ? nullptr : entry->second;
}

// Visits the matching items in catalogue order until `visit` returns false. `visit` must not add
// or remove items, as that could invalidate the loop.
template<class Visit> void ForEachMatch(TileObjectType type, int32_t subType, Visit visit) {
    for (const Item& item : Shared().items) {
        if (item->type == type && item->subType == subType && !visit(*item))
            return;
    }
}

void ReportMissing(std::string_view name) {
    Logger::Warn("LocalBuilderItemManager", "Missing reference tile object: " + std::string(name));
}

} // namespace

std::optional<Failure> LoadShipped() {
    // On failure, the current catalogue stays as it was.
    if (!Shipped())
        return Failure{Shipped().Error()};
    CacheBuilderGroupByName(Shipped()->builderGroupByName);
    CacheBuilderItemByName(Shipped()->builderItemByName);
    return {};
}

bool IsShipped(std::string_view name) {
    return FindShipped(name) != nullptr;
}

// Goes by item.name, so the name must be set first. Name, id, price and the like stay as they are.
void RestoreKind(BuilderItem& item) {
    const BuilderItem* shipped = FindShipped(item.name);
    if (!shipped)
        return;
    item.type = shipped->type;
    item.subType = shipped->subType;
    item.materialType = shipped->materialType;
    item.elementalType = shipped->elementalType;
    item.layer = shipped->layer;
}

void CacheBuilderItemByName(const OrderedMap<BuilderItem>& builderItemByName) {
    if (builderItemByName.IsEmpty())
        return;

    Catalogue& catalogue = Shared();
    // The list and its three maps are emptied together, or lookups would still find items that are
    // no longer listed.
    catalogue.items.clear();
    catalogue.itemByName.clear();
    catalogue.itemById.clear();
    catalogue.itemByStoreProduct.clear();
    for (const auto& [name, item] : builderItemByName)
        Add(name, item);
    if (!Shipped())
        return;
    // Shipped items that the map lacks go to the end. With A and C in the map, and A and B
    // shipped, the order becomes A, C, B.
    for (const auto& [name, item] : Shipped()->builderItemByName) {
        if (!catalogue.itemByName.contains(name))
            Add(name, item);
    }
}

// Unlike items, shipped groups aren't added back: a group that isn't in the map is gone
// afterwards. The groups are copied as they are, without taking over the key as a name.
void CacheBuilderGroupByName(const OrderedMap<BuilderGroup>& builderGroupByName) {
    if (builderGroupByName.IsEmpty())
        return;

    Catalogue& catalogue = Shared();
    catalogue.groups.clear();
    catalogue.groupByName.clear();
    for (const auto& [name, group] : builderGroupByName) {
        catalogue.groups.push_back(std::make_shared<BuilderGroup>(group));
        catalogue.groupByName[name] = catalogue.groups.back();
    }
}

void AddBuilderItemIfMissing(const BuilderItem& builderItem) {
    Catalogue& catalogue = Shared();
    // The id decides whether an item is missing. An item with a known id is ignored, even if its
    // other values differ.
    if (catalogue.itemById.contains(builderItem.id))
        return;

    const auto item = std::make_shared<BuilderItem>(builderItem);
    RestoreKind(*item);
    // A new id can come with a known name. The new item then takes the place of the old one, which
    // keeps the order and avoids listing a name twice.
    const auto sameName = std::ranges::find(catalogue.items, item->name, [](const Item& i) { return i->name; });
    if (sameName == catalogue.items.end())
        catalogue.items.push_back(item);
    else
        *sameName = item;
    catalogue.itemByName[item->name] = item;
    catalogue.itemById[item->id] = item;
}

const std::vector<Item>& BuilderItems() {
    return Shared().items;
}

const std::vector<Group>& BuilderGroups() {
    return Shared().groups;
}

std::vector<std::string> EntityNames() {
    std::vector<std::string> names;
    for (const Item& item : BuilderItems())
        names.push_back(item->name);
    return names;
}

Item GetBuilderItem(std::string_view name) {
    return Find(Shared().itemByName, name);
}

Item GetBuilderItemById(std::string_view id) {
    return Find(Shared().itemById, id);
}

Item GetBuilderItemByStoreProductId(std::string_view id) {
    return Find(Shared().itemByStoreProduct, id);
}

Group GetBuilderGroup(std::string_view name) {
    return Find(Shared().groupByName, name);
}

Group GetFamilyBuilderGroup(std::string_view entityName) {
    const Item item = GetBuilderItem(entityName);
    if (!item)
        return nullptr;

    // Groups list their items by id, hence the lookup by name above. If several groups contain the
    // item, the order of the groups decides.
    for (const Group& group : BuilderGroups()) {
        if (!group->isSpecial && std::ranges::count(group->builderItems, item->id) > 0)
            return group;
    }
    return nullptr;
}

std::vector<std::string> GetBuilderItemIds(const std::vector<std::string>& names) {
    std::vector<std::string> ids;
    for (const std::string& name : names) {
        const Item item = GetBuilderItem(name);
        // An unknown name still gets an entry, so that each id has the same position as its name.
        ids.push_back(item ? item->id : "");
    }
    return ids;
}

bool IsBuilderItemUnlockable(std::string_view name) {
    const Item item = GetBuilderItem(name);
    // An item without a price isn't unlockable, and neither is one whose price is free, such as 0
    // gems.
    return item && item->unlockPrice && !item->unlockPrice->IsFree();
}

std::shared_ptr<TileObject> GetTileObject(std::string_view name) {
    const Item item = GetBuilderItem(name);
    if (item)
        return item->ToTileObject();

    ReportMissing(name);
    return nullptr;
}

std::shared_ptr<TileObject> GetTileObject(TileObjectType type, int32_t subType,
                                          std::optional<MaterialType> materialType,
                                          std::optional<ElementalType> elementalType) {
    std::shared_ptr<TileObject> object;
    ForEachMatch(type, subType, [&](const BuilderItem& item) {
        const TileObjectKind kind = item.Kind();
        // A missing filter falls back to the item's own value, which is then compared with itself
        // and matches. With Wood as the filter, a Stone item fails; without a filter, it passes.
        if (materialType.value_or(kind.materialType) == kind.materialType &&
            elementalType.value_or(kind.elementalType) == kind.elementalType)
            object = item.ToTileObject();
        // Goes on only while there is no object, so the first match wins.
        return !object;
    });
    return object;
}

std::shared_ptr<TileObject> GetObstacleObject(ObstacleType type, MaterialType materialType) {
    return GetTileObject(TileObjectType::Obstacle, static_cast<int32_t>(type), materialType);
}

std::shared_ptr<TileObject> GetObstacleObject(ObstacleType type, ElementalType elementalType) {
    // The empty material leaves the material open, so only the element narrows the choice.
    return GetTileObject(TileObjectType::Obstacle, static_cast<int32_t>(type), {}, elementalType);
}

std::vector<std::shared_ptr<TileObject>> GetTileObjects(TileObjectType type, int32_t subType) {
    std::vector<std::shared_ptr<TileObject>> objects;
    ForEachMatch(type, subType, [&objects](const BuilderItem& item) {
        objects.push_back(item.ToTileObject());
        return true;
    });
    return objects;
}

std::optional<TileObjectKind> FindKind(std::string_view name) {
    const auto& index = Shared().itemByName;
    const auto entry = index.find(name);
    return entry == index.end() ? std::nullopt : std::optional(entry->second->Kind());
}

void ApplyReferenceData(TileObject& object) {
    if (const auto kind = FindKind(object.name))
        object.SetKind(*kind);
    else
        ReportMissing(object.name);
}

} // namespace LocalBuilderItemManager

} // namespace warren
