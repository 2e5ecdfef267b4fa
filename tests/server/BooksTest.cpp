// However much players trade, no gold and no items may appear or disappear.

#include "AccountFixture.h"

#include "backend/bundles/RemoteBundleManager.h"
#include "backend/items/RemoteGiftCodeManager.h"
#include "backend/items/RemoteInventoryManager.h"
#include "backend/items/RemoteMarketManager.h"
#include "backend/items/RemotePurchaseManager.h"
#include "backend/items/RemoteUserQuestManager.h"
#include "backend/records/Notification.h"
#include "backend/records/PlayLevel.h"
#include "backend/records/ReferenceData.h"
#include "backend/social/RemoteUserFollowManager.h"
#include "engine/Files.h"
#include "server/Database.h"
#include "server/Market.h"

#include <random>
#include <thread>

namespace warren {
namespace {

// Used for totals and also for differences, where the numbers may be negative.
struct Books {
    int64_t gold = 0; // owned by players, or waiting to be claimed
    int64_t items = 0;

    friend bool operator==(const Books&, const Books&) = default;
};

struct BooksTest : AccountTest {
    Database data{folder.Path() / "backend.sqlite"};

    Books Count() {
        Books books;
        data.Transaction([&] {
            // Gold is what users hold plus what waits in claims, so claiming moves it within the
            // sum and leaves the total alone. The sum over no claims is NULL, which would make the
            // whole addition NULL, hence the coalesce. Items are counted as rows, leaving out
            // those whose id is just user and item class joined by a dot.
            Rows rows = data.Select(
                "SELECT (SELECT sum(data ->> '$.inventory.gold') FROM users) + (SELECT coalesce(sum(json ->> "
                "'claimableUses'), 0) FROM claims WHERE json ->> 'itemClass' = 'gold'), "
                // Leaves out the items of players who ship with the game.
                "(SELECT count(*) FROM inventoryItems WHERE id <> user || '.' || itemClass)");
            rows.Next();
            books = {rows.Integer(0), rows.Integer(1)};
        });
        return books;
    }
};

TEST_F(BooksTest, GoldAndItemsAddUpAfterEachKindOfTrade) {
    auto& purchases = server.AddComponent<RemotePurchaseManager>();
    auto& inventory = server.AddComponent<RemoteInventoryManager>();
    auto& market = server.AddComponent<RemoteMarketManager>();
    const User user = SignUp("life@example.org");
    // Takes over device token and cookie from the managers, so that plain requests and manager
    // calls act as the same player.
    TestClient own{backend->Port(), ServerContext::Instance().deviceToken};
    own.cookie = ServerContext::Instance().cookie;
    TestClient other{backend->Port(), "the device of whoever buys the rabbit"};
    const std::string otherId = other.LogInAsGuest().user.id;

    // Both players win these levels, and report it.
    const auto reference = own.Send("GET", "/referenceData/v2").As<ZBPReferenceData>();
    std::vector<std::string> levels;
    for (const auto& [id, index] : reference.levelIndexById)
        levels.push_back(id);
    // The reference data must have at least ten levels, because resize would otherwise fill up
    // with empty ids.
    levels.resize(10);
    for (TestClient* player : {&own, &other}) {
        for (const std::string& id : levels) {
            // Starting the level yields the id under which the win is then reported.
            const auto play = player->Send("GET", "/levels/" + id + "/kingdomPlay").As<PlayLevelResponse>();
            player->Send("PUT", "/userLevelData/v2/" + play.userLevelData->id,
                         R"({"wonAt":"2026-01-01T00:00:00Z","goldFoundMask":7,"bestTime":20000})");
        }
    }
    // Makes 600: two players, ten levels, three bits set in goldFoundMask 7, and 10 gold for each.
    // With the presents the books start at 700.
    constexpr int64_t Earned = 2 * 10 * 3 * 10;
    constexpr int64_t Presents = 2 * 2 * 25; // two players, two presents each, 25 gold in each
    EXPECT_EQ(Count(), (Books{Earned + Presents, 0}));

    CreatePurchaseRequest hint;
    hint.purchase.storeProduct = "hint_1";
    hint.price = {50, CurrencyType::Gold};
    // Validate needs the id that the server has given to the purchase, so the product is copied
    // and the id filled in.
    Purchase bought = hint.purchase;
    bought.id = Get(purchases.CreatePurchase(hint, nullptr)).id;
    Get(purchases.Validate(bought, {}, nullptr));
    Get(inventory.UseHint(levels[0], nullptr));

    const std::string code = Backend(In(folder).data).CreateGiftCode("rabbit_clover");
    auto& gifts = server.AddComponent<RemoteGiftCodeManager>();
    Get(gifts.Redeem(code, nullptr));
    // A code works once. The second attempt has to fail and must not add another rabbit, which the
    // count below would show.
    EXPECT_TRUE(Await(gifts.Redeem(code, nullptr)).failure);
    // Makes 650 gold and one item. The 50 for the hint have left the books, and the hint itself
    // doesn't appear among the items.
    EXPECT_EQ(Count(), (Books{Earned + Presents - 50, 1}));

    InventoryItem rabbit = Get(market.GetUserItems(0, user.id, "rabbit")).result.at(0);
    // He wears the rabbit when he offers it, so the sale also covers an item in use.
    Get(inventory.EquipItem({{rabbit.id}, ""}, nullptr));
    // The buyer can afford it, having won 300 gold in the levels.
    constexpr int64_t Price = 200;
    rabbit.universalListing.emplace().web2Price.emplace();
    rabbit.universalListing->web2Price->amount = Price;
    rabbit.universalListing->web2Price->currencyType = CurrencyType::Gold;
    Get(inventory.ListSale(rabbit, nullptr));
    ASSERT_EQ(
        other.Send("POST", "/purchases/market", ToJson(PurchaseUserItemRequest{rabbit.id, {Price, CurrencyType::Gold}}))
            .status,
        200);
    const auto page = own.Send("GET", "/notifications/pageContent").As<GetNotificationsPageContentResponse>();
    Get(inventory.ClaimItem(page.claimableSalesItems.at(0).id, nullptr));
    // His half of the winnings is 300, less 50 for the hint, plus 200 less the fee. The presents
    // are missing here because they still wait to be claimed, although Count includes them.
    EXPECT_EQ(UserData::Current().inventory.gold, Earned / 2 - 50 + Price - Market::FeeOf(Price));

    Get(server.AddComponent<RemoteUserFollowManager>().Follow(otherId));
    // The price only passes from one player to the other, so the fee is all that the sale takes
    // out of the books.
    int64_t expected = Earned + Presents - 50 - Market::FeeOf(Price);
    auto& quests = server.AddComponent<RemoteUserQuestManager>();
    for (const UserQuest& quest : Get(quests.GetUserQuests("")).userQuests) {
        if (quest.state != UserQuest::State::Completed)
            continue;
        Get(quests.ClaimReward({quest.id}, ""));
        // A reward in gold is new gold and raises the expected sum. One of another kind adds 0
        // here, and the number of items is still expected to be 1.
        expected += quest.reward.itemClass == ItemClass::Gold ? quest.reward.quantity : 0;
    }
    EXPECT_EQ(Count(), (Books{expected, 1}));

    // Separate from the trades: puts a bundle with one asset into the server's folder, then
    // fetches it through the server and loads the asset from it. Files::Write returns something
    // true on failure.
    EXPECT_FALSE(Files::Write(folder.Path() / "bundles" / "rabbit_sunny",
                              *Zip::Pack({{"index.json", R"({"assetNames":["a.json"]})"}, {"a.json", "{}"}})));
    const auto bundles = std::make_shared<RemoteBundleManager>(folder.Path() / "device" / "remote_bundles");
    bundles->cdnURL = ServerContext::Instance().AddressOf("/cdn");
    EXPECT_TRUE(Await(bundles->UpdateAll(true)));
    EXPECT_TRUE(Await(bundles->LoadAsset("a.json")));
}

// Ten players who trade at random.
class Traders {
public:
    // The seed also goes into the device names, so groups don't share players: seed 1 makes
    // traders 100 to 109, seed 5 makes 500 to 509. Each group has its own generator and its own
    // clients, so threads need no lock between them.
    Traders(int port, unsigned seed) : _chance(seed) {
        for (int i = 0; i < 10; ++i) {
            _players.push_back(std::make_unique<TestClient>(port, "trader " + std::to_string(seed * 100 + i) +
                                                                      " with a device of his own"));
            _players.back()->LogInAsGuest();
        }
    }

