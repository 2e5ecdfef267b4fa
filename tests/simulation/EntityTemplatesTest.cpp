/*
 * Adds every entity of the catalogue to a level, once on its own and once together with all the
 * others, and repeats this to cover reuse. The first suite runs one test per entity name and fails
 * on any console line above Info; the second checks that a reset clears a crowded level.
 */
#include "simulation/LevelFixture.h"

#include "engine/Console.h"
#include "level/LocalBuilderItemManager.h"

namespace warren {
namespace {

struct EntityTemplatesTest : LevelFixture, testing::WithParamInterface<std::string> {
    // Runs while the tests are being registered, before any fixture exists, so it has to be static
    // and load the items itself.
    static std::vector<std::string> Names() {
        EXPECT_FALSE(LocalBuilderItemManager::LoadShipped());
        return LocalBuilderItemManager::EntityNames();
    }

    std::string complaints;
    // Declared after complaints, so it is destroyed first. It listens from construction on and
    // therefore also catches messages from Build.
    const Subscription lines = Console::OnLine().Add([this](Console::Severity severity, std::string_view line) {
        if (severity != Console::Severity::Info)
            complaints += std::string(line) + "\n";
    });
};

// Adds each entity twice, because the second time it is reused from the pool.
TEST_P(EntityTemplatesTest, CanBeAddedAndReused) {
    Build({".....", ".....", "R....", ".....", "....."});
    Tick(20);
    const size_t count = game.Environment().AllEntities().size();
    for (int life = 0; life < 2; ++life) {
        LevelEntity* entity = game.Environment().AddLevelEntity(GetParam(), {3, 2});
        ASSERT_TRUE(entity);
        EXPECT_EQ(entity->entityName, GetParam());
        Tick(50);
        game.Environment().RemoveEntitiesAddedDuringGameplay();
        // An entity that leaves helpers behind, or takes part of the level with it, changes the
        // count.
        EXPECT_EQ(game.Environment().AllEntities().size(), count);
    }
    EXPECT_EQ(complaints, "");
}

struct AllEntitiesTest : LevelFixture {};

TEST_F(AllEntitiesTest, CanAllBeInTheSameLevel) {
    Build(std::vector<std::string>(10, ".........."));
    const std::vector<std::string> names = LocalBuilderItemManager::EntityNames();
    for (int life = 0; life < 2; ++life) {
        // Gives each name its own cell, row by row: index 23 goes to (3, 2).
        for (size_t i = 0; i < names.size(); ++i)
            ASSERT_TRUE(game.Environment().AddLevelEntity(names[i], Coordinate(int(i % 10), int(i / 10)))) << names[i];
        Tick(1000);
        game.Manager().ResetEnvironment({.randomSeed = 1});
        // Only the 10 by 10 ground tiles may remain.
        EXPECT_EQ(game.Environment().AllEntities().size(), 100u);
    }
}

// The entity name becomes the test name, so it must be unique and consist of letters, digits and
// underscores.
INSTANTIATE_TEST_SUITE_P(Catalogue, EntityTemplatesTest, testing::ValuesIn(EntityTemplatesTest::Names()),
                         [](const auto& name) { return name.param; });

} // namespace
} // namespace warren
