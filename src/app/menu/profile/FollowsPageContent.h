#pragma once

#include "app/menu/SubPageContent.h"
#include "backend/RequestResult.h"
#include "backend/records/Social.h"
#include "engine/Event.h"
#include "engine/Routine.h"
#include "ui/ScrollList.h"

#include <string>
#include <vector>

namespace warren {

class PageLoader;

// A list of players who follow the shown player, or whom that player follows, the newest first.
class FollowsPageContent : public SubPageContent, public ScrollListDelegate {
public:
    void OnCreate() override;
    void OnStart() override;

    int GetNumberOfCells(ScrollList& list) override;
    float GetCellViewSize(ScrollList& list, int dataIndex) override;
    CellView& GetCellView(ScrollList& list, int dataIndex) override;

protected:
    // Fetches entries older than `olderThan`, or the newest ones if that is empty.
    virtual Task<RequestResult<FollowsResponse>> Fetch(const std::string& userId, const std::string& olderThan) = 0;

    const std::string& ShownUserId() const;
    std::vector<ZiduzezoUser>& Follows() { return _follows; }
    void Show() const;

private:
    Routine FetchData();

    ScrollList* _list = nullptr;
    PageLoader* _loader = nullptr;
    std::vector<ZiduzezoUser> _follows;
    std::string _oldestCreatedAt; // empty until the first page has arrived
    bool _hasMore = false;
};

class FollowersPageContent final : public FollowsPageContent {
public:
    std::string PageEventId() const override { return "FOLLOWERS"; }
    void OnStart() override;
    void OnDestroy() override { _followingChanged.End(); }

protected:
    Task<RequestResult<FollowsResponse>> Fetch(const std::string& userId, const std::string& olderThan) override;

private:
    void OnFollowingChanged(const std::string& targetUserId, bool isFollowing);

    Subscription _followingChanged;
};

class FollowingPageContent final : public FollowsPageContent {
public:
    std::string PageEventId() const override { return "FOLLOWING"; }
    void OnStart() override;

protected:
    Task<RequestResult<FollowsResponse>> Fetch(const std::string& userId, const std::string& olderThan) override;
};

} // namespace warren
