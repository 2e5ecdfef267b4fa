#pragma once

#include "backend/RemoteObjectManagerAsync.h"
#include "backend/records/Social.h"
#include "engine/Event.h"

#include <string>
#include <string_view>

namespace warren {

class RemoteUserFollowManager : public RemoteObjectManagerAsync {
public:
    // The other player, and whether the player follows him from now on.
    Event<const std::string&, bool> onFollowingChanged;

    // A page each; the next one begins where the last ended: `olderThan` is its `oldestCreatedAt`.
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
