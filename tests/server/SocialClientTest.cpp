/*
 * Plays the social features from two sides: the game's own remote managers, which the fixture
 * connects to a backend, and a plain TestClient called fan, which sends requests as a second
 * device. Typically one side changes something and the other is asked what it sees. Two tests also
 * open the backend's SQLite file, to change a date or to read what was kept. Get collects an
 * answer that must succeed, while Await is used where a failure is expected. The managers live as
 * long as the test, so badges and follow counts carry over from one step to the next.
 */
#include "AccountFixture.h"

#include "backend/accounts/UserRecordManagers.h"
#include "backend/social/RemoteBugReportManager.h"
#include "backend/social/RemoteNewsUpdateManager.h"
#include "backend/social/RemoteNotificationsManager.h"
#include "backend/social/RemoteSearchManager.h"
#include "backend/social/RemoteUserFollowManager.h"

#include <set>

namespace warren {
namespace {

struct SocialClientTest : AccountTest {
    RemoteUserFollowManager& follows = server.AddComponent<RemoteUserFollowManager>();
    RemoteNotificationsManager& notifications = server.AddComponent<RemoteNotificationsManager>();
    RemoteSearchManager& search = server.AddComponent<RemoteSearchManager>();
    RemoteNewsUpdateManager& news = server.AddComponent<RemoteNewsUpdateManager>();
    RemoteBugReportManager& bugReports = server.AddComponent<RemoteBugReportManager>();
    TestClient fan{backend->Port(), "the device of somebody who follows"};

