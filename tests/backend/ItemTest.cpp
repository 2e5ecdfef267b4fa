/*
 * Checks the item records and the shared catalogue of cached items without a server. The catalogue
 * is static: CacheItem adds to it, CacheItemById with an empty argument clears it, and the lookups
 * by class and skin, by skin alone and by store product all read it. Tests that fill it therefore
 * clear it at their end, or they would affect later ones. The remaining tests cover equality,
 * conversion to item info and the texts of prices.
 */
#include "backend/ServerContext.h"
#include "backend/items/RemoteItemManager.h"
#include "backend/records/Notification.h"
#include "backend/records/PriceExtensions.h"
#include "engine/text/Terms.h"

#include <gtest/gtest.h>

namespace warren {
namespace {

Item Entry(const std::string& itemClass, const std::string& skinName, const std::string& displayName,
           const std::string& storeProduct) {
    Item item;
    item.itemClass = itemClass;
    item.skinName = skinName;
    item.displayName = displayName;
    item.storeProduct = storeProduct;
    return item;
}

TEST(ItemCatalogue, FindsBySkinAndByProduct) {
    RemoteItemManager::CacheItemById({});
    RemoteItemManager::CacheItem(Entry("rabbit", "clover", "Clover", "product"));
    // Has the skin of the rabbit but another class, so the two stay apart in a lookup by class and
    // skin, while a lookup by skin alone finds this later one.
    RemoteItemManager::CacheItem(Entry("ring", "clover", "Ring of Clover", ""));
    RemoteItemManager::CacheItem(Entry("levelSlot", "", "Slot", "slot"));
    ASSERT_NE(RemoteItemManager::GetCachedItem("rabbit", "clover"), nullptr);
    EXPECT_EQ(RemoteItemManager::GetCachedItem("rabbit", "clover")->displayName, "Clover");
    EXPECT_EQ(RemoteItemManager::GetCachedItemName("clover"), "Ring of Clover")
        << "the latest item with this skin must be found, whatever its class";
    EXPECT_NE(RemoteItemManager::GetCachedItem("slot"), nullptr);
    // The ring was cached with an empty product, and must not be found under that empty text.
    EXPECT_EQ(RemoteItemManager::GetCachedItem(""), nullptr);
    EXPECT_EQ(RemoteItemManager::GetCachedItemRarity("rabbit", "daisy"), std::nullopt);

    RemoteItemManager::CacheItemById({});
    EXPECT_EQ(RemoteItemManager::GetCachedItem("rabbit", "clover"), nullptr);
    EXPECT_EQ(RemoteItemManager::GetCachedItem("product"), nullptr);
    EXPECT_EQ(RemoteItemManager::GetCachedItemName("clover"), "");
}

TEST(ItemCatalogue, NamesThingsInThePlayersLanguage) {
    Result<Terms> terms = Terms::Load();
    ASSERT_TRUE(terms) << terms.Error();
    terms->language = "de";
    // The context holds only a pointer to this local object, so it is reset before the test ends.
    ServerContext::Instance().terms = &*terms;
    RemoteItemManager::CacheItem(Entry("ring", "bubble", "Fishbowl Ring", ""));
    EXPECT_EQ(RemoteItemManager::GetCachedItemName("bubble"), "Goldfischglasring");
    StoreProduct hints;
    hints.displayName = "5 Hints";
    hints.GetDisplayName(nullptr, [](const std::string& name) { EXPECT_EQ(name, "5 Hinweise"); });
    ServerContext::Instance() = {};
    RemoteItemManager::CacheItemById({});
}

TEST(Items, AreEqualAtAnyPrice) {
    InventoryItem item;
    item.id = "a";
    item.claimableUses = 3;
    item.itemClass = ItemClass::Hint;
    InventoryItem listed = item;
    // A listing carries the price, which must not count in the comparison.
    listed.universalListing.emplace();
    EXPECT_EQ(item, listed);
    SalesItem proceeds;
    // Copies just the InventoryItem part, so both objects agree in those fields and differ in
    // their type.
    static_cast<InventoryItem&>(proceeds) = item;
    EXPECT_FALSE(item == proceeds);
    // The three claimable uses become the amount of the price, in the currency Free.
    EXPECT_EQ(item.ClaimablePrice().amount, 3);
    EXPECT_EQ(item.ClaimablePrice().currencyType, CurrencyType::Free);
}

TEST(Items, KeepTheirRingAsItemInfo) {
    ItemInfo rabbit;
    rabbit.itemClass = ItemClass::Rabbit;
    rabbit.skinName = "clover";
    rabbit.inventoryItemId = "a";
    rabbit.numberId = 7;
    // The ring is copied from the rabbit before equippedRing is set, so it has no ring of its own.
    rabbit.equippedRing = std::make_shared<ItemInfo>(rabbit);
    rabbit.equippedRing->itemClass = ItemClass::Ring;
    EXPECT_TRUE(AreFieldsEqual(InventoryItem(rabbit).GetItemInfo(), rabbit));
}

TEST(Prices, AreShownInTheirCurrency) {
    struct Case {
        int64_t amount;
        CurrencyType currency;
        std::string text;
    };
    // Solana amounts are divided by 1,000,000,000 and shown with two decimals, so 2'500'000'000
    // gives 2.50 and a single unit 0.00. The Ether amount appears as it is, without a sprite.
    const Case cases[] = {
        {1500, CurrencyType::Gold, "1500 <sprite=ui/things/gold>"},
        {2'500'000'000, CurrencyType::Solana, "2.50 <sprite=ui/things/ether>"},
        {1, CurrencyType::Solana, "0.00 <sprite=ui/things/ether>"},
        {1, CurrencyType::Ether, "1"},
    };
    for (const Case& price : cases)
        EXPECT_EQ(PriceExtensions::ToRichTextFormattedPriceString(price.amount, price.currency, Color{1, 0, 0, 1}),
                  "<color=#FF0000>" + price.text + "</color>");

    StoreProduct product;
    product.itemClass = ItemClass::LevelSlot;
    product.price = 12345;
    product.currencyType = CurrencyType::Gold;
    product.displayPrice = "a video";
    // For gold the text is built from price and currencyType, and displayPrice is ignored. This
    // overload groups the thousands, 12,345, whereas the one for a bare amount gives 1500.
    EXPECT_EQ(PriceExtensions::ToRichTextFormattedPriceString(product, Color{1, 0, 0, 1}),
              "<color=#FF0000>12,345 <sprite=ui/things/gold></color>");
    EXPECT_EQ(product.ItemClassWithPlural(), "Levelslots");
    // With this currency the numeric price no longer matters, and displayPrice is shown instead.
    product.currencyType = CurrencyType::RewardedVideo;
    EXPECT_EQ(product.FormattedDisplayPrice(), "a video");
}

} // namespace
} // namespace warren
