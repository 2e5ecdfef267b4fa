#pragma once

#include "backend/records/User.h"
#include "engine/RecordFwd.h"

#include <cstdint>
#include <string>
#include <vector>

// Who follows whom, who is found, and what is new.
namespace warren {

struct FollowsResponse {
    std::vector<ZiduzezoUser> follows; // the newest first
    bool hasMore = false;
    std::string oldestCreatedAt; // ISO 8601; the next page begins below it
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
    std::vector<NewsUpdate> newsUpdates; // the newest first
};

template<> Record<FollowsResponse> Describe();
template<> Record<FollowResponse> Describe();
template<> Record<GetSearchResultsResponse> Describe();
template<> Record<NewsUpdate> Describe();
template<> Record<GetNewsUpdatesResponse> Describe();

} // namespace warren
