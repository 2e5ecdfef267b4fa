/*
 * Carries a kingdom level from loading to the start of the next one. LoadLevel() prepares the
 * progress, the light, the HUD and the skip button. A win or a skip then ends in LeaveLevel(),
 * which hands out the level's drops, offers the pack's reward after its last level, and loads what
 * follows or shows the modal for the finished kingdom. KingdomContext is shared by these steps: it
 * holds the progress records and the order of levels, packs and realms. Stay() is the way back
 * when the player closes that modal or a choice made there fails.
 */
#include "app/gameplay/KingdomPlayScene.h"

#include "app/gameplay/PlayAids.h"
#include "app/gameplay/SkipForAd.h"
#include "app/modals/account/CreateAccountOffer.h"
#include "app/modals/rewards/RewardModal.h"
#include "app/modals/win/KingdomCompleteModal.h"
#include "backend/kingdom/KingdomContext.h"
#include "backend/kingdom/RemoteLevelPackManager.h"
#include "core/TransformExtensions.h"
#include "presentation/LevelView.h"
#include "presentation/background/Daylight.h"
#include "presentation/messages/LevelMessages.h"
#include "shell/App.h"
#include "shell/BuilderNavigator.h"
#include "shell/LevelNavigator.h"
#include "shell/Toast.h"
#include "shell/ads/AdProviders.h"
#include "shell/loading/SceneTransitioner.h"
#include "shell/menu/ZBPageData.h"
#include "ui/Button.h"
#include "ui/ButtonExtensions.h"
#include "ui/Label.h"

#include <algorithm>
#include <memory>
#include <utility>

