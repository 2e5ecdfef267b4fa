/*
 * Opens levels built by players, picked by filter or by sharing token, and sessions to watch. Each
 * way first asks to leave the current scene, shows the activity view during its request, ends it
 * and then starts the transition. FaultOf checks a level before it is entered: a damaged community
 * level is passed over for another one, a damaged shared level becomes a failure.
 * PlayCommunityLevel and Spectate show their failures as a toast, while PlaySharedLevel only
 * returns them.
 */
#include "app/ways/GameWays.h"

#include "app/lobbies/ZBPSceneTransitioner.h"
#include "app/modals/OutOfPlays.h"
#include "backend/ServerContext.h"
#include "backend/kingdom/UserLevelManagers.h"
#include "backend/kingdom/ZBPRemoteLevelManager.h"
#include "backend/records/User.h"
#include "backend/records/UserData.h"
#include "core/DateTimeExtensions.h"
#include "core/Logger.h"
#include "level/LevelDefinition.h"
#include "shell/App.h"
#include "shell/BuilderWays.h"
#include "shell/Toast.h"
#include "shell/loading/SceneTransitioner.h"

#include <utility>

namespace warren {

namespace {

// Empty for a level that can be played.
std::string FaultOf(const Level& level) {
    const auto definition = level.LoadLevelDefinition();
    if (!definition)
        return definition.Error();
    return (*definition)->TileObjectWithName("rabbit") ? std::string() : "it has no rabbit";
}

bool IsOwn(const Level& level) {
    // An owner that can't be read as a user counts as somebody else.
    const auto author = FromJson<ZiduzezoUser>(level.owner.text);
    return author && author->id == User::Current().id;
}

// The backend sorts it behind those that are still to be played.
Task<bool> PassOver(App& app, const PlayLevelResponse& response, std::string fault) {
    Logger::Warn("App", "Level " + response.level.id + " is passed over: " + fault);
    // Without a record for this player there is nothing to mark as skipped.
    if (!response.userLevelData)
        co_return false;
    // The copy differs from the received record only in skippedAt, the one field named in the call
    // below.
    UserLevelData data = *response.userLevelData;
    data.skippedAt = DateTimeHelper::NowISO8601String();
    const auto result = co_await app.Client<RemoteUserLevelDataManager>().UpdateUserLevelData(data, User::Current().id,
                                                                                              {"skippedAt"}, nullptr);
    co_return result.success.has_value();
}

// Says why not. The answer that was handed out last is the one to open.
Task<RequestResult<CommunityPlayLevelResponse>> FetchCommunityLevel(App& app, std::string filter) {
    constexpr int MostPassedOver = 5;
    // Allows five requests at most. If three levels are damaged and the fourth is fine, three are
    // passed over and the fourth is returned; if all five are damaged, the loop ends in
    // DamagedLevel.
    for (int passedOver = 0; passedOver < MostPassedOver; ++passedOver) {
        auto result = co_await OutOfPlays::Ask<CommunityPlayLevelResponse>(
            app, [&] { return app.Client<ZBPRemoteLevelManager>().PlayCommunityLevel(filter, nullptr); });
        // A failed request gets an empty fault too, so it leaves the loop at once and is handed on
        // as it is.
        const std::string fault = result.success ? FaultOf(result.success->responseObject.level) : std::string();
        if (fault.empty())
            co_return result;
        // The outcome isn't looked at: the next level is asked for even if this one couldn't be
        // marked.
        co_await PassOver(app, result.success->responseObject, fault);
    }
    co_return RequestResult<CommunityPlayLevelResponse>{.failure = GameWays::DamagedLevel()};
}

} // namespace

RequestFailureInfo GameWays::DamagedLevel() {
    RequestFailureInfo failure(ServerContext::Instance().Localized("Errors/DAMAGED_LEVEL"));
    // The request itself succeeded, so there is no error status from the backend to pass on, and
    // one is set here.
    failure.statusCode = 422;
    return failure;
}

Task<RequestResult<CommunityPlayLevelResponse>> GameWays::PlayCommunityLevel(std::string filter) {
    const auto leave = co_await _app.Transitioner().AskToLeave();
    if (!leave)
        co_return {};
    // Neither success nor failure is set when the player stays, so a caller must not take a
    // missing success for an error.
    ActivityView::Guard busy = _app.DisplayActivityView();
    auto result = co_await FetchCommunityLevel(_app, std::move(filter));
    busy.End();
    if (result.failure)
        Toast::DisplayFailure(*result.failure);
    if (result.success) {
        const CommunityPlayLevelResponse& response = result.success->responseObject;
        // The response is captured by value, because the local reference ends with this coroutine
        // and an encounter may come before the scene.
        ZBPSceneTransitioner::TransitionToEncounterSceneIfNeeded(_app, response, [this, response] {
            ZBPSceneTransitioner::TransitionToCommunityPlayScene(_app, response, response.filterUsed);
        });
    }
    co_return result;
}

Task<RequestResult<PlayLevelResponse>> GameWays::PlaySharedLevel(std::string sharingToken, std::string filter) {
    const auto leave = co_await _app.Transitioner().AskToLeave();
    if (!leave)
        co_return {};
    ActivityView::Guard busy = _app.DisplayActivityView();
    // The token can be captured by reference, as it lives in this coroutine's frame until the
    // request has been awaited.
    auto result = co_await OutOfPlays::Ask<PlayLevelResponse>(_app, [this, &sharingToken] {
        return _app.Client<ZBPRemoteLevelManager>().PlaySharedLevel(sharingToken, nullptr);
    });
    busy.End();
    // Comes before the check for damage, so the player's own level goes to the builder even when
    // FaultOf would reject it.
    if (result.success && _app.Builder() && IsOwn(result.success->responseObject.level)) {
        (void)co_await _app.Builder()->TryLevel(result.success->responseObject.level.id);
        co_return result;
    }
    if (result.success && !FaultOf(result.success->responseObject.level).empty())
        co_return RequestResult<PlayLevelResponse>{.failure = DamagedLevel()};
    if (result.success) {
        const PlayLevelResponse& response = result.success->responseObject;
        // A shared level brings no filter of its own, so the one used last stands in when the
        // caller gives none.
        if (filter.empty())
            filter = ZBPUserAppData::Current().lastCommunityPlayFilter;
        ZBPSceneTransitioner::TransitionToEncounterSceneIfNeeded(_app, response, [this, response, filter] {
            ZBPSceneTransitioner::TransitionToCommunityPlayScene(_app, response, filter);
        });
    }
    co_return result;
}

Task<RequestResult<LevelSessionResponse>> GameWays::Spectate() {
    const auto leave = co_await _app.Transitioner().AskToLeave();
    if (!leave)
        co_return {};
    ActivityView::Guard busy = _app.DisplayActivityView();
    auto result = co_await _app.Client<RemoteUserLevelSessionManager>().GetRandomSpectateSession(false, nullptr);
    busy.End();
    // A session with nothing to replay is turned into a failure here, ahead of the toast, so that
    // it is shown like a failed request and no scene is entered.
    if (result.success && !result.success->responseObject.session.HasReplays())
        result = {.failure = RequestFailureInfo(ServerContext::Instance().Localized("Errors/NO_REPLAYS_AVAILABLE"))};
    if (result.failure)
        Toast::DisplayFailure(*result.failure);
    if (result.success)
        ZBPSceneTransitioner::TransitionToSpectateScene(_app, result.success->responseObject);
    co_return result;
}

} // namespace warren
