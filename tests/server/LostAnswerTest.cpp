/*
 * Simulates a game whose requests reach the backend but whose responses do not come back, and
 * checks that repeating a request neither repeats its effect nor loses its result. The game talks
 * to `line`, which hands requests to the backend `data` and can replace the responses with pages
 * that do not contain the result. A test names a path in `lost`, switches a flag on, lets the game
 * ask, switches the flag off and asks again. What really happened is read from the SQLite file by
 * Count(), while Change() edits that file to play the part of another device or of earlier
 * progress.
 */
#include "KingdomFixture.h"
#include "client/Proxy.h"

#include "backend/items/PurchaseCoordinator.h"
#include "backend/items/RemoteGiftCodeManager.h"
#include "backend/items/RemoteInventoryManager.h"
#include "backend/items/RemotePurchaseManager.h"
#include "engine/Reproducible.h"
#include "server/Database.h"
#include "server/DatabaseRecovery.h"
#include "server/HttpServer.h"

#include <functional>
#include <random>
#include <set>

namespace warren {
namespace {

// A player whose responses get lost, although the backend carries out the requests.
struct LostAnswerTest : KingdomTest, IPurchaseCoordinatorDelegate {
    // Lost responses take these in turn, as intermediaries can answer with many kinds of page. The
    // 200 matters as well: its body is still a Proxy::Page instead of the backend's answer, so a
    // good status alone must not count as success.
    static constexpr std::array Statuses = {502, 400, 404, 301, 200};

    Backend data{In(folder).data};
    std::atomic<bool> losesAnswers = false;
    // Loses a single matching response and then resets itself, unlike `losesAnswers`, which stays
    // on until the test clears it.
    std::atomic<bool> losesOne = false;
    std::atomic<size_t> lostCount = 0;
    // Answers requests to `lost` with an error, and keeps them in `stuck` to deliver them late.
    std::atomic<bool> isStuck = false;
    // Requests that the backend has not seen yet. A test delivers them itself by passing them to
    // data.Answer().
    std::vector<IncomingRequest> stuck;
    HttpServer line{{}, [this](const IncomingRequest& request) {
                        if (isStuck && request.path.find(lost) != std::string::npos) {
                            stuck.push_back(request);
                            // Stores the body in the copy now, because the copy gets answered
                            // after the original request has ended.
                            stuck.back().SetBody(request.readBody());
                            return Proxy::Page(502);
                        }
                        // The backend answers before the loss is decided, so the request has taken
                        // its full effect even if the game gets an error page.
                        const OutgoingResponse response = data.Answer(request);
                        // A search for a part of the path, so "/levels/" matches "/levels/v2" too.
                        const bool isMeant = request.path.find(lost) != std::string::npos;
                        // The order of the conditions matters: `losesOne` is used up only by a
                        // request that matches `lost`, not by some other request that happens to
                        // come first.
                        const bool isLost = isMeant && (losesAnswers || losesOne.exchange(false));
                        // The count rises only for lost responses and runs on through the whole
                        // test. The first three losses give 502, 400 and 404, and the sixth gives
                        // 502 again.
                        return isLost ? Proxy::Page(Statuses[lostCount++ % Statuses.size()]) : response;
                    }};
    std::string lost; // part of the path of requests whose responses get lost
    RemoteInventoryManager& inventory = server.AddComponent<RemoteInventoryManager>();
    RemotePurchaseManager& purchases = server.AddComponent<RemotePurchaseManager>();
    RemoteGiftCodeManager& gifts = server.AddComponent<RemoteGiftCodeManager>();
    PurchaseCoordinator& coordinator = scene.Create("page").AddComponent<PurchaseCoordinator>();
    // Outcome of the latest purchase as reported by the coordinator. It is empty while the
    // purchase is pending, which is what Buy() waits on.
    std::string told;

