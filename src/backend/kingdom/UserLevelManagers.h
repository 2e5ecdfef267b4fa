#pragma once

#include "backend/RemoteObjectManagerAsync.h"
#include "backend/records/PlayLevel.h"
#include "backend/records/UserLevelData.h"
#include "backend/records/UserLevelSession.h"
#include "engine/OrderedMap.h"

#include <string>
#include <string_view>
#include <vector>

// Clients that report what players do in levels. A round may end after its player has logged out. Reports for other
// players than the current one are dropped, and count as successful.
namespace warren {

class RemoteUserLevelDataManager final : public RemoteObjectManagerAsync {
public:
    // Sends only the named members, or all members if no names are given. The player's gold and gems, and the rewards
    // of the current level pack, are updated before the completion runs.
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
    // Returns a random session of any player. `isSkip` is true if the player has skipped the previous session.
    Task<RequestResult<LevelSessionResponse>>
    GetRandomSpectateSession(bool isSkip, Component* requester,
                             GenericCompletion<LevelSessionResponse> completion = {});
    // Deletes a session that can't be played back correctly, so that no other player gets it.
    Task<RequestResult<bool>> DeleteSession(std::string_view sessionId);
};

class RemoteUserLevelReplayManager final : public RemoteObjectManagerAsync {
public:
    // Fetches a round for the hint tester. The query selects which round.
    Task<RequestResult<PlayLevelResponse>> GetUntestedHint(std::string_view query, Component* requester,
                                                           GenericCompletion<PlayLevelResponse> completion = {});
    Task<RequestResult<UserLevelReplay>> SubmitSuccess(const UserLevelReplay& replay, Component* requester,
                                                       GenericCompletion<UserLevelReplay> completion = {});
    // Reports a hint whose recorded round doesn't win the level. Returns another hint for the player. If there is none,
    // the result is empty, and the backend refunds the hint. Always empty after a hint test.
    Task<RequestResult<UserLevelReplay>> SubmitFailure(const UserLevelReplay& replay,
                                                       const OrderedMap<JsonText>& failure, Component* requester,
                                                       GenericCompletion<UserLevelReplay> completion = {});
};

} // namespace warren
