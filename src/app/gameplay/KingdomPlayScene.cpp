#include "app/gameplay/KingdomPlayScene.h"

#include "app/App.h"
#include "app/gameplay/GameplayTutorial.h"
#include "backend/kingdom/KingdomContext.h"
#include "core/TransformExtensions.h"

#include <utility>

namespace warren {

void KingdomPlayScene::OnCreate() {
    ZBPGameplayScene::OnCreate();
    Play().onWinSeen.AddForever([this] { _isWinSeen = true; });
}

bool KingdomPlayScene::LoadLevel(const PlayLevelResponse& response) {
    const bool isPlayable = ZBPGameplayScene::LoadLevel(response);
    KingdomContext::Instance().UpdateLevelProgress(response.level.id);
    _packProgress = &TransformExtensions::FindRecursive(Hud(), "pack_progress")->AddComponent<KingdomProgressDisplay>();
    GetCanvas().Make<GameplayTutorial>("gameplay_tutorial", &Hud()).Teach(Play().Game());
    if (!isPlayable) {
        _isWinSeen = true;
        StartRoutine(PlayNextLevel());
    }
    return isPlayable;
}

void KingdomPlayScene::OnRoundWon() {
    ZBPGameplayScene::OnRoundWon();
    const bool hasAllGold = Manager().gameState->goldIndexesFound.size() == ZBPGameState::GoldCount;
    KingdomContext::Instance().levelProgress->progressState =
        hasAllGold ? ProgressState::GoldCompleted : ProgressState::Completed;
    _packProgress->CelebrateLevel(LevelId());
    StartRoutine(PlayNextLevel());
}

void KingdomPlayScene::OnRoundSkipped() {
    ZBPGameplayScene::OnRoundSkipped();
    KingdomContext::Instance().levelProgress->progressState = ProgressState::Completed;
    _isWinSeen = true;
    StartRoutine(PlayNextLevel());
}

// After the last level the way begins again.
Routine KingdomPlayScene::PlayNextLevel() {
    App& app = *App::Instance();
    const KingdomContext& context = KingdomContext::Instance();
    std::string next = context.GetLevelIdAfter(LevelId());
    if (next.empty())
        next = context.GetFirstKingdomLevelId();
    co_await app.Modals().UntilItWorks([this] { return LevelData().SubmitUserLevelDataUpdates(); });
    co_await app.Modals().UntilItWorks([this, next] { return FetchLevel(next); });
    while (!_isWinSeen || app.Transitioner().IsTransitioning())
        co_await NextFrame();
    if (Play().IsCurtainClosed())
        app.Transitioner().GetTransitionScreen().SetAlpha(1); // it looks the same
    app.TransitionToKingdomPlayScene(*std::exchange(_next, std::nullopt));
}

Task<std::optional<Trouble>> KingdomPlayScene::FetchLevel(std::string levelId) {
    const Ref<KingdomPlayScene> self = this;
    auto result = co_await App::Instance()->GetServer().levelManager.PlayKingdomLevel(std::move(levelId), this);
    if (self && result.success)
        _next = std::move(result.success->responseObject);
    co_return result.success ? std::nullopt : std::optional(Trouble::Of(result.failure));
}

} // namespace warren
