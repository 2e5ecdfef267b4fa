#include "KingdomFixture.h"

#include "backend/ContentManagers.h"
#include "backend/StoreManagers.h"
#include "backend/items/RemoteItemManager.h"

namespace warren {
namespace {

struct ContentClientTest : KingdomTest {
    RemoteRewardManager& rewards = server.AddComponent<RemoteRewardManager>();
    RemoteBuilderGroupManager& builderGroups = server.AddComponent<RemoteBuilderGroupManager>();
    RemoteBuilderItemManager& builderItems = server.AddComponent<RemoteBuilderItemManager>();

    RemoteStoreCatalogManager& catalogs = server.AddComponent<RemoteStoreCatalogManager>();
    RemoteStoreProductManager& products = server.AddComponent<RemoteStoreProductManager>();

    ContentClientTest() {
        SignUp("ada@example.org");
        Get(users->Login("ada@example.org", "correct horse", nullptr));
    }

    RemoteItemManager& items = server.AddComponent<RemoteItemManager>();

    // The upgrades page and the shop ask in two ways, and are told the same.
    std::vector<StoreProduct> Sold(const char* itemClass) {
        const GetStoreResponse store = Get(catalogs.GetStore({itemClass}, nullptr));
        const auto* found = store.storeProductsByItemClass.Find(itemClass);
        const std::vector<StoreProduct> sold = found ? *found : std::vector<StoreProduct>();
        const auto shop = Get(items.GetStoreProducts(itemClass, {CurrencyType::Gold, CurrencyType::Gems}, nullptr));
        EXPECT_TRUE(std::ranges::equal(sold, shop.storeProducts, {}, &StoreProduct::id, &StoreProduct::id));
        EXPECT_TRUE(std::ranges::equal(sold, shop.storeProducts, {}, &StoreProduct::price, &StoreProduct::price));
        return sold;
    }
    bool IsSold(const StoreProduct& product) {
        const std::vector<StoreProduct> sold = Sold(product.itemClass.c_str());
        return std::ranges::find(sold, product.id, &StoreProduct::id) != sold.end();
    }

