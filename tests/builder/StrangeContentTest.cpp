// The catalogue and levels may come from an untrusted server. The game must play and build with any
// content, or refuse it, but never crash.
//
//     WARREN_STRANGE_CONTENT=1-5000 build/sanitize/tests/builder_tests --gtest_filter='StrangeContent.*'
//
// tries other content. After a crash, the last line of the log has its number.

#include "Chance.h"
#include "RandomHands.h"

#include "backend/records/ReferenceData.h"
#include "builder/BuilderManager.h"
#include "engine/Console.h"
#include "engine/RecordFile.h"
#include "engine/Resources.h"
#include "level/LocalBuilderItemManager.h"
#include "play/LevelGame.h"
#include "simulation/entities/EntityComponentTypes.h"
#include "simulation/entities/EntityTemplates.h"

#include <gtest/gtest.h>
#include <nlohmann/json.hpp>

#include <cstdio>
#include <cstdlib>

namespace warren {
namespace {

using Json = nlohmann::ordered_json;

// Changes random parts of a record, but keeps most types, because otherwise the record is refused as a whole.
class Forger {
public:
    explicit Forger(Random& random) : _chance(random) {}

    // The changes build on each other, so a later one can hit a part that an earlier one replaced.
    // A few attempts change nothing, for example when a boolean meets a part of another type.
    std::string Change(const std::string& text, int times) {
        Json whole = Json::parse(text);
        for (int i = 0; i < times; ++i) {
            // This must be a copy. The two parts may lie within each other, and a reference into
            // `whole` could be destroyed by the assignment below.
            const Json other = AnyPart(whole);
            Json& part = AnyPart(whole);
            // The check for empty comes first, since an empty part has no index to choose from.
            if (part.is_structured() && !part.empty() && _chance.Happens(2))
                part.erase(std::next(part.begin(), _chance.Between(0, static_cast<int>(part.size()) - 1)));
            else if (part.type() == other.type())
                part = other;
            else if (part.is_number())
                part = _chance.Any(std::vector{-1, 0, 1, 2, 3, 4, 5, 36, 1'000'000'000});
            else if (part.is_string())
                part = _chance.Any(std::vector{"", "ground", "rabbit", "saw", "nothing"});
        }
        return whole.dump();
    }

private:
    // Walks down from the root and picks a random child at each level, until it stops by chance or
    // reaches a plain value or an empty part. It never stops by chance at the root, so the whole
    // record is rarely replaced.
    Json& AnyPart(Json& whole) {
        Json* part = &whole;
        while (part->is_structured() && !part->empty() && (part == &whole || !_chance.Happens(6)))
            part = &*std::next(part->begin(), _chance.Between(0, static_cast<int>(part->size()) - 1));
        return *part;
    }

    Chance _chance;
};

struct StrangeContent : testing::Test {
    int32_t first = 1;
    int32_t last = 60;
    std::string catalogue;
    std::vector<Level> levels;

    void SetUp() override {
        // A range such as 1-5000 replaces the default of 60 seeds. Both numbers are needed,
        // otherwise the setup fails.
        if (const char* range = std::getenv("WARREN_STRANGE_CONTENT"))
            ASSERT_EQ(std::sscanf(range, "%d-%d", &first, &last), 2)
                << "WARREN_STRANGE_CONTENT must have the form FIRST-LAST";
        ASSERT_FALSE(Resources::Read("catalogue.json", catalogue));
        for (const std::string& name : Resources::List("levels", ".json"))
            levels.push_back(std::move(*ReadRecord<Level>(*Resources::PathOf(name))));
    }
    // The catalogue is shared by the whole process, so the forged one has to be replaced before
    // other tests run.
    void TearDown() override { ASSERT_FALSE(LocalBuilderItemManager::LoadShipped()); }

    // Adds all kinds that have a template to the catalogue, with random properties.
    static void AddOthers(Random& random) {
        // The templates supply names only. Kinds that the catalogue already has keep their entry,
        // because items are added only if they're missing.
        ObjectTemplates templates(EntityComponentTypes());
        ASSERT_FALSE(ReadEntityTemplates(templates));
        for (const std::string& name : templates.Names()) {
            BuilderItem item;
            item.id = item.name = name;
            item.type = static_cast<TileObjectType>(random.Next(6));
            item.subType = random.Next(60);
            item.elementalType = static_cast<ElementalType>(random.Next(6));
            item.materialType = static_cast<MaterialType>(random.Next(8));
            item.layer = static_cast<TileLayer>(random.Next(6));
            LocalBuilderItemManager::AddBuilderItemIfMissing(item);
        }
    }

    static void Play(LevelGame& game, const std::shared_ptr<Level>& level, Random& random) {
        // Refusing the level is a valid result, so this is no failure.
        if (game.Load(level, {.randomSeed = 1}))
            return;
        for (int i = 0; i < 150; ++i) {
            // Adding 1 leaves out the direction with the value 0.
            game.Move(static_cast<Direction>(1 + random.Next(4)));
            game.Tick();
        }
    }

    // Reads the definition again from the level. The caller must have checked that it can be
    // loaded, because the result is used without a check.
    static void Build(LevelGame& game, const std::shared_ptr<Level>& level, Random& random) {
        BuilderContext context(level, std::move(*level->LoadLevelDefinition()));
        BuilderManager manager(context, game, 1);
        manager.BuildEntities();
        const std::vector<std::string> names = LocalBuilderItemManager::EntityNames();
        std::vector<std::string> diary;
        RandomHands hands(manager, random, names, diary);
        for (int i = 0; i < 150; ++i)
            hands.DoSomething();
        hands.Rest();
        // Goes all the way back, so each operation that the hands did is also tried in reverse.
        while (manager.CanUndo())
            manager.Undo();
    }
};

TEST_F(StrangeContent, RandomContentNeverCrashesTheGame) {
    int readable = 0;
    for (int32_t seed = first; seed <= last; ++seed) {
        Console::Write(Console::Severity::Info, "content " + std::to_string(seed));
        // This one source drives the forger, the added kinds and the hands. An extra random call
        // anywhere changes everything that follows for the same number.
        Random random(seed);
        Chance chance(random);
        Forger forger(random);
        // If the forged catalogue can't be read, the current one stays and the round continues
        // with it.
        if (const auto data = FromJson<ReferenceData>(forger.Change(catalogue, chance.Between(1, 30)))) {
            LocalBuilderItemManager::CacheBuilderGroupByName(data->builderGroupByName);
            LocalBuilderItemManager::CacheBuilderItemByName(data->builderItemByName);
        }
        AddOthers(random);
        // A copy, so that the forged definition doesn't get into `levels`, which later seeds
        // choose from.
        const auto level = std::make_shared<Level>(chance.Any(levels));
        level->jsonDefinition = forger.Change(level->jsonDefinition, chance.Between(0, 10));
        if (!level->LoadLevelDefinition())
            continue;
        ++readable;
        Scene scene;
        LevelGame game(scene);
        Play(game, level, random);
        Build(game, level, random);
    }
    // Makes sure that the forger doesn't spoil too much, or the test would hardly play anything.
    // For seeds 1 to 60, 59 / 4 is 14, so at least 15 levels must be readable.
    EXPECT_GT(readable, (last - first) / 4);
}

TEST_F(StrangeContent, APlayerThatCannotWalkIsIgnored) {
    ASSERT_FALSE(LocalBuilderItemManager::LoadShipped());
    // An item that claims to be the player's rabbit, but with the name of a building, which can't
    // walk.
    BuilderItem house;
    house.id = house.name = "building";
    house.type = TileObjectType::Special;
    house.subType = static_cast<int32_t>(SpecialType::Rabbit);
    house.layer = TileLayer::Middle;
    LocalBuilderItemManager::AddBuilderItemIfMissing(house);
    const auto level = std::make_shared<Level>(levels.front());
    std::string& json = level->jsonDefinition;
    const std::string rabbit = R"("name":"rabbit")";
    // Without a match, replace would get an invalid position and throw. Only the first rabbit is
    // replaced.
    ASSERT_NE(json.find(rabbit), json.npos);
    json.replace(json.find(rabbit), rabbit.size(), R"("name":"building")");
    Scene scene;
    LevelGame game(scene);
    Random random(1);
    Play(game, level, random);
    // Play returns early if the level is refused. Over 100 ticks show that the round really ran
    // without a player.
    EXPECT_GT(game.Environment().gameplayTick, 100);
    EXPECT_FALSE(game.Environment().localPlayer);
}

} // namespace
} // namespace warren
