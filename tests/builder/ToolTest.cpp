// Pointers as the builder's tools hear of them, without a window.

#include "builder/BuilderManager.h"
#include "builder/tools/BuilderMarks.h"
#include "builder/tools/EraseTool.h"
#include "builder/tools/MoveAndEditTool.h"
#include "engine/Scene.h"
#include "level/LevelFactory.h"
#include "play/LevelGame.h"

#include <gtest/gtest.h>

namespace warren {
namespace {

struct ToolTest : testing::Test {
    Scene scene;
    LevelGame game{scene};
    BuilderContext context;
    std::unique_ptr<BuilderManager> manager;
    std::unique_ptr<MoveAndEditTool> hand;
    std::unique_ptr<EraseTool> eraser;
    bool isTouch = false;

    void SetUp() override {
        Random random(1);
        context.level = std::make_shared<Level>(LevelFactory::TemplateLevel(random, 9, Theme::Forest));
        context.definition = std::move(*context.level->LoadLevelDefinition());
        manager = std::make_unique<BuilderManager>(context, game);
        manager->BuildEntities();
        hand = std::make_unique<MoveAndEditTool>(*manager);
        eraser = std::make_unique<EraseTool>(*manager);
    }

    BuilderPointer At(Coordinate cell) const {
        BuilderPointer pointer;
        pointer.cell = cell;
        pointer.world = LevelEnvironment::CenterForCoordinate(cell);
        pointer.isTouch = isTouch;
        return pointer;
    }

    void Click(BuilderTool& tool, const BuilderPointer& pointer) {
        if (!isTouch)
            tool.Hover(pointer);
        tool.Press(pointer);
        tool.Release(pointer);
        tool.Click(pointer);
    }

    void Drag(BuilderTool& tool, const std::vector<Coordinate>& way) {
        tool.Press(At(way.front()));
        tool.BeginDrag(At(way.front()));
        for (const Coordinate cell : way)
            tool.Drag(At(cell));
        tool.Release(At(way.back()));
        tool.EndDrag(At(way.back()));
    }

    // The names of what stands there, the lowest first.
    std::vector<std::string> On(Coordinate cell) const {
        std::vector<std::string> names;
        if (const auto& tile = context.definition->TileAtCoordinate(cell)) {
            for (const TileObjectPtr& object : tile->objects)
                names.push_back(object->name);
        }
        return names;
    }

    int UndoAll() {
        int steps = 0;
        for (; manager->CanUndo(); ++steps)
            manager->Undo();
        return steps;
    }

    using Names = std::vector<std::string>;
};

TEST_F(ToolTest, AClickPutsDownWhatHangsAtThePointer) {
    hand->TakeNew("gold");
    Click(*hand, At({1, 1}));
    EXPECT_EQ(On({1, 1}), (Names{"ground", "gold"}));
    EXPECT_FALSE(hand->IsMoving());
    EXPECT_EQ(UndoAll(), 1);
    EXPECT_EQ(On({1, 1}), Names());
}

TEST_F(ToolTest, AStrokePaintsLandWithoutGapsAndIsOneStep) {
    hand->TakeNew("ground");
    Drag(*hand, {{0, 0}, {5, 0}, {5, 2}});
    for (const Coordinate cell : {Coordinate{0, 0}, {3, 0}, {5, 0}, {5, 1}, {5, 2}})
        EXPECT_EQ(On(cell), Names{"ground"}) << cell.ToString();
    EXPECT_EQ(hand->NameInHand(), "ground");
    Drag(*hand, {{0, 0}, {5, 0}}); // there is nothing to do
    EXPECT_EQ(UndoAll(), 1);
}

TEST_F(ToolTest, WhatIsTakenUpIsMovedThrownAwayOrGoesBack) {
    hand->TakeNew("crate_wood");
    Click(*hand, At({1, 1}));
    const std::string id = context.definition->TileObjectWithName("crate_wood").object->id;

    Drag(*hand, {{1, 1}, {2, 3}});
    EXPECT_EQ(On({1, 1}), Names{"ground"});
    EXPECT_EQ(On({2, 3}), (Names{"ground", "crate_wood"}));
    EXPECT_TRUE(context.definition->TileObjectWithId(id, false));

    Click(*hand, At({2, 3}));
    EXPECT_EQ(On({2, 3}), Names{"ground"});
    hand->Cancel();
    EXPECT_EQ(On({2, 3}), (Names{"ground", "crate_wood"}));

    Drag(*hand, {{2, 3}, {-2, 3}});
    EXPECT_FALSE(context.definition->TileObjectWithId(id, false));
    EXPECT_EQ(UndoAll(), 3);
}

TEST_F(ToolTest, OneHoleBringsTheOtherAndBothAreOneStep) {
    hand->TakeNew("hole");
    Click(*hand, At({1, 1}));
    EXPECT_EQ(hand->NameInHand(), "hole");
    hand->Cancel();
    EXPECT_EQ(On({1, 1}), Names());
    EXPECT_FALSE(manager->CanUndo());

    hand->TakeNew("hole");
    Click(*hand, At({1, 1}));
    Click(*hand, At({3, 1}));
    EXPECT_FALSE(hand->IsMoving());
    EXPECT_TRUE(context.definition->GetUnlinkedHoleObjects().empty());
    EXPECT_EQ(context.definition->LinkedHoleIdPairs().size(), 1u);

    Drag(*hand, {{1, 1}, {20, 20}});
    EXPECT_TRUE(context.definition->TileObjectsWithName("hole").empty());
    EXPECT_EQ(UndoAll(), 2);
}

TEST_F(ToolTest, AFingerMovesTheViewUnlessItHoldsSomething) {
    isTouch = true;
    EXPECT_FALSE(hand->WantsDrag(At({4, 4})));
    EXPECT_FALSE(hand->LongPress(At({0, 0})));
    ASSERT_TRUE(hand->LongPress(At({4, 4})));
    BuilderMarks marks;
    hand->Draw(marks);
    EXPECT_EQ(marks.held.size(), 1u);
    hand->Cancel();

    hand->TakeNew("ground");
    EXPECT_TRUE(hand->WantsDrag(At({0, 0})));
    Drag(*hand, {{0, 0}, {2, 0}});
    EXPECT_EQ(On({2, 0}), Names{"ground"});
    BuilderMarks after;
    hand->Draw(after);
    EXPECT_TRUE(after.held.empty()); // no finger is there
}

TEST_F(ToolTest, AStrokeErasesWhateverStandsOnItsWayInOneStep) {
    const std::string before = context.definition->ToJson();
    const Coordinate middle = context.definition->TileObjectWithName("rabbit").object->startCoordinate;
    Drag(*eraser, {{middle.x, 0}, {middle.x, 8}});
    EXPECT_TRUE(context.definition->Tiles().empty());
    manager->Undo();
    EXPECT_EQ(context.definition->ToJson(), before);
    EXPECT_FALSE(manager->CanUndo());
}

} // namespace
} // namespace warren