    void Refresh() { Get(referenceData.GetReferenceData(nullptr)); }
};

TEST_F(ContentClientTest, OnlyAdministratorsAdminister) {
    BecomeAnother();
    EXPECT_EQ(Await(rewards.List()).failure->statusCode, 400);
    EXPECT_EQ(Await(kingdoms.Get(context.kingdomIndex.id)).failure->statusCode, 400);
    EXPECT_EQ(Await(realms.Delete("forest")).failure->statusCode, 400);
    EXPECT_EQ(Await(builderItems.PublishBuilderItems()).failure->statusCode, 400);
    EXPECT_EQ(Await(referenceData.GetBuilderItemsTest(nullptr)).failure->statusCode, 400);
}

TEST_F(ContentClientTest, AKingdomGrowsOncePublished) {
    Kingdom kingdom = Get(kingdoms.Get(context.kingdomIndex.id));
    ASSERT_EQ(kingdom.realms.size(), 4u);
    EXPECT_TRUE(kingdom.realms[0].IsPublished());

    Realm realm;
    realm.name = "Moon";
    realm = Get(kingdoms.CreateItem(kingdom, realm));
    LevelPack pack;
    pack.name = "Crater";
    pack = Get(realms.CreateItem(realm, pack));
    Level level = Template();
    level.name = "One small hop";
    level = Get(levelPacks.CreateItem(pack, level));

    kingdom = Get(kingdoms.Get(kingdom.id));
    ASSERT_EQ(kingdom.realms.size(), 5u);
    std::swap(kingdom.realms[3], kingdom.realms[4]); // before the community
    Get(kingdoms.UpdateItemsOrder(kingdom));
    kingdom.realms.pop_back();
    EXPECT_TRUE(Await(kingdoms.UpdateItemsOrder(kingdom)).failure) << "that would lose a realm";
    Refresh();
    EXPECT_EQ(context.GetNameForRealmId(realm.id), "Coming Soon!");

    Get(levelPacks.Publish(pack));
    Get(realms.Publish(Get(realms.Get(realm.id))));
    EXPECT_TRUE(Get(kingdoms.Publish(Get(kingdoms.Get(kingdom.id)))).IsPublished());
    Refresh();
    EXPECT_EQ(context.GetDisplayNameForRealmId(realm.id, true), "4. Moon");
    EXPECT_EQ(context.GetNameForLevelId(level.id), "One small hop");
    EXPECT_EQ(Get(levels.PlayKingdomLevel(level.id, nullptr)).level.id, level.id);
    EXPECT_TRUE(Get(realms.PlayLobby(realm.id, nullptr)).level.isLobby);

    Get(realms.MoveItem(realm, kingdom.realms[0], pack));
    EXPECT_TRUE(Get(realms.Get(realm.id)).levelPacks.empty());
    EXPECT_EQ(Get(realms.Get(kingdom.realms[0].id)).levelPacks.back().id, pack.id);
    Get(levelPacks.DeleteItem(pack, level));
    EXPECT_TRUE(Get(levelPacks.Get(pack.id)).levels.empty());
    EXPECT_TRUE(Await(kingdoms.Delete(kingdom.id)).failure) << "nobody could play";
}

TEST_F(ContentClientTest, PlayersLevelsFillAPack) {
    RemoveShippedPlayers();
    const Realm realm = Get(realms.Get("forest"));
    EXPECT_TRUE(Await(realms.GenerateLevelPack(realm)).failure) << "nobody has published one";
    const Level theirs = Publish();
    const LevelPack pack = Get(realms.GenerateLevelPack(realm));
    ASSERT_EQ(pack.levels.size(), 1u);
    EXPECT_NE(pack.levels[0].id, theirs.id);
    EXPECT_TRUE(pack.levels[0].isKingdom);
    EXPECT_EQ(Get(realms.Get("forest")).levelPacks.back().id, pack.id);

    Publish();
    const Level other = Get(levelPacks.ReplaceLevel(pack, pack.levels[0]));
    EXPECT_EQ(Get(levelPacks.Get(pack.id)).levels.at(0).id, other.id);
}

TEST_F(ContentClientTest, RecordsArePreparedAndPublished) {
    const size_t shipped = Get(rewards.List()).size();
    Reward reward = Get(rewards.Create());
    reward.itemClass = ItemClass::Gem;
    reward.uses = 5;
    Get(rewards.UpdateUpdatableProperties(reward));
    reward.name = "Five gems";
    Get(rewards.UpdateProperty(reward, "name"));
    EXPECT_TRUE(Get(rewards.Publish(reward)).IsPublished());
    EXPECT_FALSE(reward.IsPublished()) << "the answer is a new record";
    const Reward stored = Get(rewards.Get(reward.id));
    EXPECT_EQ(stored.name, "Five gems");
    EXPECT_EQ(stored.uses, 5);
    EXPECT_FALSE(Get(rewards.Unpublish(reward)).IsPublished());
    Get(rewards.Delete(reward.id));
    EXPECT_EQ(Get(rewards.List()).size(), shipped);
    EXPECT_EQ(Await(rewards.Get(reward.id)).failure->statusCode, 404);

    BuilderItem item = *LocalBuilderItemManager::GetBuilderItem("rabbit");
    item.name = "grey_rabbit";
    item.id = Get(builderItems.CreateNewBuilderItem(item));
    Refresh();
    EXPECT_EQ(LocalBuilderItemManager::GetBuilderItem("grey_rabbit"), nullptr);
    Get(referenceData.GetBuilderItemsTest(nullptr));
    EXPECT_EQ(LocalBuilderItemManager::GetBuilderItem("grey_rabbit")->id, item.id);
    Get(builderItems.PublishBuilderItems());
    Refresh();
    EXPECT_NE(LocalBuilderItemManager::GetBuilderItem("grey_rabbit"), nullptr);
    EXPECT_GT(Get(builderGroups.List()).size(), 0u);
}

TEST_F(ContentClientTest, TheNewestCatalogueIsTheStore) {
    const StoreCatalog catalog = Get(catalogs.CreateStoreCatalog(nullptr));
    EXPECT_EQ(catalog.version, 2);
    StoreProduct hint = Sold(ItemClass::Hint).at(0);
    Get(catalogs.AddStoreProduct(catalog, hint, nullptr));
    hint.price = -1;
    EXPECT_TRUE(Await(products.UpdateStoreProduct(hint, {}, nullptr)).failure);
    hint.price = 7;
    Get(products.UpdateStoreProduct(hint, {}, nullptr));
    EXPECT_EQ(Sold(ItemClass::Hint).size(), 2u);
    EXPECT_EQ(Get(catalogs.PublishCatalog(catalog, nullptr)).storeProducts.at(0).price, 7);
    ASSERT_EQ(Sold(ItemClass::Hint).size(), 1u);
    EXPECT_EQ(Sold(ItemClass::Hint)[0].price, 7);
    EXPECT_TRUE(Sold(ItemClass::Rabbit).empty());
    Get(catalogs.DeleteStoreCatalog(catalog, nullptr));
    EXPECT_EQ(Sold(ItemClass::Hint).size(), 2u);
}

} // namespace
} // namespace warren
