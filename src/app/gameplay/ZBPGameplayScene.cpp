/*
 * Adds the HUD, the player's record and the session to GameplayScene. OnCreate creates the two
 * modules that LoadLevel then begins, so it has to run first. Each environment that is set up
 * starts a round that can be counted once; CountRound passes its result to the record and its
 * replays to the session. There are two ways to send them: SubmitVisit waits for the backend and
 * can report an error, while Leave, called from OnDestroy, ends an open round as quit and sends
 * without waiting.
 */
#include "app/gameplay/ZBPGameplayScene.h"

#include "app/gameplay/GameplayTutorial.h"
#include "app/gameplay/InventoryHUDCanvas.h"
#include "app/gameplay/LevelQuests.h"
#include "app/gameplay/NeedAHintNotificationPanel.h"
#include "app/gameplay/PlayAids.h"
#include "app/modals/quests/RewardWaitsBadge.h"
#include "backend/ResponseTimeout.h"
#include "backend/kingdom/KingdomContext.h"
#include "backend/kingdom/UnsentPlays.h"
#include "backend/records/User.h"
#include "backend/records/UserAppSession.h"
#include "backend/records/UserData.h"
#include "core/Device.h"
#include "core/Logger.h"
#include "core/TransformExtensions.h"
#include "engine/ListenWhileAlive.h"
#include "shell/App.h"
#include "shell/LevelNavigator.h"
#include "shell/modals/SystemModals.h"
#include "shell/session/LevelLoadMarker.h"
#include "simulation/CollisionSystem.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/entities/ground/CharacterComponent.h"
#include "ui/ButtonExtensions.h"
#include "ui/Canvas.h"
#include "ui/Child.h"
#include "ui/DelegateButton.h"
#include "ui/Label.h"

#include <utility>

