/*
 * Describes the responses about followers, search results and news. GetNewsUpdatesResponse builds
 * on the record of NewsUpdate, which holds a single piece of news.
 */
#include "backend/records/Social.h"

#include "engine/Record.h"

namespace warren {

// The list comes with its paging state: `hasMore` and the time from which the next page continues.
template<> Record<FollowsResponse> Describe() {
    return {
        {"follows", &FollowsResponse::follows},
        {"hasMore", &FollowsResponse::hasMore},
        {"oldestCreatedAt", &FollowsResponse::oldestCreatedAt},
    };
}

template<> Record<FollowResponse> Describe() {
    return {{"followingCount", &FollowResponse::followingCount}};
}

template<> Record<GetSearchResultsResponse> Describe() {
    return {{"users", &GetSearchResultsResponse::users}};
}

template<> Record<NewsUpdate> Describe() {
    return {
        {"text", &NewsUpdate::text},
        {"createdAt", &NewsUpdate::createdAt},
    };
}

template<> Record<GetNewsUpdatesResponse> Describe() {
    return {{"newsUpdates", &GetNewsUpdatesResponse::newsUpdates}};
}

} // namespace warren
