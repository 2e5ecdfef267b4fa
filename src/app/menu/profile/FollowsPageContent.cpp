/*
 * Shows a paged list of players inside a tab of a profile page. OnCreate connects the loader to
 * FetchData, and OnStart begins the first load. FetchData awaits the Fetch of the subclass, which
 * picks followers or followed players, and merges the page into the list that the delegate methods
 * read. The time of the oldest entry serves as the cursor between pages. The followers list also
 * changes without a request when the current player follows or unfollows the shown player.
 */
#include "app/menu/profile/FollowsPageContent.h"

#include "app/menu/PulloutMenuExtensions.h"
#include "app/menu/profile/ProfilePageContent.h"
#include "app/menu/search/ZiduzezoUserCell.h"
#include "backend/records/User.h"
#include "backend/records/UserData.h"
#include "backend/social/RemoteUserFollowManager.h"
#include "engine/ListenWhileAlive.h"
#include "shell/App.h"
#include "shell/menu/PageLoader.h"
#include "shell/menu/ZBPageData.h"
#include "ui/Button.h"
#include "ui/Child.h"
#include "ui/Label.h"

namespace warren {

void FollowsPageContent::OnCreate() {
    SubPageContent::OnCreate();
    _list = &Child<ScrollList>(*this, "list");
    _loader = &Owner().AddComponent<PageLoader>();
    _loader->fetch = [this] { return FetchData(); };
    // Clearing the cursor is what turns the next load into a first page. The entries themselves
    // stay until FetchData has new ones to put in their place.
    _loader->renew = [this] { // reloads the list from the newest entry
        _oldestCreatedAt.clear();
        _loader->Begin();
    };
    _loader->ShowIn(*_list, *this, [this] { return _hasMore; });
}

void FollowsPageContent::OnStart() {
    SubPageContent::OnStart();
    _loader->Begin();
}

// The cast is unchecked, so these pages work only as tabs of a ProfilePageContent.
const std::string& FollowsPageContent::ShownUserId() const {
    return static_cast<ProfilePageContent*>(GetTabbedPageContent())->Profile().user.id;
}

Routine FollowsPageContent::FetchData() {
    const auto response = co_await Fetch(ShownUserId(), _oldestCreatedAt);
    if (response.success) {
        // An empty cursor means that this response is the first page, so it replaces the entries;
        // later pages are appended. With pages of 20, the second load brings the list to 40, and a
        // renewal takes it back to 20. This test must come before the cursor is overwritten below.
        if (_oldestCreatedAt.empty())
            _follows.clear();
        const FollowsResponse& page = response.success->responseObject;
        _follows.insert(_follows.end(), page.follows.begin(), page.follows.end());
        _oldestCreatedAt = page.oldestCreatedAt;
        _hasMore = page.hasMore;
        // Set only after a success, so a failed request doesn't claim that the list is empty.
        Child<Element>(*this, "nobody").Owner().SetActive(_follows.empty());
    } else if (response.failure) {
        _loader->Fail(*response.failure);
    }
    Show();
}

void FollowsPageContent::Show() const {
    ScrollListExtensions::ReloadDataWithDeselect(_list);
}

int FollowsPageContent::GetNumberOfCells(ScrollList&) {
    return static_cast<int>(_follows.size());
}

float FollowsPageContent::GetCellViewSize(ScrollList& list, int) {
    return list.HeightOf("user_row");
}

CellView& FollowsPageContent::GetCellView(ScrollList& list, int dataIndex) {
    auto& row = list.TakeCell<ZiduzezoUserCell>("user_row");
    row.Configure(_follows[static_cast<size_t>(dataIndex)], PageEventId());
    return row;
}

Task<RequestResult<FollowsResponse>> FollowersPageContent::Fetch(const std::string& userId,
                                                                 const std::string& olderThan) {
    return AppOf(*this).Client<RemoteUserFollowManager>().GetFollowers(userId, olderThan);
}

void FollowersPageContent::OnStart() {
    FollowsPageContent::OnStart();
    // The text depends on whose profile this is, which doesn't change while the page is open, so
    // it is set once. FetchData decides whether it is visible.
    Child<Label>(*this, "nobody/Text")
        .SetTerm(ShownUserId() == User::Current().id ? "Pullout/Profile/NO_FOLLOWERS"
                                                     : "Pullout/Profile/BE_FIRST_FOLLOWER");
    _followingChanged = ListenWhileAlive(
        *this, AppOf(*this).Client<RemoteUserFollowManager>().onFollowingChanged,
        [this](const std::string& target, bool isFollowing) { OnFollowingChanged(target, isFollowing); });
}

// Adds or removes the current player, who has just followed or unfollowed the shown player.
void FollowersPageContent::OnFollowingChanged(const std::string& targetUserId, bool isFollowing) {
    if (targetUserId != ShownUserId())
        return;
    // Removing the player first keeps the entry unique, even if a fetched page already contained
    // it. After a follow, the player goes to the front, as the newest entry. The cursor stays as
    // it is, because it concerns only the oldest entry.
    std::erase_if(Follows(), [](const ZiduzezoUser& user) { return user.id == User::Current().id; });
    if (isFollowing)
        Follows().insert(Follows().begin(), ToZiduzezoUser(User::Current(), UserData::Current()));
    Child<Element>(*this, "nobody").Owner().SetActive(Follows().empty());
    Show();
}

Task<RequestResult<FollowsResponse>> FollowingPageContent::Fetch(const std::string& userId,
                                                                 const std::string& olderThan) {
    return AppOf(*this).Client<RemoteUserFollowManager>().GetFollowing(userId, olderThan);
}

void FollowingPageContent::OnStart() {
    FollowsPageContent::OnStart();
    Child<Button>(*this, "search").onClick.AddForever([this] {
        GetPulloutMenu()->LoadPageData(ZBPageData::SearchPageData());
    });
}

} // namespace warren
