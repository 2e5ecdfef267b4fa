/*
 * Runs the client classes of the game against a local backend and checks that both agree on
 * progress, rewards and unsent rounds. The usual path is a login, then playing a level, which
 * returns the player's record of it, then sending the won record and asking for progress, which
 * updates the shared context. Get is used where a request has to succeed, and Await where a
 * failure or the status code matters. Some tests change backend.sqlite directly to create content
 * or progress that the game itself wouldn't send, and replace or stop the backend.
 */
#include "KingdomFixture.h"

#include "backend/HttpCache.h"
#include "backend/Worker.h"
#include "backend/items/RemoteInventoryManager.h"
#include "backend/kingdom/UnsentPlays.h"
#include "backend/social/RemoteNotificationsManager.h"
#include "engine/Files.h"
#include "engine/FullDisk.h"
#include "engine/Resources.h"
#include "level/LevelDefinition.h"
#include "server/Database.h"

#include <set>

namespace warren {
namespace {

struct KingdomClientTest : KingdomTest {
    // Takes the record by value, so the caller's record stays as it was. Only the two listed
    // fields are sent as changes. The mask has one bit for each piece of gold: 7 means all three,
    // 5 the first and the third.
    void Win(UserLevelData record, int goldFoundMask = 0) {
        record.wonAt = "2026-01-01T00:00:00Z";
        record.goldFoundMask = goldFoundMask;
        Get(levelData.UpdateUserLevelData(record, User::Current().id, {"wonAt", "goldFoundMask"}, nullptr));
    }
};

TEST_F(KingdomClientTest, UnchangedReferenceDataComesFromTheCache) {
    // The fixture has already loaded the reference data. The count must not be zero, or the
    // comparison at the end would prove nothing.
    const size_t levelCount = context.levelIndexById.Size();
    EXPECT_GT(levelCount, 0u);
    // With the index emptied, it can only be full again if the cached response is applied, since
    // an answer with status 304 has no body.
    context.levelIndexById.Clear();
    const auto again = Await(referenceData.GetReferenceData(nullptr));
    ASSERT_TRUE(again.success);
    EXPECT_EQ(again.success->statusCode, 304);
    EXPECT_EQ(context.levelIndexById.Size(), levelCount);
}

TEST_F(KingdomClientTest, PublishedReferenceDataCanBeShipped) {
    const TemporaryFolder content;
    Resources::Override(content.Path());
    const bool isBundled = Await(referenceData.BundleReferenceData()).success.has_value();
    // Must be loaded while the override is active, because the bundle was written into the
    // temporary folder.
    const std::optional<HttpCache> shipped = HttpCache::LoadBundledCache("data/http_cache");
    // Ends the override before the assertion, which leaves the test at once when it fails and
    // would otherwise leave later tests with a folder that is gone.
    Resources::Override({});
    ASSERT_TRUE(isBundled && shipped);
    EXPECT_TRUE(shipped->GetCachedResponseString(RemoteReferenceDataManager::ReferenceDataPath));
}

TEST_F(KingdomClientTest, AWonLevelUnlocksTheNext) {
    Get(users->LoginAsGuest(nullptr));
    const std::string first = context.GetFirstKingdomLevelId();
    const PlayLevelResponse play = Get(levels.PlayKingdomLevel(first, nullptr));
    EXPECT_EQ(play.level.id, first);
    EXPECT_EQ(context.RealmId(), "forest");

    // The game marks the level as won before the backend knows it.
    context.UpdateLevelProgress(first);
    // The backend has no win yet, so the progress is set by hand in the next line, as the game
    // does at the end of a round.
    EXPECT_EQ(context.levelProgress->progressState, ProgressState::None);
    context.levelProgress->progressState = ProgressState::Completed;
    const std::string packId = context.GetFirstKingdomLevelPackId();
    const std::string second = context.GetLevelIdInPackAfter(first);
    EXPECT_EQ(context.GetFirstIncompleteLevelIdInPack(packId), second);
    Win(*play.userLevelData);

    // The backend must find the same next level as the game.
    Get(levelPacks.GetKingdomLevelPackProgress(packId, nullptr));
    EXPECT_EQ(context.GetFirstIncompleteLevelIdInPack(packId), second);
    EXPECT_EQ(Get(levels.PlayKingdomLevel(second, nullptr)).level.id, second);
    // Without the context, the level to continue with can only come from the backend.
    context.Reset();
    EXPECT_EQ(Get(levels.ResumeKingdomPlay(nullptr)).level.id, second);
    EXPECT_EQ(context.levelPackProgress->id, packId);

    // Wins a level further on while the second level is still open. Continuing after the latest
    // win would skip it.
    const std::string& elsewhere = context.levelPackIndexById.Find("forest_pack_2")->levels.back();
    Win(*Get(levels.PlayKingdomLevel(elsewhere, nullptr)).userLevelData);
    EXPECT_EQ(Get(levels.ResumeKingdomPlay(nullptr)).level.id, second)
        << "the game must continue with the skipped level";
}

TEST_F(KingdomClientTest, ARefusedLevelKeepsTheCurrentPack) {
    constexpr int PlaysOfADay = 20;
    Get(users->LoginAsGuest(nullptr));
    for (int i = 0; i < PlaysOfADay; ++i) {
        // Each answer contains the plays counted so far, so adding one to it brings the record to
        // 20 after the loop. Repeating a single level is enough to use up the day.
        UserLevelData record = *Get(levels.PlayKingdomLevel(context.GetFirstKingdomLevelId(), nullptr)).userLevelData;
        ++record.plays;
        Get(levelData.UpdateUserLevelData(record, User::Current().id, {"plays"}, nullptr));
    }
    const std::string packId = context.GetFirstKingdomLevelPackId();
    // This level belongs to the following pack, so the request would change the current pack if it
    // succeeded. Its failure must leave the progress of the first pack in place.
    const std::string next = context.GetLevelIdAfter(context.GetLastLevelIdInPack(packId));
    EXPECT_TRUE(Await(levels.PlayKingdomLevel(next, nullptr)).failure->Is(RequestError::Code::OutOfPlays));
    EXPECT_EQ(context.levelPackProgress->id, packId);
}

TEST_F(KingdomClientTest, ACompleteRealmUnlocksTheNextOnce) {
    Get(users->LoginAsGuest(nullptr));
    Get(realms.PlayLobby("forest", nullptr));
    EXPECT_EQ(context.lastRealmIdUnlockedThisSession, "");
    // A mask of 7 finds all the gold in each level, which is why the realm becomes GoldCompleted
    // and not just completed.
    for (const std::string& levelId : context.realmIndexById.Find("forest")->levels)
        Win(*Get(levels.PlayKingdomLevel(levelId, nullptr)).userLevelData, 7);
    Get(realms.PlayLobby("forest", nullptr));
    EXPECT_EQ(context.realmProgress->progressState, ProgressState::GoldCompleted);
    EXPECT_EQ(context.lastRealmIdUnlockedThisSession, "hell");

    // Cleared by hand, so that a value found afterwards can only come from the second visit to the
    // lobby.
    context.lastRealmIdUnlockedThisSession.clear();
    Get(realms.PlayLobby("forest", nullptr));
    EXPECT_EQ(context.lastRealmIdUnlockedThisSession, "") << "an unlocked realm must be announced only once";

    context.Reset();
    // The lobby and the levels resume differently: the lobby returns to the realm visited last,
    // although the next level is already in the new realm.
    EXPECT_EQ(Get(realms.ResumeLobbyPlay(nullptr)).level.id, "forest_lobby");
    EXPECT_EQ(context.realmProgress->id, "forest");
    Get(levels.ResumeKingdomPlay(nullptr));
    EXPECT_EQ(context.RealmId(), "hell") << "the game must continue in the unlocked realm";
    Get(kingdoms.GetKingdomProgress(nullptr));
    EXPECT_EQ(context.kingdomProgress->goldFoundCount, 3 * context.realmIndexById.Find("forest")->levels.size());
}

// The sign in the lobby must lead to the same realm as "Continue".
TEST_F(KingdomClientTest, ThePlayerContinuesInTheRealmPlayedLast) {
    Get(users->LoginAsGuest(nullptr));
    Get(kingdoms.GetKingdomProgress(nullptr));
    EXPECT_EQ(context.GetNextRealmId(), "forest");
    const std::vector<std::string> levelIds = context.realmIndexById.Find("snow")->levels;
    for (const std::string& levelId : levelIds) {
        // Playing is enough to make this realm the next one, even before the level is won. The
        // check comes before Win because winning the last level completes the realm, and then it
        // must no longer be next.
        const auto record = *Get(levels.PlayKingdomLevel(levelId, nullptr)).userLevelData;
        Get(kingdoms.GetKingdomProgress(nullptr));
        EXPECT_EQ(context.GetNextRealmId(), "snow");
        Win(record);
    }
    Get(kingdoms.GetKingdomProgress(nullptr));
    EXPECT_EQ(context.GetNextRealmId(), "forest") << "a completed realm must not come next";
    Get(levels.ResumeKingdomPlay(nullptr));
    EXPECT_EQ(context.RealmId(), "forest");
}

TEST_F(KingdomClientTest, ACompletePackStaysCompleteWhenLevelsAreAdded) {
    Get(users->LoginAsGuest(nullptr));
    const std::string packId = context.GetFirstKingdomLevelPackId();
    for (const std::string& levelId : context.levelPackIndexById.Find(packId)->levels)
        Win(*Get(levels.PlayKingdomLevel(levelId, nullptr)).userLevelData);
    // Asks the backend again at each call, so the checks below see the effect of the deleted row.
    const auto progress = [&] {
        return Get(levelPacks.GetKingdomLevelPackProgress(packId, nullptr)).levelPackProgress;
    };
    ASSERT_EQ(progress().progressState, ProgressState::Completed);

    Database data(folder.Path() / "backend.sqlite");
    // Without its record, the level looks like one that was added to the pack after the player had
    // completed it.
    data.Transaction([&] { data.Run("DELETE FROM userLevelData WHERE level = ?", context.GetFirstKingdomLevelId()); });
    // The pack keeps its state and its rewards, while the level itself counts as not played.
    EXPECT_EQ(progress().progressState, ProgressState::Completed);
    EXPECT_FALSE(progress().rewards.empty());
    EXPECT_EQ(progress().levelProgressById.Find(context.GetFirstKingdomLevelId())->progressState, ProgressState::None);
}

// An older version of the kingdom, whose first realms had their levels in another order.
constexpr std::pair<const char*, const char*> OlderPacks[] = {
    {"forest_pack_1", R"(["forest_1","forest_2","forest_3","under_lock_and_key","clever_lever","ferry_godmother",
        "rabbit_holes","cookie_jar","forest_4","forest_5","one_for_the_road","luck_of_the_clover"])"},
    {"forest_pack_2", R"(["sink_or_swim","slow_and_steady","scapegoat","step_by_step","dead_weight"])"},
    {"forest_pack_3", R"(["push_comes_to_shove","home_sweet_home","twist_of_fate","all_ears","butterfly_effect"])"},
    {"hell_pack_1", R"(["hell_1","short_fuse","hell_4","hell_3","dead_reckoning"])"},
    {"hell_pack_2", R"(["hell_2","old_flame","match_made_in_heaven","hell_5","saw_point"])"}};

struct OlderKingdomTest : KingdomClientTest {
    // Changes the stored packs first and loads the reference data after that, so the game knows
    // the older order before the guest plays anything.
    OlderKingdomTest() {
        Database data(folder.Path() / "backend.sqlite");
        data.Transaction([&data] {
            for (const auto& [pack, levelIds] : OlderPacks) {
                // The function json turns the text into an array. Without it json_set would store
                // the list as one string.
                data.Run("UPDATE content SET json = json_set(json, '$.levels', json(?2)) WHERE id = ?1", pack,
                         levelIds);
                // Runs after the change above and copies its result. With all three columns equal,
                // the pack counts as one that nobody has edited since it was shipped.
                data.Run("UPDATE content SET published = json, shipped = json WHERE id = ?", pack);
            }
        });
        Get(referenceData.GetReferenceData(nullptr));
        Get(users->LoginAsGuest(nullptr));
    }