namespace warren {

namespace {

// Gives the position counted from 0. A null pack is allowed, so callers can pass the result of
// Find() unchecked.
std::optional<size_t> PlaceIn(const LevelPackIndex* pack, std::string_view levelId) {
    if (!pack)
        return std::nullopt;
    const auto level = std::ranges::find(pack->levels, levelId);
    return level == pack->levels.end() ? std::nullopt : std::optional<size_t>(level - pack->levels.begin());
}

std::optional<size_t> PlaceInFirstPack(std::string_view levelId) {
    const KingdomContext& context = KingdomContext::Instance();
    return PlaceIn(context.levelPackIndexById.Find(context.GetFirstKingdomLevelPackId()), levelId);
}

// The light for a level. From the first to the last level of a pack, it changes from one morning to the next. Null if
// the level is in no pack.
const Daylight* DaylightOf(std::string_view levelId) {
    const KingdomContext& context = KingdomContext::Instance();
    const LevelPackIndex* pack = context.levelPackIndexById.Find(context.GetLevelPackIdForLevelId(levelId));
    const std::optional<size_t> place = PlaceIn(pack, levelId);
    // Multiplies before dividing, since place / size alone would be 0 in integers. With 20 levels
    // and 8 lights, the places 0, 10 and 19 give the lights 0, 4 and 7. The place is below the
    // number of levels, so the index stays in range.
    return place ? &Daylights[*place * Daylights.size() / pack->levels.size()] : nullptr;
}

} // namespace

void KingdomPlayScene::OnCreate() {
    ZBPGameplayScene::OnCreate();
    Menu().initialPageData = ZBPageData::PlayPageData();
    _drops = &Owner().AddComponent<LevelDropClaims>();
}

bool KingdomPlayScene::LoadLevel(const PlayLevelResponse& response) {
    KingdomContext& context = KingdomContext::Instance();
    // Must come before levelProgress is read. The gem is silver if the level was already complete
    // before this visit.
    context.UpdateLevelProgress(response.level.id);
    Play().Stage().GetView().isGemSilver = ProgressStateExtensions::IsComplete(context.levelProgress->progressState);
    Play().Stage().GetView().daylight = DaylightOf(response.level.id);
    const bool isPlayable = ZBPGameplayScene::LoadLevel(response);
    if (context.lastRealmIdUnlockedThisSession == context.RealmId())
        context.lastRealmIdUnlockedThisSession.clear();
    // The HUD template must contain "pack_progress", because the result of the search is used
    // without a check.
    _packProgress = &TransformExtensions::FindRecursive(Hud(), "pack_progress")->AddComponent<KingdomProgressDisplay>();
    _packProgress->Owner().SetSiblingIndex(0); // behind the labels of the buttons
    if (context.levelPackProgress)
        _packProgress->Show(*context.levelPackProgress, response.level.id);
    Teach();
    MarkQuestTargets();
    OfferSkip();
    ReportMissingBackend();
    // The rabbit enters through a portal, except in the first level, where its journey begins.
    if (isPlayable && response.level.id != context.GetFirstKingdomLevelId())
        Play().Stage().OpenPortal();
    if (!isPlayable) {
        // The HUD and the view are useless without a playable level.
        Hud().SetActive(false);
        Play().Stage().GetView().Owner().SetActive(false);
        // Leaves an unplayable level by the same route as a finished one, but without MarkLevel(),
        // so its progress stays as it was.
        GoOn(LeaveLevel(0));
    }
    return isPlayable;
}

// Lets the player skip the level after a video. A level that was won or skipped before needs no video.
void KingdomPlayScene::OfferSkip() {
    PlayAids& aids = OfferAids();
    aids.onSkipOffered.AddForever([this](Modal& offer) { SkipForAd::Offer(offer, *this); });
    const std::optional<UserLevelData>& data = LevelData().userLevelData;
    // Without user data this is false, but the button then stays hidden, because the condition for
    // AllowSkip() also asks for the data.
    const bool isNew = data && !data->IsDone();
    NavBar()->skipButton->onClick.AddForever(
        [this, &aids, isNew] { isNew ? aids.SkipButtonPressed() : Play().EndRound(EndResult::Skip); });
    // For a new level, the button appears only if a video is ready at this moment. A level that is
    // already done needs none.
    if (data && (!isNew || AppOf(*this).Ads().kingdomLevelSkipVideoProvider.HasAdReady()))
        NavBar()->AllowSkip();
}

// Tells the player once that the backend can't be reached. In that case the level ships with the game, and its record
// has the same id as the level.
void KingdomPlayScene::ReportMissingBackend() const {
    const std::optional<UserLevelData>& data = LevelData().userLevelData;
    const bool isShipped = data && data->id == LevelId();
    // The exchange stands first so that the flag is updated for each level. If it came after
    // isShipped, a level from the backend wouldn't reset it. For the sequence shipped, shipped,
    // backend, shipped, the message appears at the first and the fourth level.
    if (!std::exchange(KingdomContext::Instance().isPlayedWithoutBackend, isShipped) && isShipped)
        Toast::DisplayError("Errors/NO_INTERNET");
}

void KingdomPlayScene::OnEnvironmentSpawnComplete() {
    ZBPGameplayScene::OnEnvironmentSpawnComplete();
    // Offers the account only if no other modal is open, so that the two don't overlap.
    if (ShouldDisplayCreateAccountModal() && !ModalDisplayer::AnyModalDisplayed(GetScene()))
        CreateAccountOffer::DisplayOnce(*this);
    const LevelEntity* exit = Manager().Environment().EntityWithName("portal_ground");
    if (exit && LevelId() == KingdomContext::Instance().GetFirstKingdomLevelId())
        Messages().DisplayPermanentMessage(*exit, "NEXT_LEVEL", true, LevelMessages::Gold);
    // Starts only one flash, because two at the same time would restore the wrong colours.
    if (ShouldFlashSlowTimeButton() && !_flashing.IsRunning())
        _flashing = StartRoutine(ButtonExtensions::FlashGold(Ref<Control>(NavBar()->slowTimeButton.Get()), false));
}

bool KingdomPlayScene::ShouldDisplayCreateAccountModal() const {
    constexpr size_t EleventhLevel = 10;
    // Places count from 0, so 10 is the eleventh level. A level outside the first pack has no
    // place, which never equals a number.
    return PlaceInFirstPack(LevelId()) == EleventhLevel && CreateAccountOffer::IsDue();
}

bool KingdomPlayScene::ShouldFlashSlowTimeButton() const {
    constexpr size_t FourthLevel = 3;
    const std::optional<UserLevelData>& data = LevelData().userLevelData;
    // The button flashes only while the player's record of this level holds no use of slow time.
    return PlaceInFirstPack(LevelId()) == FourthLevel && data && data->slowTimeUsedAt.empty();
}

void KingdomPlayScene::OnRoundWon() {
    ZBPGameplayScene::OnRoundWon();
    ShowNavBar(false);
    Manager().slowTimeModule.EndSlowTime();
    if (const LevelEntity* exit = Manager().Environment().EntityWithName("portal_ground"))
        Messages().RemovePermanentMessageDisplay(*exit); // hides the exit's sign, because the rabbit stands there
    // Gold counts as complete only if every piece was found in this round.
    const bool hasAllGold = Manager().gameState->goldIndexesFound.size() == ZBPGameState::GoldCount;
    MarkLevel(hasAllGold ? ProgressState::GoldCompleted : ProgressState::Completed);
    (void)LevelData().SubmitUserLevelDataUpdates(); // sends the changes before the menu can request the progress
    GoOn(LeaveLevel(CelebrationDelay));
}

void KingdomPlayScene::OnRoundSkipped() {
    ZBPGameplayScene::OnRoundSkipped();
    // A skip only fills in missing progress, so a level that was completed with gold keeps that
    // state.
    if (KingdomContext::Instance().levelProgress->progressState == ProgressState::None)
        MarkLevel(ProgressState::Completed);
    GoOn(LeaveLevel(0));
}

void KingdomPlayScene::MarkLevel(ProgressState state) {
    KingdomContext& context = KingdomContext::Instance();
    // Writes both the context's current record and the one found by id, so that readers of either
    // see the new state.
    context.levelProgress->progressState = state;
    // Finds the record again, because the menu may have reloaded the progress.
    context.GetLevelProgress(LevelId())->progressState = state;
    _packProgress->CelebrateLevel(LevelId());
}

Routine KingdomPlayScene::LeaveLevel(Seconds celebration) {
    const KingdomContext& context = KingdomContext::Instance();
    co_await celebration;
    if (!co_await SubmitVisit()) { // no error; otherwise the reward stays in the level for another visit
        co_await _drops->Claim(*this);
        if (!_drops->rewards.empty())
            co_await OfferRewards(_drops->rewards, "Items/Pickup/REWARD");
    }

    const std::string packId = context.GetLevelPackIdForLevelId(LevelId());
    // A level outside any pack has an empty pack id and skips this reward.
    if (!packId.empty() && context.GetLastLevelIdInPack(packId) == LevelId()) {
        // Fetches the pack again, because whether its reward can be claimed depends on the level
        // just finished. The record is used without a null check below, so the routine must not go
        // on before the fetch has worked. The id is captured by value for repeated attempts.
        co_await UntilItWorks([this, packId] { return FetchPackProgress(packId); });
        if (const auto pack = context.GetLevelPackProgress(packId); pack->HasClaimableReward())
            co_await OfferRewards(pack->rewards, "Modal/LEVEL_PACK_COMPLETED");
    }

    const std::string realmId = context.GetRealmIdForLevelPackId(packId);
    // Both conditions are needed. If the levels run out while another kingdom realm follows, the
    // routine goes on, and LoadNextLevel() picks a community level.
    if (context.GetLevelIdAfter(LevelId()).empty() && context.GetRealmIdAfter(realmId) == CommunityRealmId) {
        DisplayKingdomCompleteModal();
        co_return;
    }
    Play().CloseCurtain();
    // Waits until the curtain hides the level and no other transition runs, before the navigator
    // replaces the scene.
    while (!Play().IsCurtainClosed() || AppOf(*this).Transitioner().IsTransitioning())
        co_await NextFrame();
    co_await UntilItWorks([this] { return LoadNextLevel(); });
}

Routine KingdomPlayScene::OfferRewards(std::vector<InventoryRewards::Reward> rewards, std::string_view headerTerm) {
    // The modal waits until the pullout menu is closed, so that it doesn't open over the menu.
    while (IsPulloutMenuDisplayed())
        co_await NextFrame();
    // Shared with the modal's callback, which may outlive this routine's own variables.
    const auto isTaken = std::make_shared<bool>(false);
    auto& modal = Modals().Create<RewardModal>("RewardModal");
    modal.Configure(rewards, [isTaken] { *isTaken = true; });
    const KingdomContext& context = KingdomContext::Instance();
    modal.HeaderText().SetTerm(headerTerm);
    // The name is looked up by a function whenever the text asks for it. The pack id is copied, so
    // it stays valid after this routine ends.
    modal.HeaderText().SetParam("PACK", [&context, pack = context.GetLevelPackIdForLevelId(LevelId())] {
        return context.GetDisplayNameForLevelPackId(pack);
    });
    Modals().DisplayModal(modal);
    // The Ref becomes null when the modal is destroyed, so the wait also ends if the modal goes
    // away without the reward being taken.
    const Ref<Modal> shown = &modal;
    while ((shown && !*isTaken) || IsPulloutMenuDisplayed())
        co_await NextFrame();
}

Task<std::optional<BlockingError>> KingdomPlayScene::FetchPackProgress(std::string packId) {
    // Held until the coroutine ends, so the activity view stays up during the request, whether it
    // succeeds or fails.
    const ActivityView::Guard busy = AppOf(*this).DisplayActivityView();
    const auto result =
        co_await AppOf(*this).Client<RemoteLevelPackManager>().GetKingdomLevelPackProgress(packId, this);
    co_return result.success ? std::nullopt : std::optional(BlockingError::Of(result.failure));
}

// Loads a level of another player if the kingdom has no next level.
Task<std::optional<BlockingError>> KingdomPlayScene::LoadNextLevel() {
    const std::string next = KingdomContext::Instance().GetLevelIdAfter(LevelId());
    LevelNavigator& navigator = AppOf(*this).Navigator();
    std::optional<RequestFailureInfo> failure;
    if (next.empty())
        failure = (co_await navigator.PlayCommunityLevel("recommended")).failure;
    else
        failure = (co_await navigator.PlayKingdomLevel(next)).failure;
    co_return failure ? std::optional(BlockingError::Of(failure)) : std::nullopt;
}

void KingdomPlayScene::DisplayKingdomCompleteModal() {
    auto& modal = Modals().Create<KingdomCompleteModal>("KingdomCompleteModal");
    modal.onCloseButtonPressed.AddForever([this] { Stay(); });
    // Both onward choices dismiss the modal first and start their routine from its callback, while
    // closing goes straight to Stay().
    modal.onActionButtonPressed.AddForever(
        [this] { Modals().DismissModal([this] { StartRoutine(PlayCommunityLevel()); }); });
    modal.onCreateLevelPressed.AddForever([this] { Modals().DismissModal([this] { StartRoutine(CreateLevel()); }); });
    Modals().DisplayModal(modal);
}

Routine KingdomPlayScene::PlayCommunityLevel() {
    // There is no second attempt here: the modal is already gone, so a failure returns the player
    // to this level.
    if (!(co_await AppOf(*this).Navigator().PlayCommunityLevel("recommended")).success)
        Stay();
}

Routine KingdomPlayScene::CreateLevel() {
    if (!co_await AppOf(*this).Builder()->CreateLevel())
        Stay();
}

// Restarts the level, or opens the lobby if the level can't be played.
void KingdomPlayScene::Stay() {
    if (!Manager().gameState) {
        (void)AppOf(*this).Navigator().PlayKingdomLobby();
        return;
    }
    BeginAgain();
    // The curtain may already be closed by the failed attempt to leave. It opens only after the
    // restart, so the player sees the fresh level.
    if (Play().IsCurtainClosed())
        Play().Reveal();
}

} // namespace warren
