#pragma once

#include "backend/RemoteObjectManagerAsync.h"
#include "backend/records/Social.h"
#include "engine/Event.h"

#include <string>
#include <string_view>

namespace warren {

class RemoteUserFollowManager : public RemoteObjectManagerAsync {
public:
    // Raised with the id of the other player, and whether the current player follows him now.
    Event<const std::string&, bool> onFollowingChanged;

    // Each function returns one page, newest first. To get the next page, pass the `oldestCreatedAt` of the current
    // one.
    Task<RequestResult<FollowsResponse>> GetFollowing(std::string_view userId, std::string_view olderThan = {});
    Task<RequestResult<FollowsResponse>> GetFollowers(std::string_view userId, std::string_view olderThan = {});

    Task<RequestResult<FollowResponse>> Follow(const std::string& targetUserId);
    Task<RequestResult<FollowResponse>> Unfollow(const std::string& targetUserId);

private:
    Task<RequestResult<FollowsResponse>> GetPage(std::string_view list, std::string_view userId,
                                                 std::string_view olderThan);
    Task<RequestResult<FollowResponse>> Change(WebRequest request, std::string targetUserId, bool isFollowing);
};

} // namespace warren
