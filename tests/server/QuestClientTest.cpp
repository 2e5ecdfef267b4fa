/*
 * Tests quests, player levels, encounters, gift codes, unique rabbits and raffles from the
 * client's side, against a real backend. The tests act through the game's remote managers and
 * through raw requests of the same player, and a second player checks what others may see or do.
 * States that would take days or much luck are written straight into the server's SQLite file,
 * after which the next request must show how the server reacts. Dates are moved in the stored rows
 * instead of changing the clock, and many requests are sent twice, because a retry must not pay
 * twice.
 */
#include "AccountFixture.h"

#include "backend/items/RemoteEncounterManager.h"
#include "backend/items/RemoteGiftCodeManager.h"
#include "backend/items/RemoteInventoryManager.h"
#include "backend/items/RemoteItemManager.h"
#include "backend/items/RemoteRaffleManager.h"
#include "backend/items/RemoteUserQuestManager.h"
#include "backend/records/Market.h"
#include "backend/records/Notification.h"
#include "backend/records/PlayLevel.h"
#include "backend/records/Progress.h"
#include "backend/records/ReferenceData.h"
#include "backend/records/UserLevelSession.h"
#include "core/DateTimeExtensions.h"
#include "server/Backend.h"
#include "server/Content.h"
#include "server/Players.h"

#include <algorithm>
#include <limits>
#include <set>
#include <span>
#include <utility>

namespace warren {
namespace {

// A guest who plays with the game's clients, and another player.
struct QuestClientTest : AccountTest {
    RemoteGiftCodeManager& giftCodes = server.AddComponent<RemoteGiftCodeManager>();
    RemoteEncounterManager& encounters = server.AddComponent<RemoteEncounterManager>();
    RemoteInventoryManager& inventory = server.AddComponent<RemoteInventoryManager>();
    RemoteRaffleManager& raffles = server.AddComponent<RemoteRaffleManager>();
    RemoteUserQuestManager& quests = server.AddComponent<RemoteUserQuestManager>();
    TestClient own{backend->Port()};
    TestClient other{backend->Port(), "the device of somebody else with quests"};

    QuestClientTest() {
        Get(users->LoginAsGuest(nullptr));
        // Shares the session of the guest who logged in above, so raw requests and the game's
        // clients act for the same player. The other client gets its own device token and thus its
        // own account.
        own.deviceToken = ServerContext::Instance().deviceToken;
        own.cookie = ServerContext::Instance().cookie;
        other.LogInAsGuest();
    }

    static UserLevelReplay Win(int32_t gold) {
        UserLevelReplay round;
        round.endResult = EndResult::Win;
        round.goldFoundCount = gold;
        return round;
    }

    // Wins the first levels in the order of the reference data, or all of them by default. A call
    // starts again at the first level, so the argument is a total: calling it with 2 and then with
    // 3 leaves three levels won, not five. With 0 it returns before it plays a level.
    static void FindAllGold(TestClient& player, int levels = std::numeric_limits<int>::max()) {
        for (const auto& [id, index] : player.Send("GET", "/referenceData/v2").As<ZBPReferenceData>().levelIndexById) {
            if (levels-- == 0)
                return;
            const auto play = player.Send("GET", "/levels/" + id + "/kingdomPlay").As<PlayLevelResponse>();
            // The mask 7 has three bits set, one for each of the three pieces of gold that the
            // session below reports with Win(3).
            player.Send("PUT", "/userLevelData/v2/" + play.userLevelData->id,
                        R"({"wonAt":"2026-01-01T00:00:00Z","goldFoundMask":7})");
            player.Send("POST", "/userLevelSessions/level/" + id, ToJson(UserLevelSession(0, {Win(3)})));
        }
    }

    std::vector<UserQuest> Quests(bool areRoyal = false) {
        std::vector<UserQuest> all = Get(quests.GetUserQuests("")).userQuests;
        // Keeps the order of the server's answer, which the tests rely on when they use the first
        // or last quest.
        std::erase_if(all, [areRoyal](const UserQuest& quest) { return quest.isRoyal != areRoyal; });
        return all;
    }

    // Makes one of the quests ask for gold, because the types of the quests differ from day to day.
    void AskForGold() {
        // Asking for the quests first makes the server store them; without rows, the update below
        // would change nothing.
        const std::vector<UserQuest> drawn = Quests();
        if (std::ranges::find(drawn, UserQuest::PickUpGold, &UserQuest::type) != drawn.end())
            return;
        Database data(folder.Path() / "backend.sqlite");
        data.Transaction([&] {
            // Nine pieces are more than the single ones that the tests pick up one by one, so the
            // quest stays active while they count them.
            data.Run("UPDATE userQuests SET json = json_set(json, '$.type', ?, '$.completedAmount', 0, "
                     "'$.requiredAmount', 9) WHERE id = ?",
                     UserQuest::PickUpGold, drawn[0].id);
        });
    }

