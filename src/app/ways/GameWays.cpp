/*
 * Leads the player to kingdom levels and lobbies, and back to where he was after a login or a time
 * offline. Most ways go through Open, which asks to leave, sends waiting records, makes the
 * request and enters the scene; PlayKingdomLobby does its own steps. A login resets what is known
 * of the kingdom and may start ResumeAsLoggedIn. An empty result, with neither success nor
 * failure, means that the way was given up.
 */
#include "app/ways/GameWays.h"

#include "app/lobbies/ZBPSceneTransitioner.h"
#include "app/menu/account/LoginPageContent.h"
#include "app/modals/OutOfPlays.h"
#include "backend/kingdom/KingdomContext.h"
#include "backend/kingdom/RemoteKingdomManager.h"
#include "backend/kingdom/RemoteRealmManager.h"
#include "backend/kingdom/UnsentPlays.h"
#include "backend/kingdom/ZBPRemoteLevelManager.h"
#include "backend/kingdom/ZBPRemoteReferenceDataManager.h"
#include "backend/records/User.h"
#include "backend/records/UserData.h"
#include "level/LevelDefinition.h"
#include "shell/App.h"
#include "shell/Program.h"
#include "shell/Toast.h"
#include "shell/links/DeepLinks.h"
#include "shell/loading/SceneName.h"
#include "shell/loading/SceneTransitioner.h"
#include "shell/menu/PulloutMenuScene.h"

#include <utility>