    // Starts the current program with the older data.
    void Update() {
        // Destroys the old backend first. A plain assignment would start the new one while the old
        // one still had the same database open.
        backend.reset();
        backend = std::make_unique<LocalBackend>(In(folder));
        // The new backend may listen on another port, so the game needs its address before the
        // next request.
        ServerContext::Instance().url = backend->Url();
        context.Reset();
        Get(referenceData.GetReferenceData(nullptr));
        // The context was reset, and the checks of single levels read their progress from it, so
        // it is loaded for each realm.
        for (const char* realm : {"forest", "hell", "snow"})
            Get(realms.GetRealmProgress(realm, nullptr));
    }
};

TEST_F(OlderKingdomTest, AnUpdateKeepsThePlayersProgress) {
    // Copies the older order, 12 and 5 levels, because Update loads the index again and the order
    // may then differ.
    std::vector<std::string> played;
    for (const char* pack : {"forest_pack_1", "forest_pack_2"}) {
        const std::vector<std::string> levelIds = context.levelPackIndexById.Find(pack)->levels;
        played.insert(played.end(), levelIds.begin(), levelIds.end());
    }
    for (size_t reached = 0; reached < played.size(); ++reached) {
        SCOPED_TRACE(played[reached]);
        const UserLevelData record = *Get(levels.PlayKingdomLevel(played[reached], nullptr)).userLevelData;
        // Updates at the levels with the indices 2, 6, 10 and 14, each time after the level was
        // started but before it is won. So the levels before it must have 3 pieces of gold, and
        // this one must be open with none.
        if (reached % 4 == 2) {
            Update();
            for (size_t i = 0; i <= reached; ++i) {
                EXPECT_TRUE(context.IsLevelOpen(played[i])) << played[i];
                EXPECT_EQ(context.GetLevelProgress(played[i])->goldFoundCount, i < reached ? 3 : 0) << played[i];
            }
            // The started level must be the one to continue with, wherever the new order puts it.
            EXPECT_EQ(Get(levels.ResumeKingdomPlay(nullptr)).level.id, played[reached]);
        }
        // Sends the record that was fetched before a possible update, as a game would that was
        // running in the meantime.
        Win(record, 7);
    }
}

TEST_F(OlderKingdomTest, AnUpdateLosesNoLevelsBesideAChangedPack) {
    const size_t count = context.realmIndexById.Find("forest")->levels.size();
    // Changes only the column json and not shipped, so this pack counts as edited, unlike its
    // neighbours. An update that moves levels between packs must take into account that this one
    // keeps its own list.
    Database(folder.Path() / "backend.sqlite")
        .Run("UPDATE content SET json = json_set(json, '$.name', 'Mine') WHERE id = 'forest_pack_2'");
    Update();
    EXPECT_EQ(context.realmIndexById.Find("forest")->levels.size(), count);
    EXPECT_EQ(context.GetLevelPackIdForLevelId("twist_of_fate"), "forest_pack_3");
}

TEST_F(KingdomClientTest, TheLobbyOpensWithoutABackend) {
    EXPECT_TRUE(Get(kingdoms.PlayLobby(context.kingdomIndex.id, nullptr)).level.LoadLevelDefinition());
    // From here on nothing answers, so the lobby has to come from the files of the game. It has
    // status 304 like other cached responses, and no data of a player.
    backend.reset();
    const auto shipped = Await(kingdoms.PlayLobby(context.kingdomIndex.id, nullptr));
    ASSERT_TRUE(shipped.success);
    EXPECT_EQ(shipped.success->statusCode, 304);
    EXPECT_TRUE(shipped.success->responseObject.level.LoadLevelDefinition());
    EXPECT_EQ(shipped.success->responseObject.level.id, "kingdom_lobby");
    EXPECT_FALSE(shipped.success->responseObject.userLevelData);

    // The kingdom keeps its id but names another lobby. The shipped level must not be opened in
    // its place.
    context.kingdomIndex.level = "another_lobby";
    EXPECT_TRUE(Await(kingdoms.PlayLobby(context.kingdomIndex.id, nullptr)).failure)
        << "another lobby isn't shipped with the game";
}

TEST_F(KingdomClientTest, ACompletePackIsRewardedOnce) {
    auto& items = server.AddComponent<RemoteInventoryManager>();
    Get(users->LoginAsGuest(nullptr));
    const std::string pack = context.GetFirstKingdomLevelPackId();
    // Before the pack is complete, its present is promised but not yet given. The promise is
    // compared with the real reward below.
    const auto before = Get(levelPacks.GetKingdomLevelPackProgress(pack, nullptr)).levelPackProgress;
    EXPECT_FALSE(before.HasReward());
    for (const std::string& levelId : context.levelPackIndexById.Find(pack)->levels)
        Win(*Get(levels.PlayKingdomLevel(levelId, nullptr)).userLevelData);

    // Read after the wins and before the claim, so the difference is what the present contains.
    const int32_t gems = Get(items.GetInventory(nullptr)).gem;
    std::vector<std::string> rewards;
    for (int look = 0; look < 2; ++look) { // the second look must not create another present
        const auto progress = Get(levelPacks.GetKingdomLevelPackProgress(pack, nullptr)).levelPackProgress;
        ASSERT_TRUE(progress.HasClaimableReward());
        EXPECT_EQ(progress.rewards.back().itemInfo->skinName, before.promised.value().skinName);
        // Keeps only the ids of the last look, so each reward is claimed under one id.
        rewards.clear();
        for (const InventoryRewards::Reward& reward : progress.rewards)
            rewards.push_back(reward.inventoryItem->id);
    }
    // Claims the same ids twice, as after a lost answer. The second claim reports the same result,
    // but must not add another 3 gems or a second ring.
    for (const char* told : {"", "You already have this."}) {
        const ClaimItemResponse claimed = Get(items.ClaimBatch(rewards, nullptr));
        EXPECT_EQ(claimed.inventory->gem, gems + 3);
        EXPECT_EQ(claimed.itemsCount, 1) << "the player must get one ring";
        EXPECT_EQ(claimed.claimMessage, told);
    }
    EXPECT_FALSE(Get(levelPacks.GetKingdomLevelPackProgress(pack, nullptr)).levelPackProgress.HasClaimableReward());
}

TEST_F(KingdomClientTest, ThePresentOfADeletedPackCanStillBeClaimed) {
    auto& items = server.AddComponent<RemoteInventoryManager>();
    auto& notifications = server.AddComponent<RemoteNotificationsManager>();
    Get(users->LoginAsGuest(nullptr));
    const std::string pack = context.GetFirstKingdomLevelPackId();
    for (const std::string& levelId : context.levelPackIndexById.Find(pack)->levels)
        Win(*Get(levels.PlayKingdomLevel(levelId, nullptr)).userLevelData);
    // Collects the ids from the notifications page, which shows presents of packs that the player
    // can no longer open.
    const auto waiting = [&] {
        std::vector<std::string> ids;
        for (const auto& present : Get(notifications.GetNotificationsPageContent(nullptr)).claimablePackPresents) {
            for (const auto& reward : present.rewards)
                ids.push_back(reward.inventoryItem->id);
        }
        return ids;
    };
    EXPECT_TRUE(waiting().empty()) << "the present must only be shown in its pack";
    Database data(folder.Path() / "backend.sqlite");
    // Clearing both columns deletes the pack for editors and players, while the levels won and the
    // present earned remain.
    data.Transaction([&] { data.Run("UPDATE content SET json = NULL, published = NULL WHERE id = ?", pack); });
    EXPECT_GT(waiting().size(), 1u) << "the present of the deleted pack must still be offered";
    // The present has several rewards, here claimed together, but only one of them is an item.
    EXPECT_EQ(Get(items.ClaimBatch(waiting(), nullptr)).itemsCount, 1) << "the player must get one ring";
    EXPECT_TRUE(waiting().empty());
}

TEST_F(KingdomClientTest, EachPackHasItsOwnPresentThatIsGivenOnce) {
    Get(users->LoginAsGuest(nullptr));
    // Writes a present as text, one line for each reward, so that whole presents can be compared
    // and kept in a set.
    const auto presentOf = [this](const std::string& pack) {
        std::string present;
        for (const auto& reward : Get(levelPacks.GetKingdomLevelPackProgress(pack, nullptr)).levelPackProgress.rewards)
            present += std::to_string(reward.inventoryItem->claimableUses) + " " + reward.inventoryItem->itemClass +
                       " " + (reward.itemInfo ? reward.itemInfo->skinName : "") + "\n";
        return present;
    };
    Database data(folder.Path() / "backend.sqlite");
    const std::string earlier = context.GetFirstKingdomLevelPackId();
    data.Transaction([&] {
        // Gives the first pack a claim for 3 gems that has already been used up, under the id made
        // of player, pack and gem. It stands for a present that the player received earlier.
        data.Run("INSERT INTO claims (id, user, json) VALUES (?1 || '.' || ?2 || '.gem', ?1, "
                 "'{\"itemClass\":\"gem\",\"initialUses\":3,\"claimableUses\":0}')",
                 User::Current().id, earlier);
        // Wins every level directly in the database, which takes one row for each level instead of
        // a round. The level's id also serves as the id of the record.
        for (const auto& [id, level] : context.levelIndexById)
            data.Run("INSERT INTO userLevelData (id, user, level, json) VALUES (?1, ?2, ?1, "
                     "json_object('id', ?1, 'wonAt', '2026-01-01T00:00:00Z'))",
                     id, User::Current().id);
    });
    std::set<std::string> presents;
    for (const auto& [id, pack] : context.levelPackIndexById) {
        const std::string present = presentOf(id);
        // The set refuses a text it already contains, which shows that two packs have the same
        // present.
        EXPECT_TRUE(presents.insert(present).second) << id << " has the same present as another pack: " << present;
        EXPECT_EQ(present, presentOf(id)) << "the present must not change";
    }
    // The claim from above has no uses left and no item, hence the empty name after the space. The
    // pack must not get a new present on top of it.
    EXPECT_TRUE(presents.contains("0 gem \n"));
}

TEST_F(KingdomClientTest, WithoutProgressNoLevelIsRequested) {
    const auto result = Await(levels.PlayKingdomLevel("forest_1", nullptr));
    ASSERT_TRUE(result.failure);
    EXPECT_EQ(result.failure->statusCode, 401);
    // The address shows that the progress of the pack is requested first. As nobody is logged in
    // this fails, and the level itself must not be requested after that.
    EXPECT_TRUE(result.failure->uri.ends_with("/levelPacks/v2/forest_pack_1/progress"));
    EXPECT_EQ(context.levelPackProgress, nullptr);
}

TEST_F(KingdomClientTest, AnUnsentWinIsSentWithTheNextRound) {
    Get(users->LoginAsGuest(nullptr));
    auto& unsent = server.AddComponent<UnsentPlays>();
    UserLevelData record = *Get(levels.PlayKingdomLevel("forest_1", nullptr)).userLevelData;
    // Changes the record outside of the lambda, so the plays add up over several calls. The number
    // of plays is part of the changes each time.
    const auto keep = [&](std::vector<std::string> changes) {
        record.plays++;
        changes.emplace_back("plays");
        unsent.Keep(record.id, {.userId = User::Current().id,
                                .levelId = "forest_1",
                                .data = record,
                                .changes = std::move(changes),
                                .session = {}});
    };
    record.wonAt = "2026-01-01T00:00:00Z";
    record.goldFoundMask = 5;
    keep({"wonAt", "goldFoundMask"});
    // The second round lists only its plays as changed. The win of the first round is still
    // unsent, so its fields must be kept, or it would be lost.
    keep({});
    // An empty result means that the round was sent.
    ASSERT_FALSE(Await(unsent.Send(record.id)));
    const UserLevelData known = *Get(levels.PlayKingdomLevel("forest_1", nullptr)).userLevelData;
    EXPECT_FALSE(known.wonAt.empty());
    EXPECT_EQ(known.goldFoundMask, 5);
    EXPECT_EQ(known.plays, 2);
}

// Older versions of the game stored the unsent rounds of all players in one folder.
TEST_F(KingdomClientTest, UnsentWinsOfOlderGamesAreSent) {
    const std::string player = Get(users->LoginAsGuest(nullptr)).user.id;
    UserLevelData record = *Get(levels.PlayKingdomLevel("forest_1", nullptr)).userLevelData;
    record.wonAt = "2026-01-01T00:00:00Z";
    // Written into the folder shared by all players, under the id of the record, and without a
    // session. The test must write it before the login that follows, which has to make it
    // available to this player.
    ASSERT_FALSE(Files::Write(ServerContext::Instance().FileOf("unsent") / record.id,
                              R"({"userId":")" + player + R"(","levelId":"forest_1","data":)" + ToJson(record) +
                                  R"(,"changes":["wonAt"]})"));
    auto& unsent = server.AddComponent<UnsentPlays>();
    Get(users->LoginAsGuest(nullptr));
    EXPECT_FALSE(Await(unsent.Send(record.id)));
    EXPECT_FALSE(Get(levels.PlayKingdomLevel("forest_1", nullptr)).userLevelData->wonAt.empty());
}

TEST_F(KingdomClientTest, UnsentRoundsAreSavedOnceThereIsDiskSpace) {
    Get(users->LoginAsGuest(nullptr));
    auto& unsent = server.AddComponent<UnsentPlays>();
    // The path depends on the current player, so it is asked for after the login.
    const std::filesystem::path file = *User::FileOf("unsent/round");
    {
        const FullDisk full(0);
        unsent.Keep("round",
                    {.userId = User::Current().id, .levelId = "forest_1", .data = {}, .changes = {}, .session = {}});
        // Waits until the write has been tried. Otherwise it might happen after the disk has space
        // again, and the test would not see a failure.
        Worker::Instance().Finish();
    }
    EXPECT_FALSE(std::filesystem::exists(file));
    // The retry comes with a later frame and not with the end of the full disk, so the file is
    // still missing before this.
    loop.RunFrame(10);
    Worker::Instance().Finish();
    EXPECT_TRUE(std::filesystem::exists(file));
}

TEST_F(KingdomClientTest, TemporaryFilesOfUnsentRoundsAreRemoved) {
    Get(users->LoginAsGuest(nullptr));
    auto& unsent = server.AddComponent<UnsentPlays>();
    const std::filesystem::path folder = *User::FileOf("unsent");
    // A folder that isn't empty can't be replaced by a file, so the write gets as far as its
    // temporary file and then fails.
    std::filesystem::create_directories(folder / "round" / "in the way");
    unsent.Keep("round",
                {.userId = User::Current().id, .levelId = "forest_1", .data = {}, .changes = {}, .session = {}});
    Worker::Instance().Finish();
    // Clears the way but leaves the temporary file, which the next attempt has to deal with.
    std::filesystem::remove_all(folder / "round");
    ASSERT_FALSE(std::filesystem::is_empty(folder)) << "the failed write must have left a temporary file";
    loop.RunFrame(10);
    Worker::Instance().Finish();
    // Returns true only if the file existed, so this also checks that the second attempt has
    // stored the round. After that, nothing else may be left in the folder.
    EXPECT_TRUE(std::filesystem::remove(folder / "round"));
    EXPECT_TRUE(std::filesystem::is_empty(folder));
}

TEST_F(KingdomClientTest, AResultThatChangesWhileSendingIsSentAgain) {
    Get(users->LoginAsGuest(nullptr));
    auto& unsent = server.AddComponent<UnsentPlays>();
    UserLevelData record = *Get(levels.PlayKingdomLevel("forest_1", nullptr)).userLevelData;
    const auto keep = [&](int32_t plays) {
        record.plays = plays;
        unsent.Keep(
            record.id,
            {.userId = User::Current().id, .levelId = "forest_1", .data = record, .changes = {"plays"}, .session = {}});
    };
    keep(1);
    // Isn't awaited yet, so the next result is kept while the first one is on its way.
    const auto sending = unsent.Send(record.id);
    keep(2);
    // The success belongs to the first result. It must not discard the second one, which the
    // server hasn't received.
    EXPECT_FALSE(Await(sending));
    // Set to 0 so that the value shows where it comes from: 2 if an unsent result is applied, 0 if
    // there is none left.
    record.plays = 0;
    EXPECT_EQ(unsent.ApplyTo(record).plays, 2) << "the second result hasn't been sent yet";
    EXPECT_FALSE(Await(unsent.Send(record.id)));
    EXPECT_EQ(unsent.ApplyTo(record).plays, 0) << "the server already has the result";
}

} // namespace
} // namespace warren
