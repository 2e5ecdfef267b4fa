#pragma once

#include "backend/RemoteObjectManagerAsync.h"
#include "backend/records/PlayLevel.h"
#include "backend/records/UserLevelData.h"
#include "backend/records/UserLevelSession.h"
#include "engine/OrderedMap.h"

#include <string>
#include <string_view>
#include <vector>

// What players do in levels. A round may end after its player has logged out: what is reported for somebody else than
// the current user is dropped, and counts as done.
namespace warren {

class RemoteUserLevelDataManager final : public RemoteObjectManagerAsync {
public:
    // Sends the named members, or all. The player's gold and gems, and the rewards of the current level pack, are up to
    // date before the completion runs.
    Task<RequestResult<UpdateUserLevelDataResponse>>
    UpdateUserLevelData(const UserLevelData& levelData, const std::string& submitterId,
                        const std::vector<std::string_view>& propertyNames, Component* requester,
                        GenericCompletion<UpdateUserLevelDataResponse> completion = {});
};

class RemoteUserLevelSessionManager final : public RemoteObjectManagerAsync {
public:
    Task<RequestResult<bool>> Create(const UserLevelSession& session, const std::string& submitterId,
                                     std::string_view levelId, Component* requester,
                                     GenericCompletion<bool> completion = {});

    Task<RequestResult<SessionsResponse>> GetSessions(std::string_view levelId, Component* requester,
                                                      GenericCompletion<SessionsResponse> completion = {});
    // Of anybody, in any level.
    Task<RequestResult<LevelSessionResponse>>
    GetRandomSpectateSession(bool isSkip, Component* requester,
                             GenericCompletion<LevelSessionResponse> completion = {});
    // So that nobody else meets one that doesn't play back.
    Task<RequestResult<bool>> DeleteSession(std::string_view sessionId);
};

class RemoteUserLevelReplayManager final : public RemoteObjectManagerAsync {
public:
    // For the hint tester; the query says which.
    Task<RequestResult<PlayLevelResponse>> GetUntestedHint(std::string_view query, Component* requester,
                                                           GenericCompletion<PlayLevelResponse> completion = {});
    Task<RequestResult<UserLevelReplay>> SubmitSuccess(const UserLevelReplay& replay, Component* requester,
                                                       GenericCompletion<UserLevelReplay> completion = {});
    // An empty answer says that there is no other replay.
    Task<RequestResult<UserLevelReplay>> SubmitFailure(const UserLevelReplay& replay,
                                                       const OrderedMap<JsonText>& failure, Component* requester,
                                                       GenericCompletion<UserLevelReplay> completion = {});
};

} // namespace warren