namespace warren {

namespace {

FoundItems FoundBefore(const std::optional<UserLevelData>& data) {
    if (!data)
        return {};
    // The record holds the masks as signed numbers. The casts keep their bits, so that an item in
    // the highest bit isn't lost.
    return {static_cast<uint32_t>(data->goldFoundMask), static_cast<uint32_t>(data->gemFoundMask)};
}

class RestartButton final : public DelegateButton<ZBPGameplayScene> {
    void NotifyDelegate(ZBPGameplayScene& scene) override { scene.RestartButtonPressed(); }
};

} // namespace

void ZBPGameplayScene::OnCreate() {
    GameplayScene::OnCreate();
    _levelData = &Owner().AddComponent<UserLevelDataModule>();
    _session = &Owner().AddComponent<PlaySession>();
    // Counts the round as soon as it is decided. A round that is left before that is counted by
    // Leave.
    Manager().onRoundDecided.AddForever([this] { CountRound(); });
    LevelEnvironment& environment = Manager().Environment();
    environment.collisionSystem->onWillPickUpItem.AddForever(
        [this, &environment](const ItemComponent&, const CharacterComponent& finder) {
            // Only the player's own rabbit matters, and only before the round is active; what
            // others pick up, or what is found during play, changes nothing here.
            if (finder.entity == environment.localPlayer && !Manager().gameState->isRoundActive)
                OnRoundStart(); // hides the level's name
        });
    CreateHud();
    _equipped = ListenWhileAlive(*this, UserData::OnEquippedRabbitUpdated(), [this](const Item&) { DressRabbit(); });
    UserAppSession::AddViewEvent("GAMEPLAY_SCENE");
}

void ZBPGameplayScene::CreateHud() {
    _hud = &GetCanvas().Make(HudTemplate());
    _hud->SetSiblingIndex(0);
    // Each part is looked up by name and may be missing from the template. The members then stay
    // null, which is why the methods for the banner and ShowNavBar check them first.
    if (SceneObject* banner = TransformExtensions::FindRecursive(*_hud, "level_name"))
        _levelNameBanner = banner->GetComponent<DisplayPanel>();
    if (SceneObject* carried = TransformExtensions::FindRecursive(*_hud, "carried_items"))
        carried->AddComponent<InventoryHUDCanvas>().Watch(Play());
    if (SceneObject* bar = TransformExtensions::FindRecursive(*_hud, "nav_bar")) {
        _navBar = &bar->AddComponent<GameplaySceneNavBarKeyListener>();
        if (_navBar->restartButton)
            _navBar->restartButton->Owner().AddComponent<RestartButton>();
        if (_navBar->realmButton) {
            _navBar->realmButton->onClick.AddForever([this] { RealmButtonPressed(); });
            _navBar->realmButton->Owner().AddComponent<RewardWaitsBadge>(); // shows that a reward waits in the lobby
        }
    }
}

void ZBPGameplayScene::ShowNavBar(bool isShown) const {
    if (!_navBar)
        return;
    Element& bar = *_navBar->GetComponent<Element>();
    // Transparency alone would leave the buttons working, so the bar also stops taking touches
    // while it is hidden.
    bar.isTouchable = isShown;
    bar.tint.a = isShown ? 1 : 0;
}

// Needs a loaded level and a nav bar with its hint and slow-time buttons, as none of them is
// checked. Call it once for each scene: each call adds another PlayAids and further click
// handlers, and one press would then act several times.
PlayAids& ZBPGameplayScene::OfferAids() {
    PlayAids& aids = Owner().AddComponent<PlayAids>();
    aids.Help(*this);
    _navBar->hintButton->SetInteractable(GetLevel()->hasHint);
    _navBar->hintButton->onClick.AddForever([&aids] { aids.HintButtonPressed(); });
    aids.onHintLost.AddForever([this] { _navBar->hintButton->SetInteractable(false); });
    _navBar->slowTimeButton->onClick.AddForever([&aids] { aids.SlowTimeButtonPressed(); });
    // Colours the button by what the module reports instead of by the press, so it is also right
    // when slow time changes for another reason.
    _slowTime = Manager().slowTimeModule.onChanged.Add([this](bool isSlow) {
        ButtonExtensions::MakeButton(*_navBar->slowTimeButton, isSlow ? ButtonColor::Green : ButtonColor::Butter);
    });
    GetCanvas().Make<NeedAHintNotificationPanel>("need_a_hint", _hud.Get()).Watch(*this, aids, *_navBar->hintButton);
    return aids;
}

void ZBPGameplayScene::Teach(float coveredBelow) {
    if (!Manager().gameState) // the level can't be played
        return;
    auto& tutorial = GetCanvas().Make<GameplayTutorial>("gameplay_tutorial", _hud.Get());
    // Added to the margin that the panel already has, so that it keeps its own distance above
    // whatever covers the bottom.
    tutorial.GetComponent<Element>()->EditPlace().margin.bottom += coveredBelow;
    tutorial.Teach(Play());
}

void ZBPGameplayScene::MarkQuestTargets() {
    // Without a login there is no LevelQuests component, which in turn makes WinRewards::Take end
    // at once.
    if (!User::IsLoggedIn())
        return;
    // The session gets the same component, so it has to be added before the session is sent.
    _session->quests = &Owner().AddComponent<LevelQuests>();
    _session->quests->Watch(Manager());
}

std::string ZBPGameplayScene::LobbyRealmId() const {
    return KingdomContext::Instance().RealmId();
}

LevelView::Outfit ZBPGameplayScene::RabbitsOutfit() const {
    return LevelPlay::OutfitOf(UserData::Current().equippedRabbit);
}

void ZBPGameplayScene::RealmButtonPressed() {
    // Once the round has ended, the button does nothing.
    if (!Manager().gameState->HasEnded())
        (void)AppOf(*this).Navigator().PlayRealmLobby(LobbyRealmId());
}

std::string ZBPGameplayScene::Title() const {
    return KingdomContext::Instance().GetDisplayNameForLevel(LevelId(), NameByAuthor());
}

void ZBPGameplayScene::NameLevel() {
    // Hands over a function instead of a finished text, so that the label can ask for the title
    // itself.
    if (_levelNameBanner)
        Child<Label>(*_levelNameBanner, "text").SetText([this] { return Title(); });
}

// Hides the level's name, which would stick out beside the menu.
void ZBPGameplayScene::OnPulloutMenuWillDisplay() {
    GameplayScene::OnPulloutMenuWillDisplay();
    DismissLevelName();
}

// Shows the rabbit that the player may have equipped in the menu.
void ZBPGameplayScene::OnPulloutMenuDismissed() {
    GameplayScene::OnPulloutMenuDismissed();
    DressRabbit();
    const ZBPGameState* state = Manager().gameState.get();
    // The name returns only if the round has neither begun nor ended. Without a game state the
    // level couldn't be played, and there is nothing to name.
    if (state && !state->isRoundActive && !state->HasEnded())
        DisplayLevelName();
}

void ZBPGameplayScene::DressRabbit() {
    Play().SetOutfit(RabbitsOutfit());
}

void ZBPGameplayScene::OnDestroy() {
    // Has to come before the base class cleans up, because it still reads the manager and the
    // modules.
    Leave();
    GameplayScene::OnDestroy();
}

bool ZBPGameplayScene::LoadLevel(const PlayLevelResponse& response) {
    LogInfo(*this, "LoadLevel: " + response.level.id);
    // The marker is removed below whether or not loading reports a failure. One that is still
    // there later means that loading never got to its end.
    LevelLoadMarker::Set(response.level.id);
    Manager().userId = User::Current().id;
    _session->Begin();
    // Has to come before the masks are read below: Begin adds the changes that haven't been sent
    // yet, and without them items found in such a round would count as not found.
    _levelData->Begin(response.level.id, response.userLevelData);
    DressRabbit();
    const auto failure =
        GameplayScene::LoadLevel(std::make_shared<Level>(response.level), FoundBefore(_levelData->userLevelData));
    if (failure)
        LogError(*this, "Level " + response.level.id + " can't be played: " + failure->message);
    LevelLoadMarker::Remove();
    return !failure;
}

void ZBPGameplayScene::OnEnvironmentSetUpComplete() {
    GameplayScene::OnEnvironmentSetUpComplete();
    // Without this reset, CountRound would take every later round in this scene for one that is
    // already counted.
    _isRoundCounted = false;
    ShowNavBar(true);
    // The text has to be set first, because DisplayLevelName shows nothing while it is empty.
    NameLevel();
    DisplayLevelName();
}

void ZBPGameplayScene::DisplayLevelName() {
    if (!_levelNameBanner || Child<Label>(*_levelNameBanner, "text").Shown().empty())
        return;
    // Placed anew each time it is shown, as the screen may have been turned since.
    PlaceBesideLevel(*_levelNameBanner->GetComponent<Element>());
    _levelNameBanner->Display();
}

void ZBPGameplayScene::PlaceBesideLevel(Element& banner) const {
    constexpr float FromEdge = 12;
    const bool isWide = !Device::IsPortrait(GetCanvas().GetScreen());
    Place& place = banner.EditPlace();
    // On a wide screen the banner goes to the left with a margin of 12, on an upright one to the
    // centre with none. Both values are set in either case, so that nothing remains from the other
    // orientation.
    place.x = isWide ? AlignX::Left : AlignX::Center;
    place.margin.left = isWide ? FromEdge : 0;
}

void ZBPGameplayScene::DismissLevelName() {
    if (_levelNameBanner)
        _levelNameBanner->Dismiss();
}

void ZBPGameplayScene::OnRoundStart() {
    GameplayScene::OnRoundStart();
    DismissLevelName();
}

Routine ZBPGameplayScene::UntilItWorks(SystemModals::Attempt attempt) {
    return AppOf(*this).Modals().UntilItWorks(std::move(attempt), [this] {
        _wayOn.Stop();
        Stay();
    });
}

void ZBPGameplayScene::OnRoundRestarted() {
    // A round that was won has just added its finds to the record, so the masks are handed over
    // again, before the base class goes on with the restart.
    Play().SetFound(FoundBefore(_levelData->userLevelData));
    GameplayScene::OnRoundRestarted();
}

void ZBPGameplayScene::BeginHint(const Replay& solution) {
    // As with a restart, the play has to know the latest finds before the hint begins.
    Play().SetFound(FoundBefore(_levelData->userLevelData));
    GameplayScene::BeginHint(solution);
}

void ZBPGameplayScene::CountRound() {
    // The flag is set and tested in one step. A decided round is counted by the event, and the
    // call from Leave then returns here, so its plays and time aren't added twice.
    if (std::exchange(_isRoundCounted, true))
        return;
    const ZBPGameState& state = *Manager().gameState;
    _levelData->OnRoundEnded(state.roundResult, state);
    _session->Keep(*GetLevel(), Manager().replayModule.sessionReplays);
}

// Fails if the backend doesn't respond soon. The data is stored on disk and sent later.
Task<std::optional<BlockingError>> ZBPGameplayScene::SubmitVisit() {
    // The scene may be closed during the wait. This reference tells, and the members are left
    // alone in that case.
    const Ref<ZBPGameplayScene> self = this;
    auto& unsent = AppOf(*this).Client<UnsentPlays>();
    const auto error =
        co_await WithFallback(unsent, LevelData().SubmitUserLevelDataUpdates(), [] { return BlockingError::Of({}); });
    if (error || !self) // a closed scene has already sent its session
        co_return error;
    // Reached only when the record has arrived, so after an error the replays are still there for
    // another attempt.
    Manager().replayModule.sessionReplays.clear();
    (void)co_await WithFallback(unsent, _session->Send(),
                                [] { return std::optional(std::optional<RequestFailureInfo>()); });
    // The outcome of sending the session is ignored: only the level record can hold the player
    // back.
    co_return std::nullopt;
}

// Ends the round when the player leaves. Uses only the recorded results, because the level may already be partly
// destroyed.
void ZBPGameplayScene::Leave() {
    // Without a game state no level was ever playable, so there is no round to count and nothing
    // to send.
    if (!Manager().gameState)
        return;
    // The round first gets a result and then its recording is closed, because CountRound reads
    // both. A round that has already ended keeps its result.
    if (!Manager().gameState->HasEnded())
        Manager().gameState->End(EndResult::Quit);
    if (Manager().replayModule.GetState() == ReplayModule::ReplayState::Recording)
        Manager().replayModule.OnRoundEnd();
    // Does nothing if the round was counted when it was decided. Both sends below start without
    // being awaited, as the scene is about to go.
    CountRound();
    (void)_levelData->SubmitUserLevelDataUpdates();
    (void)_session->Send();
}

} // namespace warren
