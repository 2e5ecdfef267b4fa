#include "LevelViewFixture.h"

#include "level/LocalBuilderItemManager.h"
#include "presentation/EntityView.h"
#include "simulation/entities/EntityPool.h"

#include <set>

namespace warren {
namespace {

struct CarriedEntityTest : LevelViewFixture {
    DrawList list;

    void SetUp() override { Build({"#####", "#R..#", "#####"}); }

    size_t DrawnCount() {
        RunFrames(1);
        list.Clear();
        levelView.Draw(list);
        return list.Entries().size();
    }
};

TEST_F(CarriedEntityTest, EveryKindIsSeenBeforeItStandsInTheLevel) {
    // Seen by their particles only, or drawn by the background or their engine.
    const std::set<std::string> unseen = {"explosion", "fire", "ice", "poison", "paddle", "lava", "water"};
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
    const auto draw = [&] {
        DrawnCount();
        std::vector<Vector2> corners;
        for (const DrawVertex& vertex : list.Vertices())
            corners.push_back(vertex.position);
        return corners;
    };
    turret->tileObject->SetStartDirection(Direction::East);
    view.Redraw();
    const auto east = draw();
    turret->tileObject->SetStartDirection(Direction::North);
    view.Redraw();
    EXPECT_NE(draw(), east);
}

} // namespace
} // namespace warren
