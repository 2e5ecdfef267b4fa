/*
 * Fetches the pages of a player's follow lists, and follows or unfollows other players. Both lists
 * go through GetPage and both changes through Change, so that paths and the update after a success
 * are each handled in one place.
 */
#include "backend/social/RemoteUserFollowManager.h"

#include "backend/records/UserData.h"

#include <utility>

namespace warren {

Task<RequestResult<FollowsResponse>> RemoteUserFollowManager::GetFollowing(std::string_view userId,
                                                                           std::string_view olderThan) {
    return GetPage("following/", userId, olderThan);
}

Task<RequestResult<FollowsResponse>> RemoteUserFollowManager::GetFollowers(std::string_view userId,
                                                                           std::string_view olderThan) {
    return GetPage("followers/", userId, olderThan);
}

Task<RequestResult<FollowsResponse>> RemoteUserFollowManager::GetPage(std::string_view list, std::string_view userId,
                                                                      std::string_view olderThan) {
    // For the list "following/", the user "u1" and `olderThan` "5", the path becomes
    // "/userFollows/following/u1?olderThan=5". An empty `olderThan` leaves out the parameter and
    // thus asks for the first page.
    std::string path = "/userFollows/" + std::string(list) + Url::Escape(userId);
    if (!olderThan.empty())
        path += "?olderThan=" + Url::Escape(olderThan);
    return SendRequestAsync<FollowsResponse>(GETRequest(path), nullptr);
}

Task<RequestResult<FollowResponse>> RemoteUserFollowManager::Follow(const std::string& targetUserId) {
    return Change(POSTRequest("/userFollows/follow/" + Url::Escape(targetUserId)), targetUserId, true);
}

Task<RequestResult<FollowResponse>> RemoteUserFollowManager::Unfollow(const std::string& targetUserId) {
    return Change(DELETERequest("/userFollows/unfollow/" + Url::Escape(targetUserId)), targetUserId, false);
}

// Takes the id by value: the coroutine still needs it after the request, when a string referenced
// by the caller may be gone.
Task<RequestResult<FollowResponse>> RemoteUserFollowManager::Change(WebRequest request, std::string targetUserId,
                                                                    bool isFollowing) {
    RequestResult<FollowResponse> result = co_await SendRequestAsync<FollowResponse>(std::move(request), nullptr);
    if (result.success) {
        // The count is taken from the response instead of being adjusted by one here. It is stored
        // before the event is raised, so handlers already see the new number. After a failure,
        // neither happens.
        UserData::Current().followingCount = result.success->responseObject.followingCount;
        onFollowingChanged.Raise(targetUserId, isFollowing);
    }
    co_return result;
}

} // namespace warren
