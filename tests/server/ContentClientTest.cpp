#include "KingdomFixture.h"

#include "backend/ContentManagers.h"
#include "backend/StoreManagers.h"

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

    // What stood in another container leaves no hole there.
    Get(levelPacks.Delete(pack.id));
    EXPECT_EQ(Get(realms.List()).size(), 5u);
    Get(realms.Delete(realm.id));
    EXPECT_EQ(Get(kingdoms.List()).at(0).realms.size(), 4u);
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

TEST_F(ContentClientTest, TheStoreSellsWhatIsPublished) {
    const auto sold = [this](const char* itemClass) {
        const GetStoreResponse store = Get(catalogs.GetStore({itemClass}, nullptr));
        const auto* found = store.storeProductsByItemClass.Find(itemClass);
        return found ? found->size() : 0;
    };
    EXPECT_EQ(sold(ItemClass::Hint), 2u);
    const size_t shipped = sold(ItemClass::Rabbit);

    const StoreCatalog catalog = Get(catalogs.CreateStoreCatalog(nullptr));
    StoreProduct rabbit;
    rabbit.itemClass = ItemClass::Rabbit;
    rabbit.displayName = "Pepper";
    rabbit.price = 300;
    rabbit.currencyType = CurrencyType::Gold;
    rabbit = Get(catalogs.CreateStoreProduct(catalog, rabbit, nullptr));
    EXPECT_EQ(Get(products.GetStoreProducts(ItemClass::Rabbit, catalog.id, nullptr)).size(), shipped + 1);
    Get(catalogs.AddStoreProduct(catalog, rabbit, nullptr));
    EXPECT_EQ(Get(products.GetStoreProducts(ItemClass::Rabbit, catalog.id, nullptr)).size(), shipped);
    EXPECT_EQ(sold(ItemClass::Rabbit), shipped);

    rabbit.price = 250;
    Get(products.UpdateStoreProduct(rabbit, {}, nullptr));
    EXPECT_EQ(Get(catalogs.PublishCatalog(catalog, nullptr)).storeProducts.at(0).price, 250);
    EXPECT_EQ(sold(ItemClass::Rabbit), 1u);
    EXPECT_EQ(sold(ItemClass::Hint), 0u) << "the catalogue doesn't have them";
    const auto reference = Get(referenceData.GetReferenceData(nullptr));
    EXPECT_TRUE(std::ranges::any_of(reference.itemById,
                                    [&rabbit](const auto& item) { return item.second.storeProduct == rabbit.id; }));

    Get(products.DeleteStoreProduct(rabbit, nullptr));
    EXPECT_TRUE(Get(catalogs.GetCatalog(catalog, nullptr)).storeProducts.empty());
    Get(catalogs.DeleteStoreCatalog(catalog, nullptr));
    EXPECT_EQ(sold(ItemClass::Hint), 2u);
}

} // namespace
} // namespace warren
