#include "app/navigation/GameLevelNavigator.h"

#include "app/menu/account/LoginPageContent.h"
#include "app/modals/OutOfPlays.h"
#include "app/navigation/PlayableLevels.h"
#include "app/navigation/ReturnOnline.h"
#include "app/navigation/ZBPSceneTransitioner.h"
#include "backend/ResponseTimeout.h"
#include "backend/ServerContext.h"
#include "backend/kingdom/KingdomContext.h"
#include "backend/kingdom/RemoteKingdomManager.h"
#include "backend/kingdom/RemoteRealmManager.h"
#include "backend/kingdom/UnsentPlays.h"
#include "backend/kingdom/UserLevelManagers.h"
#include "backend/kingdom/ZBPRemoteLevelManager.h"
#include "backend/kingdom/ZBPRemoteReferenceDataManager.h"
#include "backend/records/User.h"
#include "backend/records/UserData.h"
#include "level/LevelDefinition.h"
#include "shell/App.h"
#include "shell/BuilderNavigator.h"
#include "shell/Program.h"
#include "shell/Toast.h"
#include "shell/links/DeepLinks.h"
#include "shell/loading/SceneName.h"
#include "shell/loading/SceneTransitioner.h"
#include "shell/menu/PulloutMenuScene.h"

#include <algorithm>
#include <utility>