namespace warren {

namespace {

void EnterKingdom(App& app, const PlayLevelResponse& response) {
    if (response.level.isLobby)
        ZBPSceneTransitioner::TransitionToKingdomLobbyScene(app, response);
    else
        ZBPSceneTransitioner::TransitionToKingdomPlayScene(app, response);
}

void EnterRealmLobby(App& app, const PlayLevelResponse& response) {
    ZBPSceneTransitioner::TransitionToRealmLobbyScene(app, response);
}

// The request comes as a function, not as a running task, so nothing is asked of the backend
// before the player has agreed to leave and the records are sent.
Task<RequestResult<PlayLevelResponse>> Open(App& app, std::function<Task<RequestResult<PlayLevelResponse>>()> request,
                                            void (*enter)(App&, const PlayLevelResponse&)) {
    const auto leave = co_await app.Transitioner().AskToLeave();
    if (!leave)
        co_return {};
    ActivityView::Guard busy = app.DisplayActivityView();
    // If the records can't be sent, the level isn't requested at all. The result is empty, so
    // OrSayWhyNot shows no toast for it.
    if (!co_await app.Client<UnsentPlays>().SendRecords())
        co_return {};
    auto result = co_await OutOfPlays::Ask(app, std::move(request));
    busy.End();
    if (result.success)
        enter(app, result.success->responseObject);
    co_return result;
}

// Only a failure is shown; an empty result passes in silence.
Task<RequestResult<PlayLevelResponse>> OrSayWhyNot(Task<RequestResult<PlayLevelResponse>> opening) {
    auto result = co_await std::move(opening);
    if (result.failure)
        Toast::DisplayFailure(*result.failure);
    co_return result;
}

} // namespace

// An empty scene would have no way out.
Task<RequestResult<PlayLevelResponse>> GameWays::Readable(Task<RequestResult<PlayLevelResponse>> opening) {
    // Used inside the request given to Open, so an unreadable level is already a failure when Open
    // decides whether to enter.
    auto result = co_await std::move(opening);
    if (result.success && !result.success->responseObject.level.LoadLevelDefinition())
        result = {.failure = DamagedLevel()};
    co_return result;
}

// The handler captures this, and the subscription is held in the member _loginComplete.
GameWays::GameWays(App& app)
    : _app(app), _loginComplete(LoginPageContent::OnLoginComplete().Add([this](const ZBPLoginResponse&) {
          // What was known of the player before is another one's, and so is the level where he was.
          KingdomContext::Instance().Reset();
          if (!PulloutMenuScene::StaysAfterLogin(_app.GetProgram().GetScene()))
              _app.Transitioner().StartRoutine(ResumeAsLoggedIn());
      })) {}

// Not a coroutine: it returns while Open is still waiting, so the id is moved into the request.
Task<RequestResult<PlayLevelResponse>> GameWays::PlayKingdomLevel(std::string levelId) {
    return Open(
        _app,
        [this, levelId = std::move(levelId)] {
            return _app.Client<ZBPRemoteLevelManager>().PlayKingdomLevel(levelId, nullptr);
        },
        EnterKingdom);
}

Task<RequestResult<PlayLevelResponse>> GameWays::ResumeKingdomPlay() {
    return Open(_app, [this] { return _app.Client<ZBPRemoteLevelManager>().ResumeKingdomPlay(nullptr); }, EnterKingdom);
}

// Shows its own failures, unlike PlayKingdomLevel, whose callers get them without a toast.
Task<RequestResult<PlayLevelResponse>> GameWays::PlayRealmLobby(std::string realmId) {
    return OrSayWhyNot(Open(
        _app,
        [this, realmId = std::move(realmId)] {
            return Readable(_app.Client<RemoteRealmManager>().PlayLobby(realmId, nullptr));
        },
        EnterRealmLobby));
}

Task<RequestResult<PlayLevelResponse>> GameWays::ResumeRealmLobbyPlay() {
    return OrSayWhyNot(Open(
        _app, [this] { return Readable(_app.Client<RemoteRealmManager>().ResumeLobbyPlay(nullptr)); },
        EnterRealmLobby));
}

Routine GameWays::ResumeAsLoggedIn() {
    const DeepLinks::Failure failure = co_await ResumeLastActivity();
    // Also ends here when the player chose to stay, since an empty result carries no failure.
    if (!failure)
        co_return;
    Toast::DisplayFailure(*failure);
    (void)PlayKingdomLobby(false);
}

// What he did last may be gone.
Task<DeepLinks::Failure> GameWays::ResumeLastActivity() {
    const std::string lastActivity = ZBPUserAppData::Current().lastActivityDeepLink;
    DeepLinks::Failure failure;
    // A player without a last activity starts at the first kingdom level; otherwise the stored
    // link is followed.
    if (lastActivity.empty())
        failure = (co_await PlayKingdomLevel(KingdomContext::Instance().GetFirstKingdomLevelId())).failure;
    else
        failure = co_await _app.Links().HandleDeepLinkURI(lastActivity);
    // Only a refusal leads to the lobby, and it is forgotten once the lobby opens. Other failures
    // are returned without trying the lobby, and a refusal is returned as well if the lobby can't
    // be opened.
    if (failure && failure->IsRefusal() && (co_await PlayKingdomLobby(false)).success)
        failure.reset();
    co_return failure;
}

// How far the player has come is nice to know there; without it the lobby shows what was known before. Unless his
// session has ended: then the game begins anew, and mustn't be led away from that.
Task<RequestResult<PlayLevelResponse>> GameWays::PlayKingdomLobby(bool displayPullout) {
    const auto leave = co_await _app.Transitioner().AskToLeave();
    if (!leave)
        co_return {};
    ActivityView::Guard busy = _app.DisplayActivityView();
    // Noted before the requests and compared after them. If another scene has taken over
    // meanwhile, the lobby isn't entered.
    const std::string scene = _app.Transitioner().SceneName();
    auto result =
        co_await _app.Client<RemoteKingdomManager>().PlayLobby(KingdomContext::Instance().kingdomIndex.id, nullptr);
    if (!result.success)
        co_return result;
    if (User::IsLoggedIn())
        (void)co_await _app.Client<RemoteKingdomManager>().GetKingdomProgress(nullptr);
    if (_app.Transitioner().SceneName() != scene)
        co_return {};
    busy.End(); // it gives back the keys, which the way there takes
    ZBPSceneTransitioner::TransitionToKingdomLobbyScene(_app, result.success->responseObject, displayPullout);
    co_return result;
}

// The response carries nothing but the encounter, and the kingdom lobby is what follows it.
void GameWays::VisitMarket(const Encounter& encounter) {
    PlayLevelResponse visit;
    visit.encounter = encounter;
    ZBPSceneTransitioner::TransitionToEncounterSceneIfNeeded(_app, visit, [this] { (void)PlayKingdomLobby(false); });
}

// Needs both stored reference data and a shipped lobby, and looks for the lobby only once the data
// is in use. On false no transition was started; on true ReturnOnline goes on trying in the
// background.
bool GameWays::PlayOffline() {
    const bool isKnown = _app.Client<ZBPRemoteReferenceDataManager>().UseStoredReferenceData();
    const std::optional<PlayLevelResponse> lobby = isKnown ? RemoteKingdomManager::ShippedLobby() : std::nullopt;
    if (!lobby)
        return false;
    ZBPSceneTransitioner::TransitionToKingdomLobbyScene(_app, *lobby, false);
    _app.Transitioner().StartRoutine(ReturnOnline());
    return true;
}

Routine GameWays::ReturnOnline() {
    constexpr RealSeconds TimeBetweenAttempts = 5;
    // Waits before the first attempt too, as the failure that led here is fresh. The time of each
    // request adds to the five seconds.
    do
        co_await TimeBetweenAttempts;
    while (!(co_await _app.Client<ZBPRemoteReferenceDataManager>().GetReferenceData(nullptr)).success);
    // He may be typing there who he is.
    const Scene& scene = _app.Transitioner().GetScene();
    // The menu is looked up anew after each frame, because the one found before may be gone by
    // then.
    for (const PulloutMenuScene* menu = scene.Find<PulloutMenuScene>(); menu && menu->IsPulloutMenuDisplayed();
         menu = scene.Find<PulloutMenuScene>())
        co_await NextFrame();
    if (!User::IsLoggedIn()) // the player may have been faster
        _app.Transitioner().ReplaceScene(std::string(SceneName::Splash));
}

} // namespace warren
