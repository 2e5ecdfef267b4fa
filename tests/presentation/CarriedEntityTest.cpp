/*
 * Checks that entities shown outside the usual course of a level are really drawn: taken from the
 * pool by hand, turned, or lying in an open container. Each test draws the level view into a list
 * and compares the result with an earlier one, so visibility means more entries than before and
 * turning means other corners. The measurements are valid only if nothing else in the level
 * changes between two drawings.
 */
#include "LevelViewFixture.h"

#include "level/LocalBuilderItemManager.h"
#include "presentation/EntityView.h"
#include "simulation/entities/EntityPool.h"
#include "simulation/entities/items/ContainerComponent.h"

#include <set>

namespace warren {
namespace {

struct CarriedEntityTest : LevelViewFixture {
    DrawList list;

    void SetUp() override { Build({"#####", "#R..#", "#####"}); }

    // Runs a frame first so that the views are up to date, and clears the list because it is
    // reused.
    size_t DrawnCount() {
        RunFrames(1);
        list.Clear();
        levelView.Draw(list);
        return list.Entries().size();
    }
};

TEST_F(CarriedEntityTest, EveryKindIsVisibleWhileItIsDragged) {
    // These kinds consist only of particles, belong to the background or, like a paddle, are drawn by another entity.
    const std::set<std::string> unseen = {"explosion", "fire", "ice", "poison", "paddle", "lava", "water"};
    // Measured once for all kinds, so each pass has to hide its entity and return it to the pool
    // before the next.
    const size_t before = DrawnCount();
    for (const std::string& name : LocalBuilderItemManager::EntityNames()) {
        SCOPED_TRACE(name);
        LevelEntity* entity = game.Environment().entityPool->UnpoolEntity(name, nullptr);
        ASSERT_TRUE(entity);
        entity->Owner().SetPosition({3.2f, 4.7f, 0});
        levelView.Show(*entity).layer = SortingLayer::Messages;
        EXPECT_TRUE(DrawnCount() > before || unseen.contains(name));
        levelView.Hide(*entity);
        game.Environment().entityPool->PoolEntity(*entity);
    }
}

TEST_F(CarriedEntityTest, ATurnedObjectIsRedrawn) {
    LevelEntity* turret = game.Environment().entityPool->UnpoolEntity("turret_metal_fire", nullptr);
    ASSERT_TRUE(turret);
    EntityView& view = levelView.Show(*turret);
    // Compares corner positions, because a turned object may have just as many entries as before.
    const auto draw = [&] {
        DrawnCount();
        std::vector<Vector2> corners;
        for (const DrawVertex& vertex : list.Vertices())
            corners.push_back(vertex.position);
        return corners;
    };
    turret->tileObject->SetStartDirection(Direction::East);
    // The direction is changed in the tile object, so the view has to be told to draw it anew.
    view.Redraw();
    const auto east = draw();
    turret->tileObject->SetStartDirection(Direction::North);
    view.Redraw();
    EXPECT_NE(draw(), east);
}

TEST_F(CarriedEntityTest, TheContentsOfAnOpenContainerAreVisible) {
    Build({"R.c."}, {{'c', "crate_wood"}}, [this](LevelDefinition&) {
        definition->SetContainedObject(Object("c"),
                                       ContainedTileObject{.id = "gold1", .name = "gold", .startFeatureMask = {}});
    });
    // Lets the beginning of the level pass, so that the two counts differ only by the gold.
    RunFrames(60);
    const size_t closed = DrawnCount();
    Entity("c")->containerComponent->preDisplayContainedObject = true;
    EXPECT_GT(DrawnCount(), closed);
    // Resets the setting, because the entity may be reused in another round.
    Entity("c")->containerComponent->preDisplayContainedObject = false;
}

} // namespace
} // namespace warren