    // Buying from others takes two of the six draws, the rest one each; Merge gets the 5.
    void Act() {
        TestClient& player = *_players[Draw(_players.size())];
        switch (Draw(6)) {
        case 0:
            return BuyInStore(player);
        case 1:
            return Sell(player);
        case 2:
        case 3:
            return BuyFromOthers(player);
        case 4:
            return Claim(player);
        default:
            return Merge(player);
        }
    }

    // Grows only on a response of 200, so it can be compared with what the database says
    // afterwards.
    Books change; // gold and items gained or lost, added up from the responses
    int deals = 0;

private:
    // The count must be above 0, since 0 - 1 wraps round to the largest size_t. Callers with a
    // list check first that it isn't empty.
    size_t Draw(size_t count) { return std::uniform_int_distribution<size_t>(0, count - 1)(_chance); }

    void BuyInStore(TestClient& player) {
        CreatePurchaseRequest request;
        request.purchase.storeProduct = "ring_default";
        request.price = {60, CurrencyType::Gold};
        const auto created = player.Send("POST", "/purchases", ToJson(request)).As<CreatePurchaseResponse>();
        // The ring is paid for and counted on validation; a purchase that was merely created
        // changes nothing here.
        if (player.Send("PUT", "/purchases/" + created.id + "/validate").status == 200)
            change = {change.gold - 60, change.items + 1};
    }

