// Levels that nobody designed, under moves that nobody would make. Each is played twice, from cold and from warm pools,
// and must end alike.
//
//     WARREN_RANDOM_LEVELS=1000 build/sanitize/tests/simulation_tests --gtest_filter='RandomLevels*'
//
// plays more of them; a failure names the level.

#include "engine/Reproducible.h"
#include "level/Level.h"
#include "level/LevelDefinition.h"
#include "level/LocalBuilderItemManager.h"
#include "play/LevelGame.h"

#include <gtest/gtest.h>

#include <cstdlib>

namespace warren {
namespace {

constexpr int Size = 9;
constexpr int Objects = 30;
constexpr int Ticks = 400;

class RandomLevel {
public:
    explicit RandomLevel(int32_t seed) : _random(seed) {
        AddGrounds();
        Add("rabbit");
        const std::vector<std::string> names = LocalBuilderItemManager::EntityNames();
        for (int i = 0; i < Objects; ++i)
            Add(Any(names));
        LinkSwitches();
    }

    std::shared_ptr<Level> Make() {
        auto level = std::make_shared<Level>();
        level->theme = Any(std::vector{Theme::Forest, Theme::Hell, Theme::Snow});
        level->StoreLevelDefinition(_definition);
        return level;
    }

private:
    bool Happens(int oneIn) { return _random.Next(oneIn) == 0; }
    template<class T> const T& Any(const std::vector<T>& items) {
        return items[static_cast<size_t>(_random.Next(static_cast<int32_t>(items.size())))];
    }
    Coordinate AnyCell() { return {_random.Next(Size), _random.Next(Size)}; }

    void AddGrounds() {
        for (int i = 0; i < Size * Size; ++i) {
            if (!Happens(10))
                Insert("ground", {i % Size, i / Size}, Happens(8));
        }
    }

    void Add(const std::string& name) {
        TileObject& object = Insert(name, AnyCell(), Happens(2));
        object.SetStartDirection(static_cast<Direction>(1 + _random.Next(4)));
        object.speed = _random.Next(4);
        if (Happens(3))
            object.startFeatureMask = _random.Next(16);
        if (Happens(2)) {
            object.rotationalMovement.emplace();
            object.rotationalMovement->speed = 1 + _random.Next(3);
        }
    }

    TileObject& Insert(const std::string& name, Coordinate cell, bool moves) {
        const TileObjectPtr object = LocalBuilderItemManager::GetTileObject(name);
        object->id = "object" + std::to_string(_objects.size());
        object->startCoordinate = cell;
        if (moves) {
            const int way = _random.Next(5) - 2;
            object->positionalMovement.emplace(Happens(2) ? Coordinate(way, 0) : Coordinate(0, way));
            object->positionalMovement->speed = 1 + _random.Next(3);
        }
        _definition.Insert(object);
        _objects.push_back(object);
        return *object;
    }

    void LinkSwitches() {
        for (const TileObjectPtr& object : _objects) {
            if (object->IsObstacleType(ObstacleType::Lever) || object->IsObstacleType(ObstacleType::Plate))
                _definition.SetLinkedObjectIds(object, {Any(_objects)->id, Any(_objects)->id});
        }
    }

    Random _random;
    LevelDefinition _definition{Coordinate(Size, Size)};
    std::vector<TileObjectPtr> _objects;
};

int32_t Play(LevelGame& game, const std::shared_ptr<Level>& level, int32_t seed) {
    if (const auto failure = game.Load(level, {.randomSeed = seed}))
        ADD_FAILURE() << failure->message;
    Random player(seed);
    for (int i = 0; i < Ticks; ++i) {
        if (player.Next(6) == 0)
            game.Move(static_cast<Direction>(1 + player.Next(4)));
        game.Tick();
    }
    return game.StateHash();
}

TEST(RandomLevels, EndAlikeFromColdAndFromWarmPools) {
    ASSERT_FALSE(LocalBuilderItemManager::LoadShipped());
    const char* count = std::getenv("WARREN_RANDOM_LEVELS");
    for (int32_t seed = 1; seed <= (count ? std::atoi(count) : 20) && !HasFailure(); ++seed) {
        SCOPED_TRACE("level " + std::to_string(seed));
        const std::shared_ptr<Level> level = RandomLevel(seed).Make();
        LevelGame game;
        const int32_t cold = Play(game, level, seed);
        EXPECT_EQ(Play(game, level, seed), cold);
    }
}

} // namespace
} // namespace warren
