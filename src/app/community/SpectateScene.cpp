/*
 * Plays back recorded rounds in a level that the viewer can't control, and moves on by itself.
 * Watch chooses the first session, ShowSession loads its level with the first replay, and GoOnIn
 * schedules OnReplayComplete when a round ends, fails or leaves through a portal. That method
 * starts the next replay of the session or asks ChangeSession for another one. `_goingOn` and
 * `_changing` hold these two waits, and each lets only one run at a time. `_watched` and
 * `_replayIndex` must agree throughout, because the replay is looked up by index without a range
 * check.
 */
#include "app/community/SpectateScene.h"

#include "app/lobbies/PortalName.h"
#include "app/menu/UserExtensions.h"
#include "backend/kingdom/UserLevelManagers.h"
#include "backend/records/Kingdom.h"
#include "core/BehaviourExtensions.h"
#include "core/Logger.h"
#include "presentation/messages/LevelMessages.h"
#include "shell/App.h"
#include "shell/LevelNavigator.h"
#include "shell/Program.h"
#include "shell/Toast.h"
#include "shell/audio/ZBPMusicProvider.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/entities/ground/PortalWallComponent.h"
#include "ui/Child.h"
#include "ui/Label.h"

#include <utility>

namespace warren {

void SpectateScene::OnCreate() {
    ZBPGameplayScene::OnCreate();
    Session().isEnabled = false;
    NavBar()->AllowSkip();
    NavBar()->skipButton->onClick.AddForever([this] { ChangeSession(true); });
    Manager().replayModule.onFail.AddForever([this](const std::string& message) { ReplayDidFail(message); });
    // Shows the next round after a recording that ends without a win or a loss, because its player left the level.
    Manager().replayModule.onComplete.AddForever([this] {
        if (!Manager().gameState->HasEnded())
            GoOnIn(1);
    });
}

std::string SpectateScene::LobbyRealmId() const {
    return CommunityRealmId;
}

// The session needs at least one replay, because the first is read at once. If its level can't be
// loaded, another session is fetched instead.
void SpectateScene::Watch(const LevelSessionResponse& session) {
    _watched = session;
    if (!ShowSession())
        ChangeSession(false);
}

void SpectateScene::Watch(const Level& level, std::vector<UserLevelSession> sessions) {
    // Sessions without replays are dropped here, so that later steps through `_sessions` can
    // always read a first replay.
    std::erase_if(sessions, [](const UserLevelSession& session) { return !session.HasReplays(); });
    if (sessions.empty()) {
        Toast::DisplayError("Errors/NO_REPLAYS_AVAILABLE");
        return;
    }
    // A filled list also switches FetchNextSession from random sessions of the backend to this
    // list.
    _sessions = std::move(sessions);
    Watch({_sessions.front(), level});
}

// A pending move to the next round belongs to the old session, so it is stopped first. The replay
// is handed over before the level is loaded, so that it is in place when the round is set up.
// Returns false if the level can't be loaded.
bool SpectateScene::ShowSession() {
    _goingOn.Stop();
    _replayIndex = 0;
    TakeReplay();
    PlayLevelResponse response;
    response.level = _watched.level;
    ZBPMusicProvider::PlayRandomThemedMusic(AppOf(*this).GetProgram().Sound(), _watched.level.theme);
    return LoadLevel(response);
}

void SpectateScene::TakeReplay() {
    const UserLevelReplay& record = _watched.session.replays[_replayIndex];
    const Replay* recorded = record.GetReplay();
    // Works on a copy, because the end result may be filled in below and the record should stay
    // unchanged. If the recording can't be read, an empty replay takes its place.
    auto replay = recorded ? std::make_shared<Replay>(*recorded) : std::make_shared<Replay>();
    // The record's own end result serves as a fallback for recordings that don't carry one.
    if (!replay->endResult)
        replay->endResult = record.endResult;
    Play().SetReplay(std::move(replay));
}

// Without a known user or equipped rabbit, the default outfit is used, not that of the viewer.
LevelView::Outfit SpectateScene::RabbitsOutfit() const {
    const auto& user = _watched.session.user;
    return user && user->equippedRabbit ? LevelPlay::OutfitOf(*user->equippedRabbit) : LevelView::Outfit();
}

void SpectateScene::OnRabbitEntityAdded(LevelEntity& rabbit) {
    ZBPGameplayScene::OnRabbitEntityAdded(rabbit);
    if (const auto& user = _watched.session.user)
        UserExtensions::ShowUsername(Messages(), rabbit, *user);
}

void SpectateScene::OnEnvironmentSetUpComplete() {
    ZBPGameplayScene::OnEnvironmentSetUpComplete();
    // The coordinate applies to the start of the session, so later replays begin at the level's
    // normal start.
    if (_replayIndex == 0 && _watched.session.startCoordinate)
        MoveRabbitToRecordedStart();
    if (GetLevel()->isLobby)
        ListenToPortals();
    ShowPlayerName();
}

// Shows the name of the recorded player all the time. Otherwise viewers might think that the rabbit is their own, and
// doesn't obey.
void SpectateScene::ShowPlayerName() const {
    const auto& user = _watched.session.user;
    auto& watched = Child<Element>(*Hud().GetComponent<Element>(), "watched");
    PlaceBesideLevel(watched);
    watched.Owner().SetActive(user.has_value());
    if (user)
        Child<Label>(watched, "text").SetParam("USERNAME", UserExtensions::ToText(*user));
}

// Puts the rabbit where it stood when the recording began, after the lobby's cutscene. Ignores positions outside the
// level, because the session comes from another player.
void SpectateScene::MoveRabbitToRecordedStart() {
    LevelEnvironment& environment = Manager().Environment();
    if (!environment.localPlayer || !environment.GroundEntityAtStartCoordinate(*_watched.session.startCoordinate))
        return;
    // The clone takes the new coordinate, so the tile object of the level keeps its own. It has to
    // be made before the entity it comes from is removed.
    const TileObjectPtr rabbit = environment.localPlayer->tileObject->Clone();
    rabbit->startCoordinate = *_watched.session.startCoordinate;
    environment.RemoveEntity(*environment.localPlayer);
    environment.AddLevelEntity(rabbit);
}

// Opens the portals of a lobby. When the rabbit enters one, the next round is shown.
void SpectateScene::ListenToPortals() {
    // Drops the subscriptions to the portals of the previous set-up, since this runs again for
    // each round in a lobby.
    _portals.clear();
    LevelEnvironment& environment = Manager().Environment();
    for (LevelEntity* entity : LevelEnvironment::Entities(environment.AllEntities())) {
        if (!entity->portalComponent)
            continue;
        if (auto* wall = dynamic_cast<PortalWallComponent*>(entity->portalComponent))
            wall->OpenPortal();
        ShowName(*entity);
        _portals.push_back(entity->portalComponent->onEntityEntered.Add([this](LevelEntity& other) {
            if (&other == Manager().Environment().localPlayer)
                GoOnIn(1);
        }));
    }
}

// Portals without a name get no sign.
void SpectateScene::ShowName(const LevelEntity& portal) const {
    const std::string name = NameOfPortal(*portal.tileObject, AppOf(*this).GetProgram().GetMedia().GetTerms());
    MessageDisplay* sign = name.empty() ? nullptr : Messages().DisplayPermanentMessage(portal, name, true, {}, false);
    if (sign)
        PlacePortalName(*sign, *portal.tileObject);
}

// A win stays visible for 31 steps, and the time after a loss depends on what destroyed the
// rabbit. Any other end moves on after a single step.
void SpectateScene::OnRoundEnded(const RoundResult& result) {
    constexpr FixedSteps Second = 31;
    if (result.endResult == EndResult::Lose)
        GoOnIn(LevelPlay::StepsToSeeALoss(result.destroyer.get()));
    else
        GoOnIn(result.endResult == EndResult::Win ? Second : FixedSteps(1));
}

// Deletes the session if it claims a win that the replay doesn't reach, so that no other player gets it.
void SpectateScene::ReplayDidFail(const std::string& message) {
    LogError(*this, "Replay failed: " + message);
    if (_watched.session.replays[_replayIndex].endResult == EndResult::Win)
        (void)AppOf(*this).Client<RemoteUserLevelSessionManager>().DeleteSession(_watched.session.id);
    // The viewer moves on whether or not the deletion succeeds, as its result is ignored.
    GoOnIn(1);
}

// The first request wins. If the rabbit enters a portal and the round then ends with a win, the
// wait stays at 1 step and the later 31 are ignored. This also keeps one round from advancing the
// index twice.
void SpectateScene::GoOnIn(FixedSteps delay) {
    if (!_goingOn.IsRunning())
        _goingOn = BehaviourExtensions::InFixedUpdates(*this, delay, [this] { OnReplayComplete(); });
}

void SpectateScene::OnReplayComplete() {
    // With three replays, the index goes from 0 to 1 to 2. Then 2 + 1 < 3 is false, and the next
    // session is requested. The same level is reused between replays, so it only has to begin
    // again.
    if (_replayIndex + 1 < _watched.session.replays.size()) {
        ++_replayIndex;
        TakeReplay();
        Play().BeginAgain();
    } else {
        ChangeSession(false);
    }
}

// Pauses the level while the next session is loading.
bool SpectateScene::IsHeld() const {
    return _changing.IsRunning() || ZBPGameplayScene::IsHeld();
}

// Ignores further requests while the next session is loading.
void SpectateScene::ChangeSession(bool isSkip) {
    if (_changing.IsRunning())
        return;
    // Otherwise a scheduled step could still advance the old session during the fetch.
    _goingOn.Stop();
    _changing = StartRoutine(ShowNextSession(isSkip));
}

// Shows the current session again if no other can be fetched.
Routine SpectateScene::ShowNextSession(bool isSkip) {
    constexpr int MaxDamaged = 5;
    const ActivityView::Guard busy = ActivityView::Display(Hud());
    // Each pass fetches a session and tries to load it. After five levels in a row that can't be
    // loaded, the viewer is sent to the lobby instead of waiting in an endless loop.
    for (int damaged = 0; damaged < MaxDamaged; ++damaged) {
        const auto failure = co_await FetchNextSession(isSkip);
        // Only the first of several failed fetches in a row shows a toast. A fetch that succeeds
        // resets the flag, so the next failure is shown again.
        if (failure && !_isFailureShown)
            Toast::DisplayFailure(*failure);
        _isFailureShown = failure.has_value();
        if (ShowSession()) {
            Play().Reveal();
            co_return;
        }
    }
    (void)AppOf(*this).Navigator().PlayRealmLobby(LobbyRealmId());
}

Task<std::optional<RequestFailureInfo>> SpectateScene::FetchNextSession(bool isSkip) {
    if (!_sessions.empty()) {
        // Wraps around at the end: with three sessions, index 2 is followed by (2 + 1) % 3 = 0. A
        // single session follows itself. Only the session changes, since the whole list belongs to
        // one level.
        _sessionIndex = (_sessionIndex + 1) % _sessions.size();
        _watched.session = _sessions[_sessionIndex];
        co_return std::nullopt;
    }
    auto result = co_await AppOf(*this).Client<RemoteUserLevelSessionManager>().GetRandomSpectateSession(isSkip, this);
    // A session without replays isn't stored, because reading its first replay would go out of
    // range. No failure is returned, so the caller shows the current session again.
    if (result.success && !result.success->responseObject.session.HasReplays())
        Toast::DisplayErrorText("Session is missing replay: " + result.success->responseObject.session.id);
    else if (result.success)
        _watched = std::move(result.success->responseObject);
    co_return result.failure;
}

} // namespace warren