    LostAnswerTest() {
        coordinator.Configure(purchases, inventory);
        coordinator.delegate = this;
        // Has to come before SignUp(), so that the requests of the game go through `line` from the
        // start.
        ServerContext::Instance().url = Url();
        SignUp("ada@example.org");
        Get(users->Login("ada@example.org", "correct horse", nullptr));
        // Sets a known balance that the tests calculate with, such as 1000 - 50 * i.
        Change("UPDATE users SET data = json_set(data, '$.inventory.gold', 1000) WHERE password IS NOT NULL");
    }

    std::string Url() const { return "http://127.0.0.1:" + std::to_string(line.Port()); }

    // Writes to the backend's database through a connection of its own, so the game does not learn
    // of the change until a response tells it.
    void Change(Sql sql) {
        Database database(folder.Path() / "backend.sqlite");
        database.Transaction([&] { database.Run(sql); });
    }
    // Returns the first column of the first row. The result of Next() is not checked, so the query
    // has to yield a row. A count(*) does so even if nothing matches, but a query for a user's
    // balance needs the account to exist.
    int64_t Count(Sql sql) {
        int64_t count = 0;
        Database database(folder.Path() / "backend.sqlite");
        database.Transaction([&] {
            Rows rows = database.Select(sql);
            rows.Next();
            count = rows.Integer(0);
        });
        return count;
    }

    void PurchaseStepFailed(const Purchase*, const IStoreProduct&, const RequestFailureInfo& failure) override {
        // Begins with "failed" even without a message, so `told` is not empty and Buy() stops
        // waiting.
        told = failure.error ? "failed: " + failure.error->message : "failed";
    }
    void PurchaseComplete(const Purchase*, const IStoreProduct&, const std::string&, const PurchaseResponse&) override {
        told = "bought";
    }
    void RedeemComplete(const StoreProduct&) override { told = "bought"; }

    // Returns whether the purchase has succeeded.
    bool Buy(const std::string& id, int32_t price, const std::string& itemClass = ItemClass::Hint) {
        StoreProduct product;
        product.id = product.productId = id;
        product.itemClass = itemClass;
        product.price = price;
        product.currencyType = CurrencyType::Gold;
        // Without this, the result of the previous purchase would end the loop below at once.
        told.clear();
        coordinator.PurchaseProduct(PurchaserFactory().PurchaserForCurrencyType(CurrencyType::Gold), product);
        // Runs the game's frames until a delegate method sets `told`. The 20000 rounds of 200
        // microseconds make at least four seconds; if nothing was reported by then, the purchase
        // counts as failed.
        for (int i = 0; i < 20000 && told.empty(); ++i) {
            loop.RunFrame(0.001f);
            std::this_thread::sleep_for(std::chrono::microseconds(200));
        }
        return told == "bought";
    }

