// Every shipped level contains a recorded round that proves that all of its gold and its exit can be reached.

#include "engine/Console.h"
#include "engine/RecordFile.h"
#include "engine/Resources.h"
#include "level/LevelDefinition.h"
#include "level/LevelDrawing.h"
#include "level/LocalBuilderItemManager.h"
#include "play/LevelGame.h"

#include <gtest/gtest.h>

namespace warren {
namespace {

// Pieces of gold that each shipped level must contain.
constexpr size_t GoldCount = 3;

// Loads a level together with its own replay and plays it to the end. A failed assertion leaves
// only this function, so the caller goes on with the next level.
void ExpectProvenLevel(LevelGame& game, const std::string& name) {
    Result<Level> read = ReadRecord<Level>(*Resources::PathOf(name));
    ASSERT_TRUE(read) << read.Error();
    const auto level = std::make_shared<Level>(std::move(*read));
    ASSERT_TRUE(level->IsValidated()) << "the level must have been won since its last change";
    ASSERT_TRUE(level->validation->replay);
    const Replay* replay = level->validation->replay->GetReplay();
    ASSERT_TRUE(replay);

    ASSERT_FALSE(game.Load(level, {.replay = replay}));
    const ZBPGameState& state = *game.Manager().gameState;
    // Checked first, so that finding GoldCount pieces below really means finding all of them.
    ASSERT_EQ(state.levelDefinition->GoldObjectIds().size(), GoldCount);
    // With a last tick of 200 the loop still runs the tick that begins at 200, and gives up at 201
    // if the round hasn't ended by then.
    while (!state.HasEnded() && game.Environment().gameplayTick <= replay->LastGameplayTick())
        game.Tick();
    EXPECT_EQ(state.roundResult.endResult, EndResult::Win);
    EXPECT_EQ(state.goldIndexesFoundThisRound.size(), GoldCount);
}

TEST(ShippedLevels, AreWonWithAllGoldByTheirRecordedRounds) {
    Scene scene;
    LevelGame game{scene};
    ReplayModule& module = game.Manager().replayModule;
    module.checksStates = true;
    // Registered once, as the same game plays all levels.
    module.onFail.AddForever([](const std::string& message) { ADD_FAILURE() << message; });
    // Any line above or below Info fails the test, so a level that loads with a mere warning is
    // noticed too.
    const Subscription lines = Console::OnLine().Add([](Console::Severity severity, std::string_view line) {
        EXPECT_EQ(severity, Console::Severity::Info) << line;
    });

    const std::vector<std::string> names = Resources::List("levels", ".json");
    // Without this, a missing folder would let the test pass without playing anything.
    EXPECT_FALSE(names.empty());
    for (const std::string& name : names) {
        SCOPED_TRACE(name);
        ExpectProvenLevel(game, name);
    }
}

// If this fails after a change to a drawing, create the file of the level anew with the tool `solve`.
TEST(ShippedLevels, MatchTheirDrawings) {
    ASSERT_FALSE(LocalBuilderItemManager::LoadShipped());
    for (const std::string& name : Resources::List("levels/drawings", ".json")) {
        SCOPED_TRACE(name);
        const auto drawing = ReadLevelFile(*Resources::PathOf(name));
        ASSERT_TRUE(drawing) << drawing.Error();
        // Takes the part after the last slash: "levels/drawings/a.json" leads to "levels/a.json".
        const auto level = ReadRecord<Level>(*Resources::PathOf("levels/" + name.substr(name.rfind('/') + 1)));
        ASSERT_TRUE(level) << level.Error();
        EXPECT_EQ(level->definitionHash, drawing->definitionHash);
    }
}

} // namespace
} // namespace warren