    std::vector<InventoryItem> Find(TestClient& player, const std::string& status) {
        const std::string request = R"({"filter":{"itemClass":["ring"],"status":[")" + status + R"("]}})";
        return player.Send("POST", "/market/inventoryItems", request).As<GetInventoryItemsResponse>().result;
    }

    // Offers the first item that the server accepts, because the list also has items of other players.
    void Sell(TestClient& player) {
        for (const InventoryItem& item : Find(player, std::string(ItemFilterStatus::Unlisted))) {
            ListSaleRequest request;
            request.inventoryItemId = item.id;
            // Between 10 and 99 gold. Listing moves neither gold nor items, so nothing is added to
            // the change.
            request.price.amount = static_cast<int64_t>(10 + Draw(90));
            request.price.currencyType = CurrencyType::Gold;
            if (player.Send("POST", "/inventory/listSale", ToJson(request)).status == 200)
                return;
        }
    }

    void BuyFromOthers(TestClient& player) {
        const std::vector<InventoryItem> offers = Find(player, std::string(ItemFilterStatus::Listed));
        if (offers.empty())
            return;
        // A trader of another group may buy the same item between the search and this request.
        // Only the response tells who got it, so a refusal is normal and leaves the change as it
        // is.
        const InventoryItem& item = offers[Draw(offers.size())];
        const Price price = item.AskingPrice();
        const auto response = player.Send("POST", "/purchases/market", ToJson(PurchaseUserItemRequest{item.id, price}));
        if (response.status == 200) {
            // The seller's share stays in the books as a claim, and the item has merely changed
            // hands. Only the fee is gone.
            change.gold -= Market::FeeOf(price.amount);
            ++deals;
        }
    }

    // Leaves the change alone, because Count has included this gold since the sale.
    static void Claim(TestClient& player) {
        const auto page = player.Send("GET", "/notifications/pageContent").As<GetNotificationsPageContentResponse>();
        for (const SalesItem& item : page.claimableSalesItems)
            player.Send("POST", "/inventory/v2/claim", ToJson(InventoryItemRequest{item.id}));
    }

    void Merge(TestClient& player) {
        const auto own =
            player.Send("POST", "/market/inventoryItems?mergeable=true", R"({"filter":{"itemClass":["ring"]}})")
                .As<GetInventoryItemsResponse>()
                .result;
        if (own.size() < 3)
            return;
        const MergeItemsRequest request{{own[0].id, own[1].id, own[2].id}, 0};
        // Three rings become one, so two items fewer. With fewer than three there is nothing to
        // merge.
        if (player.Send("POST", "/inventory/mergeItems", ToJson(request)).status == 200)
            change.items -= 2;
    }

    std::mt19937 _chance;
    std::vector<std::unique_ptr<TestClient>> _players;
};

// Uses five threads, because errors between players only show when they act at the same moment.
TEST_F(BooksTest, GoldAndItemsAddUpWhenFiftyPlayersTrade) {
    // For each group, so 750 in all.
    constexpr int Actions = 150;
    std::vector<std::unique_ptr<Traders>> groups;
    for (unsigned i = 1; i <= 5; ++i)
        groups.push_back(std::make_unique<Traders>(backend->Port(), i));
    // Has to come after the groups have logged in and before the first count, so that their
    // players are rich enough to trade and the starting sum includes this gold.
    data.Transaction([&] { data.Run("UPDATE users SET data = json_set(data, '$.inventory.gold', 1000)"); });
    Books expected = Count();
    {
        // The end of this block destroys the threads, and a jthread joins when destroyed. Only
        // after that may the groups' sums be read and the database counted, because nobody is
        // trading any more.
        std::vector<std::jthread> threads;
        for (const auto& group : groups) {
            threads.emplace_back([&group] {
                for (int i = 0; i < Actions; ++i)
                    group->Act();
            });
        }
    }
    int deals = 0;
    for (const auto& group : groups) {
        expected.gold += group->change.gold;
        expected.items += group->change.items;
        deals += group->deals;
    }
    EXPECT_EQ(Count(), expected);
    // More than 15 deals among all groups. Otherwise the books might add up merely because hardly
    // anybody had traded.
    EXPECT_GT(deals, Actions / 10);
}

} // namespace
} // namespace warren
