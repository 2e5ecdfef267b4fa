/*
 * Sends records, sessions and hint results to the backend, and fetches sessions and hints. Reports
 * of records and sessions first compare the submitter with the current user, and skip the request
 * if they differ. An accepted record also changes shared state: the answer's balances go to
 * UserData, and its rewards to the progress in KingdomContext. The other requests pass their
 * results on unchanged.
 */
#include "backend/kingdom/UserLevelManagers.h"

#include "backend/kingdom/KingdomContext.h"
#include "backend/records/User.h"
#include "backend/records/UserData.h"

namespace warren {

namespace {

// The login check comes first, so the current user's id is only compared while someone is logged
// in.
bool IsCurrentUser(const std::string& userId) {
    return User::IsLoggedIn() && User::Current().id == userId;
}

// The outcome is appended as it is and must start with a slash: id "r7" with "/success" gives
// "/userLevelReplays/r7/success".
std::string ReplayPath(const UserLevelReplay& replay, std::string_view outcome) {
    return "/userLevelReplays/" + Url::Escape(replay.id) + std::string(outcome);
}

// Works on a copy of the inventory and sets only gold and gems, so the rest of the inventory
// stays. The numbers are new totals, not amounts to add.
void TakeOver(const UpdateUserLevelDataResponse& response) {
    Inventory inventory = UserData::Current().inventory;
    inventory.gold = response.goldRemaining;
    inventory.gem = response.gemsRemaining;
    UserData::UpdateInventory(inventory);
    KingdomContext& context = KingdomContext::Instance();
    // An answer without rewards keeps those already stored. Without a current level pack progress
    // there is nowhere to put them.
    if (!response.rewards.empty() && context.levelPackProgress)
        context.levelPackProgress->rewards = response.rewards;
}

} // namespace

// The parameters are references and views that the coroutine doesn't copy. UnsentPlays::Send
// awaits the task at once and holds its own copy of the play, which keeps them alive.
Task<RequestResult<UpdateUserLevelDataResponse>> RemoteUserLevelDataManager::UpdateUserLevelData(
    const UserLevelData& levelData, const std::string& submitterId, const std::vector<std::string_view>& propertyNames,
    Component* requester, GenericCompletion<UpdateUserLevelDataResponse> completion) {
    RequestResult<UpdateUserLevelDataResponse> result;
    if (IsCurrentUser(submitterId)) {
        // The completion isn't passed along here, because it would then run before TakeOver has
        // updated the inventory.
        result = co_await SendRequestAsync<UpdateUserLevelDataResponse>(
            PUTRequest("/userLevelData/v2/" + Url::Escape(levelData.id)), ToJson(levelData, propertyNames), requester);
        if (result.success)
            TakeOver(result.success->responseObject);
    } else {
        // An empty response counts as success. TakeOver must not see it, since its balances don't
        // come from the backend.
        result.success.emplace();
    }
    Tell(completion, result);
    co_return result;
}

Task<RequestResult<bool>> RemoteUserLevelSessionManager::Create(const UserLevelSession& session,
                                                                const std::string& submitterId,
                                                                std::string_view levelId, Component* requester,
                                                                GenericCompletion<bool> completion) {
    if (!IsCurrentUser(submitterId)) {
        // The result is true, as if the session had been created, so a caller that checks for a
        // failure doesn't try again.
        RequestResult<bool> dropped{.success = RequestSuccessInfo<bool>{{}, true}};
        Tell(completion, dropped);
        co_return dropped;
    }
    co_return co_await SendRequestAsync<bool>(POSTRequest("/userLevelSessions/level/" + Url::Escape(levelId)),
                                              ToJson(session), requester, std::move(completion));
}

Task<RequestResult<SessionsResponse>>
RemoteUserLevelSessionManager::GetSessions(std::string_view levelId, Component* requester,
                                           GenericCompletion<SessionsResponse> completion) {
    return SendRequestAsync<SessionsResponse>(OrNothing(GETRequest("/userLevelSessions/level/" + Url::Escape(levelId))),
                                              requester, std::move(completion));
}

Task<RequestResult<LevelSessionResponse>>
RemoteUserLevelSessionManager::GetRandomSpectateSession(bool isSkip, Component* requester,
                                                        GenericCompletion<LevelSessionResponse> completion) {
    // The parameter is left out unless the player skipped, so the backend sees either "?isSkip=1"
    // or no query.
    const std::string path = "/userLevelSessions/spectate";
    return SendRequestAsync<LevelSessionResponse>(GETRequest(isSkip ? path + "?isSkip=1" : path), requester,
                                                  std::move(completion));
}

// Takes neither a requester nor a completion, so the outcome can only be read from the returned
// task.
Task<RequestResult<bool>> RemoteUserLevelSessionManager::DeleteSession(std::string_view sessionId) {
    return SendRequestAsync<bool>(DELETERequest("/userLevelSessions/" + Url::Escape(sessionId)), nullptr);
}

// The query is appended without escaping. It must already be encoded and come without the question
// mark.
Task<RequestResult<PlayLevelResponse>>
RemoteUserLevelReplayManager::GetUntestedHint(std::string_view query, Component* requester,
                                              GenericCompletion<PlayLevelResponse> completion) {
    return SendRequestAsync<PlayLevelResponse>(GETRequest("/userLevelReplays/untestedHint?" + std::string(query)),
                                               requester, std::move(completion));
}

Task<RequestResult<UserLevelReplay>>
RemoteUserLevelReplayManager::SubmitSuccess(const UserLevelReplay& replay, Component* requester,
                                            GenericCompletion<UserLevelReplay> completion) {
    // Only the member groundIds is sent in the body. The replay's id is part of the path.
    return SendRequestAsync<UserLevelReplay>(POSTRequest(ReplayPath(replay, "/success")), ToJson(replay, {"groundIds"}),
                                             requester, std::move(completion));
}

// The body consists of the failure map alone. The replay contributes nothing but its id, through
// the path.
Task<RequestResult<UserLevelReplay>>
RemoteUserLevelReplayManager::SubmitFailure(const UserLevelReplay& replay, const OrderedMap<JsonText>& failure,
                                            Component* requester, GenericCompletion<UserLevelReplay> completion) {
    return SendRequestAsync<UserLevelReplay>(OrNothing(POSTRequest(ReplayPath(replay, "/failure"))), ToJson(failure),
                                             requester, std::move(completion));
}

} // namespace warren
