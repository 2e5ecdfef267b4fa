/*
 * Runs a community level from loading to the choice of what comes next. LoadLevel prepares the
 * builder's banner, the aids and the stage. A skip submits the level data and asks the navigator
 * for another level. A win submits the visit, claims drops, shows rewards if there are some and
 * then the win modal. The modal's choices live in _choices, outside the modal, because opening the
 * menu dismisses it and closing the menu builds a new one. LeaveWinModal submits these choices
 * before the player moves on.
 */
#include "app/community/CommunityPlayScene.h"

#include "app/gameplay/NeedAHintNotificationPanel.h"
#include "app/gameplay/PlayAids.h"
#include "app/modals/forfeit/ForfeitRewardModal.h"
#include "app/modals/rewards/RewardModal.h"
#include "backend/records/Kingdom.h"
#include "backend/records/UserAppSession.h"
#include "backend/records/UserData.h"
#include "core/BehaviourExtensions.h"
#include "engine/RecordJson.h"
#include "level/LevelDefinition.h"
#include "presentation/LevelView.h"
#include "presentation/background/Daylight.h"
#include "shell/App.h"
#include "shell/LevelNavigator.h"
#include "shell/PlatformServices.h"
#include "shell/Toast.h"
#include "shell/links/Invitation.h"
#include "shell/menu/ZBPageData.h"
#include "ui/SparedWhenLow.h"
#include "ui/keys/IKeyListener.h"
#include "ui/keys/KeyListenerLayer.h"

#include <utility>

