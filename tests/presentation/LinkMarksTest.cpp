/*
 * Checks which marks are drawn on switches and on the objects they drive, and what may cover them.
 * A mark is recognised by the place of its sprite on the texture: DrawnMarks maps the position of
 * each mark to its sprite, and MarkOf looks up the one that belongs to an object. One test goes
 * through all level files in content/levels, the others link a few objects by hand.
 */
#include "LevelViewFixture.h"

#include "InProject.h"
#include "engine/RecordFile.h"
#include "level/LevelDefinition.h"
#include "presentation/LinkMarks.h"

#include <filesystem>
#include <map>

namespace warren {
namespace {

struct LinkMarksTest : LevelViewFixture {
    using Picture = std::pair<uint16_t, uint16_t>; // where the sprite lies on its texture

    LinkMarks& marks = levelView.Owner().AddComponent<LinkMarks>();

    LinkMarksTest() { marks.Watch(levelView); }

    // The marks by the position of their centre, in tenths of a tile.
    std::map<Coordinate, Picture> DrawnMarks() {
        DrawList list;
        marks.Draw(list);
        std::map<Coordinate, Picture> drawn;
        for (const DrawList::Entry& entry : list.Entries()) {
            // Vertices 0 and 2 of an entry are opposite corners, so their mean is the centre of
            // the mark.
            const DrawVertex& corner = list.Vertices()[entry.firstVertex];
            const DrawVertex& opposite = list.Vertices()[entry.firstVertex + 2];
            drawn[InTenths((corner.position + opposite.position) * 0.5f)] = {corner.u, corner.v};
        }
        return drawn;
    }

    // Rounding makes computed positions usable as exact keys: (1.5, 0.5) becomes {15, 5}, even
    // after small floating-point errors.
    static Coordinate InTenths(Vector2 place) {
        return {static_cast<int32_t>(std::lround(place.x * 10)), static_cast<int32_t>(std::lround(place.y * 10))};
    }

    // The mark at the front edge of the object; empty if there is none.
    std::optional<Picture> MarkOf(const std::string& id) {
        const auto drawn = DrawnMarks();
        // The mark is expected 0.4 tiles south of the centre: for an object at {15, 5} the key is
        // {15, 1}.
        const auto mark = drawn.find(InTenths(levelView.FindView(*Entity(id))->Center()) + Coordinate{0, -4});
        return mark == drawn.end() ? std::nullopt : std::optional(mark->second);
    }
};

TEST_F(LinkMarksTest, SwitchesInShippedLevelsHaveTheSameMarkAsTheirTargets) {
    for (const auto& file : std::filesystem::directory_iterator(InProject("content/levels"))) {
        if (file.path().extension() != ".json")
            continue;
        SCOPED_TRACE(file.path().stem());
        const auto shipped = ReadRecord<Level>(file.path());
        ASSERT_TRUE(shipped) << shipped.Error();
        ASSERT_FALSE(game.Load(std::make_shared<Level>(*shipped), {}));
        RunFrames(60);
        for (const auto& [switchId, drivenIds] : game.Environment().Definition().GetLinkedObjectIdsBySwitchId()) {
            const auto mark = MarkOf(switchId);
            // Without this check, a switch and a target that both lack a mark would count as
            // equal.
            ASSERT_TRUE(mark) << switchId;
            for (const std::string& id : drivenIds)
                EXPECT_EQ(MarkOf(id), mark) << switchId << " and " << id;
        }
    }
}

TEST_F(LinkMarksTest, UnrelatedSwitchesHaveDifferentMarks) {
    Build({"R.....", "pqr...", "xyz..."},
          {{'p', "plate_wood"},
           {'q', "plate_wood"},
           {'r', "plate_wood"},
           {'x', "spikes_wood"},
           {'y', "spikes_wood"},
           {'z', "spikes_wood"}},
          [this](LevelDefinition& built) {
              built.SetLinkedObjectIds(Object("p"), {"x"});
              built.SetLinkedObjectIds(Object("q"), {"y"});
              // The target "x" is shared by "p" and "r", which joins p, r, x and z into one group
              // with a single mark. Only q and y remain apart.
              built.SetLinkedObjectIds(Object("r"), {"z", "x"});
          });
    RunFrames(60);
    EXPECT_EQ(MarkOf("p"), MarkOf("r"));
    EXPECT_EQ(MarkOf("p"), MarkOf("z"));
    EXPECT_EQ(MarkOf("q"), MarkOf("y"));
    EXPECT_NE(MarkOf("p"), MarkOf("q"));
}

TEST_F(LinkMarksTest, AreCoveredOnlyByCharacters) {
    Build({"p.x", "c.R"}, {{'p', "plate_wood"}, {'x', "spikes_wood"}, {'c', "crate_wood"}},
          [this](LevelDefinition& built) { built.SetLinkedObjectIds(Object("p"), {"x"}); });
    RunFrames(60);
    DrawList list;
    marks.Draw(list);
    int marksSeen = 0;
    for (const DrawList::Entry& mark : list.Entries()) {
        ++marksSeen;
        // The plate is in the western column, with the crate in front of it; the spikes are in the
        // eastern one, with the rabbit in front.
        const bool isOfPlate = list.Vertices()[mark.firstVertex].position.x < 1;
        const DrawOrder before = levelView.FindView(*Entity(isOfPlate ? "c" : "R"))->Order();
        EXPECT_EQ(mark.order.layer, before.layer);
        // The plate's mark must be drawn after the crate and so stay visible, while the rabbit
        // covers the mark of the spikes.
        EXPECT_EQ(mark.order.order > before.order, isOfPlate);
    }
    EXPECT_EQ(marksSeen, 2);
}

} // namespace
} // namespace warren
