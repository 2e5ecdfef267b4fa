/*
 * Tests how a level keeps its tiles, objects and links consistent while it is edited. Objects live
 * in tiles, and the order of the tiles decides which object a search finds first. Links come in
 * three forms: switches that refer to objects, pairs of holes, and groups of grounds that share
 * one movement. Some results, such as bounds, hole pairs and lists of gold, are cached and have to
 * be updated by a call before they are read. The tests also cover saving and restoring links,
 * limits on movements, turning the level, and its hash.
 */
#include "TestLevel.h"

namespace warren {
namespace {

using Ids = std::vector<std::string>;

class LevelDefinitions : public LevelTest {
protected:
    // Places grounds with the ids a to e in the southern row.
    void PlaceGrounds() {
        // One ground per cell from (0, 0) to (4, 0), named by its x: 0 gives a, 4 gives e.
        for (int32_t x = 0; x < 5; ++x)
            Place(level, "ground", std::string(1, static_cast<char>('a' + x)), {x, 0});
    }

    // Returns an empty list for a ground without a group, so a missing group shows up as a failed
    // comparison and not as a crash.
    Ids Members(std::string_view groundId) const {
        const LinkedGroundGroup* group = level.GetLinkedGroundGroup(groundId);
        return group ? group->groundObjectIds : Ids();
    }

