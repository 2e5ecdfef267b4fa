#include "LevelViewFixture.h"

#include "InProject.h"
#include "engine/RecordFile.h"
#include "level/LevelDefinition.h"
#include "presentation/LinkMarks.h"
#include "presentation/signs/SignOrder.h"
#include "simulation/entities/destruction/DestroyComponent.h"
#include "simulation/entities/machines/PaddleComponent.h"
#include "simulation/entities/machines/PistonComponent.h"

#include <filesystem>
#include <map>

namespace warren {
namespace {

struct LinkMarksTest : LevelViewFixture {
    struct Picture {
        uint16_t u, v; // where it lies on its page
        bool isLit;

        bool operator==(const Picture& other) const { return u == other.u && v == other.v; }
    };

    LinkMarks& marks = levelView.Owner().AddComponent<LinkMarks>();

    LinkMarksTest() { marks.Watch(levelView); }

    // By the middle of the picture, in tenths of a tile.
    std::map<Coordinate, Picture> DrawnMarks() {
        DrawList list;
        marks.Draw(list);
        std::map<Coordinate, Picture> drawn;
        for (const DrawList::Entry& entry : list.Entries()) {
            if (LiesOnGround(entry))
                continue;
            const DrawVertex& corner = list.Vertices()[entry.firstVertex];
            const DrawVertex& opposite = list.Vertices()[entry.firstVertex + 2];
            drawn[InTenths((corner.position + opposite.position) * 0.5f)] = {corner.u, corner.v,
                                                                             corner.color[0] == 255};
        }
        return drawn;
    }

    // The lamps between them.
    static bool LiesOnGround(const DrawList::Entry& entry) { return entry.order.order == SignOrder.order; }

    static Coordinate InTenths(Vector2 place) {
        return {static_cast<int32_t>(std::lround(place.x * 10)), static_cast<int32_t>(std::lround(place.y * 10))};
    }

    // At the front edge of the object.
    std::optional<Picture> MarkOf(const std::string& id) {
        const auto drawn = DrawnMarks();
        const auto mark = drawn.find(InTenths(levelView.FindView(*Entity(id))->Center()) + Coordinate{0, -4});
        return mark == drawn.end() ? std::nullopt : std::optional(mark->second);
    }
};

TEST_F(LinkMarksTest, InEachShippedLevelOneSeesWhatASwitchDrives) {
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
            ASSERT_TRUE(mark) << switchId;
            for (const std::string& id : drivenIds)
                EXPECT_EQ(MarkOf(id), mark) << switchId << " and " << id;
        }
    }
}

TEST_F(LinkMarksTest, SwitchesThatShareNothingHaveMarksOfTheirOwn) {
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
              built.SetLinkedObjectIds(Object("r"), {"z", "x"});
          });
    RunFrames(60);
    EXPECT_EQ(MarkOf("p"), MarkOf("r"));
    EXPECT_EQ(MarkOf("p"), MarkOf("z"));
    EXPECT_EQ(MarkOf("q"), MarkOf("y"));
    EXPECT_NE(MarkOf("p"), MarkOf("q"));
}

TEST_F(LinkMarksTest, AreCoveredByNothingButWhoeverWalksBeforeThem) {
    Build({"p.x", "c.R"}, {{'p', "plate_wood"}, {'x', "spikes_wood"}, {'c', "crate_wood"}},
          [this](LevelDefinition& built) { built.SetLinkedObjectIds(Object("p"), {"x"}); });
    RunFrames(60);
    DrawList list;
    marks.Draw(list);
    int marksSeen = 0;
    for (const DrawList::Entry& mark : list.Entries()) {
        if (LiesOnGround(mark))
            continue;
        ++marksSeen;
        const bool isOfPlate = list.Vertices()[mark.firstVertex].position.x < 1;
        const DrawOrder before = levelView.FindView(*Entity(isOfPlate ? "c" : "R"))->Order();
        EXPECT_EQ(mark.order.layer, before.layer);
        EXPECT_EQ(mark.order.order > before.order, isOfPlate);
    }
    EXPECT_EQ(marksSeen, 2);
}