    // Starts the game anew while the backend and its database carry on. The URL has to be set
    // again before AutoLogin() sends its request through `line`.
    void Restart() {
        StartProgram();
        ServerContext::Instance().url = Url();
        Get(users->AutoLogin());
    }
};

// A request to repeat, and how to measure its effect. `ask` returns whether the game saw it
// succeed, `count` reads a number that the request changes, and `once` is the change expected
// after all attempts together. `outlivesRestart` marks the deeds that are also tested with a
// restart before the last attempt.
struct Deed {
    std::string lost; // path of the request whose response gets lost
    std::function<bool()> ask;
    std::function<int64_t()> count;
    int64_t once;
    bool outlivesRestart = false;
};

TEST_F(LostAnswerTest, ARetriedRequestIsCarriedOutOnce) {
    Change("UPDATE content SET published = json_set(published, '$.price', 0) WHERE id = 'slowtime_5'");
    const std::string code = data.CreateGiftCode("hint_5");
    // Plays a level now, because the first level of a day resets the number of plays.
    Get(levels.PlayKingdomLevel("forest_1", nullptr));
    const std::string id = User::Current().id;
    for (int i = 0; i < 3; ++i)
        ASSERT_TRUE(Buy("ring_default", 60, ItemClass::Ring)) << told;
    // Buying a ring has equipped one, so this takes it off before all three are merged.
    Get(inventory.UnequipItem({UserData::Current().equippedRabbit.equippedRing->inventoryItemId}, nullptr));
    MergeItemsRequest merge;
    Database database(folder.Path() / "backend.sqlite");
    database.Transaction([&] {
        // Selects all items of the user, whatever their class. It therefore has to run before the
        // deeds below buy rabbits, which would otherwise end up in the merge.
        Rows rings = database.Select("SELECT id FROM inventoryItems WHERE user = ?", id);
        while (rings.Next())
            merge.inventoryItemIds.push_back(rings.Text(0));
    });

    const auto gold = [&] { return Count("SELECT data ->> '$.inventory.gold' FROM users WHERE password IS NOT NULL"); };
    const auto hints = [&] {
        return Count("SELECT data ->> '$.inventory.hint' FROM users WHERE password IS NOT NULL");
    };
    const auto slow = [&] {
        return Count("SELECT data ->> '$.inventory.slowtime' FROM users WHERE password IS NOT NULL");
    };
    const auto plays = [&] { return Count("SELECT memory ->> '$.playsLeft' FROM users WHERE password IS NOT NULL"); };
    const auto things = [&] { return Count("SELECT count(*) FROM inventoryItems WHERE itemClass = 'ring'"); };
    const auto accounts = [&] { return Count("SELECT count(*) FROM users WHERE password IS NOT NULL"); };
    const auto built = [&] {
        return Count("SELECT count(*) FROM levels WHERE owner IN (SELECT id FROM users WHERE password IS NOT NULL)");
    };
    // Id of the level created last. A failed attempt leaves it as it is, and the "/levels/" deed
    // deletes this level.
    std::string level;
    // Holds each distinct token once. If a retry made a new token, the set would grow by more than
    // the expected 1.
    std::set<std::string> letters;
    std::optional<UserLevelData> played;

    const auto makeLevel = [&] {
        // Seeds anew for each attempt, so the retry can send a different template than the lost
        // request. It must still count as the same creation.
        Random random(std::random_device{}());
        const auto made = Await(levels.CreateLevel(LevelFactory::TemplateLevel(random), nullptr));
        level = made.success ? made.success->responseObject.id : level;
        return made.success.has_value();
    };
    const auto tip = [&] {
        // Plays a level in the first attempt only, so that the retries send the same rating and
        // tip for the same level. This request passes, because `lost` is "/userLevelData" at that
        // time.
        if (!played)
            played = Get(levels.PlayCommunityLevel("best", nullptr)).userLevelData;
        played->rating = 1;
        played->builderTip = 5;
        played->builderTipCurrencyType = CurrencyType::Gold;
        return Await(levelData.UpdateUserLevelData(*played, id, {"rating", "builderTip", "builderTipCurrencyType"},
                                                   nullptr))
            .success.has_value();
    };
    const auto forgetPassword = [&] {
        const auto sent = Await(users->ResetPassword("ada@example.org", nullptr));
        // Reads the tokens even if the response was lost, because the backend has written the
        // letter by then.
        database.Transaction([&] {
            Rows letter = database.Select("SELECT token FROM letters WHERE purpose = 'password'");
            while (letter.Next())
                letters.insert(letter.Text(0));
        });
        return sent.success.has_value();
    };
    const auto deleteAccount = [&] {
        // Logs in with the password that the "/changePassword" deed has set, so that deed must
        // come earlier in the list.
        if (!User::IsLoggedIn() || !ServerContext::Instance().HasCookie())
            Get(users->Login("ada@example.org", "battery staple", nullptr));
        // DeleteAccount() yields a failure or nothing, so an empty result means success.
        return !Await(users->DeleteAccount({"battery staple"}));
    };
    // The order matters. The merge uses up the rings bought above, "/levels/" deletes a level made
    // by "/levels/v2", and "/deleteAccount" comes last because the other deeds need the account.
    // Merging turns three rings into one, hence -2. A password change leaves the number of
    // accounts as it is, hence 0; there, the test is that the last attempt succeeds.
    const std::vector<Deed> deeds = {
        {"/validate", [&] { return Buy("hint_1", 50); }, gold, -50, true},
        {"/purchases", [&] { return Buy("slowtime_1", 50); }, gold, -50, true},
        {"/validate", [&] { return Buy("rabbit_clover", 150, ItemClass::Rabbit); }, gold, -150, true},
        {"/redeem",
         [&] { return Await(inventory.RedeemProduct({"zb2.slowtime.five", ""}, nullptr)).success.has_value(); }, slow,
         5},
        {"/mergeItems", [&] { return Await(inventory.MergeItems(merge, nullptr)).success.has_value(); }, things, -2},
        {"/giftCodes", [&] { return Await(gifts.Redeem(code, nullptr)).success.has_value(); }, hints, 5},
        {"/levels/v2", makeLevel, built, 1, true},
        {"/levels/", [&] { return Await(levels.DeleteLevel(level, nullptr)).success.has_value(); }, built, -1},
        {"/communityPlay", [&] { return Await(levels.PlayCommunityLevel("random", nullptr)).success.has_value(); },
         plays, -1, true},
        {"/userLevelData", tip, gold, -5},
        {"/changePassword",
         [&] { return Await(users->ChangePassword({"correct horse", "battery staple"}, nullptr)).success.has_value(); },
         accounts, 0},
        {"/forgotPassword", forgetPassword, [&] { return static_cast<int64_t>(letters.size()); }, 1},
        {"/deleteAccount", deleteAccount, accounts, -1},
    };
    // Asks three times per round: two attempts whose responses are lost, then one that gets
    // through. For "hint_1" the gold must fall by 50 in total, not by 150.
    for (const Deed& deed : deeds) {
        for (const bool restarts : {false, true}) {
            SCOPED_TRACE(deed.lost + (restarts ? " with a restart" : ""));
            if (restarts && !deed.outlivesRestart)
                continue;
            const int64_t before = deed.count();
            lost = deed.lost;
            losesAnswers = true;
            EXPECT_FALSE(deed.ask());
            EXPECT_FALSE(deed.ask()) << "the response to the retry is lost, too";
            losesAnswers = false;
            if (restarts)
                Restart();
            EXPECT_TRUE(deed.ask()) << told;
            EXPECT_EQ(deed.count() - before, deed.once);
        }
    }
}

// If the response is lost, the game opens the level that ships with it, but misses the encounter. The retry must still
// return the encounter.
TEST_F(LostAnswerTest, ARetriedKingdomLevelCostsOnePlayAndKeepsItsEncounter) {
    const auto plays = [&] { return Count("SELECT memory ->> '$.playsLeft' FROM users WHERE password IS NOT NULL"); };
    Get(levels.PlayKingdomLevel("forest_1", nullptr));
    // Makes an encounter due, so that the next level played has one. The level played before this
    // has already caused the daily reset, which would otherwise distort the count of plays.
    Change("UPDATE users SET memory = json_set(memory, '$.levelsSinceEncounter', 5)");
    const int64_t before = plays();
    lost = "/kingdomPlay";
    losesAnswers = true;
    EXPECT_FALSE(Get(levels.PlayKingdomLevel("forest_2", nullptr)).encounter);
    losesAnswers = false;
    EXPECT_TRUE(Get(levels.PlayKingdomLevel("forest_2", nullptr)).encounter);
    EXPECT_EQ(before - plays(), 1);
}

// The player may have won or spent something before the retry, and the game shows what the response says.
TEST_F(LostAnswerTest, ARetryReturnsTheCurrentInventory) {
    const std::string code = data.CreateGiftCode("hint_5");
    lost = "/giftCodes";
    losesAnswers = true;
    EXPECT_TRUE(Await(gifts.Redeem(code, nullptr)).failure);
    losesAnswers = false;
    // Changes the gold between the lost response and the retry. A backend that merely repeated its
    // first response would still report the old amount.
    Change("UPDATE users SET data = json_set(data, '$.inventory.gold', 1234) WHERE password IS NOT NULL");
    Get(gifts.Redeem(code, nullptr));
    EXPECT_EQ(UserData::Current().inventory.gold, 1234);
    // The player had 3 hints and the code adds 5. A code redeemed twice would give 13.
    EXPECT_EQ(UserData::Current().inventory.hint, 3 + 5);
}

// Before the retry, the player has used the new level on another device. The retry must not undo that.
TEST_F(LostAnswerTest, ARetryGetsAnotherLevelIfTheFirstWasUsed) {
    // `first` finds the level that the lost request produced, and `elsewhere` is what happens
    // before the retry. `isStillNew` tells whether the retry should return that same level,
    // because it was left untouched.
    struct Case {
        std::string request;
        Sql first;
        Sql elsewhere;
        bool isStillNew = false;
    };
    constexpr Sql Made = "SELECT id FROM levels ORDER BY rowid DESC LIMIT 1";
    constexpr Sql Played = "SELECT level FROM userLevelData ORDER BY visit DESC LIMIT 1";
    // Editing, renaming, deleting or winning the level counts as using it, so the retry must bring
    // another one. Changing the gold does not concern the level, so the retry must return the
    // first one.
    const std::vector<Case> cases = {
        {"/levels/v2", Made, "UPDATE levels SET json = json_set(json, '$.definitionHash', 7) WHERE owner IS NOT NULL"},
        {"/levels/v2", Made, "UPDATE levels SET json = json_set(json, '$.name', 'Castle') WHERE owner IS NOT NULL"},
        {"/levels/v2", Made, "DELETE FROM levels WHERE rowid = (SELECT max(rowid) FROM levels)"},
        {"/levels/v2", Made, "UPDATE users SET data = json_set(data, '$.inventory.gold', 1)", true},
        {"/communityPlay", Played, "UPDATE userLevelData SET json = json_set(json, '$.plays', 1, '$.wonAt', '2026')"},
        {"/communityPlay", Played, "UPDATE users SET data = json_set(data, '$.inventory.gold', 2)", true},
    };
    // Returns the id of the level received, or an empty string if the request failed.
    const auto ask = [&]() -> std::string {
        if (lost == "/levels/v2") {
            const auto made = Await(levels.CreateLevel(Template(), nullptr));
            return made.success ? made.success->responseObject.id : "";
        }
        const auto played = Await(levels.PlayCommunityLevel("best", nullptr));
        return played.success ? played.success->responseObject.level.id : "";
    };
    Change("UPDATE users SET memory = json_set(memory, '$.levelSlots', 100)");
    for (const Case& each : cases) {
        SCOPED_TRACE(each.elsewhere.Text());
        lost = each.request;
        losesAnswers = true;
        ASSERT_EQ(ask(), "");
        losesAnswers = false;
        std::string first;
        Database database(folder.Path() / "backend.sqlite");
        // Reads the id before running `elsewhere`, since one of the cases deletes that very row.
        database.Transaction([&] {
            Rows rows = database.Select(each.first);
            rows.Next();
            first = rows.Text(0);
            database.Run(each.elsewhere);
        });
        EXPECT_EQ(ask() == first, each.isStillNew);
    }
}

// The game has told the player that changing the password failed, so the player may choose yet another one.
TEST_F(LostAnswerTest, APasswordChangeWithoutResponseLocksNobodyOut) {
    const std::string ada = User::Current().id;
    lost = "/changePassword";
    losesAnswers = true;
    EXPECT_TRUE(Await(users->ChangePassword({"correct horse", "battery staple"}, nullptr)).failure);
    losesAnswers = false;
    // Fails because the first change was carried out, so "correct horse" is no longer the current
    // password.
    EXPECT_TRUE(Await(users->ChangePassword({"correct horse", "another staple"}, nullptr)).failure);
    // The second round shows that the first automatic login leaves the game able to log in once
    // more.
    for (int i = 0; i < 2; ++i) {
        Restart();
        EXPECT_EQ(User::Current().id, ada);
    }
}

// The game asks whether the purchase was carried out, and shows the player's items. Buying again after that is a
// purchase of its own.
TEST_F(LostAnswerTest, ANewPurchaseAfterTheResultIsKnownIsPaidAgain) {
    const auto rabbits = [&] { return Count("SELECT count(*) FROM inventoryItems WHERE itemClass = 'rabbit'"); };
    const auto gold = [&] { return Count("SELECT data ->> '$.inventory.gold' FROM users WHERE password IS NOT NULL"); };
    const auto buy = [&] { return Buy("rabbit_clover", 150, ItemClass::Rabbit); };
    // A purchase is paid in the "/validate" step. If the response to "/purchases" is lost, the
    // game does not get that far, and nothing has been paid.
    for (const auto& [step, wasPaid] : {std::pair{"/validate", true}, std::pair{"/purchases", false}}) {
        SCOPED_TRACE(step);
        const int64_t rabbitsBefore = rabbits();
        const int64_t goldBefore = gold();
        lost = step;
        losesAnswers = true;
        EXPECT_FALSE(buy());
        losesAnswers = false;
        EXPECT_EQ(Await(users->SettleRequests(nullptr)), wasPaid)
            << "the player must be told whether the purchase was paid";
        EXPECT_FALSE(Await(users->SettleRequests(nullptr))) << "the result must be reported only once";
        EXPECT_TRUE(buy()) << told;
        // If the lost purchase was paid, it and the new one make 2 rabbits for 300 gold. Otherwise
        // only the new one counts, with 1 rabbit for 150.
        EXPECT_EQ(rabbits() - rabbitsBefore, wasPaid ? 2 : 1);
        EXPECT_EQ(goldBefore - gold(), wasPaid ? 300 : 150);
    }

    lost = "/validate";
    const int64_t goldBefore = gold();
    // From here on the request itself is held back, so the backend has not carried it out when the
    // game asks for the result.
    isStuck = true;
    EXPECT_FALSE(buy());
    isStuck = false;
    // Once the backend has reported the purchase as not carried out, it has to keep to that. The
    // held requests are then delivered directly to it and must be refused with 409, or the player
    // would pay for something the game has called failed.
    EXPECT_FALSE(Await(users->SettleRequests(nullptr)));
    for (const IncomingRequest& late : stuck)
        EXPECT_EQ(data.Answer(late).status, 409);
    EXPECT_EQ(gold(), goldBefore) << "a purchase reported as failed must not be paid later";
    EXPECT_TRUE(buy()) << told;
    EXPECT_EQ(gold(), goldBefore - 150);
    EXPECT_FALSE(DatabaseRecovery::IsDamaged(folder.Path() / "backend.sqlite"))
        << "a refused late request must not mark the database as damaged";
}

TEST_F(LostAnswerTest, RepeatedPurchasesArePaidEachTime) {
    lost = "/validate";
    for (int i = 1; i <= 3; ++i) {
        losesOne = true; // loses one response; the game retries by itself, so the purchase succeeds
        EXPECT_TRUE(Buy("hint_1", 50)) << told;
        // Checks the balance the game shows, which must be 950, 900 and 850 after the three
        // rounds. Identical purchases in a row must not be mistaken for retries of each other.
        EXPECT_EQ(UserData::Current().inventory.gold, 1000 - 50 * i);
    }
    lost = "/validate";
    losesAnswers = true;
    EXPECT_FALSE(Buy("hint_1", 50));
    losesAnswers = false;
    EXPECT_TRUE(Buy("slowtime_1", 50)) << "the response to this purchase also shows the earlier one";
    // A new purchase rather than a retry, because the response to the previous one has already
    // shown the outcome of the lost one.
    EXPECT_TRUE(Buy("hint_1", 50));
    // Five purchases of one hint were paid: three in the loop, the one with the lost response and
    // the last one. Together with "slowtime_1" that makes six payments of 50, which leaves 700
    // gold.
    EXPECT_EQ(UserData::Current().inventory.hint, 3 + 5);
    EXPECT_EQ(UserData::Current().inventory.gold, 1000 - 50 * 6);
}

} // namespace
} // namespace warren
