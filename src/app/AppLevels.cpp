/*
 * Opens levels and lobbies: a request goes to the server, and its answer decides which scene
 * follows. Most of these ways run through `Open`, which shows that the game is busy and first
 * delivers the plays that are still unsent. A result with neither success nor failure means that
 * the attempt was dropped, and callers have nothing to report.
 */
#include "app/App.h"
#include "app/Toast.h"
#include "app/gameplay/ZBPGameplayScene.h"
#include "app/lobbies/ZBPSceneTransitioner.h"
#include "app/modals/OutOfPlays.h"
#include "backend/kingdom/KingdomContext.h"

#include <utility>

namespace warren {

namespace {

// The answer decides, not the request: whoever resumes may have been in the lobby last.
void EnterKingdom(const PlayLevelResponse& response) {
    if (response.level.isLobby)
        ZBPSceneTransitioner::TransitionToKingdomLobbyScene(response);
    else
        App::Instance()->TransitionToKingdomPlayScene(response);
}

void EnterRealmLobby(const PlayLevelResponse& response) {
    ZBPSceneTransitioner::TransitionToRealmLobbyScene(response);
}

// The request is a function and not a running task, so that it starts only after the unsent plays
// have been delivered. If they can't be, it isn't made at all, and the result is empty.
Task<RequestResult<PlayLevelResponse>> Open(std::function<Task<RequestResult<PlayLevelResponse>>()> request,
                                            void (*enter)(const PlayLevelResponse&)) {
    ActivityView::Guard busy = App::Instance()->DisplayActivityView();
    if (!co_await App::Instance()->GetServer().unsentPlays.SendRecords())
        co_return {};
    auto result = co_await OutOfPlays::Ask(std::move(request));
    // Ends before the transition begins, and also if the request has failed.
    busy.End();
    if (result.success)
        enter(result.success->responseObject);
    co_return result;
}

// Passes the result on unchanged. An empty one has no failure, so no message appears.
Task<RequestResult<PlayLevelResponse>> OrSayWhyNot(Task<RequestResult<PlayLevelResponse>> opening) {
    auto result = co_await std::move(opening);
    if (result.failure)
        Toast::DisplayFailure(*result.failure);
    co_return result;
}

} // namespace

void App::TransitionToKingdomPlayScene(const PlayLevelResponse& response) {
    // The transition is handed over as a function, because an encounter scene may come first. The
    // response is copied into it for that reason.
    ZBPSceneTransitioner::TransitionToEncounterSceneIfNeeded(response, [this, response] {
        _transitioner.TransitionToScene(
            std::string(SceneName::KingdomPlay),
            [response](Scene& scene) { scene.Find<ZBPGameplayScene>()->LoadLevel(response); },
            [](Scene& scene) { scene.Find<ZBPGameplayScene>()->Play().Reveal(); });
    });
}

Task<RequestResult<PlayLevelResponse>> App::PlayKingdomLevel(std::string levelId) {
    // The ID moves into the function, since the request may be made after this method has
    // returned.
    return Open(
        [this, levelId = std::move(levelId)] { return _server.levelManager.PlayKingdomLevel(levelId, nullptr); },
        EnterKingdom);
}

Task<RequestResult<PlayLevelResponse>> App::ResumeKingdomPlay() {
    return Open([this] { return _server.levelManager.ResumeKingdomPlay(nullptr); }, EnterKingdom);
}

Task<RequestResult<PlayLevelResponse>> App::PlayRealmLobby(std::string realmId) {
    return OrSayWhyNot(
        Open([this, realmId = std::move(realmId)] { return _server.realmManager.PlayLobby(realmId, nullptr); },
             EnterRealmLobby));
}

Task<RequestResult<PlayLevelResponse>> App::ResumeRealmLobbyPlay() {
    return OrSayWhyNot(Open([this] { return _server.realmManager.ResumeLobbyPlay(nullptr); }, EnterRealmLobby));
}

// What he did last may be gone.
Task<DeepLinks::Failure> App::ResumeLastActivity() {
    const std::string lastActivity = ZBPUserAppData::Current().lastActivityDeepLink;
    DeepLinks::Failure failure;
    if (lastActivity.empty())
        failure = (co_await PlayKingdomLevel(KingdomContext::Instance().GetFirstKingdomLevelId())).failure;
    else
        failure = co_await _links.HandleDeepLinkURI(lastActivity);
    // Only a refusal leads to the lobby, and only if the lobby opens is the failure forgotten. Any
    // other failure, or a refusal followed by a failed lobby, goes back to the caller.
    if (failure && failure->IsRefusal() && (co_await PlayKingdomLobby()).success)
        failure.reset();
    co_return failure;
}

// How far the player has come is nice to know there; without it the lobby shows what was known before. Unless his
// session has ended: then the game begins anew, and mustn't be led away from that.
Task<RequestResult<PlayLevelResponse>> App::PlayKingdomLobby(bool displayPullout) {
    ActivityView::Guard busy = DisplayActivityView();
    // Remembered before the first wait and compared after the last. If the scene has changed
    // meanwhile, something else has led the player away, and the lobby isn't opened over it.
    const std::string scene = _transitioner.SceneName();
    auto result = co_await _server.kingdomManager.PlayLobby(KingdomContext::Instance().kingdomIndex.id, nullptr);
    if (!result.success)
        co_return result;
    if (User::IsLoggedIn())
        (void)co_await _server.kingdomManager.GetKingdomProgress(nullptr);
    if (_transitioner.SceneName() != scene)
        co_return {};
    busy.End(); // it gives back the keys, which the way there takes
    ZBPSceneTransitioner::TransitionToKingdomLobbyScene(result.success->responseObject, displayPullout);
    co_return result;
}

bool App::PlayOffline() {
    // The lobby is looked up only if stored reference data could be used, and if either is missing
    // nothing has been opened yet.
    const bool isKnown = _server.referenceDataManager.UseStoredReferenceData();
    const std::optional<PlayLevelResponse> lobby = isKnown ? RemoteKingdomManager::ShippedLobby() : std::nullopt;
    if (!lobby)
        return false;
    ZBPSceneTransitioner::TransitionToKingdomLobbyScene(*lobby, false);
    // Runs on the transitioner, which is on the persistent object, so the attempts go on when the
    // scene changes.
    _transitioner.StartRoutine(ReturnOnline());
    return true;
}

Routine App::ReturnOnline() {
    constexpr RealSeconds TimeBetweenAttempts = 5;
    // Waits before the first attempt too, then repeats every 5 seconds, plus the time of the
    // request, until the reference data arrives.
    do
        co_await TimeBetweenAttempts;
    while (!(co_await _server.referenceDataManager.GetReferenceData(nullptr)).success);
    if (!User::IsLoggedIn()) // the player may have been faster
        _transitioner.ReplaceScene(std::string(SceneName::Splash));
}

} // namespace warren
