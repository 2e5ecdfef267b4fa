#pragma once

#include "backend/RemoteObjectManagerAsync.h"
#include "backend/records/Social.h"

#include <utility>

namespace warren {

class RemoteNewsUpdateManager : public RemoteObjectManagerAsync {
public:
    Task<RequestResult<GetNewsUpdatesResponse>>
    GetNewsUpdates(Component* requester, GenericCompletion<GetNewsUpdatesResponse> completion = {}) {
        return SendRequestAsync<GetNewsUpdatesResponse>(GETRequest("/newsUpdates"), requester, std::move(completion));
    }
};

} // namespace warren
