/*
 * Follows levels through building, publishing, playing, rewards, recorded rounds, hint tests and
 * migration, using the game's own managers and plain HTTP requests against a local server. The
 * managers act for the one player in ServerContext::Instance(), so a test switches players by
 * saving that context and assigning it back later, while raw and other TestClients have sessions
 * of their own. States that requests can't easily produce, such as a used-up daily limit or an old
 * date, are written into backend.sqlite, and the next request must react to them. Get unwraps a
 * successful result, while Await leaves a failure for the test to inspect.
 */
#include "KingdomFixture.h"

#include "backend/items/RemoteInventoryManager.h"
#include "backend/items/RemotePurchaseManager.h"
#include "backend/kingdom/UnsentPlays.h"
#include "backend/kingdom/ZBPRemoteInventoryManager.h"
#include "backend/social/RemoteNotificationsManager.h"
#include "backend/social/RemoteUserFollowManager.h"
#include "server/LevelRecords.h"

#include <functional>
#include <future>
#include <utility>

namespace warren {
namespace {

struct LevelClientTest : KingdomTest {
    // What a player sees who is in a level while its author changes it.
    struct Visit {
        Level level;
        ServerContext author;
        // The player's record as it was when the level was opened. It isn't read again after the
        // author has acted, so a test that changes the stored record must adapt this copy.
        UserLevelData record;
    };
    // Publishes a level as a guest, opens it as a second player and then runs authorActs in the
    // author's context. Afterwards the second player is current again, so a test can directly send
    // late results for the returned record. The level and the record are fetched before
    // authorActs, because they may be out of reach later.
    Visit VisitWhile(const std::function<void(const Level&)>& authorActs) {
        Get(users->LoginAsGuest(nullptr));
        // Braced initialisers are evaluated from left to right, so Publish has finished before the
        // author's context is copied.
        Visit visit{.level = Publish(), .author = ServerContext::Instance(), .record = {}};
        BecomeAnother();
        visit.record = *Get(levels.PlaySharedLevel(visit.level.sharingToken, nullptr)).userLevelData;
        // The exchange saves the player's context and installs the author's in one step. Without
        // the assignment after authorActs, the test would go on as the author.
        const ServerContext player = std::exchange(ServerContext::Instance(), visit.author);
        authorActs(visit.level);
        ServerContext::Instance() = player;
        return visit;
    }
};

TEST_F(LevelClientTest, ALevelIsBuiltPublishedAndPlayed) {
    Get(users->LoginAsGuest(nullptr));
    const std::string author = User::Current().id;
    // No real count is -1, so the later comparison with 1 also proves that the callback was
    // called.
    int32_t published = -1;
    const auto count = levels.onPublishedLevelsCountChanged.Add([&published](int32_t now) { published = now; });

    Level level = Get(levels.CreateLevel(Template(), nullptr));
    EXPECT_EQ(level.sharingToken.size(), 6u);
    // The new draft has the template's content and no winning round, so publishing must fail here
    // and succeed only after Finished has supplied a round.
    EXPECT_EQ(Await(levels.PublishLevel(level, nullptr)).failure->error->code, RequestError::Code::NotValidated);

    level.name = "Mind the carrot";
    Get(levels.UpdateLevelName(level, nullptr));
    // Finished replaces content, size, hash and validation but leaves the name alone, so the name
    // that was set before must come back from the content update.
    level = Finished(level);
    EXPECT_EQ(Get(levels.UpdateLevelContent(level, nullptr)).level.name, "Mind the carrot");
    EXPECT_EQ(Get(levels.GetWorkshopPageContent(nullptr)).draftLevels.size(), 1u);
    Get(levels.PublishLevel(level, nullptr));
    EXPECT_EQ(published, 1);
    EXPECT_EQ(ZBPUserAppData::Current().publishedLevelsCount, 1);

    UserLevelData own = *Get(levels.PlaySharedLevel(level.sharingToken, nullptr)).userLevelData;
    // Mask 7 has three bits set, which stand for three pieces of gold. Another player would get 10
    // gold for each, 30 in total, but here the author is playing, so neither the gold nor the vote
    // may count.
    own.plays = own.rating = 1;
    own.goldFoundMask = 7;
    Get(levelData.UpdateUserLevelData(own, author, {"plays", "rating", "goldFoundMask"}, nullptr));
    EXPECT_EQ(UserData::Current().inventory.gold, 0) << "authors must not earn gold in their own levels";
    EXPECT_EQ(Get(levels.GetLevelStats(level.id, nullptr)).upVotes, 0);

    // Players keep the published version while the author edits the level.
    level.jsonDefinition = R"({"version":2,"tiles":[]})";
    EXPECT_TRUE(Get(users->LoginAsGuest(nullptr)).userAppData.lastActivityDeepLink.ends_with("://build"))
        << "the game must return to the editor, which may have unsaved edits";
    Get(levels.UpdateLevelContent(level, nullptr));
    // From here on the draft and the published version differ: the author resumes the draft
    // without tiles, while the next player must still receive the content that was published.
    EXPECT_EQ(Get(levels.ResumeBuildLevel(nullptr)).jsonDefinition, level.jsonDefinition);

    BecomeAnother();
    const auto play = Get(levels.PlayCommunityLevel("newest", nullptr));
    EXPECT_EQ(play.filterUsed, "newest");
    EXPECT_EQ(play.level.id, level.id);
    EXPECT_NE(play.level.jsonDefinition, level.jsonDefinition);
    // The validation contains the author's winning round, so it must not be part of what players
    // receive.
    EXPECT_FALSE(play.level.validation);
    EXPECT_EQ(FromJson<ZiduzezoUser>(play.level.owner.text)->id, author);
    // A space before the token and a slash after it must not prevent the level from being found.
    // Opening the level by its token must also reuse the record that the community request
    // created, or the player would have two records for one level.
    EXPECT_EQ(Get(levels.PlaySharedLevel(" " + level.sharingToken + "/", nullptr)).userLevelData->id,
              play.userLevelData->id);

    UserLevelData record = *play.userLevelData;
    record.plays = 1;
    // Mask 3 has two bits set, so two pieces are paid at 10 gold each, which makes 20. The lists
    // below show the number of pieces, 2, and not the amount of gold.
    record.goldFoundMask = 3;
    Get(levelData.UpdateUserLevelData(record, User::Current().id, {"plays", "goldFoundMask"}, nullptr));
    EXPECT_EQ(UserData::Current().inventory.gold, 20);
    const auto recent = Get(levels.GetRecentlyPlayed(nullptr));
    EXPECT_EQ(*recent.goldFoundCountByLevelId.Find(level.id), 2);
    EXPECT_NE(recent.userById.Find(author), nullptr);
    EXPECT_EQ(*Get(levelPacks.GetBuilderLevelPackProgress(author, nullptr)).goldFoundByLevelId.Find(level.id), 2);
    EXPECT_EQ(Get(levels.GetPublishedBuilderLevelIndex(author, nullptr)).begin()->second.name, "Mind the carrot");

    for (const auto& refused :
         {Await(levels.UpdateLevelName(level, nullptr)), Await(levels.UnpublishLevel(level, nullptr))})
        EXPECT_EQ(refused.failure->statusCode, 400) << "players must not change other players' levels";
    EXPECT_TRUE(Await(levels.DeleteLevel(level.id, nullptr)).failure);
    EXPECT_TRUE(Await(levels.BuildLevel(level.id, nullptr)).failure);
    EXPECT_TRUE(Await(levels.GetLevelToMigrate(nullptr)).failure);
}

// Two players visit the level: one wins and votes for it through the managers, the other only
// makes claims over HTTP. The author then reads the statistics and rounds, changes the draft and
// finally deletes everything.
TEST_F(LevelClientTest, AnAuthorSeesTheStatisticsAndRoundsOfALevel) {
    SignUp("bob@example.org");
    Get(users->Login("bob@example.org", "correct horse", nullptr));
    Level level = Publish();
    EXPECT_TRUE(Get(sessions.GetSessions(level.id, nullptr)).sessions.empty());

    BecomeAnother();
    const std::string player = User::Current().id;
    UserLevelData record = *Get(levels.PlaySharedLevel(level.sharingToken, nullptr)).userLevelData;
    record.plays = 1;
    record.rating = 1;
    record.wonAt = "2026-01-01T00:00:00Z";
    Get(levelData.UpdateUserLevelData(record, player, {"plays", "rating", "wonAt"}, nullptr));
    const UserLevelSession round(level.definitionHash, {*level.validation->replay});
    Get(sessions.Create(round, player, level.id, nullptr));
    EXPECT_TRUE(Await(sessions.GetSessions(level.id, nullptr)).failure) << "only the author may see the rounds";
    // The second visitor votes against the level without a win and claims the largest int32_t as
    // play time. The author must later see two players, one winner and therefore 50 percent, one
    // vote up, none down and a play time of 0 minutes.
    raw.LogInAsGuest();
    const auto visit = raw.Send("GET", "/levels/shared/" + level.sharingToken).As<PlayLevelResponse>();
    EXPECT_EQ(raw.Send("PUT", "/userLevelData/v2/" + visit.userLevelData->id,
                       R"({"plays":1,"rating":-1,"timePlayed":2147483647,"timePlayedUntilWin":2147483647})")
                  .status,
              200);

    // ForgetPlayer ends the second player's turn. The server's address and the device are set up
    // again before the author can log in with the password.
    ForgetPlayer();
    ServerContext::Instance().url = backend->Url();
    UserDevice::LoadUserDevice({});
    Get(users->Login("bob@example.org", "correct horse", nullptr));
    const LevelStats stats = Get(levels.GetLevelStats(level.id, nullptr));
    EXPECT_EQ(stats.players, 2);
    EXPECT_EQ(stats.winnerPct, 50);
    EXPECT_EQ(stats.upVotes, 1);
    EXPECT_EQ(stats.downVotes, 0) << "players who haven't won must not vote";
    EXPECT_EQ(stats.timePlayedString, "0m") << "the counted time must not exceed the real one";
    const auto watched = Get(sessions.GetSessions(level.id, nullptr)).sessions;
    ASSERT_EQ(watched.size(), 1u);
    EXPECT_EQ(watched[0].user->id, player) << "the round must name its player";
    // Writes the player's choice straight into the stored appData. json(?) turns the bound text
    // into a JSON boolean; with a plain ? the text "false" would be stored as a string.
    const auto allow = [&](const char* response) {
        Database data(folder.Path() / "backend.sqlite");
        data.Transaction([&] {
            data.Run("UPDATE users SET appData = json_set(appData, '$.spectateEnabled', json(?)) WHERE id = ?",
                     response, player);
        });
    };
    allow("false");
    EXPECT_TRUE(Get(sessions.GetSessions(level.id, nullptr)).sessions.empty())
        << "players can forbid others to watch them";
    allow("true");

    level.name = "Carrot cake";
    Get(levels.UpdateLevelName(level, nullptr));
    EXPECT_EQ(Get(levels.GetPublishedBuilderLevelIndex(User::Current().id, nullptr)).begin()->second.name, level.name);
    // The raised hash exists only in the draft. The response about the rounds must describe the
    // published level instead, whose hash is one lower.
    level.definitionHash++;
    Get(levels.UpdateLevelContent(level, nullptr));
    const SessionsResponse before = Get(sessions.GetSessions(level.id, nullptr));
    EXPECT_EQ(before.sessions.size(), 1u) << "rounds of the published version must stay visible";
    EXPECT_EQ(before.level.definitionHash, level.definitionHash - 1);

    // The older level is opened first, so that the next check shows that creating a level also
    // makes it the one to resume.
    Get(levels.BuildLevel(level.id, nullptr));
    const std::string newest = Get(levels.CreateLevel(Template(), nullptr)).id;
    EXPECT_EQ(Get(levels.ResumeBuildLevel(nullptr)).id, newest) << "the newest level must be opened";
    // After this deletion the author owns as many levels as just before the newest one was
    // created. A name derived only from that number would now be given a second time.
    Get(levels.DeleteLevel(level.id, nullptr));
    const Level next = Get(levels.CreateLevel(Template(), nullptr));
    EXPECT_NE(next.name, Get(levels.BuildLevel(newest, nullptr)).name) << "new levels must have different names";
    // With these two drafts the author's last levels disappear, so there is nothing left to resume
    // and the request after the loop must fail.
    for (const std::string& id : {newest, next.id})
        Get(levels.DeleteLevel(id, nullptr));
    EXPECT_TRUE(Await(levels.ResumeBuildLevel(nullptr)).failure);
}

// One level is published before the follower follows the author and one after it. Only the second
// may lead to a notification, and the "notifications" filter must find it.
TEST_F(LevelClientTest, FollowersAreNotifiedOfNewLevels) {
    // Without the shipped players, the levels published below are the only ones by players, so
    // each filter has a predictable answer.
    RemoveShippedPlayers();
    Get(users->LoginAsGuest(nullptr));
    const std::string author = User::Current().id;
    const ServerContext authorsDevice = ServerContext::Instance();
    const std::string older = Publish().id;

    BecomeAnother();
    const ServerContext followersDevice = ServerContext::Instance();
    Get(server.AddComponent<RemoteUserFollowManager>().Follow(author));
    ServerContext::Instance() = authorsDevice;
    const std::string news = Publish().id;
    ServerContext::Instance() = followersDevice;
    // The follower hasn't finished the level, so the filter must return it again and not move on
    // to the older one, which was published before the follow.
    for (int i = 0; i < 2; ++i)
        EXPECT_EQ(Get(levels.PlayCommunityLevel("notifications", nullptr)).level.id, news);
    UserLevelData found = *Get(levels.PlayCommunityLevel("notifications", nullptr)).userLevelData;
    // Two bits are set, so the notifications page must report two pieces of gold for this level.
    // This shows that the page also looks up the reader's own progress.
    found.goldFoundMask = 3;
    Get(levelData.UpdateUserLevelData(found, User::Current().id, {"goldFoundMask"}, nullptr));
    auto& notifications = server.AddComponent<RemoteNotificationsManager>();
    const auto page = Get(notifications.GetNotificationsPageContent(nullptr));
    ASSERT_TRUE(page.goldFoundCountByLevelId.Find(news));
    EXPECT_EQ(*page.goldFoundCountByLevelId.Find(news), 2);
    EXPECT_EQ(Get(levels.PlayCommunityLevel("hardest", nullptr)).level.id, older)
        << "a level that the player hasn't seen must come first";

    ServerContext::Instance() = authorsDevice;
    // The level stored in the notification is sufficient to unpublish it. Publishing the result
    // again must not announce it a second time, so the number of notifications is compared with
    // the earlier page.
    const Level level = Get(levels.UnpublishLevel(page.notifications.at(0).clientData.level.value(), nullptr)).level;
    Get(levels.PublishLevel(level, nullptr));
    ServerContext::Instance() = followersDevice;
    EXPECT_EQ(Get(notifications.GetNotificationsPageContent(nullptr)).notifications.size(), page.notifications.size());
    EXPECT_EQ(Get(levels.PlayCommunityLevel("puzzle", nullptr)).filterUsed, "recommended")
        << "there is no puzzle, so another filter must be used";

    ServerContext::Instance() = authorsDevice;
    Get(levels.DeleteLevel(news, nullptr));
    ServerContext::Instance() = followersDevice;
    EXPECT_TRUE(Get(notifications.GetNotificationsPageContent(nullptr)).notifications.empty())
        << "notifications about a deleted level must disappear";
}

TEST_F(LevelClientTest, GoldFromALongDeletedLevelIsReportedAsLost) {
    // The visitor is current again after this line, holds a record of the level, and hasn't sent
    // any finds yet. The author has already deleted the level.
    auto [level, author, found] = VisitWhile([this](const Level& own) { Get(levels.DeleteLevel(own.id, nullptr)); });
    Database data(folder.Path() / "backend.sqlite");
    data.Transaction([&data] {
        // A deleted level that somebody has visited stays in the table with goneAt set. Moving
        // goneAt back by 8 * 24 * 60 * 60 = 691200 seconds, or eight days, makes it old enough for
        // ForgetGone to drop it.
        data.Run("UPDATE levels SET goneAt = goneAt - 8 * 24 * 60 * 60");
        LevelRecords::ForgetGone(data);
    });

    auto& unsent = server.AddComponent<UnsentPlays>();
    std::vector<std::string> told;
    unsent.onLevelGone.AddForever([&told](const UnsentPlay& play) { told = play.changes; });
    found.goldFoundMask = 7;
    // The find is queued as the game would queue it after a lost connection. When it is sent, the
    // server no longer knows the level, so Send must report no failure and instead pass the names
    // of the lost changes to onLevelGone.
    unsent.Keep(found.id, {.userId = User::Current().id,
                           .levelId = level.id,
                           .data = found,
                           .changes = {"goldFoundMask"},
                           .session = {}});
    EXPECT_FALSE(Await(unsent.Send(found.id))) << "a deleted level must not count as a failed request";
    EXPECT_EQ(told, std::vector<std::string>{"goldFoundMask"});
}

TEST_F(LevelClientTest, APlaceholderIsDeletedWithItsLastVisitor) {
    VisitWhile([this](const Level& own) { Get(levels.DeleteLevel(own.id, nullptr)); });
    Database data(folder.Path() / "backend.sqlite");
    // Tells whether any deleted level is still kept as a row. A bool is carried out of the
    // transaction because the selected rows are only used inside it.
    const auto isThere = [&data] {
        bool found = false;
        data.Transaction([&] { found = data.Select("SELECT 1 FROM levels WHERE goneAt IS NOT NULL").Next(); });
        return found;
    };
    EXPECT_TRUE(isThere());
    // The current player is the visitor, the only one with a record of the level. Once this
    // account is deleted, nobody can send results for the level any more, so its row must go too.
    // The false result means that the deletion didn't fail.
    EXPECT_FALSE(Await(users->DeleteAccount({})));
    EXPECT_FALSE(isThere());
}

TEST_F(LevelClientTest, AWithdrawnLevelCanStillBeWonByItsVisitors) {
    auto [level, author, won] = VisitWhile([this](const Level& own) { Get(levels.UnpublishLevel(own, nullptr)); });

    won.wonAt = "now";
    // The win and the gold are sent after the author has unpublished the level. Three set bits
    // must still pay 3 * 10 = 30 gold.
    won.goldFoundMask = 7;
    Get(levelData.UpdateUserLevelData(won, User::Current().id, {"wonAt", "goldFoundMask"}, nullptr));
    EXPECT_EQ(UserData::Current().inventory.gold, 30);
    UserLevelReplay round;
    round.jsonReplay = R"({"randomSeed":7})";
    Get(sessions.Create(UserLevelSession(level.definitionHash, {round}), User::Current().id, level.id, nullptr));
    // The round was also sent after the withdrawal. The author must be able to see it although the
    // level isn't published.
    ServerContext::Instance() = author;
    EXPECT_EQ(Get(sessions.GetSessions(level.id, nullptr)).sessions.size(), 1u);
}

// Sends the same late win after three different endings: the level is withdrawn and changed, it is
// deleted, or its author is removed. Each time the visitor must get 30 gold and one present and
// may store the round.
TEST_F(LevelClientTest, ARoundCountsEvenIfTheAuthorDeletesTheLevel) {
    Database data(folder.Path() / "backend.sqlite");
    auto& inventory = server.AddComponent<ZBPRemoteInventoryManager>();
    struct Case {
        const char* record; // an id of the player's record for which the server puts a present into the level
        std::function<void(const Level&)> authorActs;
    };
    const std::vector<Case> cases = {
        {"d",
         [&](const Level& own) {
             // The level is withdrawn first, and then the draft gets the template's content. The
             // visitor's rewards must therefore be granted even though the stored draft no longer
             // matches the level that was visited.
             Get(levels.UnpublishLevel(own, nullptr));
             Level emptied = own;
             emptied.jsonDefinition = Template().jsonDefinition;
             Get(levels.UpdateLevelContent(emptied, nullptr));
         }},
        {"i", [&](const Level& own) { Get(levels.DeleteLevel(own.id, nullptr)); }},
        {"n",
         [&](const Level& own) {
             // Removes the author's row and not the level itself. The level's own row names its
             // owner, so the statement needs no id of the author.
             data.Transaction(
                 [&] { data.Run("DELETE FROM users WHERE id = (SELECT owner FROM levels WHERE id = ?)", own.id); });
         }},
    };
    for (const auto& [record, authorActs] : cases) {
        SCOPED_TRACE(record);
        auto [level, author, won] = VisitWhile([&](const Level& own) {
            // The id has to change before authorActs, while the record can still be found by its
            // level. It is stored twice, in the column and in the JSON, and both must agree; ?1
            // appears twice in the statement so that one bound value fills both.
            data.Transaction([&] {
                data.Run("UPDATE userLevelData SET id = ?1, json = json_set(json, '$.id', ?1) WHERE level = ?2", record,
                         own.id);
            });
            authorActs(own);
        });
        // The returned record was read before its id was changed in the database, so this copy
        // needs the new id or the update would address a record that no longer exists.
        won.id = record;
        won.wonAt = "now";
        won.goldFoundMask = 7;
        won.rating = 1;
        Get(levelData.UpdateUserLevelData(won, User::Current().id, {"wonAt", "goldFoundMask", "rating"}, nullptr));
        // Every case brings in another visitor, so the amount is 30 each time and doesn't add up
        // over the cases.
        EXPECT_EQ(UserData::Current().inventory.gold, 30);
        EXPECT_EQ(Get(inventory.GenerateAndClaimLevelDropReward(won.id, nullptr)).rewards.size(), 1u);
        Get(sessions.Create(UserLevelSession(level.definitionHash, {}), User::Current().id, level.id, nullptr));
        EXPECT_TRUE(Await(levels.PlaySharedLevel(level.sharingToken, nullptr)).failure)
            << "the removed level must not be opened again";
    }
}

// Covers the order in which the "builder" filter chooses: an unfinished level of the builder
// first, then a level of somebody else, and a won level only if no other one remains.
TEST_F(LevelClientTest, AfterABuildersLastLevelComesOneOfAnotherBuilder) {
    Get(users->LoginAsGuest(nullptr));
    const Level level = Publish();
    BecomeAnother();
    UserLevelData record = *Get(levels.PlaySharedLevel(level.sharingToken, nullptr)).userLevelData;
    EXPECT_EQ(Get(levels.PlayCommunityLevel("builder", nullptr)).level.id, level.id)
        << "the unfinished level must come first";
    record.wonAt = "now";
    Get(levelData.UpdateUserLevelData(record, User::Current().id, {"wonAt"}, nullptr));
    EXPECT_NE(Get(levels.PlayCommunityLevel("builder", nullptr)).level.id, level.id);
    // The won level is now the only one by a player that is left. After it has been opened again,
    // the filter must return it in spite of the win, because an error would leave the player
    // without a level.
    RemoveShippedPlayers();
    Get(levels.PlaySharedLevel(level.sharingToken, nullptr));
    EXPECT_EQ(Get(levels.PlayCommunityLevel("builder", nullptr)).level.id, level.id)
        << "there is no other level to play";
}

TEST_F(LevelClientTest, TheGameContinuesWithTheUnfinishedLevel) {
    raw.LogInAsGuest();
    Database data(folder.Path() / "backend.sqlite");
    // Makes the server believe that the player has met no encounter for five levels, so that the
    // next community level brings one. The assertion below makes sure that this worked, as the
    // rest of the test depends on it.
    data.Transaction([&] { data.Run("UPDATE users SET memory = json_set(memory, '$.levelsSinceEncounter', 5)"); });
    const auto play = raw.Send("GET", "/levels/communityPlay").As<PlayLevelResponse>();
    ASSERT_TRUE(play.encounter);
    const std::string wayBack = raw.LogInAsGuest().userAppData.lastActivityDeepLink;
    EXPECT_TRUE(wayBack.ends_with("://play/" + play.level.sharingToken)) << wayBack;

    // back opens the same level again by its token. end sends changes to the player's record and
    // then logs in again, because the link that tells where the game continues is part of the
    // login response.
    const auto back = [&] { return raw.Send("GET", "/levels/shared/" + play.level.sharingToken); };
    const auto end = [&](const char* changes) {
        raw.Send("PUT", "/userLevelData/v2/" + play.userLevelData->id, changes);
        return raw.LogInAsGuest().userAppData.lastActivityDeepLink;
    };
    EXPECT_TRUE(back().As<PlayLevelResponse>().encounter) << "the encounter must return if the player left during it";
    // A started round doesn't finish the level, so the link must still lead to it. It does use up
    // the encounter, which the next opening checks.
    EXPECT_EQ(end(R"({"plays":1})"), wayBack);
    EXPECT_FALSE(back().As<PlayLevelResponse>().encounter) << "the encounter must not be repeated";
    EXPECT_TRUE(end(R"({"wonAt":"now"})").ends_with("://kingdomPlay"))
        << "after a win, the game must continue in the kingdom";
    back();
    EXPECT_TRUE(raw.LogInAsGuest().userAppData.lastActivityDeepLink.ends_with("://kingdomPlay"))
        << "the game must not continue with a won level";

    const std::string player = raw.LogInAsGuest().user.id;
    // Gives the player a won record for each level without an owner, which are those of the
    // kingdom. The prefix derives the record's id from the level's id, and the same id is written
    // into the JSON.
    data.Transaction([&] {
        data.Run("INSERT INTO userLevelData (id, user, level, json) SELECT 'mine.' || id, ?1, id, "
                 "json_object('id', 'mine.' || id, 'wonAt', 'now') FROM levels WHERE owner IS NULL",
                 player);
    });
    back();
    EXPECT_TRUE(raw.LogInAsGuest().userAppData.lastActivityDeepLink.ends_with("://communityPlay"))
        << "the player has won all levels of the kingdom";
}

// Once all puzzles are played, the filter returns other levels.
TEST_F(LevelClientTest, EachCommunityLevelIsOfferedBeforeAnyIsRepeated) {
    raw.LogInAsGuest();
    const auto next = [this] { return raw.Send("GET", "/levels/communityPlay?filter=puzzle").As<PlayLevelResponse>(); };
    Database data(folder.Path() / "backend.sqlite");
    int64_t count = 0;
    // The number of levels is read from the database, so the test still fits if more players'
    // levels are shipped. Levels without an owner belong to the kingdom and aren't offered here.
    data.Transaction([&] {
        Rows rows = data.Select("SELECT count(*) FROM levels WHERE owner IS NOT NULL AND published IS NOT NULL");
        count = rows.Next() ? rows.Integer(0) : 0;
    });
    // The third level gets skipped, and the final loop expects met[0] to met[2] again, so a
    // handful of levels is needed for a meaningful order.
    ASSERT_GT(count, 5);
    std::vector<std::string> met;
    for (int64_t i = 0; i < count; ++i) {
        const PlayLevelResponse play = next();
        // Each of the count requests must return a level that wasn't met before. As there are
        // exactly count levels, passing all rounds of the loop means that every one was offered
        // once.
        EXPECT_EQ(std::ranges::count(met, play.level.id), 0) << i;
        met.push_back(play.level.id);
        const char* end = i == 2 ? R"({"skippedAt":"now"})" : R"({"wonAt":"now"})";
        raw.Send("PUT", "/userLevelData/v2/" + play.userLevelData->id, end);
    }
    // No results are sent here, so the level at index 2 stays skipped. It comes first, then must
    // pause for one turn, in which the won level met longest ago, index 0, is offered. Then index
    // 2 returns, followed by the next oldest, index 1.
    for (const size_t expected : {2, 0, 2, 1})
        EXPECT_EQ(next().level.id, met[expected]) << "the skipped level must come first, but never twice in a row";
}

TEST_F(LevelClientTest, GoldAboveTheDailyLimitIsPaidOnTheNextDay) {
    raw.LogInAsGuest();
    Database data(folder.Path() / "backend.sqlite");
    data.Transaction([&] {
        // Sets 59 paid finds for today. The day must be written too, since the count only applies
        // to the day it was made on.
        data.Run("UPDATE users SET memory = json_set(memory, '$.findsDay', date(), '$.findsPaid', 59) "
                 "WHERE deviceToken IS NOT NULL");
    });
    const auto play = raw.Send("GET", "/levels/communityPlay").As<PlayLevelResponse>();
    // Three pieces are found, but only one still fits under the limit of 60. It pays 10 gold at
    // once, and the other two are postponed, which gives goldLater = 2 * 10 = 20.
    const auto found = raw.Send("PUT", "/userLevelData/v2/" + play.userLevelData->id, R"({"goldFoundMask":7})");
    EXPECT_EQ(found.As<UpdateUserLevelDataResponse>().goldLater, 20) << found.body;
    EXPECT_EQ(raw.LogInAsGuest().userData.inventory.gold, 10);
    // An old date makes today a new day for the server. The next request for the account must pay
    // the 20 postponed gold on top of the 10, which makes 30, and the login after it must not pay
    // them again.
    data.Transaction([&] { data.Run("UPDATE users SET memory = json_set(memory, '$.findsDay', '2026-01-01')"); });
    EXPECT_EQ(raw.Send("GET", "/users/account").As<ZBPLoginResponse>().userData.inventory.gold, 30)
        << "the gold must also be paid while the game stays open";
    EXPECT_EQ(raw.LogInAsGuest().userData.inventory.gold, 30);
}

TEST_F(LevelClientTest, ABuilderIsTippedOnceAndOnlyIfThePlayerCanPay) {
    auto& notifications = server.AddComponent<RemoteNotificationsManager>();
    RemoveShippedPlayers();
    Get(users->LoginAsGuest(nullptr));
    const ServerContext authorsDevice = ServerContext::Instance();
    const std::string level = Publish().id;
    BecomeAnother();
    UserLevelData record = *Get(levels.PlayCommunityLevel("newest", nullptr)).userLevelData;
    // Vote and tip travel in one update. The player has no gold yet, so the tip of 25 must be
    // refused while the vote is kept.
    record.rating = 1;
    record.builderTip = 25;
    record.builderTipCurrencyType = CurrencyType::Gold;
    const std::vector<std::string_view> changes = {"rating", "builderTip", "builderTipCurrencyType"};
    const std::string player = User::Current().id;
    const auto poor = Await(levelData.UpdateUserLevelData(record, player, changes, nullptr));
    ASSERT_TRUE(poor.failure && poor.failure->Is(RequestError::Code::InsufficientFunds));
    const UserLevelData kept = *Get(levels.PlayCommunityLevel("newest", nullptr)).userLevelData;
    EXPECT_EQ(kept.rating, 1) << "the vote must count even if the tip fails";
    EXPECT_FALSE(kept.builderTip);

    Database data(folder.Path() / "backend.sqlite");
    // Every user gets 100 gold, so the player can pay now. The first pass of the loop takes 25 and
    // leaves 75; the second sends the same tip again and must still report 75.
    data.Transaction([&] { data.Run("UPDATE users SET data = json_set(data, '$.inventory.gold', 100)"); });
    for (int i = 0; i < 2; ++i)
        EXPECT_EQ(Get(levelData.UpdateUserLevelData(record, player, changes, nullptr)).goldRemaining, 75);

    BecomeAnother();
    data.Transaction([&] { data.Run("UPDATE users SET data = json_set(data, '$.inventory.gold', 100)"); });
    // The vote and the tip are reused for a second player. Only the id has to be replaced, since
    // it decides whose record is changed.
    record.id = Get(levels.PlayCommunityLevel("newest", nullptr)).userLevelData->id;
    Get(levelData.UpdateUserLevelData(record, User::Current().id, changes, nullptr));

    ServerContext::Instance() = authorsDevice;
    const auto content = Get(notifications.GetNotificationsPageContent(nullptr));
    // The two tips of 25 are merged into one item worth 50 that counts two tippers. The
    // notifications aren't merged: each tipper causes one of their own.
    ASSERT_EQ(content.claimableBuilderTipItems.size(), 1u);
    EXPECT_EQ(content.claimableBuilderTipItems[0].claimableUses, 50);
    EXPECT_EQ(content.claimableBuilderTipItems[0].tipperCount, 2);
    ASSERT_EQ(content.notifications.size(), 2u);
    EXPECT_FALSE(content.notifications[0].clientData.level->name.empty());
    EXPECT_EQ(content.notifications[0].clientData.price->amount, 25);
}

TEST_F(LevelClientTest, AGemInALevelCanBeTakenOnce) {
    auto& inventory = server.AddComponent<ZBPRemoteInventoryManager>();
    Get(users->LoginAsGuest(nullptr));
    const std::string token = "EB3UDQ"; // the first shipped level that has a gem
    const auto play = Get(levels.PlaySharedLevel(token, nullptr));
    ASSERT_TRUE(play.level.objectCountByName.Find("gem"));
    UserLevelData record = *play.userLevelData;
    EXPECT_TRUE(Await(inventory.ClaimLevelDropGem(record.id, nullptr)).failure) << "the level isn't won yet";
    record.wonAt = "now";
    Get(levelData.UpdateUserLevelData(record, User::Current().id, {"wonAt"}, nullptr));
    // The second claim must succeed like the first but add nothing, so a request that is repeated
    // after a lost response does no harm. That is why both must report one gem.
    for (int i = 0; i < 2; ++i)
        EXPECT_EQ(Get(inventory.ClaimLevelDropGem(record.id, nullptr)).gemsRemaining, 1);
    // The level is now delivered to this player without the gem, so it can't be picked up in a
    // later visit.
    EXPECT_EQ(Get(levels.PlaySharedLevel(token, nullptr)).level.jsonDefinition.find("gem"), std::string::npos);
}

TEST_F(LevelClientTest, PresentsArePlacedWhereTheAuthorHasWalked) {
    Get(users->LoginAsGuest(nullptr));
    Level level = Finished(Get(levels.CreateLevel(Template(), nullptr)));
    const auto definition = level.LoadLevelDefinition();
    ASSERT_TRUE(definition);
    // Takes the object's id from each tile that has exactly one object and lists it as ground
    // where the author has walked. Finished leaves this list empty, so without the loop there
    // would be no place for a present.
    for (const auto& tile : (*definition)->Tiles()) {
        if (tile->objects.size() == 1)
            level.validation->groundIds.push_back(tile->objects[0]->id);
    }
    Get(levels.PublishLevel(level, nullptr));

    BecomeAnother();
    // Opens the level anew at each call, so the server decides again whether to place a present.
    // The first call, whose result is ignored, is needed because it creates the record whose id is
    // changed below.
    const auto hasPresent = [&] {
        return Get(levels.PlaySharedLevel(level.sharingToken, nullptr)).level.objectCountByName.Find("reward") !=
               nullptr;
    };
    (void)hasPresent();
    Database data(folder.Path() / "backend.sqlite");
    // Whether the level has a present depends on the id of the player's record: "d" gets one, "e" doesn't.
    for (const char* record : {"e", "d"}) {
        data.Transaction([&] {
            data.Run("UPDATE userLevelData SET id = ?1, json = json_set(json, '$.id', ?1) WHERE level = ?2", record,
                     level.id);
        });
        EXPECT_EQ(hasPresent(), *record == 'd');
    }
    data.Transaction([&] {
        // Twenty presents found today reach the limit, so even the record "d", which got a present
        // before, gets none.
        data.Run("UPDATE users SET memory = json_set(memory, '$.findsDay', date('now'), '$.presentsFound', 20)");
    });
    EXPECT_FALSE(hasPresent()) << "the daily limit of presents is reached";
    data.Transaction(
        [&] { data.Run("UPDATE users SET memory = json_set(memory, '$.findsPaid', 60, '$.presentsFound', 19)"); });
    EXPECT_TRUE(hasPresent()) << "gold must not count towards the limit of presents";

    // While the player is in the level, administrators withdraw all possible rewards.
    data.Transaction([&] { data.Run("UPDATE content SET published = NULL WHERE kind = 'reward'"); });
    EXPECT_FALSE(hasPresent()) << "without rewards, a new visit must not offer a present";
    UserLevelData won = *Get(levels.PlaySharedLevel(level.sharingToken, nullptr)).userLevelData;
    won.wonAt = "now";
    Get(levelData.UpdateUserLevelData(won, User::Current().id, {"wonAt"}, nullptr));
    auto& inventory = server.AddComponent<ZBPRemoteInventoryManager>();
    // The win is claimed when no reward is published any more. The claim must fall back to gold
    // instead of failing, since the player may have been in the level since before the withdrawal.
    const auto found = Get(inventory.GenerateAndClaimLevelDropReward(won.id, nullptr)).rewards;
    ASSERT_EQ(found.size(), 1u);
    EXPECT_EQ(found[0].inventoryItem->itemClass, ItemClass::Gold);
}

TEST_F(LevelClientTest, LevelSlotsRunOutAndCanBeBought) {
    Get(users->LoginAsGuest(nullptr));
    // Five levels fill the slots that a new player has, so the sixth request must be refused.
    for (int i = 0; i < 5; ++i)
        Get(levels.CreateLevel(Template(), nullptr));
    const auto result = Await(levels.CreateLevel(Template(), nullptr));
    ASSERT_TRUE(result.failure && result.failure->Is(RequestError::Code::OutOfLevelSlots));
    // The refusal carries the product that would solve the problem as JSON text. The game can
    // offer it at once, and the test buys exactly this product.
    const auto offer = FromJson<StoreProduct>(result.failure->info.Find("storeProduct")->text);
    EXPECT_EQ(offer->itemClass, ItemClass::LevelSlot);
    EXPECT_GT(offer->price, 0);

    Database data(folder.Path() / "backend.sqlite");
    data.Transaction([&data] { data.Run("UPDATE users SET data = json_set(data, '$.inventory.gold', 100)"); });
    auto& purchases = server.AddComponent<RemotePurchaseManager>();
    Purchase slot;
    slot.storeProduct = offer->id;
    // The purchase takes two steps. CreatePurchase returns the id that Validate needs, and
    // afterwards the sixth level must fit.
    slot.id = Get(purchases.CreatePurchase({slot, offer->AskingPrice()}, nullptr)).id;
    Get(purchases.Validate(slot, {}, nullptr));
    const Level sixth = Get(levels.CreateLevel(Template(), nullptr));
    EXPECT_EQ(Get(levels.BuildLevel(sixth.id, nullptr)).sharingToken, sixth.sharingToken);
    EXPECT_EQ(Get(levels.GetWorkshopPageContent(nullptr)).draftLevels.size(), 6u);
}

TEST_F(LevelClientTest, PlayersWatchEachOther) {
    RemoveShippedPlayers();
    Get(users->LoginAsGuest(nullptr));
    EXPECT_TRUE(Await(sessions.GetRandomSpectateSession(false, nullptr)).failure) << "there are no rounds to watch yet";
    // The level is opened first because the session needs the definition hash of the version that
    // was played.
    const PlayLevelResponse play = Get(levels.PlayKingdomLevel("forest_1", nullptr));
    UserLevelReplay replay;
    replay.jsonReplay = R"({"randomSeed":7})";
    const UserLevelSession session(play.level.definitionHash, {replay});
    const std::string player = User::Current().id;
    Get(sessions.Create(session, player, "forest_1", nullptr));

    BecomeAnother();
    Get(sessions.Create(session, player, "forest_1", nullptr)); // the first player's session, sent after the logout
    // Although the second player sent one of the sessions, the round must be attributed to the
    // first player, whose id was given to Create.
    const LevelSessionResponse seen = Get(sessions.GetRandomSpectateSession(true, nullptr));
    EXPECT_EQ(seen.session.user->id, player);
    EXPECT_EQ(seen.level.id, "forest_1");
    Get(sessions.DeleteSession(seen.session.id));
    EXPECT_TRUE(Await(sessions.GetRandomSpectateSession(false, nullptr)).failure) << "the player has hidden the round";
    BecomeAnother();
    SignUp("ada@example.org"); // an administrator: can only hide other players' sessions, not delete them
    Get(users->Login("ada@example.org", "correct horse", nullptr));
    Get(sessions.DeleteSession(seen.session.id));
    EXPECT_TRUE(Get(sessions.GetSessions("forest_1", nullptr)).sessions.empty());
    // This player hasn't hidden anything and must still get the same round. So the two deletions
    // above only applied to the players who asked for them.
    BecomeAnother();
    EXPECT_EQ(Get(sessions.GetRandomSpectateSession(false, nullptr)).session.id, seen.session.id);
}

TEST_F(LevelClientTest, SpectatorsSeeAllPlayersNotOnlyTheBusiestOne) {
    RemoveShippedPlayers();
    std::set<std::string> players;
    // Two players leave one round each and the third leaves 600. If rounds were drawn evenly, each
    // of the quiet players would come up about once in 602 draws, and forty requests would hardly
    // ever show both.
    for (const int rounds : {1, 1, 600}) {
        BecomeAnother();
        Get(users->LoginAsGuest(nullptr));
        const PlayLevelResponse play = Get(levels.PlayKingdomLevel("forest_1", nullptr));
        UserLevelReplay replay;
        replay.jsonReplay = R"({"randomSeed":7})";
        for (int i = 0; i < rounds; ++i)
            Get(sessions.Create(UserLevelSession(play.level.definitionHash, {replay}), User::Current().id, "forest_1",
                                nullptr));
        players.insert(User::Current().id);
    }
    BecomeAnother();
    std::set<std::string> seen;
    // If each of the three players is equally likely, the chance to miss a given one in forty
    // draws is (2/3)^40, about one in ten million. The comparison below can therefore demand all
    // of them.
    for (int i = 0; i < 40; ++i)
        seen.insert(Get(sessions.GetRandomSpectateSession(false, nullptr)).session.user->id);
    EXPECT_EQ(seen, players);
}

// Rounds that the player loses later don't replace a won one. Only the disk quota may delete it.
TEST_F(LevelClientTest, AWonRoundIsKeptDespiteManyLaterVisits) {
    Get(users->LoginAsGuest(nullptr));
    const Level level = Publish();
    const ServerContext author = ServerContext::Instance();
    BecomeAnother();
    Get(levels.PlaySharedLevel(level.sharingToken, nullptr));
    // Sends the rounds of one visit as one session of the current player. The list may be empty,
    // for a visit in which nothing was played.
    const auto leave = [&](const Level& visited, std::vector<UserLevelReplay> rounds) {
        const UserLevelSession visit(visited.definitionHash, std::move(rounds));
        Get(sessions.Create(visit, User::Current().id, visited.id, nullptr));
    };
    Replay moves;
    moves.RecordInput(Direction::East, 20, 0);
    // The visit that must survive is the very first one. It contains a lost and a won round, and
    // everything sent later is newer.
    leave(level, {{moves, EndResult::Lose, 0}, {moves, EndResult::Win, 3}});
    for (int i = 0; i < 7; ++i)
        leave(level, {{moves, EndResult::Lose, 0}});
    const Level lobby = Get(levels.GetLevel("forest_lobby", nullptr));
    // Visits to another level and visits without any round must not push out the rounds that the
    // author wants to see, even in large numbers.
    for (int i = 0; i < 60; ++i) {
        leave(lobby, {{moves, EndResult::None, 0}});
        leave(level, {});
    }

    ServerContext::Instance() = author;
    const std::vector<UserLevelSession> seen = Get(sessions.GetSessions(level.id, nullptr)).sessions;
    // Eight visits with rounds were sent: one with a win and seven lost. Five of the lost ones
    // remain and the winning one is added, which makes six. The win is the oldest and stands at
    // the end, so the list runs from new to old.
    ASSERT_EQ(seen.size(), 6u) << "the latest lost rounds and the won one must be kept";
    EXPECT_EQ(seen.back().replays.back().endResult, EndResult::Win);
}

TEST_F(LevelClientTest, HintsAreTestedOnce) {
    SignUp("ada@example.org");
    Get(users->Login("ada@example.org", "correct horse", nullptr));
    Replay played;
    played.RecordInput(Direction::East, 20, 0);
    // The replay is copied while it has a single move; the second move is added afterwards for the
    // author's round. The player's win is therefore shorter than the author's, which makes it
    // worth testing while the author's hint is still in use.
    const UserLevelReplay shorter(played, EndResult::Win, 3);
    played.RecordInput(Direction::East, 40, 0);
    Level level = Finished(Get(levels.CreateLevel(Template(), nullptr)));
    level.validation->replay = UserLevelReplay(played, EndResult::Win, 3);
    level = Get(levels.PublishLevel(level, nullptr)).level;
    const auto hint = Get(replays.GetUntestedHint("level=" + level.id, nullptr));
    ASSERT_TRUE(hint.userLevelReplay);
    // The two types divide the waiting rounds by origin. Only the author has won so far, so there
    // is nothing to test for players yet.
    EXPECT_TRUE(Get(replays.GetUntestedHint("type=author", nullptr)).userLevelReplay);
    EXPECT_FALSE(Get(replays.GetUntestedHint("type=player", nullptr)).userLevelReplay);
    EXPECT_EQ(hint.level.id, level.id);
    const ServerContext author = ServerContext::Instance();
    BecomeAnother();
    Get(levels.PlaySharedLevel(level.sharingToken, nullptr));
    const UserLevelSession visit(level.definitionHash, {shorter});
    Get(sessions.Create(visit, User::Current().id, level.id, nullptr));
    ServerContext::Instance() = author;
    const auto won = Get(replays.GetUntestedHint("type=player", nullptr)).userLevelReplay;
    ASSERT_TRUE(won);
    Get(replays.SubmitSuccess(*won, nullptr)); // proves that the level can be won
    OrderedMap<JsonText> failure;
    // Marks the failure as the result of a test. Without this entry, SubmitFailure is a player's
    // report that the hint didn't help, which concerns only that player.
    failure["isHintTest"].text = "true";
    EXPECT_TRUE(Get(replays.SubmitFailure(*hint.userLevelReplay, failure, nullptr)).id.empty());
    EXPECT_FALSE(Get(replays.GetUntestedHint("level=" + level.id, nullptr)).userLevelReplay);
    BecomeAnother();
    // The author's hint has failed, but the player's win has proved the level possible. So it can
    // still be opened, only without a hint.
    EXPECT_FALSE(Get(levels.PlaySharedLevel(level.sharingToken, nullptr)).level.hasHint);
    EXPECT_TRUE(Await(replays.GetUntestedHint("", nullptr)).failure);
}

TEST_F(LevelClientTest, AnImpossibleLevelIsUnpublished) {
    auto& notifications = server.AddComponent<RemoteNotificationsManager>();
    SignUp("ada@example.org");
    Get(users->Login("ada@example.org", "correct horse", nullptr));
    const Level level = Publish();
    const auto hint = Get(replays.GetUntestedHint("level=" + level.id, nullptr));
    const ServerContext author = ServerContext::Instance();
    BecomeAnother();
    UserLevelData record = *Get(levels.PlaySharedLevel(level.sharingToken, nullptr)).userLevelData;
    record.wonAt = "now"; // claims a win before the round that proves it is sent
    Get(levelData.UpdateUserLevelData(record, User::Current().id, {"wonAt"}, nullptr));
    // The other player's round has the same moves as the author's. Finished doesn't set an end
    // result, so the win has to be marked here or the round wouldn't be considered for a test.
    UserLevelReplay same = *Finished(level).validation->replay;
    same.endResult = EndResult::Win;
    const UserLevelSession visit(level.definitionHash, {same});
    Get(sessions.Create(visit, User::Current().id, level.id, nullptr));
    ServerContext::Instance() = author;
    OrderedMap<JsonText> failure;
    failure["isHintTest"].text = "true";
    // The author's round fails first. The level may only be withdrawn after the other player's
    // round has failed as well, and therefore the notifications are read after each step.
    Get(replays.SubmitFailure(*hint.userLevelReplay, failure, nullptr));

    const auto told = [&] { return Get(notifications.GetNotificationsPageContent(nullptr)).notifications; };
    EXPECT_TRUE(told().empty()) << "another player's win must be tested before the level is unpublished";
    const auto won = Get(replays.GetUntestedHint("type=player", nullptr)).userLevelReplay;
    ASSERT_TRUE(won);
    Get(replays.SubmitFailure(*won, failure, nullptr));
    ASSERT_EQ(told().size(), 1u);
    EXPECT_EQ(told()[0].type, NotificationType::UnpassableLevelsUnpublished);
    EXPECT_EQ(told()[0].clientData.level->id, level.id);
    const Level draft = Get(levels.GetLevel(level.id, nullptr));
    EXPECT_FALSE(draft.IsPublished());
    EXPECT_TRUE(Await(levels.PublishLevel(draft, nullptr)).failure)
        << "the level must be won again before it is published";
    // Finished supplies the same moves as before, yet the publication must remove the notification
    // and the round must wait for a test again. The earlier failure doesn't decide about a new
    // publication.
    Get(levels.PublishLevel(Finished(draft), nullptr));
    EXPECT_TRUE(told().empty());
    EXPECT_TRUE(Get(replays.GetUntestedHint("level=" + level.id, nullptr)).userLevelReplay)
        << "the new winning round must be tested";
}

// The author publishes the level again during the test.
TEST_F(LevelClientTest, AHintTestOnlyCountsForTheTestedRound) {
    SignUp("ada@example.org");
    Get(users->Login("ada@example.org", "correct horse", nullptr));
    Level level = Finished(Publish());
    const auto untested = [&] { return Get(replays.GetUntestedHint("level=" + level.id, nullptr)).userLevelReplay; };
    OrderedMap<JsonText> failure;
    failure["isHintTest"].text = "true";
    // Fetches the waiting round, publishes the level again and only then reports on the old round,
    // once as failed and once as successful. Both reports come too late and must leave the new
    // round untouched.
    const auto publishMeanwhile = [&] {
        const UserLevelReplay before = untested().value();
        Get(levels.PublishLevel(level, nullptr));
        Get(replays.SubmitFailure(before, failure, nullptr));
        Get(replays.SubmitSuccess(before, nullptr));
        EXPECT_TRUE(untested()) << "the new round must still wait for its own test";
    };
    // In the first pass only the round changes, with seed 8 in place of 7, while the content and
    // its hash stay. In the second pass it is the other way round: new content, but the same
    // round.
    level.validation->replay->jsonReplay = R"({"randomSeed":8})";
    publishMeanwhile();
    const Level other = Get(levels.GetLevel("forest_2", nullptr));
    level.jsonDefinition = other.jsonDefinition;
    level.gridSize = other.gridSize;
    // Publishing is refused if the hash doesn't fit the content or the validation. So content,
    // size and both hashes are replaced together.
    level.definitionHash = level.validation->definitionHash = other.definitionHash;
    publishMeanwhile();
    Get(replays.SubmitSuccess(*untested(), nullptr));
    EXPECT_FALSE(untested());
}

TEST_F(LevelClientTest, ALevelStaysPublishedIfOthersHaveWonIt) {
    SignUp("ada@example.org");
    Get(users->Login("ada@example.org", "correct horse", nullptr));
    const Level level = Publish();
    const auto hint = Get(replays.GetUntestedHint("level=" + level.id, nullptr));
    const ServerContext author = ServerContext::Instance();
    Replay detour;
    // Records moves at the ticks 20, 40 and so on up to 980, 49 in total, so this round is much
    // longer than the author's single move.
    for (int tick = 20; tick < 1000; tick += 20)
        detour.RecordInput(Direction::East, tick, 0);
    const UserLevelSession visit(level.definitionHash, {UserLevelReplay(detour, EndResult::Lose, 0),
                                                        UserLevelReplay(detour, EndResult::Win, 0)});
    // Two different players send the same visit, so two wins are available later. The lost round
    // in front of each win must not be picked for a test.
    for (int i = 0; i < 2; ++i) {
        BecomeAnother();
        Get(levels.PlaySharedLevel(level.sharingToken, nullptr));
        Get(sessions.Create(visit, User::Current().id, level.id, nullptr));
    }
    ServerContext::Instance() = author;
    EXPECT_FALSE(Get(replays.GetUntestedHint("type=player", nullptr)).userLevelReplay)
        << "longer rounds needn't be tested while the author's hint works";
    OrderedMap<JsonText> failure;
    failure["isHintTest"].text = "true";
    Get(replays.SubmitFailure(*hint.userLevelReplay, failure, nullptr));
    const auto next = [&] { return Get(replays.GetUntestedHint("type=player", nullptr)).userLevelReplay; };
    // Once the author's hint has failed, the longer wins must be tested after all. The first
    // fails, the second succeeds, and this one success is enough to keep the level published.
    // value() would throw if no round were waiting.
    Get(replays.SubmitFailure(next().value(), failure, nullptr));
    EXPECT_TRUE(Get(levels.GetLevel(level.id, nullptr)).IsPublished()) << "another player's win is still untested";
    Get(replays.SubmitSuccess(next().value(), nullptr));
    EXPECT_FALSE(next());
    EXPECT_TRUE(Get(levels.GetLevel(level.id, nullptr)).IsPublished());
}

TEST_F(LevelClientTest, TheHintTesterPrefersPlayersWithFewWaitingRounds) {
    RemoveShippedPlayers();
    SignUp("ada@example.org");
    Get(users->Login("ada@example.org", "correct horse", nullptr));
    // The tester owns three levels and the other player one. The single waiting round must be
    // chosen first, so that somebody with many levels doesn't hold up the rest.
    for (int i = 0; i < 3; ++i)
        Publish();
    const ServerContext tester = ServerContext::Instance();
    BecomeAnother();
    const std::string level = Publish().id;
    ServerContext::Instance() = tester;
    Database data(folder.Path() / "backend.sqlite");
    data.Transaction([&] {
        // Replaces the waiting rounds by exactly one for each level with an owner, which gives the
        // tester three and the other player one. The kingdom's levels are entered as tested, or
        // their hints could be chosen instead.
        data.Run("DELETE FROM untestedHints");
        data.Run("INSERT INTO untestedHints (id, level, user, definitionHash, json) "
                 "SELECT 'a way in ' || id, id, owner, published ->> 'definitionHash', '{}' FROM levels "
                 "WHERE owner IS NOT NULL");
        data.Run("INSERT INTO testedHints SELECT id, published ->> 'definitionHash' FROM levels WHERE owner IS NULL");
    });
    for (const char* type : {"type=player", "type=author"})
        EXPECT_EQ(Get(replays.GetUntestedHint(type, nullptr)).level.id, level) << type;
}

// A client could claim any win, so it must send the round.
TEST_F(LevelClientTest, PublishingNeedsTheRightHashAndAWonRound) {
    Get(users->LoginAsGuest(nullptr));
    const Level level = Finished(Get(levels.CreateLevel(Template(), nullptr)));
    // Each forgery changes one thing in a copy of a level that could be published. So a refusal
    // can only come from that change. The lambdas capture nothing and can therefore be stored as
    // plain function pointers.
    const std::pair<const char*, void (*)(Level&)> forgeries[] = {
        {"a made-up hash", [](Level& forged) { forged.definitionHash = forged.validation->definitionHash = 7; }},
        {"no round", [](Level& forged) { forged.validation->replay.reset(); }},
        {"an empty round", [](Level& forged) { forged.validation->replay->jsonReplay.clear(); }},
        {"a round without a hop", [](Level& forged) { forged.validation->replay->jsonReplay = "{}"; }},
        {"other content",
         [](Level& forged) {
             // Searches for the first "y": after the list of tiles begins and inserts a 1 behind
             // its four characters. For example, "y":0 becomes "y":10. The tile moves while the
             // hash stays the same, so the two no longer match.
             const size_t firstTile = forged.jsonDefinition.find("\"tiles\"");
             forged.jsonDefinition.insert(forged.jsonDefinition.find("\"y\":", firstTile) + 4, "1");
         }},
    };
    for (const auto& [what, forge] : forgeries) {
        Level forged = level;
        forge(forged);
        const auto response = Await(levels.PublishLevel(forged, nullptr));
        EXPECT_TRUE(response.failure && response.failure->Is(RequestError::Code::NotValidated)) << what;
    }
    // The unchanged level is accepted, which confirms that the refusals above were caused by the
    // forgeries.
    Get(levels.PublishLevel(level, nullptr));
    Level changed = level;
    changed.definitionHash = 7;
    EXPECT_TRUE(Await(levels.UpdateLevel(changed, {"definitionHash"}, nullptr)).failure)
        << "a hash that doesn't match the content must be refused";
    BecomeAnother();
    // The refused update must not have reached the version that players receive.
    EXPECT_EQ(Get(levels.PlaySharedLevel(level.sharingToken, nullptr)).level.definitionHash, level.definitionHash);
}

TEST_F(LevelClientTest, OnlyNewContentMakesALevelNew) {
    Get(users->LoginAsGuest(nullptr));
    Level level = Publish();
    const std::string longAgo = "2026-01-01T00:00:00Z";
    {
        // The inner block closes this connection to the database before the next request is sent.
        Database data(folder.Path() / "backend.sqlite");
        data.Transaction([&] {
            data.Run("UPDATE levels SET json = json_set(json, '$.publishedAt', ?) WHERE id = ?", longAgo, level.id);
        });
    }
    // Publishing the same content again must keep the old date, so a level can't be moved to the
    // top of the newest ones by publishing it repeatedly.
    EXPECT_EQ(Get(levels.PublishLevel(Finished(level), nullptr)).level.publishedAt, longAgo);
    const Level other = Get(levels.GetLevel("forest_2", nullptr));
    level.jsonDefinition = other.jsonDefinition;
    level.gridSize = other.gridSize;
    level.definitionHash = level.validation->definitionHash = other.definitionHash;
    // Content of another level counts as new and gets a new date. Both dates are texts that start
    // with the year, so comparing them as strings puts them in order of time.
    EXPECT_GT(Get(levels.PublishLevel(level, nullptr)).level.publishedAt, longAgo);
}

TEST_F(LevelClientTest, InvalidLevelContentIsRefused) {
    Get(users->LoginAsGuest(nullptr));
    Level level = Get(levels.CreateLevel(Template(), nullptr));
    std::string objects = "{}";
    // Together with the first one this makes 20,001 objects in a single tile. The JSON is
    // well-formed, so it has to be refused for its size.
    for (int i = 0; i < 20'000; ++i)
        objects += ",{}";
    // The four contents are: too many objects, a text of 300,000 characters, JSON that ends too
    // early, and a grid of 100,000 by 100,000, which would have ten billion cells although the
    // text is short.
    for (const std::string& content :
         {R"({"tiles":[{"objects":[)" + objects + "]}]}",
          R"({"theme":1,"tiles":[],"x":")" + std::string(300'000, 'x') + "\"}", std::string("{"),
          std::string(R"({"gridSize":{"x":100000,"y":100000},"tiles":[]})")}) {
        level.jsonDefinition = content;
        const auto response = Await(levels.UpdateLevelContent(level, nullptr));
        EXPECT_TRUE(response.failure && response.failure->Is(RequestError::Code::InvalidLevelDefinition))
            << content.substr(0, 40);
    }
}

// Older servers stored the long texts of a level inside its record.
TEST_F(LevelClientTest, LevelsOfOlderServersAreConverted) {
    Get(users->LoginAsGuest(nullptr));
    const Level level = Publish();
    // The server is stopped before its data is rewritten. The new one that starts on the same
    // folder must then find the old format and convert it.
    backend.reset();
    Database data(folder.Path() / "backend.sqlite");
    data.Transaction([&data] {
        // Normally jsonDefinition in the record holds the name of a text in levelTexts. This puts
        // the text itself in its place, then copies the record to the other versions, and empties
        // levelTexts last because the first statement still reads from it.
        data.Run("UPDATE levels SET json = json_set(json, '$.jsonDefinition', (SELECT text.json FROM levelTexts text "
                 "WHERE level = levels.id AND name = levels.json ->> 'jsonDefinition'))");
        data.Run("UPDATE levels SET published = json, shipped = iif(shipped IS NULL, NULL, json)");
        data.Run("DELETE FROM levelTexts");
    });
    backend = std::make_unique<LocalBackend>(In(folder));
    // The new server has an address of its own, so the client must be pointed to it before the
    // next request.
    ServerContext::Instance().url = backend->Url();
    EXPECT_EQ(Get(levels.GetLevel(level.id, nullptr)).jsonDefinition, level.jsonDefinition);
    const Level list = Get(levels.GetWorkshopPageContent(nullptr)).publishedLevels.at(0);
    EXPECT_EQ(list.jsonDefinition, "") << "lists must not contain the levels' content";
    EXPECT_FALSE(Get(levels.PlayKingdomLevel("forest_1", nullptr)).level.jsonDefinition.empty());
}

TEST_F(LevelClientTest, GoldFromLevelsOfAFriendIsLimited) {
    // The friend gets a separate client with a device of its own, so author and friend can take
    // turns without switching the context.
    TestClient friendly(backend->Port(), "the device of a friend who wins");
    friendly.LogInAsGuest();
    Get(users->LoginAsGuest(nullptr));
    for (int i = 0; i < 25; ++i) {
        const Level level = Publish();
        const auto play = friendly.Send("GET", "/levels/shared/" + level.sharingToken).As<PlayLevelResponse>();
        friendly.Send("PUT", "/userLevelData/v2/" + play.userLevelData->id, R"({"wonAt":"now","goldFoundMask":7})");
        // Each level is deleted before the next one is created. Otherwise the author would run out
        // of level slots after five rounds of the loop.
        Get(levels.DeleteLevel(level.id, nullptr));
    }
    // Without a limit, 25 levels with three pieces at 10 gold would pay 750. The limit of 60
    // pieces a day stops at 600.
    EXPECT_EQ(friendly.Send("GET", "/inventory").As<Inventory>().gold, 600)
        << "only the gold of twenty levels must be paid";
    Level level = Finished(Get(levels.CreateLevel(Template(), nullptr)));
    level.jsonDefinition.replace(level.jsonDefinition.find("\"gold\""), 6, "\"gem\"");
    EXPECT_TRUE(Await(levels.PublishLevel(level, nullptr)).failure);
}

TEST_F(LevelClientTest, EachLevelIsMigratedOnce) {
    SignUp(Admin);
    Get(users->Login(Admin, "correct horse", nullptr));
    // An administrator may ask for a level to migrate, so the request fails with 404 because none
    // is due, and not because of missing rights.
    EXPECT_EQ(Await(levels.GetLevelToMigrate(nullptr)).failure->statusCode, 404);
    Database data(folder.Path() / "backend.sqlite");
    // Marks two levels as hashed by an older method, which makes exactly these two due for
    // migration.
    data.Transaction([&data] { data.Run("UPDATE levels SET hashVersion = 1 WHERE id IN ('forest_1', 'thin_ice')"); });
    for (int i = 0; i < 2; ++i) {
        Level level = Get(levels.GetLevelToMigrate(nullptr));
        // The levels get the hashes 7 and 8, in whatever order they are handed out. Each update
        // must remove its level from the queue, or the second request would return the first level
        // again and the 404 below would not come.
        level.definitionHash = level.validation->definitionHash = 7 + i;
        Get(levels.UpdateLevel(level, {"definitionHash", "validation"}, nullptr));
    }
    EXPECT_EQ(Await(levels.GetLevelToMigrate(nullptr)).failure->statusCode, 404);
    // Players and the editor's view must both show the new hash, so the migration has to reach the
    // published version and the draft. A value below 9 shows that it is one of the two assigned
    // above.
    const Level played = Get(levels.PlayKingdomLevel("forest_1", nullptr)).level;
    EXPECT_EQ(played.definitionHash, Get(levels.GetLevel("forest_1", nullptr)).definitionHash);
    EXPECT_LT(played.definitionHash, 9);
}

TEST_F(LevelClientTest, AnUpdateReplacesAFailedHint) {
    SignUp(Admin);
    Get(users->Login(Admin, "correct horse", nullptr));
    const auto hint = Get(replays.GetUntestedHint("level=forest_1", nullptr));
    OrderedMap<JsonText> test;
    test["isHintTest"].text = "true";
    // As the result of a test, this failure takes the hint away from all players, which the next
    // line confirms.
    Get(replays.SubmitFailure(*hint.userLevelReplay, test, nullptr));
    EXPECT_FALSE(Get(levels.PlayKingdomLevel("forest_1", nullptr)).level.hasHint);

    backend.reset();
    {
        Database data(folder.Path() / "backend.sqlite");
        data.Transaction([&data] {
            // Gives the stored level an older name in all three of its versions, so that it
            // differs from what the server ships. The restart must then install the shipped level
            // again and bring its hint back.
            data.Run("UPDATE levels SET json = json_set(json, '$.name', 'Older'), "
                     "shipped = json_set(json, '$.name', 'Older'), "
                     "published = json_set(published, '$.name', 'Older') WHERE id = 'forest_1'");
        });
    }
    backend = std::make_unique<LocalBackend>(In(folder));
    ServerContext::Instance().url = backend->Url();
    const Level now = Get(levels.PlayKingdomLevel("forest_1", nullptr)).level;
    EXPECT_NE(now.name, "Older");
    EXPECT_TRUE(now.hasHint);
}

TEST_F(LevelClientTest, APlayersRoundBecomesTheHintOnceTested) {
    SignUp(Admin);
    const ServerContext tester = ServerContext::Instance();
    BecomeAnother();
    auto& inventory = server.AddComponent<RemoteInventoryManager>();
    const Level level = Get(levels.PlayKingdomLevel("forest_1", nullptr)).level;
    // The hint that players get before anybody else's round is tested. Its id serves below to
    // recognise when this hint is in use again.
    const UserLevelReplay authors = Get(inventory.UseHint(level.id, nullptr));

    Replay played;
    played.RecordInput(Direction::East, 36'000, 0); // a long pause before the first move
    // Asks as the tester which round waits for this level and then returns to the player. If none
    // waits, an empty replay comes back, so its id can still be compared.
    const auto untested = [&] {
        const ServerContext player = std::exchange(ServerContext::Instance(), tester);
        const auto round = Get(replays.GetUntestedHint("level=" + level.id, nullptr)).userLevelReplay;
        ServerContext::Instance() = player;
        return round.value_or(UserLevelReplay());
    };
    // Sends one round as the current player and returns the round that then waits. If that is
    // still the first one, the new round wasn't accepted for a test.
    const auto post = [&](EndResult result, int32_t gold, int32_t definitionHash) {
        const UserLevelSession session(definitionHash, {UserLevelReplay(played, result, gold)});
        Get(sessions.Create(session, User::Current().id, level.id, nullptr));
        return untested();
    };
    const std::string first = untested().id; // the author's round
    // A lost round, a win with 2 pieces of gold and a win in another version must all leave the
    // author's round in place. Only the win with all 3 pieces in the current version replaces it.
    EXPECT_EQ(post(EndResult::Lose, 3, level.definitionHash).id, first);
    EXPECT_EQ(post(EndResult::Win, 2, level.definitionHash).id, first);
    EXPECT_EQ(post(EndResult::Win, 3, level.definitionHash + 1).id, first)
        << "a round in another version of the level must not be tested";
    UserLevelReplay forged = post(EndResult::Win, 3, level.definitionHash);
    EXPECT_EQ(forged.stepCount, 1);
    EXPECT_LT(forged.tickDuration, 200) << "the long pause must be shortened";
    EXPECT_EQ(Get(inventory.UseHint(level.id, nullptr)).id, authors.id) << "an untested round must not become the hint";
    EXPECT_TRUE(Await(replays.SubmitSuccess(forged, nullptr)).failure) << "players must not confirm their own rounds";

    const ServerContext player = std::exchange(ServerContext::Instance(), tester);
    OrderedMap<JsonText> test;
    test["isHintTest"].text = "true";
    Get(replays.SubmitFailure(forged, test, nullptr));
    // After the player's round has failed, the author's untested round must be next in line again.
    EXPECT_EQ(untested().id, first);
    ServerContext::Instance() = player;
    // The same moves are sent once more and must be accepted for another test, although a round
    // like this has just failed.
    UserLevelReplay better = post(EndResult::Win, 3, level.definitionHash);
    ServerContext::Instance() = tester;
    // The tester adds the ground it has seen to the round. These ids must be stored with the
    // success and reach the players who later use the hint.
    better.groundIds = {"seen"};
    Get(replays.SubmitSuccess(better, nullptr));
    EXPECT_EQ(Get(replays.GetUntestedHint("userLevelReplay=" + better.id, nullptr)).userLevelReplay->id, better.id);
    ServerContext::Instance() = player;
    EXPECT_EQ(Get(inventory.UseHint(level.id, nullptr)).groundIds, better.groundIds);

    // The report has no isHintTest, so it comes from a player. That player gets the author's hint
    // as a replacement, and once this is reported too, no hint is left and the result is empty.
    EXPECT_EQ(Get(replays.SubmitFailure(better, {}, nullptr)).id, authors.id);
    EXPECT_EQ(Get(inventory.UseHint(level.id, nullptr)).id, authors.id);
    EXPECT_TRUE(Get(replays.SubmitFailure(authors, {}, nullptr)).IsEmpty());
    BecomeAnother();
    Get(levels.PlayKingdomLevel(level.id, nullptr));
    EXPECT_EQ(Get(inventory.UseHint(level.id, nullptr)).id, better.id)
        << "one player's report must not remove the hint for others";
}

// Two devices of a player save changes to the same version of a level at the same moment.
TEST_F(LevelClientTest, OneOfTwoSimultaneousEditsIsRefused) {
    raw.LogInAsGuest();
    // The second client takes over the device token and the cookie, so the server sees the same
    // player on both.
    TestClient other(backend->Port(), raw.deviceToken);
    other.cookie = raw.cookie;
    // The hash serves as a label that tells which edit was stored. The level is turned into JSON
    // twice because the request carries it as a text inside its own JSON.
    const auto content = [](int32_t hash) {
        Level level = Template();
        level.definitionHash = hash;
        return ToJson(ModifyLevelRequest{{ToJson(level)}});
    };
    const auto path = "/levels/" + raw.Send("POST", "/levels/v2", content(0)).As<Level>().id;
    const auto stored = [&] { return raw.Send("GET", path).As<Level>().definitionHash; };

    // Each pass uses two hashes that haven't occurred before, such as 3 and -3, so the stored
    // value tells without doubt whose edit was kept.
    for (int32_t mine = 1; mine < 40; mine += 2) {
        const int32_t theirs = -mine;
        // If-Match names the version that an edit is meant to replace, as a quoted hash. Both
        // devices send the same one, so the edit that comes second is based on an outdated
        // version.
        const TestClient::Headers replaced = {{"If-Match", '"' + std::to_string(stored()) + '"'}};
        auto sending = std::async([&] { return other.Send("PUT", path, content(theirs), replaced).status; });
        const int toMe = raw.Send("PUT", path, content(mine), replaced).status;
        const int toThem = sending.get();
        // It doesn't matter which device is first. A minimum of 200 and a maximum of 412 mean that
        // exactly one edit was saved and the other refused.
        ASSERT_EQ(std::min(toMe, toThem), 200);
        ASSERT_EQ(std::max(toMe, toThem), 412);
        const int32_t saved = toMe == 200 ? mine : theirs;
        EXPECT_EQ(stored(), saved);
        // The retry still names the old version, but its content is already stored. It must
        // succeed because a device that lost the first response can't know that its edit arrived.
        EXPECT_EQ(raw.Send("PUT", path, content(saved), replaced).status, 200)
            << "a retry of the saved edit must succeed";
        // -saved is the hash of the refused edit. Publishing must check the version as well, or
        // the refused content could still replace the saved one.
        EXPECT_EQ(raw.Send("PUT", path + "/publish", content(-saved), replaced).status, 412);
    }
    EXPECT_EQ(raw.Send("PUT", path, content(0)).status, 200)
        << "an edit that names no version must replace any content";
}

// Another device of the player saves an older version of the level, with an earlier win.
TEST_F(LevelClientTest, AnotherDeviceDoesntUndoAWin) {
    Get(users->LoginAsGuest(nullptr));
    const Level won = Finished(Get(levels.CreateLevel(Template(), nullptr)));
    Level elsewhere = won;
    // The second save has the same content, but its win belongs to another hash and proves nothing
    // for it. The level must still count as validated, because the win from the first save fits
    // the content.
    elsewhere.validation->definitionHash = won.definitionHash + 1;
    for (const Level& saved : {won, elsewhere})
        EXPECT_TRUE(
            Get(levels.UpdateLevel(saved, {"jsonDefinition", "gridSize", "definitionHash", "validation"}, nullptr))
                .level.IsValidated());
}

} // namespace
} // namespace warren