    // Valid coordinates run from 0 to 9 on both axes.
    LevelDefinition level{{10, 10}};
    // The seed is fixed, so group ids are the same in every run.
    Random random{1};
};

TEST_F(LevelDefinitions, InsertAndRemoveTilesWithTheirObjects) {
    const TileObjectPtr ground = Place(level, "ground", "g", {3, 2});
    const TileObjectPtr crate = Place(level, "crate_wood", "c", {3, 2});
    // Both objects are in the same cell and so share a tile.
    EXPECT_EQ(level.Tiles().size(), 1);
    EXPECT_EQ(level.TileObjectIds({3, 2}), (Ids{"g", "c"}));

    level.Remove(*crate);
    EXPECT_FALSE(level.TileObjectWithId("c", true));
    level.Remove(*ground);
    // The tile goes away with its last object.
    EXPECT_TRUE(level.Tiles().empty());
    EXPECT_FALSE(level.TileAtCoordinate({3, 2}));
    level.Remove(*ground); // removing an object again only logs a warning

    level.Insert(std::make_shared<Tile>(Tile{{3, 2}, {ground}}));
    level.Insert(std::make_shared<Tile>(Tile{{3, 2}, {crate}}));
    EXPECT_EQ(level.TileObjectIds({3, 2}), (Ids{"c"})) << "a new tile must replace the previous one in its cell";
    EXPECT_FALSE(level.TileObjectWithId("g", true));
}

TEST_F(LevelDefinitions, FindObjectsInTheOrderOfTheTiles) {
    Place(level, "ground", "g2", {5, 5});
    const TileObjectPtr crate = Place(level, "crate_wood", "c", {1, 5});
    Place(level, "rabbit", "r", {2, 2});
    level.SetContainedObject(crate, ContainedTileObject{"inner", "rabbit", {}});
    const TileObjectPtr first = Place(level, "lever_wood", "l1", {9, 9});
    const TileObjectPtr second = Place(level, "lever_wood", "l2", {0, 0});
    // The links are set in the opposite order of placing, to show that the tiles decide which
    // switch is found, not the time of linking.
    level.SetLinkedObjectIds(second, {"c"});
    level.SetLinkedObjectIds(first, {"r", "c"});

    const auto rabbit = level.TileObjectWithName("rabbit");
    EXPECT_EQ(rabbit.object->id, "inner");
    // The crate was placed before the free rabbit, so its content is found first, along with the
    // crate as container.
    EXPECT_EQ(rabbit.container, crate);
    EXPECT_FALSE(level.TileObjectsWithName("rabbit")[1].container);
    // With false, the search leaves out objects within containers.
    EXPECT_FALSE(level.TileObjectWithId("inner", false));
    EXPECT_EQ(level.TileObjectWithId("inner", true)->name, "rabbit");
    EXPECT_EQ(level.GetLinkedSwitch("c"), first);

    // Sorting goes by row first: the rabbit at (2, 2) now comes before the crate at (1, 5),
    // although its x is greater. The lever at (0, 0) becomes the first.
    level.SortTiles();
    EXPECT_EQ(level.GetLinkedSwitch("c"), second);
    EXPECT_EQ(level.TileObjectWithName("rabbit").object->id, "r");

    level.SetLinkedObjectIds(second, {});
    EXPECT_EQ(level.GetLinkedSwitch("c"), first);
    level.SetContainedObject(crate, {});
    EXPECT_FALSE(level.TileObjectWithId("inner", true));
}

TEST_F(LevelDefinitions, ListGoldAndGemsOnce) {
    Place(level, "gold", "b", {1, 1});
    Place(level, "gem", "m", {2, 1});
    Place(level, "gold", "B", {3, 1});
    level.SetContainedObject(Place(level, "crate_wood", "c", {4, 1}), ContainedTileObject{"a", "gold", {}});
    level.PopulateReferenceData();
    // The second call must rebuild the lists and not append to them.
    level.PopulateReferenceData();
    // Ids are sorted by character code, so the capital B comes before a. Gold within a crate
    // counts too.
    EXPECT_EQ(level.GoldObjectIds(), (Ids{"B", "a", "b"}));
    EXPECT_EQ(level.GemObjectIds(), (Ids{"m"}));
}

TEST_F(LevelDefinitions, KnowTheirBoundsAndPortals) {
    Place(level, "ground", "g", {2, 5});
    Place(level, "rabbit", "r", {2, 5});
    Place(level, "ground", "lone", {4, 1});
    Place(level, "portal_ground", "p", {3, 3});
    level.UpdateCachedData();
    // The rabbit marks the start, and the portal marks the end.
    EXPECT_EQ(level.StartCoordinate(), Coordinate(2, 5));
    EXPECT_EQ(level.EndCoordinate(), Coordinate(3, 3));
    // The bounds combine the least x and the least y, which come from different objects here.
    EXPECT_EQ(level.Bounds().min, Coordinate(2, 1));
    // The maximum is exclusive: the greatest x is 4 and the greatest y is 5, so one is added to
    // each.
    EXPECT_EQ(level.Bounds().max, Coordinate(5, 6));
    // The ground g carries the rabbit, and the portal is not listed although nothing stands on it.
    EXPECT_EQ(level.EmptyGroundIds(), (Ids{"lone"}));
}

TEST_F(LevelDefinitions, GroundsJoinAndLeaveGroups) {
    PlaceGrounds();
    Ids raised;
    const Subscription subscription =
        level.onTileObjectLinkUpdated.Add([&raised](const TileObjectPtr& object) { raised.push_back(object->id); });

    level.TileObjectWithId("b", false)->positionalMovement = Move(0, 1);
    level.LinkGroundIds(Ids{"d"}, "b", Move(0, 2), random);
    // A ground in a group moves with the group, so its own movement is cleared.
    EXPECT_FALSE(level.TileObjectWithId("b", false)->positionalMovement);
    // The ground that the others are linked to is reported first.
    EXPECT_EQ(raised, (Ids{"b", "d"}));

    const std::string groupId = level.LinkGroundIds(Ids{"b", "c"}, "a", Move(1, 0), random);
    EXPECT_EQ(groupId.size(), 8);
    // Linking b brings its former partner d along. The list starts with a, followed by the group
    // of b, and then c.
    EXPECT_EQ(level.LinkedGroundIdsForGroupId(groupId), (Ids{"a", "b", "d", "c"}));
    // The earlier group of b and d was merged into this one and must not remain.
    EXPECT_EQ(level.LinkedGroundGroupById().Size(), 1);
    // The ground that was asked about is left out of its own list.
    EXPECT_EQ(level.LinkedTileObjectIds(*level.TileObjectWithId("b", false)), (Ids{"a", "d", "c"}));
    EXPECT_FALSE(level.HasLinkedObjects(*level.TileObjectWithId("e", false)));
    // The movement of d comes from its group, as it has none of its own.
    EXPECT_TRUE(level.HasPositionalMovement(*level.TileObjectWithId("d", false)));

    // If only one ground is left in a group, the group is deleted, and that ground keeps the group's movement.
    level.UnlinkGroundIds(Ids{"d", "c"});
    EXPECT_EQ(Members("a"), (Ids{"a", "b"}));
    EXPECT_FALSE(level.GetLinkedGroundGroup("d"));
    raised.clear();
    level.UnlinkGroundIds(Ids{"a"});
    EXPECT_TRUE(level.LinkedGroundGroupById().IsEmpty());
    EXPECT_EQ(level.TileObjectWithId("b", false)->positionalMovement, Move(1, 0));
    // The ground left behind is reported too, because its group is gone.
    EXPECT_EQ(raised, (Ids{"a", "b"}));

    // A group needs two grounds that exist.
    level.UpdateLinkedGroundGroup("x", Ids{"a", "missing"}, Move(0, 3));
    EXPECT_TRUE(level.LinkedGroundGroupById().IsEmpty());
    // Just one of the two ids exists, so that ground gets the movement for itself.
    EXPECT_EQ(level.TileObjectWithId("a", false)->positionalMovement, Move(0, 3));

    const std::string last = level.LinkGroundIds(Ids{"c"}, "d", Move(1, 0), random);
    const LinkContext before = level.GetLinkContext();
    // A movement with 0 as its third value counts as none, and a group without a movement is
    // dissolved.
    level.SetGroupPositionalMovement(last, Move(1, 0, 0));
    EXPECT_TRUE(level.LinkedGroundGroupById().IsEmpty());
    EXPECT_FALSE(level.GetLinkedGroundGroup("c"));
    // The context must hold its own data, independent of later edits, to bring back a group that
    // was deleted meanwhile.
    level.RestoreLinkContext(before);
    EXPECT_EQ(Members("c"), (Ids{"d", "c"}));
}

TEST_F(LevelDefinitions, GroupsCanBeEditedWithTheirOwnData) {
    PlaceGrounds();
    level.LinkGroundIds(Ids{"b", "c"}, "a", Move(1, 0), random);
    const LinkedGroundGroup* group = level.GetLinkedGroundGroup("a");
    // The arguments refer to data inside the group that this call changes or deletes. They must be
    // read or copied before that happens.
    level.LinkGroundIds(group->groundObjectIds, "e", group->positionalMovement, random);
    EXPECT_EQ(Members("a"), (Ids{"e", "a", "b", "c"}));
    // Looks the group up again, as the earlier pointer may no longer be valid.
    EXPECT_EQ(level.GetLinkedGroundGroup("a")->positionalMovement, Move(1, 0));
}

TEST_F(LevelDefinitions, HolesKeepTheirPairs) {
    const auto link = [this](const std::string& from, const std::string& to) {
        level.SetLinkedObjectIds(level.TileObjectWithId(from, false), {to});
    };
    for (int32_t x = 0; x < 8; ++x)
        Place(level, "hole", std::string(1, static_cast<char>('a' + x)), {x, 0});
    link("b", "a");
    link("c", "d");
    link("e", "f");
    level.UpdateLinkedHoleIdPairs();
    // The direction of a link does not matter: b was linked to a, but the pair is listed as a and
    // b.
    EXPECT_EQ(level.LinkedHoleIdPairs(), (std::vector<IdPair>{{"a", "b"}, {"c", "d"}, {"e", "f"}}));
    // Being in a pair is not enough to count as linked here. Six holes are in pairs, but three of
    // them were given a link.
    EXPECT_EQ(level.GetUnlinkedHoleObjects().size(), 5);

    const LinkContext before = level.GetLinkContext();
    level.SetLinkedObjectIds(level.TileObjectWithId("c", false), {});
    link("g", "h");
    level.UpdateLinkedHoleIdPairs();
    // Remaining pairs keep their order and the new one goes to the end, so e and f move up from
    // index 2 to 1.
    EXPECT_EQ(level.LinkedHoleIdPairs(), (std::vector<IdPair>{{"a", "b"}, {"e", "f"}, {"g", "h"}}));
    EXPECT_EQ(level.GetHolePairIndex("h"), 2);
    // -1 stands for a hole without a pair.
    EXPECT_EQ(level.GetHolePairIndex("c"), -1);

    level.RestoreLinkContext(before);
    // The link was set from c to d, but after restoring, it can be seen from d as well.
    EXPECT_EQ(level.TileObjectWithId("d", false)->linkedObjectIds, (Ids{"c"}));
    EXPECT_EQ(level.GetHolePairIndex("c"), 1);
}

TEST_F(LevelDefinitions, MovementsStayWithinTheGrid) {
    const TileObjectPtr crate = Place(level, "crate_wood", "c", {7, 2});
    // Without a movement, there is nothing to adjust.
    EXPECT_FALSE(level.AdjustPositionalMovement(*crate));
    crate->positionalMovement = Move(2, 0);
    // 7 + 2 is 9, the last column, so the movement fits and no change is returned.
    EXPECT_FALSE(level.AdjustPositionalMovement(*crate));
    crate->positionalMovement = Move(5, 0);
    // 7 + 5 would leave the grid, so the movement is shortened to the 2 cells that remain.
    EXPECT_EQ(level.AdjustPositionalMovement(*crate)->to, Move(2, 0));

    const TileObjectPtr edge = Place(level, "crate_wood", "e", {9, 2});
    edge->positionalMovement = Move(5, 0);
    // No room is left at x = 9. A change is returned, but without a new movement, which means that
    // the old one has to go.
    EXPECT_FALSE(level.AdjustPositionalMovement(*edge)->to);

    const TileObjectPtr ground = Place(level, "ground", "g1", {3, 2});
    Place(level, "ground", "g2", {5, 2});
    EXPECT_EQ(level.GetPositionalMovementExtents(*ground).max, Coordinate(10, 10));
    level.LinkGroundIds(Ids{"g2"}, "g1", Move(0, 1), random);
    EXPECT_EQ(level.GetPositionalMovementExtents(*ground).min, Coordinate(0, 0));
    // The extents must hold for the whole group. The other ground is 2 cells further east, so this
    // one has to stay below 8 for its partner to stay below 10.
    EXPECT_EQ(level.GetPositionalMovementExtents(*ground).max, Coordinate(8, 10));
}

TEST_F(LevelDefinitions, TurnAndMirror) {
    const TileObjectPtr turret = Place(level, "turret_wood_arrow", "t", {2, 1});
    // Turns the level around (1, 1), notes the turret's new state and then turns it back, so that
    // each case starts from the same cell.
    const auto turn = [&](int degrees, bool mirrorX, bool mirrorY, float rotation) {
        turret->startRotation = rotation;
        turret->rotationalMovement = RotationalMovement{{1}, true};
        level.Rotate({1, 1}, degrees, mirrorX, mirrorY);
        // Copied before the turn is undone, because that changes the turret again.
        const auto result =
            std::tuple(turret->startCoordinate, turret->StartRotation(), turret->rotationalMovement->IsClockwise());
        // The tile must be found at the new cell, so the index of tiles has to move along with the
        // objects.
        EXPECT_EQ(level.TileAtCoordinate(turret->startCoordinate)->objects[0], turret);
        level.Rotate({1, 1}, 0, mirrorX, mirrorY);
        level.Rotate({1, 1}, -degrees, false, false);
        EXPECT_EQ(turret->startCoordinate, Coordinate(2, 1));
        return result;
    };
    using Turned = std::tuple<Coordinate, float, bool>;
    // The turret faces away from the pivot, before and after the rotation.
    EXPECT_EQ(turn(90, false, false, 90), Turned({1, 2}, 0, true));
    // Positive angles turn the level counterclockwise, while an object's rotation counts
    // clockwise, so 270 - 180 gives 90.
    EXPECT_EQ(turn(180, false, false, 270), Turned({0, 1}, 90, true));
    // A mirror image turns the other way round, so the clockwise flag flips.
    EXPECT_EQ(turn(0, true, false, 90), Turned({0, 1}, 270, false));
    // The turret is in the row of the pivot and keeps its cell, but it now faces south.
    EXPECT_EQ(turn(0, false, true, 0), Turned({2, 1}, 180, false));
    // Mirroring on both axes equals half a turn, so the clockwise flag is back to its first value.
    EXPECT_EQ(turn(0, true, true, 0), Turned({0, 1}, 180, true));
}

TEST_F(LevelDefinitions, HashDependsOnOrderAndGroups) {
    PlaceGrounds();
    const int32_t hash = level.GetHashCode();
    level.version = 7;
    // The version is not part of the hash.
    EXPECT_EQ(level.GetHashCode(), hash);
    level.theme = Theme::Snow;
    EXPECT_NE(level.GetHashCode(), hash);
    level.theme = Theme::Forest;
    level.LinkGroundIds(Ids{"b"}, "a", Move(1, 0), random);
    EXPECT_NE(level.GetHashCode(), hash);
    // Both leave the group, so neither keeps its movement, and the level is as it was at the
    // start.
    level.UnlinkGroundIds(Ids{"a", "b"});
    EXPECT_EQ(level.GetHashCode(), hash);

    const TileObjectPtr first = level.TileObjectWithId("a", false);
    level.Remove(*first);
    // Puts the tile of a at the end of the list. The content is the same, but the order differs
    // until the tiles are sorted.
    level.Insert(first);
    EXPECT_NE(level.GetHashCode(), hash);
    level.SortTiles();
    EXPECT_EQ(level.GetHashCode(), hash);
}

} // namespace
} // namespace warren