namespace warren {

namespace {

void EnterKingdom(App& app, const PlayLevelResponse& response) {
    ZBPSceneTransitioner::TransitionToEncounterSceneIfNeeded(app, response, [&app, response] {
        if (response.level.isLobby)
            ZBPSceneTransitioner::TransitionToKingdomLobbyScene(app, response);
        else
            ZBPSceneTransitioner::TransitionToKingdomPlayScene(app, response);
    });
}

void EnterCommunity(App& app, const PlayLevelResponse& response, const std::string& filter) {
    ZBPSceneTransitioner::TransitionToEncounterSceneIfNeeded(app, response, [&app, response, filter] {
        ZBPSceneTransitioner::TransitionToCommunityPlayScene(app, response, filter);
    });
}

void EnterRealmLobby(App& app, const PlayLevelResponse& response) {
    ZBPSceneTransitioner::TransitionToRealmLobbyScene(app, response);
}

Task<RequestResult<PlayLevelResponse>> Open(App& app, std::function<Task<RequestResult<PlayLevelResponse>>()> request,
                                            void (*enter)(App&, const PlayLevelResponse&)) {
    const auto leave = co_await app.Transitioner().AskToLeave();
    if (!leave)
        co_return {};
    ActivityView::Guard busy = app.DisplayActivityView();
    UnsentPlays& plays = app.Client<UnsentPlays>();
    if (!co_await WithFallback(plays, plays.SendRecords(), [] { return true; }))
        co_return {};
    auto result = co_await OutOfPlays::Ask(app, std::move(request));
    busy.End();
    if (result.success)
        enter(app, result.success->responseObject);
    co_return result;
}

Task<RequestResult<PlayLevelResponse>> ShowFailureOf(Task<RequestResult<PlayLevelResponse>> opening) {
    auto result = co_await std::move(opening);
    if (result.failure)
        Toast::DisplayFailure(*result.failure);
    co_return result;
}

bool IsOwn(const Level& level) {
    const auto author = FromJson<ZiduzezoUser>(level.owner.text);
    return author && author->id == User::Current().id;
}

} // namespace

// Fails if the level can't be read, because the player couldn't leave an empty scene.
Task<RequestResult<PlayLevelResponse>> GameLevelNavigator::Readable(Task<RequestResult<PlayLevelResponse>> opening) {
    auto result = co_await std::move(opening);
    if (result.success && !result.success->responseObject.level.LoadLevelDefinition())
        result = {.failure = PlayableLevels::DamagedLevel()};
    co_return result;
}

GameLevelNavigator::GameLevelNavigator(App& app)
    : _app(app), _loginComplete(LoginPageContent::OnLoginComplete().Add([this](const ZBPLoginResponse&) {
          // Forgets the progress and the current level, which belong to the previous player.
          KingdomContext::Instance().Reset();
          if (!PulloutMenuScene::StaysAfterLogin(_app.GetProgram().GetScene()))
              _app.Transitioner().StartRoutine(ResumeAsLoggedIn());
      })) {
    app.Client<UnsentPlays>().onLevelGone.AddForever([](const UnsentPlay& play) {
        if (play.data && std::ranges::count(play.changes, "goldFoundMask") > 0)
            Toast::DisplayError("Errors/LEVEL_GONE_WITH_GOLD");
    });
    app.Client<UnsentPlays>().onGoldLater.AddForever(
        [](int32_t gold) { Toast::DisplaySuccess("Modal/GOLD_LATER", {"AMOUNT", std::to_string(gold)}); });
}

// If the destination has been withdrawn, tells the player so and opens what surrounds it: the realm or the kingdom.
Task<RequestResult<PlayLevelResponse>>
GameLevelNavigator::OrOpenSurroundings(Task<RequestResult<PlayLevelResponse>> opening,
                                       std::function<Task<RequestResult<PlayLevelResponse>>()> leave) {
    auto result = co_await std::move(opening);
    if (!result.failure || !result.failure->IsGone())
        co_return result;
    result.failure->error = RequestError{ServerContext::Instance().Localized("Errors/WITHDRAWN")};
    if (_app.Transitioner().SceneName() == SceneName::KingdomLobby)
        co_return result;
    auto around = co_await leave();
    if (!around.success)
        co_return result;
    Toast::DisplayFailure(*result.failure);
    co_return around;
}

Task<RequestResult<PlayLevelResponse>> GameLevelNavigator::PlayKingdomLevel(std::string levelId) {
    const std::string realmId = KingdomContext::Instance().GetRealmIdForLevelId(levelId);
    return OrOpenSurroundings(Open(
                                  _app,
                                  [this, levelId = std::move(levelId)] {
                                      return _app.Client<ZBPRemoteLevelManager>().PlayKingdomLevel(levelId, nullptr);
                                  },
                                  EnterKingdom),
                              [this, realmId] { return PlayRealmLobby(realmId); });
}

Task<RequestResult<PlayLevelResponse>> GameLevelNavigator::ResumeKingdomPlay() {
    return Open(_app, [this] { return _app.Client<ZBPRemoteLevelManager>().ResumeKingdomPlay(nullptr); }, EnterKingdom);
}

Task<RequestResult<PlayLevelResponse>> GameLevelNavigator::PlayRealmLobby(std::string realmId) {
    return ShowFailureOf(OrOpenSurroundings(Open(
                                                _app,
                                                [this, realmId = std::move(realmId)] {
                                                    return Readable(
                                                        _app.Client<RemoteRealmManager>().PlayLobby(realmId, nullptr));
                                                },
                                                EnterRealmLobby),
                                            [this] { return PlayKingdomLobby(false); }));
}

Task<RequestResult<PlayLevelResponse>> GameLevelNavigator::ResumeRealmLobbyPlay() {
    return ShowFailureOf(Open(
        _app, [this] { return Readable(_app.Client<RemoteRealmManager>().ResumeLobbyPlay(nullptr)); },
        EnterRealmLobby));
}

Routine GameLevelNavigator::ResumeAsLoggedIn() {
    const DeepLinks::Failure failure = co_await ResumeLastActivity();
    if (!failure)
        co_return;
    Toast::DisplayFailure(*failure);
    (void)PlayKingdomLobby(false);
}

// Opens the kingdom's lobby if the last activity is no longer available.
Task<DeepLinks::Failure> GameLevelNavigator::ResumeLastActivity() {
    const std::string lastActivity = ZBPUserAppData::Current().lastActivityDeepLink;
    DeepLinks::Failure failure;
    if (lastActivity.empty())
        failure = (co_await PlayKingdomLevel(KingdomContext::Instance().GetFirstKingdomLevelId())).failure;
    else
        failure = co_await _app.Links().HandleDeepLinkURI(lastActivity);
    if (failure && failure->IsRefusal() && (co_await PlayKingdomLobby(false)).success)
        failure.reset();
    co_return failure;
}

// Opens the lobby even if the player's progress doesn't arrive in time: the lobby then shows the last known state. Does
// nothing if another scene has opened before, because an expired session restarts the game, which mustn't be
// interrupted.
Task<RequestResult<PlayLevelResponse>> GameLevelNavigator::PlayKingdomLobby(bool displayPullout) {
    const auto leave = co_await _app.Transitioner().AskToLeave();
    if (!leave)
        co_return {};
    ActivityView::Guard busy = _app.DisplayActivityView();
    const std::string scene = _app.Transitioner().SceneName();
    auto& kingdom = _app.Client<RemoteKingdomManager>();
    auto result = co_await kingdom.PlayLobby(KingdomContext::Instance().kingdomIndex.id, nullptr);
    if (!result.success)
        co_return result;
    if (User::IsLoggedIn())
        (void)co_await WithTimeout(kingdom, kingdom.GetKingdomProgress(nullptr));
    if (_app.Transitioner().SceneName() != scene)
        co_return {};
    busy.End(); // stops blocking the keys, so that the transition can block them
    ZBPSceneTransitioner::TransitionToKingdomLobbyScene(_app, result.success->responseObject, displayPullout);
    co_return result;
}

// Opens a market. Its exit leads to the next kingdom level, wherever the player came from.
void GameLevelNavigator::VisitMarket(const Encounter& encounter) {
    PlayLevelResponse visit;
    visit.encounter = encounter;
    ZBPSceneTransitioner::TransitionToEncounterSceneIfNeeded(_app, visit, [this] { (void)ResumeKingdomPlay(); });
}

Task<RequestResult<CommunityPlayLevelResponse>> GameLevelNavigator::PlayCommunityLevel(std::string filter) {
    const auto leave = co_await _app.Transitioner().AskToLeave();
    if (!leave)
        co_return {};
    ActivityView::Guard busy = _app.DisplayActivityView();
    auto result = co_await PlayableLevels::FetchNext(_app, std::move(filter));
    busy.End();
    if (result.failure)
        Toast::DisplayFailure(*result.failure);
    if (result.success)
        EnterCommunity(_app, result.success->responseObject, result.success->responseObject.filterUsed);
    co_return result;
}

Task<RequestResult<PlayLevelResponse>> GameLevelNavigator::PlaySharedLevel(std::string sharingToken,
                                                                           std::string filter) {
    const auto leave = co_await _app.Transitioner().AskToLeave();
    if (!leave)
        co_return {};
    ActivityView::Guard busy = _app.DisplayActivityView();
    auto result = co_await OutOfPlays::Ask<PlayLevelResponse>(_app, [this, &sharingToken] {
        return _app.Client<ZBPRemoteLevelManager>().PlaySharedLevel(sharingToken, nullptr);
    });
    busy.End();
    if (result.success && _app.Builder() && IsOwn(result.success->responseObject.level)) {
        (void)co_await _app.Builder()->TryLevel(result.success->responseObject.level.id);
        co_return result;
    }
    if (result.success && !PlayableLevels::FaultOf(result.success->responseObject.level).empty())
        co_return RequestResult<PlayLevelResponse>{.failure = PlayableLevels::DamagedLevel()};
    if (filter.empty())
        filter = ZBPUserAppData::Current().lastCommunityPlayFilter;
    if (result.success)
        EnterCommunity(_app, result.success->responseObject, filter);
    co_return result;
}

Task<RequestResult<LevelSessionResponse>> GameLevelNavigator::Spectate() {
    const auto leave = co_await _app.Transitioner().AskToLeave();
    if (!leave)
        co_return {};
    ActivityView::Guard busy = _app.DisplayActivityView();
    auto result = co_await _app.Client<RemoteUserLevelSessionManager>().GetRandomSpectateSession(false, nullptr);
    busy.End();
    if (result.success && !result.success->responseObject.session.HasReplays())
        result = {.failure = RequestFailureInfo(ServerContext::Instance().Localized("Errors/NO_REPLAYS_AVAILABLE"))};
    if (result.failure)
        Toast::DisplayFailure(*result.failure);
    if (result.success)
        ZBPSceneTransitioner::TransitionToSpectateScene(_app, result.success->responseObject);
    co_return result;
}

bool GameLevelNavigator::PlayOffline() {
    const bool isKnown = _app.Client<ZBPRemoteReferenceDataManager>().UseStoredReferenceData();
    const std::optional<PlayLevelResponse> lobby = isKnown ? RemoteKingdomManager::ShippedLobby() : std::nullopt;
    if (!lobby)
        return false;
    ZBPSceneTransitioner::TransitionToKingdomLobbyScene(_app, *lobby, false);
    _app.Transitioner().StartRoutine(ReturnOnline(_app));
    return true;
}

} // namespace warren