    // Marks the quest as completed, with this reward.
    void Complete(UserQuest quest, UserQuest::Reward reward) {
        // Takes a copy, so the caller's quest keeps its old state and reward. Only the JSON is
        // written back; the columns beside it, such as the day, stay as they were.
        quest.state = UserQuest::State::Completed;
        quest.reward = std::move(reward);
        Database data(folder.Path() / "backend.sqlite");
        data.Transaction([&] { data.Run("UPDATE userQuests SET json = ? WHERE id = ?", ToJson(quest), quest.id); });
    }
};

TEST_F(QuestClientTest, LargeDistancesDontOverflow) {
    const UserQuest quest = Quests().at(0);
    {
        // The block closes this connection before the requests below are sent.
        Database data(folder.Path() / "backend.sqlite");
        data.Transaction([&] {
            data.Run("UPDATE userQuests SET json = json_set(json, '$.type', 'REACH_TOTAL_DISTANCE', "
                     "'$.requiredAmount', 2147483647) WHERE id = ?",
                     quest.id);
        });
    }
    own.Send("POST", "/userLevelSessions/level/forest_1", R"({"stepCount":9,"tickDuration":9})");
    // Added to the 9 steps of the first session, this would pass the largest int32_t. The amount
    // must stop at the required 2147483647 instead of wrapping to a negative number.
    own.Send("POST", "/userLevelSessions/level/forest_1", R"({"stepCount":2147483647,"tickDuration":2147483647})");
    EXPECT_EQ(Quests().at(0).completedAmount, 2147483647);
}

TEST_F(QuestClientTest, LevelsOnlyCountForQuestsThatUseThem) {
    const std::vector<UserQuest> drawn = Quests();
    Database data(folder.Path() / "backend.sqlite");
    data.Transaction([&] {
        // Requires 20, which none of the three quests reaches below, so they all stay active and
        // keep their places in the list.
        const auto change = [&](const UserQuest& quest, const char* type) {
            data.Run("UPDATE userQuests SET json = json_set(json, '$.type', ?, '$.completedAmount', 0, "
                     "'$.requiredAmount', 20) WHERE id = ?",
                     type, quest.id);
        };
        change(drawn[0], "SLIDE_ICE");
        change(drawn[1], "PICKUP_GOLD");
        change(drawn[2], "REACH_MIN_DISTANCE");
    });
    UserLevelReplay round;
    // Sends two sessions of two equal rounds: 12 and 12 steps, then 8 and 8.
    for (const int32_t hops : {12, 8}) {
        round.stepCount = round.tickDuration = hops;
        UserLevelSession session(0, {round, round});
        // Claims an amount of 7 for every quest, whether or not its type may take the client's
        // word for it.
        for (const UserQuest& quest : drawn)
            session.questAmountById[quest.id] = 7;
        own.Send("POST", "/userLevelSessions/level/forest_1", ToJson(session));
    }
    std::vector<int32_t> amounts;
    for (const UserQuest& quest : Quests())
        amounts.push_back(quest.completedAmount);
    // Drops the quests behind the three changed ones, because their types differ from day to day.
    amounts.resize(3);
    // The ice quest adds up the reported amounts, 7 + 7 = 14. The gold quest ignores them and
    // stays at 0, because the rounds contain no gold. The distance quest takes the longest single
    // round, 12; the sum of all rounds would be 40 and would have completed it.
    EXPECT_EQ(amounts, (std::vector<int32_t>{14, 0, 12}));
}

TEST_F(QuestClientTest, ALevelWonBeforeCountsForATimeQuest) {
    const std::string id = Quests().at(0).id;
    Database data(folder.Path() / "backend.sqlite");
    data.Transaction([&] {
        // The limit of 32000 corresponds to 1000 ticks of 32 each, so 1001 ticks, or 32032, are
        // just too slow.
        data.Run("UPDATE userQuests SET json = json_set(json, '$.type', 'FINISH_TIME', '$.requiredAmount', 32000) "
                 "WHERE id = ?",
                 id);
    });
    // This win comes without a duration and must not complete the quest, which is still active at
    // the first check below.
    FindAllGold(own, 1);
    const auto state = [&](EndResult result, int32_t ticks) {
        UserLevelReplay round;
        round.endResult = result;
        round.tickDuration = ticks;
        own.Send("POST", "/userLevelSessions/level/forest_1", ToJson(UserLevelSession(0, {round})));
        return Quests().at(0).state;
    };
    // Fast enough, but a lost round doesn't count.
    EXPECT_EQ(state(EndResult::Lose, 900), UserQuest::State::Active);
    EXPECT_EQ(state(EndResult::Win, 1001), UserQuest::State::Active);
    EXPECT_EQ(state(EndResult::Win, 1000), UserQuest::State::Completed);
}

TEST_F(QuestClientTest, LevelQuestsAreRelativeToThePlayersLevel) {
    Database data(folder.Path() / "backend.sqlite");
    const auto drawAgain = [&] {
        data.Transaction([&] {
            // Every published quest becomes a level quest with an amount of 1, so whichever is
            // drawn asks for one level more than the player has. Deleting the drawn quests makes
            // the server draw again at the next request, as it would on another day.
            data.Run("UPDATE content SET published = json_set(published, '$.type', 'REACH_LEVEL', '$.requiredAmount', "
                     "1) WHERE kind = 'quest'");
            data.Run("DELETE FROM userQuests");
        });
    };
    struct Case {
        int wins; // number of levels won in total
        bool isNextDay;
        int32_t completed;
        int32_t required;
        UserQuest::State state;
        int32_t completedSteps; // levels won since the quest was drawn, out of `requiredSteps`
        int32_t requiredSteps;
    };
    // The second player level takes 3 wins and the third 5 more. A quest drawn without wins asks
    // for level 2 and shows 2 of 3 steps after two wins. Drawn again after three wins, it asks for
    // level 3 and starts at 0 of 5, because the wins before it don't count as steps.
    constexpr Case Cases[] = {{0, true, 1, 2, UserQuest::State::Active, 0, 3},
                              {2, false, 1, 2, UserQuest::State::Active, 2, 3},
                              {3, false, 2, 2, UserQuest::State::Completed, 3, 3},
                              {3, true, 2, 3, UserQuest::State::Active, 0, 5},
                              {8, false, 3, 3, UserQuest::State::Completed, 5, 5}};
    for (const Case& expected : Cases) {
        if (expected.isNextDay)
            drawAgain();
        // Replays the levels from the start; those that were won before don't count as new wins,
        // as the fourth case shows with its 0 steps.
        FindAllGold(own, expected.wins);
        const UserQuest quest = Quests().at(0);
        EXPECT_EQ(quest.completedAmount, expected.completed) << expected.wins;
        EXPECT_EQ(quest.requiredAmount, expected.required) << expected.wins;
        EXPECT_EQ(quest.state, expected.state) << expected.wins;
        EXPECT_EQ(quest.completedSteps, expected.completedSteps) << expected.wins;
        EXPECT_EQ(quest.requiredSteps, expected.requiredSteps) << expected.wins;
    }
}

TEST_F(QuestClientTest, WinsRaiseThePlayerLevelAndBringPresents) {
    EXPECT_FALSE(Get(quests.GetUserQuests("")).levelUpInfo);
    Database data(folder.Path() / "backend.sqlite");
    // Sets how many presents the server believes it has given on a day. The tests use it to come
    // close to the daily limit without winning dozens of levels.
    const auto setPresentsOf = [&data](const std::string& day, int64_t count) {
        data.Transaction([&] {
            data.Run("UPDATE users SET memory = json_set(memory, '$.levelUpsDay', ?, '$.levelUpsOfDay', ?)", day,
                     count);
        });
    };
    // With 10 presents already given today and a limit of 12, winning all levels may bring only
    // two at once.
    setPresentsOf(Players::Today(), 10);
    FindAllGold(own);
    const size_t wins = own.Send("GET", "/referenceData/v2").As<ZBPReferenceData>().levelIndexById.Size();
    const auto waiting = [&] {
        return own.Send("GET", "/notifications/pageContent").As<GetNotificationsPageContentResponse>();
    };
    EXPECT_EQ(waiting().claimableLevelUpItems.size(), 2u) << "only two more presents fit into the daily limit";
    // The counter now belongs to another day, so its 12 no longer blocks today's presents. Those
    // held back above must arrive now, not be lost.
    setPresentsOf("2026-01-02", 12);
    own.Send("GET", "/users/account");
    // There is a present for each level-up: the first after 3 wins and the next after 5 more, so 8
    // wins give (8 + 2) / 5 = 2.
    ASSERT_EQ(waiting().claimableLevelUpItems.size(), (wins + 2) / 5);
    const LevelUpInfo first = Get(quests.GetUserQuests("")).levelUpInfo.value();
    EXPECT_EQ(first.levelReached, 2);
    EXPECT_TRUE(waiting().claimableSalesItems.empty()) << "level-up presents must not be listed as sales, too";
    // The player starts at level 1 and the first step is two wins shorter than the others, hence
    // the 2 in the formulas. Four wins, for example, give level 1 + 6 / 5 = 2 with a remainder of
    // 1 win towards the next.
    const auto expectFame = [&] {
        const auto profile = own.Send("GET", "/userData/v2/profile/" + User::Current().id).As<GetProfileResponse>();
        EXPECT_EQ(profile.level.reached, 1 + (wins + 2) / 5);
        EXPECT_EQ(profile.level.wins, (wins + 2) % 5);
        EXPECT_EQ(profile.wonLevelsCount, wins);
        EXPECT_EQ(profile.goldFoundCount, 3 * wins);
    };
    expectFame();

    std::vector<std::string> ids;
    for (const InventoryRewards::Reward& reward : first.rewards)
        ids.push_back(reward.inventoryItem->id);
    const int32_t before = own.Send("GET", "/inventory").As<Inventory>().gold;
    // The second claim repeats the first and must succeed without paying again; the gold below
    // rises by 25, not by 50.
    for (int i = 0; i < 2; ++i)
        Get(inventory.ClaimBatch(ids, nullptr));
    EXPECT_EQ(own.Send("GET", "/inventory").As<Inventory>().gold, before + 25);
    // Once the first present is claimed, the next level-up takes its place, so the presents are
    // shown one after the other.
    EXPECT_EQ(Get(quests.GetUserQuests("")).levelUpInfo->levelReached, 3);

    data.Transaction([&] { data.Run("DELETE FROM userLevelData"); }); // as if the authors had deleted their levels
    // The profile must still show the same level, wins and gold, so it can't be computed from the
    // rows that were just deleted.
    expectFame();
}

TEST_F(QuestClientTest, AGiftCodeWorksForOnePlayerOnce) {
    // Creates the code in a second Backend while the server runs, like the server program's command for gift codes.
    const std::string code = Backend(In(folder).data).CreateGiftCode("zb2.hint.five");
    EXPECT_EQ(code.size(), 16u);
    EXPECT_EQ(Await(giftCodes.Redeem("0123456789ABCDEF", nullptr)).failure->statusCode, 400);
    for (const char* nothing : {"no such product", "zb2.rabbit.buzz.gems"})
        EXPECT_THROW(Backend(In(folder).data).CreateGiftCode(nothing), std::runtime_error) << nothing;

    int32_t hintsWhenTold = 0;
    // Records the hints at the moment of the callback, which must not run before the player's data
    // is up to date. The page that shows the present would otherwise display the old number.
    const auto tell = [&](const auto&...) { hintsWhenTold = UserData::Current().inventory.hint; };
    EXPECT_EQ(Get(giftCodes.Redeem(code, nullptr, tell)).itemDescription, "5 Hints");
    // A new player has 3 hints, and the code adds 5.
    EXPECT_EQ(hintsWhenTold, 8);
    EXPECT_EQ(Await(giftCodes.Redeem(code, nullptr)).failure->statusCode, 400);

    // The code is spent, so another player can't use it either and keeps the 3 hints of the start.
    EXPECT_EQ(other.Send("POST", "/giftCodes/redeem", ToJson(RedeemCodeRequest{code})).status, 400);
    EXPECT_EQ(other.Send("GET", "/inventory").As<Inventory>().hint, 3);

    Get(giftCodes.Redeem(Backend(In(folder).data).CreateGiftCode("builderItem_bomb"), nullptr));
    EXPECT_EQ(ZBPUserAppData::Current().unlockedBuilderItemIds, std::vector<std::string>{"bomb"});
    // A second code for the same builder item is printed without complaint; whether the player
    // already has the item is only checked when the code is redeemed.
    const std::string second = Backend(In(folder).data).CreateGiftCode("builderItem_bomb");
    const auto refused = Await(giftCodes.Redeem(second, nullptr));
    ASSERT_TRUE(refused.failure);
    EXPECT_EQ(refused.failure->error->message, "You already have this.");
    // The space and the line break around the code must be ignored, as they easily slip in when a
    // code is copied.
    EXPECT_EQ(other.Send("POST", "/giftCodes/redeem", ToJson(RedeemCodeRequest{" " + second + "\n"})).status, 200)
        << "a refused code must still work for another player";
}

// Follows the rabbit through its states: for sale, reserved by a code, owned by a player, and free
// again after that player's account is deleted. A second code may only be printed in the first and
// the last of them.
TEST_F(QuestClientTest, AUniqueRabbitIsReservedForItsGiftCode) {
    const auto print = [this] { return Backend(In(folder).data).CreateGiftCode("rabbit_bolt"); };
    const auto redeem = [](TestClient& player, const std::string& code) {
        return player.Send("POST", "/giftCodes/redeem", ToJson(RedeemCodeRequest{code})).status;
    };
    const auto isForSale = [this] {
        // The quotation marks belong to the search, so that a longer id with the same beginning
        // isn't taken for this rabbit.
        return own.Send("GET", "/store?itemClasses=rabbit").body.find("\"rabbit_bolt\"") != std::string::npos;
    };
    EXPECT_TRUE(isForSale());
    const std::string code = print();
    EXPECT_FALSE(isForSale());
    EXPECT_THROW(print(), std::runtime_error) << "the rabbit is already reserved for a gift code";
    TestClient ada(backend->Port(), "the administrator's");
    ada.SignUp(Admin, folder.Path());
    ada.LogIn(Admin, "correct horse");
    EXPECT_EQ(ada.Send("DELETE", "/storeProducts/rabbit_bolt").status, 400)
        << "a rabbit that is reserved for a gift code must not be deleted";
    EXPECT_EQ(redeem(other, code), 200);
    EXPECT_THROW(print(), std::runtime_error) << "the unique rabbit already has an owner";
    // Deleting the owner's account must release the rabbit; otherwise print() below would throw as
    // it did a moment ago.
    EXPECT_EQ(other.Send("POST", "/users/deleteAccount", R"({"password":""})").status, 200);
    EXPECT_EQ(redeem(own, print()), 200);
}

TEST_F(QuestClientTest, ARoundThatIsSentTwiceCountsOnce) {
    // Returns -1 if there is no gold quest, which can't be mistaken for a quest without progress.
    const auto gold = [this] {
        const std::vector<UserQuest> mine = Quests();
        const auto quest = std::ranges::find(mine, UserQuest::PickUpGold, &UserQuest::type);
        return quest == mine.end() ? -1 : quest->completedAmount;
    };
    AskForGold();
    ASSERT_EQ(gold(), 0);
    const auto tell = [this](const char* request) {
        // The body is the same in all three calls, so the server can only tell a retry from a new
        // round by the Request-Id header.
        own.Send("POST", "/userLevelSessions/level/forest_1", ToJson(UserLevelSession(0, {Win(1)})),
                 {{"Request-Id", request}});
    };
    tell("one");
    tell("one");
    // Both requests with the same id together count as the one piece of gold in the round.
    EXPECT_EQ(gold(), 1);
    tell("another");
    EXPECT_EQ(gold(), 2);
}

TEST_F(QuestClientTest, AQuestIsCompletedInLevelsAndPaidOnce) {
    AskForGold();
    const std::vector<UserQuest> drawn = Quests();
    ASSERT_EQ(drawn.size(), 4u);
    // Await is used where a failure is expected, because its result holds the failure; Get is used
    // where the request has to succeed.
    EXPECT_TRUE(Await(quests.ClaimReward({drawn[0].id}, "")).failure) << "the quest isn't completed yet";
    EXPECT_EQ(Quests(), drawn) << "quests must stay the same all day";

    FindAllGold(own);
    // Read after the levels are played and before the first claim, so only the rewards of the
    // quests can change it from here on.
    Inventory expected = own.Send("GET", "/inventory").As<Inventory>();
    int completed = 0;
    for (const UserQuest& quest : Quests()) {
        if (quest.type != "PICKUP_GOLD" || quest.state != UserQuest::State::Completed)
            continue;
        ++completed;
        EXPECT_EQ(quest.completedAmount, quest.requiredAmount);
        // The quest belongs to the first player, so its id must be of no use to another one.
        EXPECT_EQ(other.Send("POST", "/userQuests/claimReward", ToJson(ClaimUserQuestRewardRequest{quest.id})).status,
                  400);
        // Only gold is added to the expectation. For a reward of another kind, the checks below
        // demand that gold and gems stay the same.
        if (quest.reward.itemClass == ItemClass::Gold)
            expected.gold += quest.reward.quantity;
        for (int i = 0; i < 2; ++i) {
            const auto response = Get(quests.ClaimReward({quest.id}, ""));
            // The quest is found although it was copied as completed and is claimed by now, so the
            // comparison of quests must not include the state. The second pass must give the same
            // answer without paying again.
            EXPECT_EQ(std::ranges::find(response.userQuests, quest)->state, UserQuest::State::Claimed);
        }
        EXPECT_EQ(UserData::Current().inventory.gold, expected.gold);
        EXPECT_EQ(UserData::Current().inventory.gem, expected.gem);
    }
    // Without this check the test would pass even if the loop had skipped every quest.
    EXPECT_GE(completed, 1);
}

TEST_F(QuestClientTest, ThePresentOfAPackIsOnlyShownInTheLobby) {
    FindAllGold(own);
    const auto realm = own.Send("GET", "/realms/v2/forest/progress").As<GetRealmProgressResponse>();
    // The lobby takes the present from the progress of the realm. The same present must not turn
    // up among the sales of the notifications, or the player would see it twice.
    EXPECT_FALSE(realm.levelPackProgressById.Find("forest_pack_1")->rewards.empty());
    const auto page = own.Send("GET", "/notifications/pageContent").As<GetNotificationsPageContentResponse>();
    EXPECT_TRUE(page.claimableSalesItems.empty());
}

TEST_F(QuestClientTest, AQuestsRewardCanBeAnEncounter) {
    const UserQuest quest = Quests().front();
    // Replaces the drawn reward, because an encounter can't be counted on to be among the day's
    // quests.
    Complete(quest, {.itemClass = ItemClass::Encounter, .metadata = {}});
    const auto response = Get(quests.ClaimReward({quest.id}, ""));
    ASSERT_TRUE(response.encounter && response.encounter->rabbitOffer);
    // Compares the ids of the offers. A retry that drew a new encounter could offer another rabbit
    // than the one the player has seen.
    EXPECT_EQ(Get(quests.ClaimReward({quest.id}, "")).encounter->rabbitOffer->id, response.encounter->rabbitOffer->id)
        << "a retry must return the same encounter";
}

TEST_F(QuestClientTest, EncountersOfferWhatThePlayerLacks) {
    const UserQuest quest = Quests().front();
    // Completes the same quest again before every claim, so the server treats it as a new reward
    // and not as a retry. That gives as many encounters as the test needs from a single quest. If
    // no rabbit is offered, the id of an empty offer is returned.
    const auto meet = [&] {
        Complete(quest, {.itemClass = ItemClass::Encounter, .metadata = {}});
        return Get(quests.ClaimReward({quest.id}, "")).encounter->rabbitOffer.value_or(Encounter::Offer()).id;
    };
    // The number of rabbits sold for gold or gems tells the loop below when the player owns them
    // all.
    const auto shop = Get(server.AddComponent<RemoteItemManager>().GetStoreProducts(
        "rabbit", {CurrencyType::Gold, CurrencyType::Gems}, nullptr));
    EXPECT_NE(meet(), meet()) << "the same rabbit must not be offered twice in a row";
    Database data(folder.Path() / "backend.sqlite");
    data.Transaction([&] {
        // Clears the record of what was offered before, so that the two encounters above don't
        // influence the order checked next.
        data.Run("UPDATE users SET data = json_set(data, '$.inventory.gold', 700), "
                 "memory = json_remove(memory, '$.seenProducts', '$.encounterProducts')");
    });
    // With 700 gold three rabbits are affordable, so the fourth encounter must begin again with
    // the first of them.
    for (const char* offer : {"rabbit_biscuit", "rabbit_pebble", "rabbit_clover", "rabbit_biscuit"})
        EXPECT_EQ(meet(), offer) << "all affordable rabbits must be offered in turn";
    std::set<std::string> owned;
    while (owned.size() < shop.storeProducts.size()) {
        const std::string offer = meet();
        // An offer that is already in the set belongs to the player, so the insertion must succeed
        // every time. The gift code then hands over the offered rabbit, which makes the set match
        // what the player owns.
        ASSERT_TRUE(owned.insert(offer).second) << offer << " already belongs to the player";
        Get(giftCodes.Redeem(Backend(In(folder).data).CreateGiftCode(offer), nullptr));
    }
    EXPECT_TRUE(owned.contains(meet())) << "a player who has all rabbits must be offered a second one";
}

TEST_F(QuestClientTest, TheOwnerOfAUniqueRabbitIsRoyal) {
    EXPECT_TRUE(Quests(true).empty()) << "the player can't afford a unique rabbit yet";
    // 300 gems make the unique rabbit affordable, and from then on the player gets samples of the
    // royal quests. They are only for show: the claim below must fail and the player isn't royal
    // yet.
    Database(folder.Path() / "backend.sqlite")
        .Run("UPDATE users SET data = json_set(data, '$.inventory.gem', 300) WHERE id = ?", User::Current().id);
    const std::vector<UserQuest> samples = Quests(true);
    ASSERT_EQ(samples.size(), 2u);
    EXPECT_TRUE(std::ranges::all_of(samples, &UserQuest::isSample));
    EXPECT_FALSE(User::Current().IsRoyal());
    EXPECT_TRUE(Await(quests.ClaimReward({samples[0].id}, "")).failure);

    Get(giftCodes.Redeem(Backend(In(folder).data).CreateGiftCode("rabbit_bolt"), nullptr));
    const GetUserQuestsResponse response = Get(quests.GetUserQuests(""));
    // Both times are ISO 8601 texts, which sort in the order of time, so comparing them as strings
    // is enough.
    EXPECT_GT(response.nextRoyalQuestAt, DateTimeExtensions::ToISO8601String(std::chrono::system_clock::now()));
    EXPECT_TRUE(User::Current().IsRoyal());
    // The other player must see the role in the profile too, not only the owner in the answer to
    // the own request.
    EXPECT_EQ(other.Send("GET", "/userData/v2/profile/" + User::Current().id).As<GetProfileResponse>().user.displayRole,
              DiscordRole::Royal);
    Database data(folder.Path() / "backend.sqlite");
    data.Transaction([&] {
        Rows rabbit = data.Select("SELECT json ->> '$.sourceInfo.nftTokenId' FROM inventoryItems WHERE user = ?",
                                  User::Current().id);
        EXPECT_TRUE(rabbit.Next() && rabbit.Integer(0) == 1);
    });
    GetInventoryItemsRequest unique;
    // Unique rabbits are found in the market under this currency, even when they came from a gift
    // code and not from a sale.
    unique.filter.currency = {CurrencyType::Ether};
    const auto shown = other.Send("POST", "/market/inventoryItems", ToJson(unique)).As<GetInventoryItemsResponse>();
    ASSERT_EQ(shown.result.size(), 1u) << "everybody must see who owns the rabbit";
    EXPECT_EQ(shown.result[0].user, User::Current().id);

    const std::vector<UserQuest> royal = Quests(true);
    ASSERT_EQ(royal.size(), 2u);
    EXPECT_FALSE(royal[0].isSample);
    data.Transaction([&] {
        // Royal quests are replaced after a week, so moving the rows back by seven days makes both
        // of them due.
        data.Run("UPDATE userQuests SET day = day - 7, drawnOn = drawnOn - 7");
        data.Run("UPDATE userQuests SET json = json_set(json, '$.state', 3) WHERE id = ?", royal[0].id);
    });
    // Only the first of the two old quests was marked as completed. It stays until it is claimed,
    // while the unfinished one makes room for two new ones: 1 + 2 = 3.
    EXPECT_EQ(Quests(true).size(), 3u) << "a completed quest must stay beside the two new ones";
    ASSERT_EQ(royal[0].reward.itemClass, ItemClass::Ring);
    std::string ring;
    for (int i = 0; i < 2; ++i) {
        const auto claimed = Get(quests.ClaimReward({royal[0].id}, ""));
        ASSERT_EQ(claimed.eggRewards.size(), 1u);
        // In the first pass there is nothing to compare with yet; in the second the id must be
        // that of the ring already given.
        EXPECT_TRUE(ring.empty() || ring == claimed.eggRewards[0].itemInfo->inventoryItemId)
            << "a retry must return the same ring";
        ring = claimed.eggRewards[0].itemInfo->inventoryItemId;
        // The player owns the rabbit and the ring. A third item after the second claim would mean
        // that the retry was paid again.
        EXPECT_EQ(claimed.itemsCount, 2);
    }
}

TEST_F(QuestClientTest, AThemeRewardIsStored) {
    const UserQuest quest = Quests().front();
    Complete(quest,
             {.itemClass = ItemClass::Theme, .quantity = 1, .metadata = UserQuestRewardMetadata{{}, Theme::Snow}});
    Database data(folder.Path() / "backend.sqlite");
    for (int i = 0; i < 2; ++i)
        Get(quests.ClaimReward({quest.id}, ""));
    data.Transaction([&] {
        // A theme isn't an item of the inventory, so the record of the claim is where its name is
        // looked up.
        Rows kept = data.Select("SELECT json ->> '$.sourceInfo.skinName' FROM claims WHERE json ->> 'itemClass' = ?",
                                ItemClass::Theme);
        EXPECT_TRUE(kept.Next() && kept.Text(0) == "snow");
    });
}

TEST_F(QuestClientTest, TheNextDayBringsNewQuestsAndKeepsTheUnclaimed) {
    Quests(); // creates today's quests
    FindAllGold(own);
    std::vector<UserQuest> kept = Quests();
    // Only completed quests that nobody has claimed move on to the next day, so these are the ones
    // to expect.
    std::erase_if(kept, [](const UserQuest& quest) { return quest.state != UserQuest::State::Completed; });
    Get(quests.ClaimReward({kept[0].id}, ""));
    // The first one has just been claimed and must therefore be missing from the next day's list.
    kept.erase(kept.begin());

    Database data(folder.Path() / "backend.sqlite");
    // Makes today's quests look like yesterday's, because the server's clock can't be turned
    // forward. Both columns move together to keep the rows consistent.
    data.Transaction([&] { data.Run("UPDATE userQuests SET day = day - 1, drawnOn = drawnOn - 1"); });
    const std::vector<UserQuest> next = Quests();
    // The five are the new quests of the day. A player who has won the first pack gets five, a
    // beginner four.
    ASSERT_EQ(next.size(), kept.size() + 5);
    // The old quests must come first and in their former order, with the new ones behind them.
    EXPECT_TRUE(std::ranges::equal(kept, std::span(next).first(kept.size())));
    EXPECT_EQ(next.back().state, UserQuest::State::Active);
}

TEST_F(QuestClientTest, CompletedQuestsAreReplacedByAnotherType) {
    for (const bool isBeginner : {true, false}) {
        if (!isBeginner)
            FindAllGold(own, 12); // wins the first pack, because only then quests may ask for trees
        // Discards the quests of the round before, so that they are drawn again from those that
        // fit the player's progress now.
        Database(folder.Path() / "backend.sqlite").Run("DELETE FROM userQuests");
        for (int i = 0; i < 8; ++i) {
            std::vector<UserQuest> all = Quests();
            std::erase_if(all, [](const UserQuest& quest) { return quest.state != UserQuest::State::Active; });
            ASSERT_EQ(all.size(), isBeginner ? 4u : 5u);
            // Picks another position in each pass, so that the replacement isn't only tested for
            // the first quest. With four quests, for example, pass 5 takes the one at position 1.
            UserQuest done = all[static_cast<size_t>(i) % all.size()];
            // Makes the goal agree with the completed state: an amount of 0 is reached without
            // doing anything, whereas for a time quest a larger limit is the easier one.
            done.requiredAmount = done.type == UserQuest::FinishTime ? std::numeric_limits<int32_t>::max() : 0;
            Complete(done, done.reward);
            // The replacement is added at the end of the list, and it already appears before the
            // reward is claimed.
            const UserQuest next = Quests().back();
            EXPECT_EQ(next.state, UserQuest::State::Active);
            EXPECT_NE(next.type, done.type) << i;
            Get(quests.ClaimReward({done.id}, ""));
        }
    }
}

TEST_F(QuestClientTest, TheNumberOfQuestsPerDayIsLimited) {
    FindAllGold(own, 12);
    // Claimed quests stay in the day's list, so it grows by five with every pass until it reaches
    // 24. The last pass repeats that number to show that nothing is added beyond the limit.
    for (const size_t count : {5u, 10u, 15u, 20u, 24u, 24u}) {
        const std::vector<UserQuest> all = Quests();
        ASSERT_EQ(all.size(), count) << "each claimed quest must be replaced up to the daily limit";
        // While the limit isn't reached, a new quest follows at once and no time is given. At 24
        // the client needs the time to tell the player when to come back.
        EXPECT_EQ(Get(quests.GetUserQuests("")).nextQuestAt.empty(), count < 24);
        // The list also contains the quests claimed in earlier passes. They are completed and
        // claimed again but bring no further replacement, which is why 10 quests become 15 and not
        // 20.
        for (UserQuest quest : all) {
            quest.requiredAmount = quest.type == UserQuest::FinishTime ? std::numeric_limits<int32_t>::max() : 0;
            Complete(quest, quest.reward);
            Get(quests.ClaimReward({quest.id}, ""));
        }
    }
}

TEST_F(QuestClientTest, StartedQuestsStayForAWeek) {
    const std::vector<UserQuest> first = Quests();
    Database data(folder.Path() / "backend.sqlite");
    data.Transaction([&] {
        // One of nine done counts as started but is far from completed, so the quest can only stay
        // because it was begun.
        data.Run(
            "UPDATE userQuests SET isBegun = 1, json = json_set(json, '$.completedAmount', 1, '$.requiredAmount', 9) "
            "WHERE id = ?",
            first[1].id);
    });
    for (int day = 1; day <= 7; ++day) {
        data.Transaction([&] { data.Run("UPDATE userQuests SET day = day - 1, drawnOn = drawnOn - 1"); });
        // Hides the fixture's client of the same name inside the loop; only the method Quests()
        // asks the server here.
        const std::vector<UserQuest> quests = Quests();
        ASSERT_EQ(quests.size(), 4u);
        const auto kept = std::ranges::find(quests, first[1]);
        // The quest is there on days 1 to 6 and gone on day 7. It is found despite its changed
        // amount, so the comparison must not include the progress either.
        ASSERT_EQ(kept != quests.end(), day < 7) << day;
        // The test for day 7 must come first, because the quest isn't found then and the iterator
        // must not be dereferenced.
        EXPECT_TRUE(day == 7 || kept->completedAmount == 1);
        EXPECT_EQ(std::ranges::find(quests, first[0]), quests.end()) << "quests that weren't started must be replaced";
        std::set<std::string, std::less<>> types;
        for (const UserQuest& quest : quests)
            types.insert(quest.type);
        // The four quests, including the one that was kept, must all have different types.
        EXPECT_EQ(types.size(), 4u);
        EXPECT_FALSE(types.contains(UserQuest::SlideIce)) << "beginners must not get quests about ice";
        EXPECT_FALSE(types.contains(UserQuest::CollideWithItems)) << "beginners must not get quests about trees";
        EXPECT_EQ(Quests(), quests) << "quests must stay the same all day";
    }
}

TEST_F(QuestClientTest, OnlyQuestsThatThePlayerCanDoAreDrawn) {
    Database data(folder.Path() / "backend.sqlite");
    const auto isDrawn = [&](std::string_view type) { // publishes only this type; returns whether the player gets one
        data.Transaction([&] {
            data.Run("DELETE FROM userQuests");
            // Publishes from the stored draft in the json column, not from what was published
            // before. That way a type withdrawn by one call can be published again by the next.
            data.Run("UPDATE content SET published = iif(json ->> 'type' = ?, json, NULL) WHERE kind = ?", type,
                     ContentKind::Quest);
        });
        return std::ranges::count(Quests(), type, &UserQuest::type) > 0;
    };
    EXPECT_FALSE(isDrawn(UserQuest::CollideWithItems)) << "beginners must not get quests about trees";
    FindAllGold(own, 12); // wins the first pack
    EXPECT_TRUE(isDrawn(UserQuest::CollideWithItems));
    EXPECT_TRUE(isDrawn(UserQuest::ReachLevel));
    FindAllGold(own);
    // Leaves only levels that the player has won, so that no further win is possible and a quest
    // for the next level couldn't be completed.
    RemoveShippedPlayers(); // also deletes their levels
    EXPECT_FALSE(isDrawn(UserQuest::ReachLevel)) << "the player has already won all levels";
}

TEST_F(QuestClientTest, AnEncounterComesBeforeEverySixthNewLevel) {
    Database data(folder.Path() / "backend.sqlite");
    const auto reference = own.Send("GET", "/referenceData/v2").As<ZBPReferenceData>();
    EXPECT_TRUE(reference.encounterLevel);
    EXPECT_EQ(reference.otherEncounterLevels.size(), 3u);
    data.Transaction([&] {
        // With 70 gold the ring for 60 is affordable at once, while the rabbit for 150 is still to
        // be saved for. The prices checked below depend on this amount.
        data.Run("UPDATE users SET data = json_set(data, '$.inventory.gold', 70)");
        data.Run("INSERT INTO inventoryItems (id, user, itemClass, rarity, json) SELECT 'his first', id, 'ring', 0, "
                 "json_object('itemClass', 'ring', 'sourceInfo', json_object('skinName', 'frost')) FROM users "
                 "WHERE id = ?",
                 User::Current().id);
    });
    std::optional<Encounter> met;
    int levelsPlayed = 0;
    for (const auto& [id, index] : reference.levelIndexById) {
        for (int i = 0; i < 3; ++i) {
            const auto play = own.Send("GET", "/levels/" + id + "/kingdomPlay").As<PlayLevelResponse>();
            // Five new levels pass without an encounter, and the sixth brings it. It must come
            // back at the second visit, because the level has been opened but not yet played, and
            // be gone at the third.
            EXPECT_EQ(play.encounter.has_value(), levelsPlayed == 5 && i < 2) << id << ", visit " << i;
            if (play.encounter)
                met = play.encounter;
            // Reports the level as played after the second visit, which is what ends the
            // encounter.
            if (i == 1)
                own.Send("PUT", "/userLevelData/v2/" + play.userLevelData->id, R"({"plays":1})");
        }
        // Two more levels after the sixth show that the count starts over instead of bringing an
        // encounter every time from then on.
        if (++levelsPlayed == 8)
            break;
    }
    ASSERT_TRUE(met && met->rabbitOffer && met->ringOffer);
    EXPECT_EQ(met->rabbitOffer->storeProduct->currencyType, CurrencyType::Gold);
    EXPECT_EQ(met->rabbitOffer->storeProduct->price, 150) << "the player must soon be able to afford the rabbit";
    EXPECT_EQ(met->ringOffer->storeProduct->price, 60) << "the player must be able to afford the ring now";

    data.Transaction([&] {
        data.Run(
            "UPDATE content SET published = json_set(published, '$.price', 151) WHERE id = ? AND kind = 'storeProduct'",
            met->rabbitOffer->storeProduct->id);
        // A ring without pools is no longer sold, although its item is still published.
        data.Run("UPDATE content SET published = json_set(published, '$.pools', json('[]')) WHERE id = ? AND "
                 "kind = 'item'",
                 met->ringOffer->id);
    });
    // The refresh must use what is published now, and for both offers, although only the id of the
    // ring is sent: the ring disappears and the rabbit costs 151.
    const Encounter now = Get(encounters.RefreshLastEncounterItem(met->ringOffer->id, nullptr));
    EXPECT_FALSE(now.ringOffer) << "a ring that is no longer sold must not be offered";
    EXPECT_EQ(now.rabbitOffer->storeProduct->price, 151);
    EXPECT_TRUE(Await(encounters.RefreshLastEncounterItem("hint_1", nullptr)).failure)
        << "this product was never offered";

    // Wearing the rabbit is enough to count as its owner; no row of the inventory is needed for
    // that.
    data.Run("UPDATE users SET data = json_set(data, '$.equippedRabbit.skinName', ?)", now.rabbitOffer->skinName);
    EXPECT_FALSE(Get(encounters.RefreshLastEncounterItem(met->rabbitOffer->id, nullptr)).rabbitOffer)
        << "a rabbit that the player owns must not be offered";
}

TEST_F(QuestClientTest, TheRingOfTheCurrentPackIsntSoldBefore) {
    const auto play = [this](const std::string& id) {
        return own.Send("GET", "/levels/" + id + "/kingdomPlay").As<PlayLevelResponse>();
    };
    play("forest_1");
    Database data(folder.Path() / "backend.sqlite");
    // Sets the counter to the value it has after five levels without an encounter, so that the
    // next new level, forest_2, brings one at once.
    data.Transaction([&] { data.Run("UPDATE users SET memory = json_set(memory, '$.levelsSinceEncounter', 5)"); });
    const std::optional<Encounter> met = play("forest_2").encounter;
    ASSERT_TRUE(met && met->rabbitOffer);
    // The rabbit alone is offered: the player is still in the first pack, whose ring is to be
    // earned and not bought beforehand.
    EXPECT_FALSE(met->ringOffer);
}

TEST_F(QuestClientTest, MergingGivesATicketAndPrizesAreClaimedOnce) {
    const auto monthly = Get(raffles.GetActiveRaffle(nullptr)).result;
    ASSERT_TRUE(monthly);
    EXPECT_EQ(monthly->prizes.size(), 2u) << "the prizes must come from the raffle's pool";
    EXPECT_GT(monthly->endAt, DateTimeExtensions::ToISO8601String(std::chrono::system_clock::now()));
    Database data(folder.Path() / "backend.sqlite");
    data.Transaction([&] {
        // Withdraws the monthly raffle, so that the one added below, with a single prize and an
        // end in the far future, is the active one.
        data.Run("UPDATE content SET published = NULL WHERE kind = 'raffle'");
        data.Run("INSERT INTO content (kind, id, position, published) VALUES ('raffle', 'summer', 0, "
                 R"('{"endAt":"9999-01-01T00:00:00Z","prizes":[{"inventoryItem":{"itemClass":"rabbit",)"
                 R"("sourceInfo":{"skinName":"marigold"}}}]}'))");
        data.Run("INSERT INTO content (kind, id, position, published) VALUES ('item', 'rare', 9, "
                 R"('{"id":"rare","itemClass":"rabbit","skinName":"rare","rarity":1,"pools":[5]}'))");
        // Lets a gift code give the player three rabbits to merge, which would cost 450 gold.
        data.Run("UPDATE content SET published = json_set(published, '$.quantity', 3) WHERE id = 'rabbit_marigold' AND "
                 "kind = 'storeProduct'");
    });
    Get(giftCodes.Redeem(Backend(In(folder).data).CreateGiftCode("rabbit_marigold"), nullptr));
    MergeItemsRequest merge;
    data.Transaction([&] {
        // The guest owns nothing but the three rabbits from the gift code, so all rows can be
        // taken without looking at their kind.
        Rows rows = data.Select("SELECT id FROM inventoryItems WHERE user = ?", User::Current().id);
        while (rows.Next())
            merge.inventoryItemIds.push_back(rows.Text(0));
    });
    Get(inventory.EquipItem({{merge.inventoryItemIds[2]}, {}}, nullptr));
    EXPECT_TRUE(Await(inventory.MergeItems(merge, nullptr)).failure) << "a worn rabbit must not be merged";
    Get(inventory.UnequipItem({merge.inventoryItemIds[2]}, nullptr));
    // The same three rabbits can be merged once none of them is worn, which also shows that the
    // refused attempt didn't use them up.
    EXPECT_EQ(Get(inventory.MergeItems(merge, nullptr)).raffleTicketsEarned, 1);
    const auto raffle = Get(raffles.GetActiveRaffle(nullptr)).result;
    ASSERT_TRUE(raffle && raffle->userEntries.size() == 1 && raffle->prizes.size() == 1);
    EXPECT_EQ(raffle->userEntries[0].user, User::Current().id);

    data.Transaction([&] {
        // Ends the summer raffle. The withdrawn one isn't brought back by this, because json_set
        // leaves NULL as it is.
        data.Run("UPDATE content SET published = json_set(published, '$.endAt', '2001-01-01T00:00:00Z') WHERE kind = "
                 "'raffle'");
    });
    EXPECT_FALSE(Get(raffles.GetActiveRaffle(nullptr)).result);
    // The player has the only ticket and so wins the only prize. Loading the page a second time
    // must show that one prize again, not draw another.
    for (int i = 0; i < 2; ++i) {
        const auto page = own.Send("GET", "/notifications/pageContent").As<GetNotificationsPageContentResponse>();
        ASSERT_EQ(page.claimableRaffleItems.size(), 1u) << "the prize must be drawn only once";
        EXPECT_TRUE(page.claimableSalesItems.empty());
        // Reuses the request's list to carry the id of the prize to the claims below.
        merge.inventoryItemIds = {page.claimableRaffleItems[0].id};
    }
    for (int i = 0; i < 2; ++i)
        EXPECT_EQ(Get(inventory.ClaimItem(merge.inventoryItemIds[0], nullptr)).itemsCount, 2);
    EXPECT_EQ(UserData::Current().itemsCount, 2);
}

} // namespace
} // namespace warren