namespace warren {

namespace {

constexpr float RoomForBanner = 64;

} // namespace

void CommunityPlayScene::OnCreate() {
    ZBPGameplayScene::OnCreate();
    _builderBanner = &GetCanvas().Make<BuilderBanner>("builder_banner");
    ArrangeAround(false);
    // Any other modal puts the banner and the menu button back below the modals. The comparison
    // works because _winModal is set before the win modal is displayed.
    Modals().onModalWillDisplay.AddForever([this](const Modal& modal) { ArrangeAround(_winModal.Get() == &modal); });
    _builderBanner->PeekInto(Hud());
    _builderBanner->onRabbitPressed.AddForever([this] {
        if (_winModal)
            _builderBanner->DisplayProfile(); // not ToggleInfo(), because the banner must stay beside the win modal
        else
            ToggleInfo();
    });
    _builderBanner->onUsernamePressed.AddForever([this] { _builderBanner->DisplayProfile(); });
    _builderBanner->onSwiped.AddForever([this] {
        if (!_winModal)
            _builderBanner->Dismiss(); // the player wants to play
    });
    _drops = &Owner().AddComponent<LevelDropClaims>();
    NavBar()->AllowSkip();
    NavBar()->skipButton->onClick.AddForever([this] { SkipButtonPressed(); });
    NavBar()->linkButton->onClick.AddForever([this] { CopyLink(); });
    NavBar()->onToggleInfo.AddForever([this] { ToggleInfo(); });
}

std::string CommunityPlayScene::LobbyRealmId() const {
    return CommunityRealmId;
}

bool CommunityPlayScene::LoadLevel(const PlayLevelResponse& response) {
    // If the owner's text can't be read as a user, the banner isn't configured, but loading goes
    // on.
    if (const auto builder = FromJson<ZiduzezoUser>(response.level.owner.text))
        _builderBanner->Configure(*builder);
    NavBar()->linkButton->Owner().SetActive(Invitation::IsPossibleTo(response.level));
    // Picks the time of day by the level's hash, so that consecutive levels look different.
    const auto hash = static_cast<uint32_t>(response.level.definitionHash);
    // The cast to unsigned keeps the index from being negative. A hash of -1 becomes 4294967295,
    // which in a table of 4 would give index 3.
    Play().Stage().GetView().daylight = &Daylights[hash % Daylights.size()];
    const bool isPlayable = ZBPGameplayScene::LoadLevel(response);
    // Only the portal depends on a playable level. The rest is set up either way, and the caller
    // learns the outcome from the return value.
    if (isPlayable)
        Play().Stage().OpenPortal();
    Teach(RoomForBanner);
    _aids = &OfferAids();
    MarkQuestTargets();
    // Added before the first Display, so that this display dismisses the hint panel too.
    _builderBanner->onDisplay.AddForever([this] { GetScene().Find<NeedAHintNotificationPanel>(true)->Dismiss(); });
    _builderBanner->Display(); // only here, so that it doesn't appear again when the level restarts
    return isPlayable;
}

void CommunityPlayScene::OnRoundStart() {
    ZBPGameplayScene::OnRoundStart();
    _builderBanner->Dismiss();
}

// The banner's state decides for both, so the level's name follows it even if the two were out of
// step.
void CommunityPlayScene::ToggleInfo() {
    if (_builderBanner->IsHiddenOrHiding()) {
        _builderBanner->Display();
        DisplayLevelName();
    } else {
        _builderBanner->Dismiss();
        DismissLevelName();
    }
}

void CommunityPlayScene::CopyLink() const {
    Invitation::CopyLevelLink(GetLevel()->sharingToken, *NavBar()->linkButton);
}

// A round that has ended can't be skipped any more. If the level contains an object named
// "reward", the player must confirm first, as skipping forfeits it.
void CommunityPlayScene::SkipButtonPressed() {
    if (Manager().gameState->HasEnded())
        return;
    if (Manager().Environment().Definition().TileObjectWithName("reward"))
        DisplayForfeitRewardModal();
    else
        Play().EndRound(EndResult::Skip);
}

void CommunityPlayScene::DisplayForfeitRewardModal() {
    auto& modal = Modals().Create<ForfeitRewardModal>("ForfeitRewardModal");
    // The hint starts only in the callback of DismissModal, not while the modal is still in front.
    const auto useHint = [this] { Modals().DismissModal([this] { _aids->HintButtonPressed(); }); };
    // Offers no hint while one is playing, because the button would end that hint.
    const bool canUseHint = NavBar()->hintButton->IsInteractable() && !Manager().hintModule.IsActive();
    modal.Configure(canUseHint ? useHint : std::function<void()>(), [this] {
        Modals().DismissModal();
        Play().EndRound(EndResult::Skip);
    });
    Modals().DisplayModal(modal);
}

void CommunityPlayScene::OnRoundSkipped() {
    ZBPGameplayScene::OnRoundSkipped();
    GoOn(LeaveSkippedLevel());
}

// Level data is submitted, with retries, before the next level is requested. If there is no next
// level, the current one restarts, so that the player isn't left in a round that has ended.
Routine CommunityPlayScene::LeaveSkippedLevel() {
    co_await UntilItWorks([this] { return LevelData().SubmitUserLevelDataUpdates(); });
    const auto next = co_await AppOf(*this).Navigator().PlayCommunityLevel(levelFilter);
    if (!next.success)
        OnRoundRestarted();
}

void CommunityPlayScene::OnRoundWon() {
    ZBPGameplayScene::OnRoundWon();
    ShowNavBar(false);
    Manager().slowTimeModule.EndSlowTime();
    GoOn(CelebrateWin());
}

// The order matters: the visit is submitted before the drops are claimed, and both before a modal
// appears. The loop holds the modal back while the player has the menu open.
Routine CommunityPlayScene::CelebrateWin() {
    co_await CelebrationDelay;
    co_await UntilItWorks([this] { return SubmitVisit(); });
    co_await _drops->Claim(*this);
    while (IsPulloutMenuDisplayed())
        co_await NextFrame();
    if (_drops->rewards.empty())
        DisplayWinLevelModal();
    else
        DisplayRewards();
}

void CommunityPlayScene::DisplayRewards() {
    auto& modal = Modals().Create<RewardModal>("RewardModal");
    modal.Configure(_drops->rewards, [this] { StartRoutine(EndWin()); });
    Modals().DisplayModal(modal);
}

// Waits until the menu is closed, because the player may equip the reward there first.
Routine CommunityPlayScene::EndWin() {
    // Lets one frame pass before the first check, so that a menu opened while the reward modal
    // closes is noticed.
    do
        co_await NextFrame();
    while (IsPulloutMenuDisplayed());
    DisplayWinLevelModal();
}

// Also called to bring the modal back after the menu interrupted it. It therefore builds a new
// modal each time and restores the choices made so far.
void CommunityPlayScene::DisplayWinLevelModal() {
    constexpr int32_t SessionsBeforeRating = 3;
    if (ZBPUserAppData::Current().sessionCount >= SessionsBeforeRating)
        PlatformServices::DisplayRateApp();
    // Yields an empty function if there is no page. The lambda keeps `event` as a string_view, so
    // callers must pass text that outlives the modal, such as the literals below.
    const auto openPage = [this](std::string_view event, const PulloutPageData* page) -> std::function<void()> {
        if (!page)
            return {};
        return [this, event, page] {
            UserAppSession::AddButtonPressEvent(event);
            DisplayPulloutMenu(page);
        };
    };
    auto& modal = Modals().Create<WinLevelModal>("WinLevelModal");
    modal.Configure(
        *GetLevel(), LevelData().userLevelData,
        {.next =
             [this] {
                 UserAppSession::AddButtonPressEvent("WIN_MENU_NEXT");
                 StartRoutine(
                     LeaveWinModal([this] { (void)AppOf(*this).Navigator().PlayCommunityLevel(levelFilter); }));
             },
         .restart = [this] { StartRoutine(LeaveWinModal([this] { ResetGameplayFromModal(); })); },
         .kingdom = [this] { StartRoutine(LeaveWinModal([this] { StartRoutine(OpenKingdomLobby()); })); },
         .upgrades = openPage("WIN_MENU_UPGRADES", ZBPageData::BuilderUpgradesPageData()),
         .market = openPage("WIN_MENU_MARKET", ZBPageData::ItemsPageData()),
         .copyLink = Invitation::IsPossibleTo(*GetLevel()) ? [this] { CopyLink(); } : std::function<void()>()});
    // Cleared here, or the next closing of the menu would open the win modal once more.
    _isWinModalInterrupted = false;
    if (_choices)
        modal.SetChoices(*_choices);
    modal.onChoice.AddForever([this, &modal] { _choices = modal.CurrentChoices(); });
    // Closing the modal leads to the menu, and OnPulloutMenuDismissed then brings the modal back.
    modal.onCloseButtonPressed.AddForever([this] { DisplayPulloutMenu(); });
    // Must be set before DisplayModal, because the listener in OnCreate compares the displayed
    // modal with it.
    _winModal = &modal;
    Modals().DisplayModal(modal);
    _builderBanner->Display();
}

// Arranges the builder's banner and the menu button. While the win modal is shown, both lie above it and can be used.
// Otherwise both lie below all modals, and the banner stands above the level's name.
void CommunityPlayScene::ArrangeAround(bool isWinModalShown) {
    constexpr float OverEdge = 12;
    constexpr float OverName = 76;
    // The menu button is moved after the banner and takes the last place. With 6 children, the
    // banner goes to 5, then the button goes to 5 and the banner slips to 4.
    const size_t last = GetCanvas().Owner().Children().size() - 1;
    _builderBanner->Owner().SetSiblingIndex(isWinModalShown ? last : 1);
    MenuButton().Owner().SetSiblingIndex(isWinModalShown ? last : 2);
    Place& place = _builderBanner->GetComponent<Element>()->EditPlace();
    // Lets the arrow keys move from the win modal to "Follow". During play, the banner gets no keys.
    KeyListenerExtensions::SetKeyListenerLayerRecursive(*_builderBanner, isWinModalShown ? KeyListenerLayer::Modal : 0,
                                                        KeyListenerLayer::Modal);
    // On a low canvas the banner moves to the top beside the win modal, with a margin of 12.
    // Otherwise it stays at the bottom, with a margin of 12 beside the win modal and 76 during
    // play.
    const bool isAboveRabbit = isWinModalShown && SparedWhenLow::IsLow(GetCanvas());
    place.y = isAboveRabbit ? AlignY::Top : AlignY::Bottom;
    place.margin.top = isAboveRabbit ? OverEdge : 0;
    place.margin.bottom = isWinModalShown ? OverEdge : OverName;
}

// Runs `goOn` after the choices have been submitted, or at once if there are none. Insufficient
// funds stop it and keep _choices for another try. Other failures are shown, but the choices are
// dropped and the player still moves on.
Routine CommunityPlayScene::LeaveWinModal(std::function<void()> goOn) {
    std::optional<RequestFailureInfo> failure;
    if (_choices) {
        // Lives until the end of this block, so the activity view covers just the submission.
        const ActivityView::Guard busy = AppOf(*this).DisplayActivityView();
        failure = co_await LevelData().SubmitWinLevelModalData(*_choices);
    }
    // The win modal stays open if there is no next level. It must not accept a second tip then.
    const std::optional<UserLevelData>& data = LevelData().userLevelData;
    if (_winModal && data)
        _winModal->SetHasTipped(data->builderTip.has_value());
    if (failure)
        Toast::DisplayFailure(*failure);
    if (failure && failure->Is(RequestError::Code::InsufficientFunds))
        co_return; // stays here, because the player may choose a smaller tip
    _choices.reset();
    goOn();
}

Routine CommunityPlayScene::OpenKingdomLobby() {
    UserAppSession::AddButtonPressEvent("ENTER_KINGDOM", {{"location", "WinLevelModal"}});
    const auto lobby = co_await AppOf(*this).Navigator().PlayKingdomLobby();
    if (lobby.failure)
        Toast::DisplayFailure(*lobby.failure);
}

void CommunityPlayScene::ResetGameplayFromModal() {
    // Needed here because the listener in OnCreate hears only of modals that appear, not of those
    // that are dismissed.
    ArrangeAround(false);
    Modals().DismissModal();
    OnRoundRestarted();
}

void CommunityPlayScene::OnPulloutMenuWillDisplay() {
    ZBPGameplayScene::OnPulloutMenuWillDisplay();
    // Only a win modal that is in front counts as interrupted; the flag makes
    // OnPulloutMenuDismissed show it again.
    if (_winModal && Modals().DisplayedModal() == _winModal.Get()) {
        _isWinModalInterrupted = true;
        ArrangeAround(false);
        Modals().DismissModal();
    }
    // The exchange is false only the first time. The call is put off to an update because the menu
    // is only about to appear, and ShowSourceOfLevels does nothing until it is displayed.
    if (!std::exchange(_hasDisplayedPullout, true))
        BehaviourExtensions::OnUpdate(*this, [this] { ShowSourceOfLevels(); });
}

// When the menu opens for the first time, shows the page that the levels came from, unless the player has chosen
// another page.
void CommunityPlayScene::ShowSourceOfLevels() {
    PulloutMenu& menu = Menu();
    if (!IsPulloutMenuDisplayed() || menu.CurrentPageData() != menu.initialPageData)
        return;
    if (levelFilter == "builder")
        _builderBanner->DisplayProfile();
    else if (levelFilter == "notifications")
        menu.LoadPageData(ZBPageData::NotificationsPageData());
}

void CommunityPlayScene::OnPulloutMenuDismissed() {
    ZBPGameplayScene::OnPulloutMenuDismissed();
    if (_isWinModalInterrupted)
        DisplayWinLevelModal();
}

void CommunityPlayScene::RestartButtonPressed() {
    // Ignored while the win modal exists; restarting from there goes through LeaveWinModal, which
    // submits the choices first.
    if (!_winModal)
        ZBPGameplayScene::RestartButtonPressed();
}

// Stores the choices made in the win modal, even if the player quits the game.
void CommunityPlayScene::OnDestroy() {
    // LeaveWinModal resets _choices when it moves on, so what remains here hasn't been handled by
    // it yet.
    if (_choices)
        LevelData().KeepWinLevelModalData(*_choices);
    ZBPGameplayScene::OnDestroy();
}

} // namespace warren
