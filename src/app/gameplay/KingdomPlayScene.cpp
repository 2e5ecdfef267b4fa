#include "app/gameplay/KingdomPlayScene.h"

#include "app/App.h"
#include "app/gameplay/GameplayTutorial.h"
#include "app/modals/OutOfPlays.h"
#include "app/modals/rewards/RewardModal.h"
#include "backend/kingdom/KingdomContext.h"
#include "core/TransformExtensions.h"
#include "ui/Label.h"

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
    co_await OfferPackReward(next);
    if (Play().IsCurtainClosed())
        app.Transitioner().GetTransitionScreen().SetAlpha(1); // it looks the same
    app.TransitionToKingdomPlayScene(*std::exchange(_next, std::nullopt));
}

// Without an answer it waits among the player's notifications.
Routine KingdomPlayScene::OfferPackReward(std::string nextLevelId) {
    const KingdomContext& context = KingdomContext::Instance();
    const std::string pack = context.GetLevelPackIdForLevelId(LevelId());
    if (pack.empty() || pack == context.GetLevelPackIdForLevelId(nextLevelId))
        co_return;
    const auto answer = co_await App::Instance()->GetServer().levelPackManager.GetKingdomLevelPackProgress(pack, this);
    if (!answer.success || !answer.success->responseObject.levelPackProgress.HasClaimableReward())
        co_return;
    auto& modal = Modals().Create<RewardModal>("RewardModal");
    modal.Configure(answer.success->responseObject.levelPackProgress.rewards, [this] { _isRewardTaken = true; });
    modal.HeaderText().SetTerm("Modal/LEVEL_PACK_COMPLETED");
    Modals().DisplayModal(modal);
    const Ref<Modal> shown = &modal;
    while (shown && !_isRewardTaken)
        co_await NextFrame();
}

Task<std::optional<Trouble>> KingdomPlayScene::FetchLevel(std::string levelId) {
    const Ref<KingdomPlayScene> self = this;
    auto result = co_await OutOfPlays::Ask<PlayLevelResponse>(
        [self, levelId] { return App::Instance()->GetServer().levelManager.PlayKingdomLevel(levelId, self.Get()); });
    if (self && result.success)
        _next = std::move(result.success->responseObject);
    co_return result.success ? std::nullopt : std::optional(Trouble::Of(result.failure));
}

} // namespace warren
