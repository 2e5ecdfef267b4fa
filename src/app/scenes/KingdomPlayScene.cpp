/*
 * Plays kingdom levels one after the other in a single scene. OnCreate builds the LevelPlay and
 * hooks up its two events, so it has to run before LoadLevel. A win starts PlayNextLevel, which
 * lets FetchLevel put the following level into _next, waits for _isWinSeen and then calls
 * LoadLevel again.
 */
#include "app/scenes/KingdomPlayScene.h"

#include "app/App.h"
#include "backend/kingdom/KingdomContext.h"
#include "core/Logger.h"

#include <utility>

namespace warren {

void KingdomPlayScene::OnCreate() {
    PulloutMenuScene::OnCreate();
    App& app = *App::Instance();
    _play = std::make_unique<LevelPlay>(app.GetProgram(), &app.GetInterface());
    _play->onRoundEnded.AddForever([this](const RoundResult& result) { OnRoundEnded(result); });
    _play->onWinSeen.AddForever([this] { _isWinSeen = true; });
}

void KingdomPlayScene::LoadLevel(const PlayLevelResponse& response) {
    const auto level = std::make_shared<Level>(response.level);
    FoundItems found;
    if (response.userLevelData)
        found = {static_cast<uint32_t>(response.userLevelData->goldFoundMask),
                 static_cast<uint32_t>(response.userLevelData->gemFoundMask)};
    const auto failure = _play->Begin(level, found);
    // Kept even when Begin failed, because PlayNextLevel finds the successor by this id.
    _level = level;
    KingdomContext::Instance().UpdateLevelProgress(level->id);
    if (failure) {
        LogError(*this, "Level " + level->id + " can't be played and is left out: " + failure->message);
        // PlayNextLevel waits for this flag, and a level that couldn't begin has no win to be
        // seen.
        _isWinSeen = true;
        StartRoutine(PlayNextLevel());
    }
}

void KingdomPlayScene::OnRoundEnded(const RoundResult& result) {
    if (result.endResult != EndResult::Win)
        return;
    KingdomContext& context = KingdomContext::Instance();
    const bool hasAllGold = _play->Game().Manager().gameState->goldIndexesFound.size() == ZBPGameState::GoldCount;
    context.levelProgress->progressState = hasAllGold ? ProgressState::GoldCompleted : ProgressState::Completed;

    StartRoutine(PlayNextLevel());
}

// After the last level the way begins again.
Routine KingdomPlayScene::PlayNextLevel() {
    const KingdomContext& context = KingdomContext::Instance();
    std::string next = context.GetLevelIdAfter(_level->id);
    if (next.empty())
        next = context.GetFirstKingdomLevelId();
    co_await App::Instance()->Modals().UntilItWorks([this, next] { return FetchLevel(next); });
    while (!_isWinSeen)
        co_await NextFrame();
    // Cleared before LoadLevel, which sets it again for a level that can't be played. In the
    // reverse order the next PlayNextLevel would wait on.
    _isWinSeen = false;
    LoadLevel(*std::exchange(_next, std::nullopt));
    _play->Reveal();
}

Task<std::optional<Trouble>> KingdomPlayScene::FetchLevel(std::string levelId) {
    // Checked after the wait, since the scene may be gone when the answer comes.
    const Ref<KingdomPlayScene> self = this;
    auto result = co_await App::Instance()->GetServer().levelManager.PlayKingdomLevel(std::move(levelId), this);
    if (self && result.success)
        _next = std::move(result.success->responseObject);
    co_return result.success ? std::nullopt : std::optional(Trouble::Of(result.failure));
}

} // namespace warren