TEST_F(LinkMarksTest, LampsPassUnderAnotherSwitch) {
    Build({"R.p.q.x", "......y"},
          {{'p', "plate_wood"}, {'q', "plate_wood"}, {'x', "spikes_wood"}, {'y', "spikes_wood"}},
          [this](LevelDefinition& built) {
              built.SetLinkedObjectIds(Object("p"), {"x"});
              built.SetLinkedObjectIds(Object("q"), {"y"});
          });
    RunFrames(60);
    DrawList list;
    marks.Draw(list);
    int beside = 0;
    const Vector2 other = Entity("q")->WorldCenter();
    for (const DrawList::Entry& lamp : list.Entries()) {
        if (!LiesOnGround(lamp))
            continue;
        const Vector2 middle =
            (list.Vertices()[lamp.firstVertex].position + list.Vertices()[lamp.firstVertex + 2].position) * 0.5f;
        EXPECT_FALSE(std::abs(middle.x - other.x) < 0.4f && std::abs(middle.y - other.y) < 0.4f);
        beside += middle.x < other.x;
    }
    EXPECT_GT(beside, 0);
}

// One needn't have seen who stepped on it.
TEST_F(LinkMarksTest, LampsLeadFromASwitchToWhatItDrivesAndGlowWhileAPlateIsPressed) {
    struct Lamps {
        size_t count = 0;
        size_t lit = 0;
    };
    const auto between = [this] {
        RunFrames(60);
        DrawList list;
        marks.Draw(list);
        Lamps lamps;
        for (const DrawList::Entry& entry : list.Entries()) {
            const DrawVertex& corner = list.Vertices()[entry.firstVertex];
            const bool isBetween = LiesOnGround(entry) && corner.position.x > 2.5f;
            lamps.count += isBetween;
            lamps.lit += isBetween && corner.color[0] == 255;
        }
        return lamps;
    };
    for (const char* const start : {"plate_wood", "plate_wood crate_stone", "lever_wood"}) {
        const bool isHeld = start == std::string("plate_wood crate_stone");
        Build({"R.s..x"}, {{'s', start}, {'x', "spikes_wood"}},
              [this](LevelDefinition& built) { built.SetLinkedObjectIds(Object("s"), {"x"}); });
        const Lamps lamps = between();
        EXPECT_GT(lamps.count, 0) << start;
        EXPECT_EQ(lamps.lit, isHeld ? lamps.count : 0) << start;
    }
    Build({"R.s..x"}, {{'s', "plate_wood"}, {'x', "spikes_wood"}},
          [this](LevelDefinition& built) { built.SetLinkedObjectIds(Object("s"), {"x"}); });
    for (const bool isPressed : {true, false}) {
        Move(isPressed ? "EE" : "W");
        EXPECT_EQ(between().lit > 0, isPressed);
    }
}

TEST_F(LinkMarksTest, WhatIsBrokenAndWhatDrivesNothingAnyMoreGoOut) {
    Build({"Rl....", "p...x."}, {{'l', "lever_metal"}, {'p', "piston"}, {'x', "spikes_metal"}},
          [this](LevelDefinition& built) { built.SetLinkedObjectIds(Object("l"), {"p", "x"}); });
    const auto isLit = [this](const char* id) {
        const auto mark = MarkOf(id);
        return mark && mark->isLit;
    };
    LevelEntity& rabbit = *Entity("R");
    RunFrames(60);
    EXPECT_TRUE(isLit("l") && isLit("p") && isLit("x"));
    Entity("p")->pistonComponent->paddle->entity->destroyComponent->DestroyByEntity(rabbit);
    RunFrames(1);
    EXPECT_FALSE(isLit("p"));
    EXPECT_TRUE(isLit("l") && isLit("x"));
    Entity("x")->destroyComponent->DestroyByEntity(rabbit);
    RunFrames(1);
    EXPECT_FALSE(isLit("l"));
}

} // namespace
} // namespace warren