    // Asks for the badges and runs frames until the manager reports them, so that whatever a test
    // reads next comes from this request and not from an earlier one. The subscription comes
    // before the request, or an early answer could go unheard.
    void WaitForBadges() {
        bool isTold = false;
        const Subscription told = notifications.onBadgesUpdated.Add([&](bool) { isTold = true; });
        notifications.GetBadges();
        // 20000 frames with a sleep of 200 microseconds each give the server at least four
        // seconds. If nothing comes by then, the loop ends and the check below fails, instead of
        // the test hanging.
        for (int frame = 0; frame < 20000 && !isTold; ++frame) {
            loop.RunFrame(0.001f);
            std::this_thread::sleep_for(std::chrono::microseconds(200));
        }
        EXPECT_TRUE(isTold);
    }
};

TEST_F(SocialClientTest, FollowersAreCountedAndNotifiedOnce) {
    const std::string ada = SignUp("ada@example.org").id;
    const std::string fanId = fan.LogInAsGuest().user.id;
    WaitForBadges();
    EXPECT_FALSE(notifications.ShouldEnableNotificationsPageBadge())
        << "news from before the sign-up must not be announced";
    // A date this far ahead makes the news newer than the account, whatever the clock says when
    // the test runs.
    Database(folder.Path() / "backend.sqlite")
        .Run("UPDATE content SET json = json_set(json, '$.createdAt', '2999-01-01T00:00:00Z') WHERE kind = 'news'");
    WaitForBadges();
    EXPECT_EQ(notifications.NotificationBadges(), std::vector{NotificationType::NewsUpdate});
    // Fetching the page counts as having read it: the next request for badges must come back
    // without the news.
    Get(notifications.GetNotificationsPageContent(nullptr));
    WaitForBadges();
    EXPECT_FALSE(notifications.ShouldEnableNotificationsPageBadge());
    // Following twice must count once, so both rounds expect 1 and not 1 and then 2.
    for (int i = 0; i < 2; ++i)
        EXPECT_EQ(fan.Send("POST", "/userFollows/follow/" + ada).As<FollowResponse>().followingCount, 1);
    // Nobody can follow himself, which is a bad request, or somebody who doesn't exist, which is
    // not found.
    EXPECT_EQ(fan.Send("POST", "/userFollows/follow/" + fanId).status, 400);
    EXPECT_EQ(fan.Send("POST", "/userFollows/follow/nobody").status, 404);

    // Two requests to follow have been sent, but they must lead to a single notification.
    WaitForBadges();
    EXPECT_EQ(notifications.NotificationBadges(), std::vector{NotificationType::NewFollowers});
    const auto page = Get(notifications.GetNotificationsPageContent(nullptr));
    ASSERT_EQ(page.notifications.size(), 1u);
    EXPECT_EQ(page.notifications[0].targetUser, fanId);
    ASSERT_NE(page.userById.Find(fanId), nullptr);
    // The flag is meant from the reader's side: the fan follows her, but she doesn't follow him
    // yet.
    EXPECT_FALSE(page.userById.Find(fanId)->isFollowing);
    // The badges must be gone at once, without asking the server. The wait after it checks that
    // the server doesn't bring them back.
    notifications.AcknowledgeNotificationPage();
    EXPECT_TRUE(notifications.NotificationBadges().empty());
    WaitForBadges();
    EXPECT_TRUE(notifications.NotificationBadges().empty());

    std::vector<std::pair<std::string, bool>> changes;
    // Notes each change in its order, so that a missing, doubled or swapped call shows in the
    // comparison below.
    const Subscription told = follows.onFollowingChanged.Add(
        [&](const std::string& user, bool isFollowing) { changes.emplace_back(user, isFollowing); });
    Get(follows.Follow(fanId));
    EXPECT_EQ(UserData::Current().followingCount, 1);
    // The fan is still her only follower. Since she follows him now, the flag that was false on
    // the notifications page is true here.
    EXPECT_TRUE(Get(follows.GetFollowers(ada)).follows.at(0).isFollowing);
    Get(follows.Unfollow(fanId));
    EXPECT_EQ(UserData::Current().followingCount, 0);
    EXPECT_TRUE(Get(follows.GetFollowing(ada)).follows.empty());
    EXPECT_EQ(changes, (std::vector<std::pair<std::string, bool>>{{fanId, true}, {fanId, false}}));

    // Players who delete their account are no longer counted.
    fan.Send("POST", "/users/deleteAccount", R"({"password":""})");
    // The count is taken from the answer to a new login, so it is what the server counts now.
    EXPECT_EQ(Get(users->LoginAsGuest(nullptr)).userData.followersCount, 0);
    EXPECT_TRUE(Get(follows.GetFollowers(ada)).follows.empty());
}

// Walks through the pages by giving the oldest date of one page to the next request. The number of
// different ids shows whether a fan was skipped, and the number of rows whether one was listed
// twice, so both must be 35.
TEST_F(SocialClientTest, EachFollowerIsListedOnce) {
    const std::string ada = SignUp("ada@example.org").id;
    constexpr int Fans = 35;
    for (int i = 0; i < Fans; ++i) {
        // A new token makes the same client a new guest in each round.
        fan.deviceToken = "the device of the fan number " + std::to_string(i);
        fan.LogInAsGuest();
        // The pauses come before the follows of the fans 3 and 20, which gives groups of 3, 17 and
        // 15. Within a group the dates lie close together, and between groups they are more than a
        // second apart.
        if (i == 3 || i == 20)
            std::this_thread::sleep_for(std::chrono::milliseconds(1100));
        fan.Send("POST", "/userFollows/follow/" + ada);
    }
    std::set<std::string> seen;
    int listed = 0;
    int pages = 0;
    // Starts with hasMore set, so that the first page is requested, and without a date to continue
    // from.
    FollowsResponse page{.follows = {}, .hasMore = true, .oldestCreatedAt = {}};
    // The limit on pages ends the loop even if hasMore stays true.
    for (; page.hasMore && pages < Fans; ++pages) {
        page = Get(follows.GetFollowers(ada, page.oldestCreatedAt));
        for (const ZiduzezoUser& user : page.follows)
            seen.insert(user.id);
        listed += static_cast<int>(page.follows.size());
    }
    EXPECT_EQ(seen.size(), size_t{Fans});
    EXPECT_EQ(listed, Fans);
    // With a single page, going on from a date would not have been tested at all.
    EXPECT_GT(pages, 1);
}

TEST_F(SocialClientTest, BuildersOfShippedLevelsOwnWhatTheyWear) {
    SignUp("ada@example.org");
    const std::string id = Get(search.GetSearchResults("Hops-a-lot", nullptr)).users.at(0).id;
    const UserData shelf = Get(server.AddComponent<RemoteUserDataManager>().GetProfile(id, nullptr)).userData;
    EXPECT_EQ(shelf.itemsCount, 2) << "the builder must own a rabbit and its ring";
    EXPECT_FALSE(shelf.equippedRabbit.inventoryItemId.empty());
}

TEST_F(SocialClientTest, PlayersAreFoundByTheirNames) {
    const std::string ada = SignUp("ada@example.org").id;
    // Some of these parts are also in "Grandma", but names that begin with the part come first.
    for (const char* part : {"aD", "ADA", "da"})
        EXPECT_EQ(std::ranges::count(Get(search.GetSearchResults(part, nullptr)).users, ada, &ZiduzezoUser::id), 1)
            << part;
    // "aD" begins her name, so she has to be first and not just somewhere in the list.
    EXPECT_EQ(Get(search.GetSearchResults("aD", nullptr)).users.at(0).id, ada);
    // Here the text is in the middle of the name and in another case, and must still be found.
    EXPECT_EQ(Get(search.GetSearchResults("ANDMA", nullptr)).users.at(0).usernameDisplay, "Grandma Rose");
    // As patterns, the first two would match by wildcard; the third would end the parameter in the
    // address, and the fourth would end a string in SQL. All must be taken literally and find
    // nobody, and so must an empty text.
    for (const char* text : {"%", "_da", "a&q=", "' OR 1=1 --", ""})
        EXPECT_TRUE(Get(search.GetSearchResults(text, nullptr)).users.empty()) << text;
    const std::string guest = fan.LogInAsGuest().user.usernameDisplay;
    // A zero byte in the middle of the text must be answered like any other search.
    EXPECT_EQ(fan.Send("GET", "/search?q=a%00b").status, 200);
    EXPECT_EQ(Get(search.GetSearchResults(guest, nullptr)).users.at(0).usernameDisplay, guest);
    EXPECT_EQ(Get(search.GetSearchResults(guest, nullptr)).users.at(0).displayRole, DiscordRole::Verified);
    EXPECT_EQ(Get(search.GetSearchResults("ada", nullptr)).users.at(0).displayRole, DiscordRole::Pellmont)
        << "administrators must be marked in search results";
    EXPECT_FALSE(Get(search.GetSearchResults(" Hazel ", nullptr)).users.empty())
        << "builders of shipped levels must be found";
    // SQLite's own comparison ignores case for ASCII letters only by default, so a Cyrillic name
    // in mixed case shows whether other letters are folded, too.
    User::Current().usernameDisplay = "Жанна";
    Get(users->UpdateUser(User::Current(), {"usernameDisplay"}, nullptr));
    EXPECT_EQ(Get(search.GetSearchResults("жАнн", nullptr)).users.at(0).id, ada);
    EXPECT_FALSE(Get(news.GetNewsUpdates(nullptr)).newsUpdates.empty());
}

TEST_F(SocialClientTest, ABugReportIsSentUnlessItIsTooLarge) {
    Get(users->LoginAsGuest(nullptr));
    BugReport report;
    report.description = "The rabbit \"hovers\"";
    report.sceneName = "PlayScene";
    Get(bugReports.Create(report));
    Get(bugReports.ReportLevelCrash("forest_1"));
    report.description.assign(RemoteBugReportManager::MostCharacters, 'x');
    // Await, since this failure is wanted. The description alone has as many characters as the
    // limit names, and that is already too much.
    const auto refused = Await(bugReports.Create(report));
    ASSERT_TRUE(refused.failure);
    EXPECT_EQ(refused.failure->error->message, "Errors/TOO_LARGE");
    EXPECT_EQ(refused.failure->uri, "");
}

// Both kinds of reports compete for the same room. The player's own must survive a flood of
// automatic ones, while newer ones of his own may push out everything older.
TEST_F(SocialClientTest, AutomaticReportsDontReplaceWrittenOnes) {
    Get(users->LoginAsGuest(nullptr));
    const auto write = [&](const std::string& text) {
        BugReport report;
        report.description = text;
        Get(bugReports.Create(report));
    };
    const auto crash = [&] { Get(bugReports.ReportLevelCrash("forest_1")); };
    write("help");
    for (int i = 0; i < 12; ++i)
        crash();
    write("please");

    Database data(folder.Path() / "backend.sqlite");
    // Turns the table into one string, such as "help,The game,please,", by taking the first eight
    // characters of each description in the order of arrival. The rows are gone when the loop
    // ends, which is before the transaction does.
    const auto found = [&data] {
        std::string texts;
        data.Transaction([&] {
            for (Rows rows = data.Select("SELECT substr(json ->> 'description', 1, 8) FROM bugReports ORDER BY number");
                 rows.Next();)
                texts += rows.Text(0) + ",";
        });
        return texts;
    };
    // Of the twelve crashes eight are left. With "help" before and "please" after them, that makes
    // ten reports.
    std::string expected = "help,";
    for (int i = 0; i < 8; ++i)
        expected += "The game,";
    EXPECT_EQ(found(), expected + "please,");

    expected.clear();
    for (int i = 0; i < 10; ++i) {
        write(std::to_string(i));
        expected += std::to_string(i) + ",";
    }
    // Ten written reports are kept now, so this automatic one must not displace any of them.
    crash();
    EXPECT_EQ(found(), expected) << "only the player's newest written reports must be kept";
}

} // namespace
} // namespace warren
