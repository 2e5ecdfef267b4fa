// Plays random levels with random moves. Some of them are played again, both after a reset and after loading them anew,
// and must end in the same state. The others only have to survive their first ticks.
//
// To play other levels:
//
//     WARREN_RANDOM_LEVELS=1001-2000 build/sanitize/tests/simulation_tests --gtest_filter='RandomLevels.Live*'
//
// A failure names the level. If the program crashes, the last level in the output is the cause.

#include "engine/Console.h"
#include "engine/Reproducible.h"
#include "level/Level.h"
#include "level/LevelDefinition.h"
#include "level/LocalBuilderItemManager.h"
#include "play/LevelGame.h"

#include <gtest/gtest.h>

#include <cstdio>
#include <cstdlib>

namespace warren {
namespace {

// Cells along each side of the square field, so a level has 9 * 9 = 81 cells.
constexpr int Size = 9;
// Objects placed besides the grounds and the rabbit. Nothing keeps them off one another's cells.
constexpr int Objects = 30;

// Draws a level from the single generator _random. Each choice takes the next number, so the order
// of the calls is part of the result: one more or one fewer draw changes everything that is drawn
// after it.
class RandomLevel {
public:
    explicit RandomLevel(int32_t seed) : _random(seed) {
        // Grounds, rabbit and objects all go through Insert, which collects them in _objects.
        // Links and contents come last because they go over that list and, for links, pick from
        // it, so it must be complete by then.
        AddGrounds();
        Add("rabbit");
        const std::vector<std::string> names = LocalBuilderItemManager::EntityNames();
        for (int i = 0; i < Objects; ++i)
            Add(Any(names));
        LinkSwitches();
        FillContainers(names);
    }

    // The theme is drawn here and not in the constructor, so a second call would go on in the
    // sequence and could give another theme.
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
    // Braces evaluate from left to right, so x is drawn before y.
    Coordinate AnyCell() { return {_random.Next(Size), _random.Next(Size)}; }

    void AddGrounds() {
        for (int i = 0; i < Size * Size; ++i) {
            // One cell in ten stays a hole on average, and one ground in eight moves. The index
            // runs row by row: i = 13 gives column 13 % 9 = 4 and row 13 / 9 = 1.
            if (!Happens(10))
                Insert("ground", {i % Size, i / Size}, Happens(8));
        }
    }

    void Add(const std::string& name) {
        TileObject& object = Insert(name, AnyCell(), Happens(2));
        // Next(4) gives 0 to 3, so this chooses one of the directions 1 to 4 and leaves out the
        // value 0.
        object.SetStartDirection(static_cast<Direction>(1 + _random.Next(4)));
        object.speed = _random.Next(4);
        // Any combination of the lowest four bits, from 0 to 15.
        if (Happens(3))
            object.startFeatureMask = _random.Next(16);
        if (Happens(2)) {
            object.rotationalMovement.emplace();
            object.rotationalMovement->speed = 1 + _random.Next(3);
        }
    }

    // Returns a reference so that Add can set more fields after the insertion. The entry in
    // _objects keeps the object alive.
    TileObject& Insert(const std::string& name, Coordinate cell, bool moves) {
        const TileObjectPtr object = LocalBuilderItemManager::GetTileObject(name);
        // The id is the number of objects so far: "object0", "object1" and so on. It is unique
        // because each call appends exactly one object below.
        object->id = "object" + std::to_string(_objects.size());
        object->startCoordinate = cell;
        if (moves) {
            // From -2 to 2 cells along one axis. 0 is possible too, so the game also meets
            // movements that lead nowhere.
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
            // Both targets are drawn from all objects, so they may be equal, be grounds, or be the
            // switch itself.
            if (object->IsObstacleType(ObstacleType::Lever) || object->IsObstacleType(ObstacleType::Plate))
                _definition.SetLinkedObjectIds(object, {Any(_objects)->id, Any(_objects)->id});
        }
    }

    // Puts a random object into about half of the crates, even objects that the builder wouldn't allow there.
    void FillContainers(const std::vector<std::string>& names) {
        for (const TileObjectPtr& object : _objects) {
            if (object->IsObstacleType(ObstacleType::Crate) && Happens(2)) {
                _definition.SetContainedObject(
                    object, ContainedTileObject{.id = object->id + "-in", .name = Any(names), .startFeatureMask = {}});
            }
        }
    }

    Random _random;
    LevelDefinition _definition{Coordinate(Size, Size)};
    std::vector<TileObjectPtr> _objects;
};

// Makes a move before about one tick in six. The generator is created anew in each call, so equal
// seeds give equal moves, which is what lets the tests compare the returned hashes.
int32_t PlayOn(LevelGame& game, int32_t seed, int ticks) {
    Random player(seed);
    for (int i = 0; i < ticks; ++i) {
        if (player.Next(6) == 0)
            game.Move(static_cast<Direction>(1 + player.Next(4)));
        game.Tick();
    }
    return game.StateHash();
}

// A failed load is reported, but doesn't stop the call. The loops over the seeds end after it
// because they check HasFailure().
int32_t Play(LevelGame& game, const std::shared_ptr<Level>& level, int32_t seed, int ticks) {
    if (const auto failure = game.Load(level, {.randomSeed = seed}))
        ADD_FAILURE() << failure->message;
    return PlayOn(game, seed, ticks);
}

// Holds the range of seeds to play. Both ends are included, so the default is 20 levels.
struct RandomLevels : testing::Test {
    int32_t first = 1;
    int32_t last = 20;

    void SetUp() override {
        // Must come before the first RandomLevel, which takes its names and objects from
        // LocalBuilderItemManager.
        ASSERT_FALSE(LocalBuilderItemManager::LoadShipped());
        // sscanf returns how many numbers it has read: "1001-2000" gives 2, while "1001" gives 1
        // and fails.
        if (const char* range = std::getenv("WARREN_RANDOM_LEVELS"))
            ASSERT_EQ(std::sscanf(range, "%d-%d", &first, &last), 2)
                << "WARREN_RANDOM_LEVELS must have the form FIRST-LAST";
    }
};

TEST_F(RandomLevels, EndInTheSameStateWithReusedEntities) {
    constexpr int Ticks = 400;
    for (int32_t seed = first; seed <= last && !HasFailure(); ++seed) {
        SCOPED_TRACE("level " + std::to_string(seed));
        const std::shared_ptr<Level> level = RandomLevel(seed).Make();
        Scene scene;
        LevelGame game{scene};
        // Scene and game are new for each seed, so this round has nothing to reuse. Its hash is
        // the measure for the two rounds that follow in the same game.
        const int32_t cold = Play(game, level, seed, Ticks);
        // Needs the same seed as the load, or the round could differ for that reason alone.
        game.Manager().ResetEnvironment({.randomSeed = seed});
        EXPECT_EQ(PlayOn(game, seed, Ticks), cold) << "the round must be the same after a reset";
        EXPECT_EQ(Play(game, level, seed, Ticks), cold);
    }
}

// Plays the levels one after the other in the same game, as a player would.
TEST_F(RandomLevels, LiveThroughTheirFirstTicks) {
    constexpr int Ticks = 60;
    Scene scene;
    LevelGame game{scene};
    for (int32_t seed = first; seed <= last && !HasFailure(); ++seed) {
        // Written before the level is even built, so that a crash while building it is also
        // attributed to the right seed.
        Console::Write(Console::Severity::Info, "level " + std::to_string(seed));
        Play(game, RandomLevel(seed).Make(), seed, Ticks);
    }
}

} // namespace
} // namespace warren
