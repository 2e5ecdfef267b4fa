/*
 * Runs the shop, inventory, market and notifications of the game against a real backend, and
 * checks above all that gold and items are neither lost nor duplicated. Calls go two ways: through
 * the game's remote managers, which act for the logged-in guest, and through test clients that
 * send plain HTTP requests. One of these clients shares the guest's session, so it can read what
 * the server has stored while the managers update the state kept on the client. Most tests earn
 * gold first, then buy, trade or equip something, and compare both views. Some change the
 * backend's SQLite file directly to reach states such as expired offers.
 */
#include "AccountFixture.h"

#include "backend/StoreManagers.h"
#include "backend/items/RemoteInventoryManager.h"
#include "backend/items/RemoteItemManager.h"
#include "backend/items/RemoteMarketManager.h"
#include "backend/items/RemotePurchaseManager.h"
#include "backend/records/Notification.h"
#include "backend/records/PlayLevel.h"
#include "backend/records/ReferenceData.h"
#include "server/Database.h"

#include <array>
#include <thread>

namespace warren {
namespace {

// A guest who plays with the game's clients, and others who send requests directly.
struct MarketClientTest : AccountTest {
    // Members are initialised in the order of their declaration, so the managers exist before the
    // clients below and before the constructor logs in.
    RemoteItemManager& items = server.AddComponent<RemoteItemManager>();
    RemoteInventoryManager& inventory = server.AddComponent<RemoteInventoryManager>();
    RemoteMarketManager& market = server.AddComponent<RemoteMarketManager>();
    RemotePurchaseManager& purchases = server.AddComponent<RemotePurchaseManager>();
    // Sends requests for the same account as the managers, but only after the constructor has
    // copied the session into it.
    TestClient own{backend->Port()};
    // The other device name makes this client a different guest, who can act as buyer, follower or
    // intruder.
    TestClient rival{backend->Port(), "the device of somebody else who buys"};
    std::vector<std::string> levelIds;

    // The login must come first: it fills the device token and the cookie that are copied to the
    // player's own client, and the request for the levels then uses that session.
    MarketClientTest() {
        Get(users->LoginAsGuest(nullptr));
        own.deviceToken = ServerContext::Instance().deviceToken;
        own.cookie = ServerContext::Instance().cookie;
        rival.LogInAsGuest();
        for (const auto& [id, index] : own.Send("GET", "/referenceData/v2").As<ZBPReferenceData>().levelIndexById)
            levelIds.push_back(id);
        // EarnGold relies on this number: 15 levels with 30 gold each make 450. The backend must
        // know at least 15 levels, because resize would otherwise add empty ids.
        levelIds.resize(15);
    }

    // Asks the server each time instead of reading UserData, so that a test sees the stored
    // amounts and not the client's copy.
    static Inventory Has(TestClient& player) { return player.Send("GET", "/inventory").As<Inventory>(); }

    // Wins fifteen levels and finds all gold in them, so that the player has 450 gold.
    void EarnGold(TestClient& player) {
        // The level data must be requested before the win can be stored, because the response
        // supplies the id that the PUT needs. The mask 7 has three bits set, one for each piece of
        // gold found.
        for (const std::string& id : levelIds) {
            const auto play = player.Send("GET", "/levels/" + id + "/kingdomPlay").As<PlayLevelResponse>();
            player.Send("PUT", "/userLevelData/v2/" + play.userLevelData->id,
                        R"({"wonAt":"2026-01-01T00:00:00Z","goldFoundMask":7})");
        }
        // The total is exact, so call this once per player and before that player spends or
        // receives gold. A failed ASSERT_EQ returns from this helper only, which is why it must
        // return void.
        ASSERT_EQ(Has(player).gold, 450);
    }

    // Creates a purchase without paying for it; payment happens when the purchase is validated. An
    // empty id means that there is no purchase to validate, which is what tests expect for
    // products the player may not get again.
    static std::string Create(TestClient& player, const std::string& product, Price price) {
        CreatePurchaseRequest request;
        request.purchase.storeProduct = product;
        request.price = price;
        return player.Send("POST", "/purchases", ToJson(request)).As<CreatePurchaseResponse>().id;
    }

    // Goes through a whole purchase as the game does, and validates it twice as if the first
    // response had been lost. It returns the second response, so callers also check that a
    // repetition reports the right inventory. Use it for prices in gold only, because it compares
    // the gold.
    ValidateResponse Buy(const std::string& product, Price price) {
        CreatePurchaseRequest request;
        request.purchase.storeProduct = product;
        request.price = price;
        Purchase purchase = request.purchase;
        purchase.id = Get(purchases.CreatePurchase(request, nullptr)).id;
        // Read before the first validation, so that the comparison below covers both: with 450
        // gold and a price of 50, 400 must be left, not 350.
        const Inventory before = Has(own);
        Get(purchases.Validate(purchase, {}, nullptr));
        const ValidateResponse again = Get(purchases.Validate(purchase, {}, nullptr));
        EXPECT_EQ(Has(own).gold, before.gold - price.amount) << "a repeated validation must not be paid twice";
        return again;
    }

