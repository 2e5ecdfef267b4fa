#include "backend/records/Social.h"
#include "core/StringExtensions.h"
#include "engine/Utf16.h"
#include "server/Content.h"
#include "server/Follows.h"
#include "server/Notifications.h"
#include "server/Players.h"
#include "server/Router.h"
#include "server/VisibleText.h"
#include "server/calls/Calls.h"

#include <algorithm>

namespace warren {

namespace {

// The number of followers on a page. A page can be longer, because the client requests the next page by a time in
// seconds, so all followers of the same second must be on one page.
constexpr size_t FollowsOnPage = 30;
constexpr int64_t MostFound = 50;

// Reads a page of players from `rows`, which contains users and times, newest first.
FollowsResponse ReadPage(const Call& call, Rows rows) {
    FollowsResponse page;
    while (rows.Next()) {
        const std::string createdAt = rows.Text(1);
        page.hasMore = page.follows.size() >= FollowsOnPage && createdAt != page.oldestCreatedAt;
        if (page.hasMore)
            break;
        page.follows.push_back(Players::PublicView(call, Players::Load(call, rows.Text(0))));
        page.oldestCreatedAt = createdAt;
    }
    return page;
}

// Returns the time from the query. If there is none, returns one later than all stored times.
std::string Cursor(const Call& call) {
    const std::string_view olderThan = call.Query("olderThan");
    return std::string(olderThan.empty() ? "9999" : olderThan);
}

FollowsResponse GetFollowing(Call& call) {
    return ReadPage(call, call.data.Select("SELECT followed, createdAt FROM follows WHERE follower = ? "
                                           "AND createdAt < ? ORDER BY createdAt DESC",
                                           call.arguments[0], Cursor(call)));
}

FollowsResponse GetFollowers(Call& call) {
    return ReadPage(call, call.data.Select("SELECT follower, createdAt FROM follows WHERE followed = ? "
                                           "AND createdAt < ? ORDER BY createdAt DESC",
                                           call.arguments[0], Cursor(call)));
}

// Whether the target hasn't been notified of this follower before.
bool IsNews(const Call& call, const std::string& target) {
    return !call.data
                .Select("SELECT 1 FROM notifications WHERE user = ? AND targetUser = ? AND type = ?", target,
                        call.userId, static_cast<int64_t>(NotificationType::NewFollowers))
                .Next();
}

FollowResponse Follow(Call& call) {
    const std::string& target = call.arguments[0];
    if (target == call.userId)
        throw Refusal{400, "Errors/NOT_ALLOWED"};
    Players::Load(call, target); // throws for an unknown player
    if (Follows::Begin(call.data, call.userId, target) && IsNews(call, target))
        Notifications::Tell(
            call, target,
            {.createdAt = {}, .targetUser = call.userId, .type = NotificationType::NewFollowers, .clientData = {}});
    return {Players::LoadCaller(call).data.followingCount};
}

FollowResponse Unfollow(Call& call) {
    Follows::End(call.data, call.userId, call.arguments[0]);
    return {Players::LoadCaller(call).data.followingCount};
}

// Finds players whose name begins with the text. An exact match comes first.
Rows FindBeginning(const Call& call, const std::string& text) {
    return call.data.Select("SELECT user FROM names WHERE name >= ?1 AND name < ?1 || char(1114111) "
                            "ORDER BY name LIMIT ?2",
                            text, MostFound);
}

// Finds players whose name contains the text, but doesn't begin with it. The index needs at least three characters;
// shorter texts are searched in all names.
Rows FindInside(const Call& call, const std::string& text) {
    constexpr int IndexedLength = 3;
    const auto begins = [](char byte) { return (static_cast<unsigned char>(byte) & 0xC0) != 0x80; };
    if (std::ranges::count_if(text, begins) < IndexedLength)
        return call.data.Select("SELECT user FROM names WHERE instr(name, ?) > 1 LIMIT ?", text, MostFound);
    return call.data.Select(
        "SELECT user FROM names WHERE number IN "
        "(SELECT rowid FROM partsOfNames WHERE name MATCH '\"' || replace(?1, '\"', '\"\"') || '\"') "
        "AND instr(name, ?1) > 1 LIMIT ?2",
        text, MostFound);
}

// Finds players whose name contains the text. Names that begin with it come first.
GetSearchResultsResponse Search(Call& call) {
    GetSearchResultsResponse response;
    const std::string text = StringExtensions::ToLower(StringExtensions::Trim(VisibleText(call.Query("q"))));
    // Returns nothing for texts that match no name, but would make the search slow or fail.
    if (text.empty() || ToUtf16(text).size() > Players::LongestName || text.find('\0') != std::string::npos)
        return response;
    const auto add = [&](Rows rows) {
        while (response.users.size() < MostFound && rows.Next())
            response.users.push_back(Players::PublicView(call, Players::Load(call, rows.Text(0))));
    };
    add(FindBeginning(call, text));
    if (response.users.size() < MostFound)
        add(FindInside(call, text));
    return response;
}

GetNewsUpdatesResponse GetNewsUpdates(Call& call) {
    GetNewsUpdatesResponse response;
    for (const auto& [id, news] : Content::All<NewsUpdate>(call.data, ContentKind::News))
        response.newsUpdates.push_back(news);
    std::stable_sort(response.newsUpdates.begin(), response.newsUpdates.end(),
                     [](const NewsUpdate& a, const NewsUpdate& b) { return a.createdAt > b.createdAt; });
    return response;
}

} // namespace

void AddSocialCalls(Router& router) {
    router.Add("GET /userFollows/following/{user}", Access::Player, GetFollowing);
    router.Add("GET /userFollows/followers/{user}", Access::Player, GetFollowers);
    router.Add("POST /userFollows/follow/{user}", Access::Player, Follow);
    router.Add("DELETE /userFollows/unfollow/{user}", Access::Player, Unfollow);
    router.Add("GET /search", Access::Player, Search);
    router.Add("GET /newsUpdates", Access::Player, GetNewsUpdates);
}

} // namespace warren
