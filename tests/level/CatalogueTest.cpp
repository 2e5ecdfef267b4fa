/*
 * Tests the catalogue of builder items, first as shipped and then after CacheBuilderItemByName
 * replaced it with other items. Items can be found by name, id, store product or kind, and these
 * look-ups must agree with each other after every replacement. Two protections are checked as
 * well: an empty catalogue changes nothing, and shipped objects keep their kind.
 */
#include "TestLevel.h"

namespace warren {
namespace {

using namespace LocalBuilderItemManager;

class Catalogue : public LevelTest {
protected:
    static BuilderItem Wall(const std::string& id, const std::string& name, MaterialType material) {
        BuilderItem item;
        item.id = id;
        item.name = name;
        item.type = TileObjectType::Obstacle;
        // This is the number of ObstacleType::WallWood. All walls made here share it and differ by
        // material.
        item.subType = 6;
        item.materialType = material;
        return item;
    }
};

TEST_F(Catalogue, ShipsWithEverythingThatLevelsHold) {
    ASSERT_FALSE(BuilderItems().empty());
    for (const Item& item : BuilderItems()) {
        // Looking up an item must lead back to the same item, which fails if two items share a
        // name or an id.
        EXPECT_EQ(GetBuilderItem(item->name), item);
        EXPECT_EQ(GetBuilderItemById(item->id), item);
        EXPECT_NE(item->type, TileObjectType::None) << item->name;
        EXPECT_NE(item->layer, TileLayer::None) << item->name;
        EXPECT_EQ(item->layer == TileLayer::Terrain, item->Kind().IsGround()) << item->name;
    }
    for (const Group& group : BuilderGroups()) {
        for (const std::string& name : group->GetBuilderItemNames())
            EXPECT_NE(name, "") << group->name;
    }
    for (const char* name : {"main", "containables", "lobby", "kingdom_level"})
        EXPECT_TRUE(GetBuilderGroup(name)->isSpecial) << name;
    EXPECT_EQ(GetFamilyBuilderGroup("crate_tnt")->name, "crate");
    EXPECT_FALSE(GetFamilyBuilderGroup("rabbit")) << "special groups must not count as families";

    EXPECT_EQ(GetObstacleObject(ObstacleType::Projectile, ElementalType::None)->name, "projectile_arrow");
    EXPECT_EQ(GetObstacleObject(ObstacleType::Crate, MaterialType::Metal)->name, "crate_metal");
    EXPECT_EQ(GetTileObjects(TileObjectType::Obstacle, static_cast<int32_t>(ObstacleType::ElementPit)).size(), 4);
}

TEST_F(Catalogue, IsReplacedByWhatTheServerSends) {
    const auto count = BuilderItems().size();
    // An empty map is ignored instead of emptying the catalogue.
    CacheBuilderItemByName({});
    EXPECT_EQ(BuilderItems().size(), count);

    OrderedMap<BuilderItem> items;
    items["wall_wood"] = Wall("1", "wall_wood", MaterialType::Wood);
    items["wall_metal"] = Wall("2", "wall_metal", MaterialType::Metal);
    items["wall_wood"].storeProduct = items["wall_metal"].storeProduct = "walls";
    items["wall_wood"].unlockPrice = Price{5, CurrencyType::Free};
    items["wall_metal"].unlockPrice = Price{5, CurrencyType::Gems};
    items["wall_metal"].startDirection = Direction::West;
    CacheBuilderItemByName(items);

    // Names keep the order of insertion. If they were sorted, wall_metal would come first and have
    // the index 0.
    EXPECT_EQ(EntityNames().at(1), "wall_metal");
    EXPECT_EQ(GetBuilderItemByStoreProductId("walls")->id, "2");
    // Both walls have a price of 5, so the currency decides: a free item has nothing to unlock.
    EXPECT_FALSE(IsBuilderItemUnlockable("wall_wood"));
    EXPECT_TRUE(IsBuilderItemUnlockable("wall_metal"));
    EXPECT_FALSE(IsBuilderItemUnlockable("rabbit"));
    // Rotations are in degrees, and west is 270. Without a start direction, the rotation is 0.
    EXPECT_EQ(GetTileObject("wall_metal")->startRotation, 270);
    EXPECT_EQ(GetTileObject("wall_wood")->startRotation, 0);
    // Both walls match this type and number. Without a material, the first one is returned.
    EXPECT_EQ(GetTileObject(TileObjectType::Obstacle, 6)->name, "wall_wood");

    AddBuilderItemIfMissing(Wall("2", "wall_new", MaterialType::Stone));
    EXPECT_FALSE(GetBuilderItem("wall_new")) << "another item already has this id";
    AddBuilderItemIfMissing(Wall("3", "wall_new", MaterialType::Stone));
    // The three walls now share their obstacle type, so the material has to pick the right one.
    EXPECT_EQ(GetObstacleObject(ObstacleType::WallWood, MaterialType::Stone)->name, "wall_new");
}

// The game's code relies on the kinds of shipped objects.
TEST_F(Catalogue, ServerCannotChangeKindsOfShippedObjects) {
    // A copy, because the catalogue that holds the original is replaced below.
    const BuilderItem pit = *GetBuilderItem("element_pit_fire");
    OrderedMap<BuilderItem> items;
    items["element_pit_fire"] = pit;
    items["element_pit_fire"].displayName = "Oven";
    // Without its element, the item by itself would be of another kind. The look-up below must
    // still give the shipped one.
    items["element_pit_fire"].elementalType.reset();
    // The item sent for the ground claims to be an obstacle, but the tile object must remain a
    // ground.
    items["ground"] = Wall("ground", "saw_wood", MaterialType::Wood);
    CacheBuilderItemByName(items);
    EXPECT_EQ(GetBuilderItem("element_pit_fire")->displayName, "Oven");
    EXPECT_EQ(FindKind("element_pit_fire"), pit.Kind());
    EXPECT_TRUE(GetTileObject("ground")->IsGround());
    EXPECT_TRUE(GetTileObject("rabbit")) << "objects that the server leaves out must remain";
}

} // namespace
} // namespace warren
