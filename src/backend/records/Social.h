#pragma once

#include "backend/records/User.h"
#include "engine/RecordFwd.h"

#include <cstdint>
#include <string>
#include <vector>

// Responses about followers, search results and news.
namespace warren {

struct FollowsResponse {
    std::vector<ZiduzezoUser> follows; // newest first
    bool hasMore = false;
    std::string oldestCreatedAt; // ISO 8601; send it to get the next page
};

struct FollowResponse {
    int32_t followingCount = 0;
};

struct GetSearchResultsResponse {
    std::vector<ZiduzezoUser> users;
};

struct NewsUpdate {
    std::string text;
    std::string createdAt; // ISO 8601
};

struct GetNewsUpdatesResponse {
    std::vector<NewsUpdate> newsUpdates; // newest first
};

template<> Record<FollowsResponse> Describe();
template<> Record<FollowResponse> Describe();
template<> Record<GetSearchResultsResponse> Describe();
template<> Record<NewsUpdate> Describe();
template<> Record<GetNewsUpdatesResponse> Describe();

} // namespace warren
