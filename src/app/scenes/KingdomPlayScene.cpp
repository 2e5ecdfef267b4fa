#include "app/scenes/KingdomPlayScene.h"

#include "app/App.h"
#include "app/menu/PulloutMenuScene.h"
#include "backend/kingdom/KingdomContext.h"
#include "core/Logger.h"

#include <utility>

namespace warren {

void KingdomPlayScene::OnCreate() {
    App& app = *App::Instance();
    _play = std::make_unique<LevelPlay>(app.GetProgram(), &app.GetInterface());
    _play->onRoundEnded.AddForever([this](const RoundResult& result) { OnRoundEnded(result); });
    _play->onWinSeen.AddForever([this] { _isWinSeen = true; });
    auto& menu = Owner().AddComponent<PulloutMenuScene>();
    menu.onPulloutWillDisplay.AddForever([this] { _play->SetPaused(true); });
    menu.onPulloutDismissed.AddForever([this] { _play->SetPaused(false); });
    _reveal = app.Transitioner().onWillReveal.Add([this](const std::string&) { _play->Reveal(); });
}

void KingdomPlayScene::LoadLevel(const PlayLevelResponse& response) {
    const auto level = std::make_shared<Level>(response.level);
    FoundItems found;
    if (response.userLevelData)
        found = {static_cast<uint32_t>(response.userLevelData->goldFoundMask),
                 static_cast<uint32_t>(response.userLevelData->gemFoundMask)};
    if (const auto failure = _play->Begin(level, found))
        LogError(*this, "Level " + level->id + " can't be played: " + failure->message);
    _level = level;
    KingdomContext::Instance().UpdateLevelProgress(level->id);
}

void KingdomPlayScene::OnRoundEnded(const RoundResult& result) {
    if (result.endResult != EndResult::Win)
        return;
    KingdomContext& context = KingdomContext::Instance();
    const bool hasAllGold = _play->Game().Manager().gameState->goldIndexesFound.size() == ZBPGameState::GoldCount;
    context.levelProgress->progressState = hasAllGold ? ProgressState::GoldCompleted : ProgressState::Completed;

    // After the last level the way begins again.
    std::string next = context.GetLevelIdAfter(_level->id);
    if (next.empty())
        next = context.GetFirstKingdomLevelId();
    StartRoutine(PlayNextLevel(std::move(next)));
}

Routine KingdomPlayScene::PlayNextLevel(std::string levelId) {
    co_await App::Instance()->Modals().UntilItWorks([this, levelId] { return FetchLevel(levelId); });
    while (!_isWinSeen)
        co_await NextFrame();
    _isWinSeen = false;
    LoadLevel(*std::exchange(_next, std::nullopt));
    _play->Reveal();
}

Task<std::optional<Trouble>> KingdomPlayScene::FetchLevel(std::string levelId) {
    const Ref<KingdomPlayScene> self = this;
    auto result = co_await App::Instance()->GetServer().levelManager.PlayKingdomLevel(std::move(levelId), this);
    if (self && result.success)
        _next = std::move(result.success->responseObject);
    co_return result.success ? std::nullopt : std::optional(Trouble::Of(result.failure));
}

} // namespace warren
