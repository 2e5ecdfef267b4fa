/*
 * Checks how tile objects compare, hash and clone, and how values derived from them come about:
 * movement durations, mirrored tilesets, material hardness, and names turned into themes and
 * layers. No level is built; the tests make their objects by hand, often from a crate that has
 * been filled with reference data, and change a field at a time. The expected results are literal
 * values, so a change to durations, fallbacks or the order of letters has to be repeated here.
 */
#include "TestLevel.h"
#include "level/Theme.h"

namespace warren {
namespace {

class TileObjects : public LevelTest {
protected:
    // Returns a new crate by value, so a test can change one and still compare it with an
    // untouched one.
    static TileObject Crate() {
        TileObject crate("crate_wood", "crate");
        LocalBuilderItemManager::ApplyReferenceData(crate);
        return crate;
    }
};

TEST_F(TileObjects, SettingsWithoutEffectCountAsMissing) {
    TileObject plain = Crate();
    TileObject still = Crate();
    // This movement has a speed of 2 but covers no tiles, so it must count as no movement at all.
    still.positionalMovement = Move(0, 0, 2);
    still.rotationalMovement.emplace();
    // The contained object has an id but no name, which isn't enough to count as contents.
    still.containedObject = ContainedTileObject{"id", "", {}};
    still.startRotation = 0;
    still.startFeatureMask = 0;
    EXPECT_EQ(plain, still);
    // The getter hides the movement although the field is still set, whereas a clone leaves such
    // fields empty.
    EXPECT_FALSE(still.GetPositionalMovement());
    EXPECT_FALSE(still.Clone()->positionalMovement);
    EXPECT_FALSE(still.Clone()->containedObject);

    still.positionalMovement = Move(1, 0);
    EXPECT_NE(plain, still);

    // Without an id, even an exact copy is unequal.
    plain.id.clear();
    EXPECT_FALSE(*plain.Clone() == plain) << "objects without an id can't be identified, so they must never be equal";
}

TEST_F(TileObjects, HashDependsOnEveryField) {
    using Change = void (*)(TileObject&);
    // The first entry changes nothing, so every other hash must also differ from that of the plain
    // crate. Music note 0 must count as a setting, and the two lists of linked ids differ only in
    // their order, which must count as well.
    const Change changes[] = {
        [](TileObject&) {},
        [](TileObject& o) { o.id = "other"; },
        [](TileObject& o) { o.name = "crate_stone"; },
        [](TileObject& o) { o.startCoordinate = {1, 0}; },
        [](TileObject& o) { o.musicNote = 0; },
        [](TileObject& o) { o.startRotation = 90; },
        [](TileObject& o) { o.startFeatureMask = 1; },
        [](TileObject& o) { o.positionalMovement = Move(1, 0, 0); },
        [](TileObject& o) { o.rotationalMovement = RotationalMovement{{1}, true}; },
        [](TileObject& o) { o.containedObject = ContainedTileObject{"a", "gold", {}}; },
        [](TileObject& o) { o.linkedObjectIds = {"a", "b"}; },
        [](TileObject& o) { o.linkedObjectIds = {"b", "a"}; },
        [](TileObject& o) { o.layer = TileLayer::Top; },
        [](TileObject& o) { o.speed = 3; },
        [](TileObject& o) { o.tilesetInfo = TilesetInfo{"n", {}, "", {}}; },
    };
    std::set<int32_t> hashes;
    for (const Change& change : changes) {
        TileObject object = Crate();
        change(object);
        hashes.insert(object.GetHashCode());
    }
    // The set drops equal hashes, so a single collision among the 15 objects makes it too small.
    EXPECT_EQ(hashes.size(), std::size(changes));
}

TEST_F(TileObjects, CreateTheirContainedObject) {
    TileObject crate = Crate();
    crate.startCoordinate = {3, 4};
    crate.containedObject = ContainedTileObject{"", "gold", {}};
    EXPECT_FALSE(crate.ContainedObjectAsTileObject()) << "a contained object without an id can't be released";

    crate.containedObject->id = "g";
    const TileObjectPtr gold = crate.ContainedObjectAsTileObject();
    ASSERT_TRUE(gold);
    EXPECT_TRUE(gold->IsItemType(ItemType::Gold));
    EXPECT_EQ(gold->startCoordinate, Coordinate(3, 4));
    // Each call creates another object, so callers don't share the released gold.
    EXPECT_NE(gold, crate.ContainedObjectAsTileObject());
}

TEST_F(TileObjects, DurationOfMovementsDependsOnSpeed) {
    // Both tables are indexed by speed and hold ticks. Speeds 1 to 3 get shorter and shorter
    // durations, while 0 and 4 are out of range and give 0.
    const int positional[] = {0, 96, 64, 32, 0};
    const int rotational[] = {0, 192, 144, 96, 0};
    for (int speed = 0; speed <= 4; ++speed) {
        EXPECT_EQ(Move(1, 0, speed).TickDuration(), positional[speed]);
        EXPECT_EQ((RotationalMovement{{speed}, {}}).TickDuration(), rotational[speed]);
    }
    EXPECT_EQ(PositionalMovement(Coordinate(-4, 0)).NumberOfTilesMoved(), 4);
}

TEST_F(TileObjects, TilesetInfoIsMirrored) {
    using enum Direction8;
    // In the second case the two corners swap into each other, yet NorthEast is expected first
    // again. The result therefore has a fixed order and doesn't keep the places of the replaced
    // corners.
    const std::pair<std::vector<Direction8>, std::vector<Direction8>> cases[] = {
        {{NorthEast}, {NorthWest}},
        {{NorthEast, NorthWest}, {NorthEast, NorthWest}},
        {{NorthEast, SouthWest}, {NorthWest, SouthEast}},
    };
    for (const auto& [corners, mirrored] : cases) {
        TilesetInfo info{"nes", corners, "corner_es", {}};
        info.MirrorX();
        // Swapping e and w turns "nes" into "nws", and sorting the letters gives "nsw". The suffix
        // of the depth sprite goes from "es" over "ws" to "sw" in the same way.
        EXPECT_EQ(info.directionsString, "nsw");
        EXPECT_EQ(info.depthSpriteName, "corner_sw");
        EXPECT_EQ(info.cornerDirections, mirrored);
    }
}

TEST_F(TileObjects, MetalAndGoldAreTheHardest) {
    const auto of = [](MaterialType material) {
        TileObject object;
        object.materialType = material;
        return object;
    };
    const TileObject wood = of(MaterialType::Wood);
    const TileObject metal = of(MaterialType::Metal);
    const TileObject gold = of(MaterialType::Gold);
    const TileObject ice = of(MaterialType::Ice);
    using namespace MaterialTypeExtensions;
    EXPECT_TRUE(IsHarderThan(&metal, &wood));
    // Metal and gold are equally hard: neither is harder than the other, but the comparison that
    // includes equality holds.
    EXPECT_FALSE(IsHarderThan(&metal, &gold));
    EXPECT_FALSE(IsHarderThan(&gold, &metal));
    EXPECT_TRUE(IsHarderOrEqualTo(&metal, &gold));
    // Ice isn't just a softer material, because not even metal counts as harder than or equal to
    // it.
    EXPECT_FALSE(IsHarderOrEqualTo(&metal, &ice));
    EXPECT_FALSE(IsHarderThan(&metal, nullptr));
}

TEST_F(TileObjects, ConvertNamesToThemesAndLayers) {
    EXPECT_EQ(ThemeExtensions::ToTheme("snow"), Theme::Snow);
    // A theme name with a capital letter isn't accepted and gives Universal, whereas the layer
    // names below work as "Top" and as "middle".
    EXPECT_EQ(ThemeExtensions::ToTheme("Forest"), Theme::Universal);
    // Snow is followed by Forest, and Universal leads there too.
    EXPECT_EQ(ThemeExtensions::NextTheme(Theme::Snow), Theme::Forest);
    EXPECT_EQ(ThemeExtensions::NextTheme(Theme::Universal), Theme::Forest);
    EXPECT_EQ(TileLayerHelper::SortingLayerName(TileLayer::None), "Default");
    EXPECT_EQ(TileLayerHelper::FromSortingLayerName("Top"), TileLayer::Top);
    EXPECT_EQ(TileLayerHelper::FromSortingLayerName("middle"), TileLayer::Middle);
}

} // namespace
} // namespace warren