    // Lists the current user's items of one class. Items that are worn or offered for sale are
    // included, but sold ones are not.
    std::vector<InventoryItem> Owned(const std::string& itemClass) {
        return Get(market.GetUserItems(0, User::Current().id, itemClass)).result;
    }

    // Takes the item by value, so the caller's copy stays without a listing and can be offered
    // again at another price. The listing must be created before the price inside it.
    static InventoryItem ForSale(InventoryItem item, int64_t amount) {
        item.universalListing.emplace().web2Price.emplace();
        item.universalListing->web2Price->amount = amount;
        item.universalListing->web2Price->currencyType = CurrencyType::Gold;
        return item;
    }

    // The amount is the price that the buyer has seen. The server compares it with the offer and
    // refuses the purchase if they differ.
    static std::string ToBuy(const std::string& itemId, int64_t amount) {
        return ToJson(PurchaseUserItemRequest{itemId, {amount, CurrencyType::Gold}});
    }
};

// A player starts with three hints, so the bought one makes four.
TEST_F(MarketClientTest, AHintIsBoughtAndUsedOncePerLevel) {
    EarnGold(own);
    EXPECT_EQ(Buy("hint_1", {50, CurrencyType::Gold}).inventory->hint, 4);
    EXPECT_EQ(UserData::Current().inventory.gold, 400);
    // The second round repeats both requests for the same level. It must succeed without using
    // anything up: one hint goes from 4 to 3, and slow time stays at 2.
    for (int i = 0; i < 2; ++i) {
        EXPECT_FALSE(Get(inventory.UseHint(levelIds[0], nullptr)).id.empty());
        EXPECT_EQ(Get(inventory.UseSlowTime(levelIds[0], nullptr)).slowtimesRemaining, 2);
    }
    EXPECT_EQ(Get(inventory.GetInventory(nullptr)).hint, 3);
    // Three new levels use up the three hints that are left.
    for (int i = 1; i <= 3; ++i)
        Get(inventory.UseHint(levelIds[i], nullptr));
    // A fifth level would need a fifth hint, so the server answers that the precondition failed.
    EXPECT_EQ(Await(inventory.UseHint(levelIds[4], nullptr)).failure->statusCode, 412);
}

TEST_F(MarketClientTest, AFailedHintIsRefundedOnce) {
    const UserLevelReplay hint = Get(inventory.UseHint(levelIds[0], nullptr));
    EXPECT_EQ(Has(own).hint, 2);
    // Reports the same failure twice. Both reports are accepted, but only the first gives the hint
    // back: 2, then 3, then still 3.
    for (int i = 0; i < 2; ++i) {
        EXPECT_EQ(own.Send("POST", "/userLevelReplays/" + hint.id + "/failure").status, 204);
        EXPECT_EQ(Has(own).hint, 3);
    }
}

TEST_F(MarketClientTest, ARabbitCanBeBoughtTwice) {
    EarnGold(own);
    // Opens the same SQLite file that the backend uses, so the change below applies to the running
    // server.
    Database data(folder.Path() / "backend.sqlite");
    data.Transaction([&] { // makes the product like those that administrators create
        // Without this property, nothing in the product itself says that it may be bought
        // repeatedly.
        data.Run("UPDATE content SET published = json_remove(published, '$.isConsumable') WHERE id = 'rabbit_clover' "
                 "AND kind = 'storeProduct'");
    });
    Buy("rabbit_clover", {150, CurrencyType::Gold});
    // Both rabbits have the same skin, so only the id can tell them apart.
    const std::string first = Owned(ItemClass::Rabbit).at(0).id;
    // The first rabbit is put on as soon as it is bought, without a request to equip it.
    EXPECT_EQ(UserData::Current().equippedRabbit.inventoryItemId, first);
    Buy("rabbit_clover", {150, CurrencyType::Gold});
    EXPECT_EQ(Owned(ItemClass::Rabbit).size(), 2u);
    EXPECT_EQ(UserData::Current().equippedRabbit.inventoryItemId, first)
        << "the second rabbit must not replace the worn one";
}

// Hints can be bought again and again, but a player gets only one if administrators have set their price to zero.
TEST_F(MarketClientTest, AFreeProductCanBeRedeemedOnce) {
    Database data(folder.Path() / "backend.sqlite");
    data.Transaction([&] {
        data.Run("UPDATE content SET published = json_set(published, '$.price', 0) WHERE id = 'hint_1' "
                 "AND kind = 'storeProduct'");
    });
    EXPECT_EQ(Get(inventory.RedeemProduct({"zb2.hint.one", "CLIENT_APP"}, nullptr)).inventory->hint, 4);
    // The first redemption used up the player's only free copy. The ordinary way to buy, tried
    // next, must not give another one either, so the count stays at 4.
    EXPECT_TRUE(Await(inventory.RedeemProduct({"zb2.hint.one", "CLIENT_APP"}, nullptr)).failure);
    EXPECT_EQ(Create(own, "hint_1", {0, CurrencyType::Gold}), "");
    EXPECT_EQ(Has(own).hint, 4);
}

// Compares the store's offers with the item table built into the game, since both must agree on
// what is locked and what it costs.
TEST_F(MarketClientTest, EachLockedBuilderItemCanBeBoughtOnce) {
    EarnGold(own);
    auto& store = server.AddComponent<RemoteStoreCatalogManager>();
    const GetStoreResponse offers = Get(store.GetStore({ItemClass::BuilderItem}, nullptr));
    const std::vector<StoreProduct>& products = *offers.storeProductsByItemClass.Find(ItemClass::BuilderItem);
    for (const auto& item : LocalBuilderItemManager::BuilderItems()) {
        const auto product = std::ranges::find(products, item->storeProduct, &StoreProduct::id);
        // Works in both directions: an unlockable item must have a product, and an item that can't
        // be unlocked must have none.
        ASSERT_EQ(product != products.end(), LocalBuilderItemManager::IsBuilderItemUnlockable(item->name))
            << item->name;
        if (product != products.end())
            EXPECT_EQ(product->AskingPrice(), *item->unlockPrice) << item->name;
    }

    const auto bomb = LocalBuilderItemManager::GetBuilderItem("bomb");
    EXPECT_EQ(Buy(bomb->storeProduct, *bomb->unlockPrice).purchasedBuilderItemIds, std::vector{bomb->id});
    EXPECT_EQ(ZBPUserAppData::Current().unlockedBuilderItemIds, std::vector{bomb->id});
    EXPECT_EQ(Create(own, bomb->storeProduct, *bomb->unlockPrice), "") << "the player already has this item";
    // A new login loads the user's data again, which shows that the unlocked item was stored on
    // the server and not just remembered by the client.
    Get(users->LoginAsGuest(nullptr));
    EXPECT_EQ(ZBPUserAppData::Current().unlockedBuilderItemIds, std::vector{bomb->id});
}

TEST_F(MarketClientTest, PurchasesThatCantBePaidAreRefused) {
    struct Case {
        std::string product;
        Price price;
        RequestError::Code code;
    };
    // The first case has the right price but comes before any gold is earned. The next three
    // differ from the real price of 50 gold in amount, currency or sign, and the last names an
    // unknown product.
    const Case cases[] = {
        {"hint_1", {50, CurrencyType::Gold}, RequestError::Code::InsufficientFunds},
        {"hint_1", {1, CurrencyType::Gold}, RequestError::Code::InvalidPrice},
        {"hint_1", {50, CurrencyType::Gems}, RequestError::Code::InvalidPrice},
        {"hint_1", {-50, CurrencyType::Gold}, RequestError::Code::InvalidPrice},
        {"no such product", {0, CurrencyType::Free}, RequestError::Code::SoldOut},
    };
    for (const Case& wrong : cases) {
        CreatePurchaseRequest request;
        request.purchase.storeProduct = wrong.product;
        request.price = wrong.price;
        const auto result = Await(purchases.CreatePurchase(request, nullptr));
        // This has to stop the test on failure, because the next line dereferences the result.
        ASSERT_TRUE(result.failure);
        EXPECT_TRUE(result.failure->Is(wrong.code)) << wrong.product << " for " << wrong.price.amount;
    }
    // The hint still has its price here, so it can't be redeemed as a free product, and the player
    // keeps the three hints from the start.
    EXPECT_TRUE(Await(inventory.RedeemProduct({"zb2.hint.one", "CLIENT_APP"}, nullptr)).failure);
    EXPECT_EQ(Has(own).hint, 3);

    // The player has enough gold for each purchase when it is created, but not for all four together.
    EarnGold(own);
    std::array<std::string, 4> ids;
    for (std::string& id : ids)
        id = Create(own, "rabbit_clover", {150, CurrencyType::Gold});
    // Payment is decided at validation: 450 gold pays for three rabbits at 150 each, and the
    // fourth is refused with nothing left.
    for (size_t i = 0; i < ids.size(); ++i)
        EXPECT_EQ(own.Send("PUT", "/purchases/" + ids[i] + "/validate").status, i < 3 ? 200 : 400);
    // Somebody else's purchase is answered as if it didn't exist, even though it has been paid
    // already.
    EXPECT_EQ(rival.Send("PUT", "/purchases/" + ids[0] + "/validate").status, 404);
    EXPECT_EQ(Has(own).gold, 0);
}

TEST_F(MarketClientTest, AnItemCanBeWornAndSold) {
    EarnGold(own);
    EarnGold(rival);
    Buy("rabbit_clover", {150, CurrencyType::Gold});
    EXPECT_EQ(Buy("ring_default", {60, CurrencyType::Gold}).itemsCount, 2);
    const InventoryItem rabbit = Owned("rabbit").at(0);
    const InventoryItem ring = Owned("ring").at(0);
    EquipItemRequest equip;
    equip.rabbitInventoryItemId = rabbit.id;
    Get(inventory.EquipItem(equip, nullptr));
    // The rabbit's id stays in the request, so this one puts the ring on that rabbit, while the
    // first request named only the rabbit to wear.
    equip.inventoryItemId = ring.id;
    Get(inventory.EquipItem(equip, nullptr));
    const InventoryItem worn = Owned("rabbit").at(0);
    EXPECT_TRUE(worn.isEquipped);
    ASSERT_TRUE(worn.equippedRing);
    EXPECT_EQ(worn.equippedRing->id, ring.id);
    Get(users->LoginAsGuest(nullptr));
    // The login has started a new session, so the client needs its cookie to keep acting for the
    // same player.
    own.cookie = ServerContext::Instance().cookie;
    EXPECT_EQ(UserData::Current().equippedRabbit.equippedRing->inventoryItemId, ring.id);

    // The player can't wear a rabbit that is for sale, but keeps its ring.
    Get(inventory.ListSale(ForSale(rabbit, 105), nullptr));
    // An empty id stands for the default rabbit, which isn't an inventory item.
    EXPECT_EQ(UserData::Current().equippedRabbit.inventoryItemId, "");
    EXPECT_TRUE(Await(inventory.EquipItem({{rabbit.id}, ""}, nullptr)).failure);
    const auto offered = own.Send("GET", "/notifications/pageContent").As<GetNotificationsPageContentResponse>();
    ASSERT_EQ(offered.miscellaneousItems.size(), 1u) << "the player's own offer must be listed";
    EXPECT_EQ(offered.miscellaneousItems[0].itemInfo->inventoryItemId, rabbit.id);
    EXPECT_EQ(offered.miscellaneousItems[0].price->amount, 105);
    EXPECT_EQ(own.Send("POST", "/purchases/market", ToBuy(rabbit.id, 105)).status, 400)
        << "players must not buy their own items";
    EXPECT_EQ(rival.Send("POST", "/inventory/cancelSale", ToJson(InventoryItemRequest{rabbit.id})).status, 400);
    EXPECT_EQ(rival.Send("POST", "/purchases/market", ToBuy(rabbit.id, 10)).status, 400)
        << "the price must match the offer";
    const auto bought = rival.Send("POST", "/purchases/market", ToBuy(rabbit.id, 105));
    EXPECT_EQ(bought.As<PurchaseUserItemResponse>().itemsCount, 1) << bought.body;
    // The buyer pays the full price at once: 450 - 105 = 345. The fee is taken from the seller's
    // share.
    EXPECT_EQ(Has(rival).gold, 345);
    EXPECT_TRUE(Owned("rabbit").empty());
    // The ring wasn't part of the sale. It stays with the seller and is free for another rabbit.
    EXPECT_FALSE(Owned("ring").at(0).isEquipped);

    // A sale doesn't add gold to the seller's inventory directly. The proceeds wait on this page
    // until the seller claims them.
    const auto page = own.Send("GET", "/notifications/pageContent").As<GetNotificationsPageContentResponse>();
    ASSERT_EQ(page.claimableSalesItems.size(), 1u);
    const SalesItem& proceeds = page.claimableSalesItems[0];
    EXPECT_EQ(proceeds.itemInfo->skinName, "clover");
    EXPECT_EQ(proceeds.claimableUses, 99) << "105 gold less a fee of 5.25, rounded up to 6";
    EXPECT_EQ(rival.Send("POST", "/inventory/v2/claim", ToJson(InventoryItemRequest{proceeds.id})).status, 400);
    // Claims the gold twice, as from two devices: the second device is only told that the gold was claimed already.
    for (const char* told : {"99", "already"}) {
        const ClaimItemResponse claimed = Get(inventory.ClaimItem(proceeds.id, nullptr));
        // Both claims must report the same 339 gold; a second payment would make it 438.
        EXPECT_EQ(claimed.inventory->gold, 450 - 150 - 60 + 99);
        EXPECT_NE(claimed.claimMessage.find(told), std::string::npos) << claimed.claimMessage;
    }
    EXPECT_EQ(UserData::Current().inventory.gold, 339);
    EXPECT_TRUE(own.Send("GET", "/notifications/pageContent")
                    .As<GetNotificationsPageContentResponse>()
                    .claimableSalesItems.empty());
}

// The default rabbit can wear a ring, although the player's inventory doesn't contain this rabbit.
TEST_F(MarketClientTest, TheDefaultRabbitCanWearARing) {
    EarnGold(own);
    Buy("rabbit_clover", {150, CurrencyType::Gold});
    Buy("rabbit_clover", {150, CurrencyType::Gold});
    Buy("ring_default", {60, CurrencyType::Gold});
    const std::string rabbit = Owned("rabbit").at(0).id;
    const std::string twin = Owned("rabbit").at(1).id;
    const InventoryItem ring = Owned("ring").at(0);
    // Logs in again before looking, so the answer is what the server stored. The client takes the
    // new cookie each time, and an empty string means that the worn rabbit has no ring.
    const auto worn = [&] {
        Get(users->LoginAsGuest(nullptr));
        own.cookie = ServerContext::Instance().cookie;
        const auto& shown = UserData::Current().equippedRabbit.equippedRing;
        return shown ? shown->inventoryItemId : std::string();
    };
    // The item can be a ring or a rabbit. A ring with an empty rabbit id goes on the default
    // rabbit.
    const auto equip = [&](const std::string& item, const std::string& onRabbit) {
        EquipItemRequest request;
        request.inventoryItemId = item;
        request.rabbitInventoryItemId = onRabbit;
        return Await(inventory.EquipItem(request, nullptr)).success.has_value();
    };
    // Each function takes the ring off the default rabbit in another way: by putting it on a
    // rabbit that isn't worn, by unequipping it after several moves, and by offering it for sale.
    // The loop first puts the ring back on the default rabbit, then expects that no worn ring is
    // left.
    for (const std::function<void()>& need : std::initializer_list<std::function<void()>>{
             [&] { equip(ring.id, rabbit); },
             [&] {
                 for (const std::string& next : {rabbit, twin}) {
                     EXPECT_TRUE(equip(next, ""));
                     EXPECT_EQ(worn(), ring.id) << "the ring must move to the next rabbit";
                 }
                 // Taking off the bought rabbit brings back the default one, and the ring goes
                 // with it.
                 Get(inventory.UnequipItem(InventoryItemRequest{twin}, nullptr));
                 EXPECT_EQ(worn(), ring.id) << "the ring must return to the default rabbit";
                 EXPECT_TRUE(equip(ring.id, ""));
                 EXPECT_EQ(worn(), ring.id);
                 EXPECT_EQ(UserData::Current().equippedRabbit.inventoryItemId, "")
                     << "the player must wear the default rabbit again";
                 Get(inventory.UnequipItem(InventoryItemRequest{ring.id}, nullptr));
             },
             [&] { Get(inventory.ListSale(ForSale(ring, 105), nullptr)); }}) {
        EXPECT_TRUE(equip(ring.id, ""));
        EXPECT_TRUE(Owned("ring").at(0).isEquipped);
        EXPECT_EQ(worn(), ring.id);
        need();
        EXPECT_EQ(worn(), "");
    }
}

TEST_F(MarketClientTest, ThreeRingsCanBeMergedIntoARarerOne) {
    EarnGold(own);
    for (int i = 0; i < 3; ++i) {
        const auto tooFew = Get(market.GetMergeableUserItems(User::Current().id, "ring", 0, nullptr));
        EXPECT_TRUE(tooFew.result.empty());
        // The first ring is worn at once and doesn't count, so the missing numbers are 3 with no
        // ring, 3 with one and 2 with two.
        EXPECT_EQ(tooFew.missingItemCount, i == 0 ? 3 : 4 - i) << "a worn ring must not count";
        Buy("ring_default", {60, CurrencyType::Gold});
    }
    const std::string worn = UserData::Current().equippedRabbit.equippedRing->inventoryItemId;
    // All three rings are needed for the merge, so the worn one has to come off first.
    Get(inventory.UnequipItem(InventoryItemRequest{worn}, nullptr));
    const auto page = Get(market.GetMergeableUserItems(User::Current().id, "ring", 0, nullptr));
    EXPECT_EQ(page.requiredItemCount, 3);
    ASSERT_EQ(page.result.size(), 3u);
    const std::vector<std::string> ids = {page.result[0].id, page.result[1].id, page.result[2].id};
    // Neither two rings nor the same ring named twice may pass for three.
    for (const auto& wrong : {std::vector{ids[0], ids[1]}, std::vector{ids[0], ids[1], ids[0]}})
        EXPECT_TRUE(Await(inventory.MergeItems({wrong, 0}, nullptr)).failure);
    EXPECT_EQ(Owned("ring").size(), 3u) << "a refused merge must not use up any rings";
    EXPECT_NE(Get(inventory.MergeItems({ids, 0}, nullptr)).itemInfo->skinName, "default")
        << "merging must give a rarer ring";
    EXPECT_EQ(UserData::Current().itemsCount, 1);
    ASSERT_EQ(Owned("ring").size(), 1u);
    // The three rings were used up by the merge, so their ids can't be merged again.
    EXPECT_TRUE(Await(inventory.MergeItems({ids, 0}, nullptr)).failure);

    const std::string made = Owned("ring")[0].sourceInfo->skinName;
    Database data(folder.Path() / "backend.sqlite");
    // EarnGold can't be used a second time, because it expects exactly 450 gold.
    data.Transaction([&data] { data.Run("UPDATE users SET data = json_set(data, '$.inventory.gold', 1000)"); });
    // Buys one more ring than a merge needs, since a worn ring isn't offered for merging.
    for (int i = 0; i < 4; ++i)
        Buy("ring_default", {60, CurrencyType::Gold});
    const auto more = Get(market.GetMergeableUserItems(User::Current().id, "ring", 0, nullptr)).result;
    ASSERT_GE(more.size(), 3u);
    EXPECT_NE(Get(inventory.MergeItems({{more[0].id, more[1].id, more[2].id}, 0}, nullptr)).itemInfo->skinName, made)
        << "merging must give a ring that the player lacks";
}

// The response to the first offer was lost, and the game retries.
TEST_F(MarketClientTest, ARetriedOfferDoesntReplaceANewerOne) {
    EarnGold(own);
    Buy("rabbit_clover", {150, CurrencyType::Gold});
    const InventoryItem rabbit = Owned("rabbit").at(0);
    ListSaleRequest slip;
    slip.inventoryItemId = rabbit.id;
    slip.price.amount = 20;
    slip.price.currencyType = CurrencyType::Gold;
    // Both calls carry the same request id, which marks the second one as a repetition of the
    // first and not as a new offer.
    const auto offer = [&] { own.Send("POST", "/inventory/listSale", ToJson(slip), {{"Request-Id", "slip"}}); };
    offer();
    Get(inventory.ListSale(ForSale(rabbit, 200), nullptr));
    offer();
    EXPECT_NE(rival.Send("POST", "/purchases/market", ToBuy(rabbit.id, 20)).status, 200);
}

// Two players buy at the same moment. One of them gets the item, and no gold may appear or disappear.
TEST_F(MarketClientTest, AnItemCanOnlyBeSoldToOneBuyer) {
    TestClient third{backend->Port(), "the device of a third one who buys too"};
    third.LogInAsGuest();
    EarnGold(rival);
    EarnGold(third);
    EarnGold(own);
    Buy("rabbit_clover", {150, CurrencyType::Gold});
    const std::string id = Owned("rabbit").at(0).id;
    constexpr int32_t Price = 20;
    // The market keeps five percent: 1 gold from a price of 20, so a seller can claim 19.
    constexpr int32_t Fee = 1;
    for (int round = 0; round < 5; ++round) {
        const int32_t before = Has(own).gold + Has(rival).gold + Has(third).gold;
        // The item is fetched anew in each round, because it has changed hands twice since the
        // last offer.
        Get(inventory.ListSale(ForSale(Owned("rabbit").at(0), Price), nullptr));
        std::array<int, 2> status{};
        {
            // The thread joins at the end of the block, so both statuses are written before they
            // are compared.
            const std::jthread buying(
                [&] { status[0] = rival.Send("POST", "/purchases/market", ToBuy(id, Price)).status; });
            status[1] = third.Send("POST", "/purchases/market", ToBuy(id, Price)).status;
        }
        ASSERT_EQ((status[0] == 200) + (status[1] == 200), 1);
        TestClient& winner = status[0] == 200 ? rival : third;
        // The buyer has paid, but the seller hasn't claimed yet, so exactly one price is missing
        // from the total.
        ASSERT_EQ(Has(own).gold + Has(rival).gold + Has(third).gold, before - Price);

        // The player who got the item sells it back. Then both sellers claim their gold.
        ListSaleRequest back;
        back.inventoryItemId = id;
        back.price.amount = Price;
        back.price.currencyType = CurrencyType::Gold;
        ASSERT_EQ(winner.Send("POST", "/inventory/listSale", ToJson(back)).status, 200);
        // Buying the rabbit back makes the player its owner again, as the next round needs.
        ASSERT_EQ(own.Send("POST", "/purchases/market", ToBuy(id, Price)).status, 200);
        for (TestClient* player : {&own, &winner}) {
            const auto page =
                player->Send("GET", "/notifications/pageContent").As<GetNotificationsPageContentResponse>();
            ASSERT_EQ(page.claimableSalesItems.size(), 1u);
            player->Send("POST", "/inventory/v2/claim", ToJson(InventoryItemRequest{page.claimableSalesItems[0].id}));
        }
        // With 1200 gold before the first round, the two sales leave 1160. Each seller then claims
        // 19, which makes 1198: only the two fees are gone.
        ASSERT_EQ(Has(own).gold + Has(rival).gold + Has(third).gold, before - 2 * Fee);
    }
}

// Buying and withdrawing the same offer compete, and exactly one of them may succeed, whichever
// comes first.
TEST_F(MarketClientTest, AnOfferIsEitherSoldOrWithdrawn) {
    EarnGold(rival);
    EarnGold(own);
    for (int round = 0; round < 7; ++round) {
        // A ring is bought again only if the last one was sold. Even seven sales cost the player
        // just 7 * 60 = 420 of the 450 gold, without claiming any proceeds.
        if (Owned("ring").empty())
            Buy("ring_default", {60, CurrencyType::Gold});
        const InventoryItem ring = Owned("ring").at(0);
        Get(inventory.ListSale(ForSale(ring, 20), nullptr));
        const int32_t before = Has(rival).gold;
        int bought = 0;
        int kept = 0;
        {
            const std::jthread buying(
                [&] { bought = rival.Send("POST", "/purchases/market", ToBuy(ring.id, 20)).status; });
            kept = own.Send("POST", "/inventory/cancelSale", ToJson(InventoryItemRequest{ring.id})).status;
        }
        // True on both sides means that the ring was sold and the withdrawal refused; false on
        // both means the opposite. The gold and the owner must then match that outcome.
        EXPECT_EQ(bought == 200, kept != 200);
        EXPECT_EQ(Has(rival).gold, before - (bought == 200 ? 20 : 0));
        EXPECT_EQ(Owned("ring").size(), bought == 200 ? 0u : 1u);
    }
}

TEST_F(MarketClientTest, TheLastCopyInTheStoreIsSoldOnce) {
    SignUp(Admin);
    // Signing up has changed the session, so without this cookie the client would still act for
    // the guest and not for the administrator.
    own.cookie = ServerContext::Instance().cookie;
    EarnGold(own);
    EarnGold(rival);
    Item ring = Get(items.GetItem("ring_default", nullptr));
    ring.initialSupply = 1;
    EXPECT_EQ(Get(items.UpdateItem(ring, nullptr)).remainingSupply, 1);
    // No value means that the store shows no limit, while 0 means that the product is sold out.
    // The checks below depend on this difference.
    const auto offered = [this] {
        return Get(items.GetStoreProducts("ring", {CurrencyType::Gold}, nullptr)).storeProducts.at(0).remainingSupply;
    };
    EXPECT_FALSE(offered()) << "the limited supply isn't published yet";
    auto& catalogs = server.AddComponent<RemoteStoreCatalogManager>();
    // A changed supply reaches the store only through a published catalog: create one, add the
    // ring's product, then publish it.
    const StoreCatalog catalog = Get(catalogs.CreateStoreCatalog(nullptr));
    StoreProduct product;
    product.id = ring.storeProduct;
    Get(catalogs.AddStoreProduct(catalog, product, nullptr));
    Get(catalogs.PublishCatalog(catalog, nullptr));
    EXPECT_EQ(offered(), 1);

    // Both purchases are created while one copy is left, so creating a purchase doesn't reserve
    // it. The race is decided by the validations.
    const std::string ownId = Create(own, "ring_default", {60, CurrencyType::Gold});
    const std::string rivalId = Create(rival, "ring_default", {60, CurrencyType::Gold});
    std::array<int, 2> status{};
    {
        const std::jthread buying([&] { status[0] = own.Send("PUT", "/purchases/" + ownId + "/validate").status; });
        status[1] = rival.Send("PUT", "/purchases/" + rivalId + "/validate").status;
    }
    EXPECT_EQ((status[0] == 200) + (status[1] == 200), 1);
    // Only the winner pays: two players with 450 gold each have 840 left together.
    EXPECT_EQ(Has(own).gold + Has(rival).gold, 900 - 60);
    EXPECT_EQ(offered(), 0) << "a sold-out product must stay visible";
}

// A rabbit that costs gold can also be sold for gems: its class product sets this second price.
TEST_F(MarketClientTest, AClassProductIsASecondPrice) {
    Database data(folder.Path() / "backend.sqlite");
    data.Transaction([&] { data.Run("UPDATE users SET data = json_set(data, '$.inventory.gem', 20)"); });
    const auto offers = Get(items.GetStoreProducts("rabbit", {CurrencyType::Gems}, nullptr)).storeProducts;
    const auto clover = std::ranges::find(offers, "rabbit_clover", &StoreProduct::id);
    ASSERT_TRUE(clover != offers.end() && clover->itemClassProduct) << "the rabbit must also be sold for gems";
    // Refers to data inside the list of offers, which must therefore outlive it.
    const StoreProduct& everyday = *clover->itemClassProduct;
    EXPECT_EQ(everyday.displayName, "Clover");
    EXPECT_EQ(std::ranges::count(offers, everyday.id, &StoreProduct::id), 0)
        << "the class product itself must not be offered";

    CreatePurchaseRequest request;
    request.purchase.storeProduct = everyday.id;
    request.price = everyday.AskingPrice();
    // The second price is valid only together with the rabbit it belongs to. It is refused without
    // a rabbit or with a different one.
    for (const char* dearer : {"", "rabbit_buzz", "rabbit_bolt"}) {
        request.purchase.subStoreProduct = dearer;
        EXPECT_TRUE(Await(purchases.CreatePurchase(request, nullptr)).failure) << dearer;
    }
    request.purchase.subStoreProduct = clover->id;
    Purchase purchase = request.purchase;
    purchase.id = Get(purchases.CreatePurchase(request, nullptr)).id;
    // The second validation must not take the gems again.
    for (int i = 0; i < 2; ++i)
        EXPECT_EQ(Get(purchases.Validate(purchase, {}, nullptr)).inventory->gem, 20 - everyday.price);
    EXPECT_EQ(Owned("rabbit").at(0).sourceInfo->skinName, "clover");
}

TEST_F(MarketClientTest, UnsoldItemsReturnToTheirOwner) {
    EarnGold(own);
    Buy("rabbit_clover", {150, CurrencyType::Gold});
    const InventoryItem rabbit = Owned("rabbit").at(0);
    Get(inventory.ListSale(ForSale(rabbit, 20), nullptr));
    GetInventoryItemsRequest search;
    search.filter.status = {ItemFilterStatus::Listed};
    search.filter.currency = {CurrencyType::Gold};
    search.sort = GetInventoryItemsRequest::Sort::PriceAsc;
    const auto found = Get(market.GetInventoryItems(search));
    ASSERT_EQ(found.result.size(), 1u);
    EXPECT_EQ(found.result[0].universalListing->web2Price->marketFee, 1);
    EXPECT_NE(found.userInfoById.Find(User::Current().id), nullptr);

    {
        // Moves the time of the offer back so that it has expired, instead of waiting. The inner
        // block closes this database connection before the next requests.
        Database data(folder.Path() / "backend.sqlite");
        data.Transaction([&] { data.Run("UPDATE inventoryItems SET listedAt = '2026-01-01T00:00:00Z'"); });
    }
    // A rabbit that is for sale can't be worn, so this succeeds only because the expired offer no
    // longer counts.
    Get(inventory.EquipItem({{rabbit.id}, ""}, nullptr));
    EXPECT_EQ(rival.Send("POST", "/purchases/market", ToBuy(rabbit.id, 20)).status, 404);
    const auto page = own.Send("GET", "/notifications/pageContent").As<GetNotificationsPageContentResponse>();
    ASSERT_EQ(page.notifications.size(), 1u) << "the offer must expire even if nobody visits the market";
    EXPECT_EQ(page.notifications[0].type, NotificationType::ItemSaleExpired);
    EXPECT_TRUE(page.miscellaneousItems.empty());
    // The same search found the offer before it expired.
    EXPECT_TRUE(Get(market.GetInventoryItems(search)).result.empty());
    EXPECT_FALSE(Owned("rabbit").at(0).IsForSale());
}

TEST_F(MarketClientTest, FollowersAreNotifiedOnceOfAnOffer) {
    EarnGold(own);
    Buy("rabbit_clover", {150, CurrencyType::Gold});
    ASSERT_EQ(rival.Send("POST", "/userFollows/follow/" + User::Current().id).status, 200);
    const InventoryItem rabbit = Owned("rabbit").at(0);
    const auto look = [this] {
        return rival.Send("GET", "/notifications/pageContent").As<GetNotificationsPageContentResponse>();
    };
    // The three offers change in two ways: the first is cancelled before the second is made, while
    // the third replaces the second directly. Either way the follower must end up with one
    // notification, showing the last price.
    for (const int32_t price : {40, 30, 20}) {
        if (price == 30) // the follower looks at the first offer before there is a second one
            EXPECT_EQ(look().notifications.size(), 1u);
        if (price == 30)
            Get(inventory.CancelSale(rabbit, nullptr));
        Get(inventory.ListSale(ForSale(rabbit, price), nullptr));
    }
    const auto page = look();
    ASSERT_EQ(page.notifications.size(), 1u);
    EXPECT_EQ(page.notifications[0].clientData.price->amount, 20);
    EXPECT_EQ(page.notifications[0].type, NotificationType::FollowingItemOnSale);
    EXPECT_EQ(page.notifications[0].targetUser, User::Current().id);
    EXPECT_EQ(page.notifications[0].clientData.itemInfo->inventoryItemId, rabbit.id);
    // The follower needs gold only now, to buy the item for 20.
    EarnGold(rival);
    EXPECT_EQ(rival.Send("POST", "/purchases/market", ToBuy(rabbit.id, 20)).status, 200);
    EXPECT_TRUE(look().notifications.empty()) << "a bought item must no longer be announced to its buyer";
}

TEST_F(MarketClientTest, AnUnknownItemIsFetched) {
    // Empties the cache, so both lookups have to ask the server and can answer only later, through
    // their callbacks.
    RemoteItemManager::CacheItemById({});
    std::string name;
    RemoteItemManager::GetItemName("stardust", &items, [&](const std::string& found) { name = found; });
    Item rabbit;
    // No rabbit has this skin, and the lookup is expected to deliver the marigold one instead.
    RemoteItemManager::GetItem("rabbit", "nobody's", &items, [&](const Item& found) { rabbit = found; });
    // The callbacks need the loop to run, so the test drives it frame by frame until both answers
    // are there. It gives up after 20000 frames, which is at least four seconds of sleep.
    for (int frame = 0; frame < 20000 && (name.empty() || rabbit.skinName.empty()); ++frame) {
        loop.RunFrame(0.001f);
        std::this_thread::sleep_for(std::chrono::microseconds(200));
    }
    EXPECT_EQ(name, "Stardust Ring");
    EXPECT_EQ(rabbit.skinName, "marigold");
}

} // namespace
} // namespace warren
