/*
 * Declares the manager that fetches news updates; a caller that awaits the task can leave out the
 * completion.
 */
#pragma once

#include "backend/RemoteObjectManagerAsync.h"
#include "backend/records/Social.h"

namespace warren {

class RemoteNewsUpdateManager : public RemoteObjectManagerAsync {
public:
    Task<RequestResult<GetNewsUpdatesResponse>>
    GetNewsUpdates(Component* requester, GenericCompletion<GetNewsUpdatesResponse> completion = {});
};

} // namespace warren
