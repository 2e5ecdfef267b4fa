#pragma once

#include "backend/RemoteObjectManagerAsync.h"
#include "backend/records/UserAppSession.h"
#include "engine/OrderedMap.h"

#include <string_view>
#include <vector>

// Updates the player's records on the backend. The calls send either the named members of the current record, or the
// given values by key.
namespace warren {

struct GetProfileResponse;

class RemoteUserDataManager : public RemoteObjectManagerAsync {
public:
    Task<RequestResult<GetProfileResponse>> GetProfile(std::string_view userId, Component* requester,
                                                       GenericCompletion<GetProfileResponse> completion = {});
    Task<RequestResult<bool>> UpdateUserData(const std::vector<std::string_view>& properties, Component* requester,
                                             GenericCompletion<bool> completion = {});
    Task<RequestResult<bool>> UpdateUserData(const OrderedMap<JsonText>& valueByKey, Component* requester,
                                             GenericCompletion<bool> completion = {});
};

class RemoteUserAppDataManager : public RemoteObjectManagerAsync {
public:
    Task<RequestResult<bool>> UpdateUserAppData(const std::vector<std::string_view>& properties, Component* requester,
                                                GenericCompletion<bool> completion = {});
    Task<RequestResult<bool>> UpdateUserAppData(const OrderedMap<JsonText>& valueByKey, Component* requester,
                                                GenericCompletion<bool> completion = {});
};

class RemoteUserDeviceManager : public RemoteObjectManagerAsync {
public:
    Task<RequestResult<bool>> UpdateUserDevice(const std::vector<std::string_view>& properties, Component* requester,
                                               GenericCompletion<bool> completion = {});
};

class RemoteUserAppSessionManager : public RemoteObjectManagerAsync {
public:
    // Sends the session with the latest log lines. Removes the events from `session` even if the request fails.
    Task<RequestResult<bool>> UpdateUserAppSession(UserAppSession& session);
};

} // namespace warren
