/*
 * Checks how an administrator's edits of realms, levels, rewards, builder items and store products
 * reach the players, through the remote managers and a local backend. An edit changes a stored
 * draft, and players see it after it has been published. The client in turn learns of published
 * data through Refresh, so the tests edit, publish, refresh and then look. Get throws if a request
 * is refused, which ends the test, while expected refusals are read from the failure of an awaited
 * result. One signed-in user is both administrator and player.
 */
#include "KingdomFixture.h"

#include "backend/ContentManagers.h"
#include "backend/StoreManagers.h"
#include "backend/items/RemoteItemManager.h"
#include "backend/kingdom/ZBPRemoteInventoryManager.h"
#include "core/DateTimeExtensions.h"
#include "engine/RecordJson.h"

#include <array>
#include <limits>

namespace warren {
namespace {

// Adds the managers for rewards, the toolbox and the store to the kingdom fixture, all on its
// server object.
struct ContentClientTest : KingdomTest {
    RemoteRewardManager& rewards = server.AddComponent<RemoteRewardManager>();
    RemoteBuilderGroupManager& builderGroups = server.AddComponent<RemoteBuilderGroupManager>();
    RemoteBuilderItemManager& builderItems = server.AddComponent<RemoteBuilderItemManager>();

    RemoteStoreCatalogManager& catalogs = server.AddComponent<RemoteStoreCatalogManager>();
    RemoteStoreProductManager& products = server.AddComponent<RemoteStoreProductManager>();

    // Signs up with the address that ClientTest lists as an administrator. Without that role, the
    // edits in these tests would be refused.
    ContentClientTest() {
        SignUp("ada@example.org");
        Get(users->Login("ada@example.org", "correct horse", nullptr));
    }

    RemoteItemManager& items = server.AddComponent<RemoteItemManager>();

    // The upgrades page and the shop use different calls, which must return the same products.
    std::vector<StoreProduct> Sold(const char* itemClass) {
        const GetStoreResponse store = Get(catalogs.GetStore({itemClass}, nullptr));
        // A class of items with nothing on sale can be missing from the map, which counts as an
        // empty list.
        const auto* found = store.storeProductsByItemClass.Find(itemClass);
        const std::vector<StoreProduct> sold = found ? *found : std::vector<StoreProduct>();
        const auto shop = Get(items.GetStoreProducts(itemClass, {CurrencyType::Gold, CurrencyType::Gems}, nullptr));
        // Compares ids and prices pairwise, so both calls must also agree on the order.
        EXPECT_TRUE(std::ranges::equal(sold, shop.storeProducts, {}, &StoreProduct::id, &StoreProduct::id));
        EXPECT_TRUE(std::ranges::equal(sold, shop.storeProducts, {}, &StoreProduct::price, &StoreProduct::price));
        return sold;
    }
    // Looks for the id only, not the price. It goes through Sold, so each use also compares the
    // two store calls again.
    bool IsSold(const StoreProduct& product) {
        const std::vector<StoreProduct> sold = Sold(product.itemClass.c_str());
        return std::ranges::find(sold, product.id, &StoreProduct::id) != sold.end();
    }

    // Fetches the published data into the client. The names in the context and the lookups of
    // LocalBuilderItemManager show the state of the latest fetch, so they need this after a
    // publication.
    void Refresh() { Get(referenceData.GetReferenceData(nullptr)); }
};

// Follows one realm through its life: created, published, renamed, withdrawn and deleted.
// Publication goes from the inside out, first the level pack, then the realm, then the kingdom.
TEST_F(ContentClientTest, NewRealmsAppearOncePublished) {
    Kingdom kingdom = Get(kingdoms.Get(context.kingdomIndex.id));
    ASSERT_EQ(kingdom.realms.size(), 4u);
    EXPECT_TRUE(kingdom.realms[0].IsPublished());

    Realm realm;
    realm.name = "Moon";
    // The returned record replaces the local one, because it has the id that the later calls need.
    realm = Get(kingdoms.CreateItem(kingdom, realm));
    LevelPack pack;
    pack.name = "Crater";
    pack = Get(realms.CreateItem(realm, pack));
    Level level = Template();
    level.name = "One small hop";
    level = Get(levelPacks.CreateItem(pack, level));

    // New levels get different names, so that they can be told apart.
    const std::array unnamed = {Get(levelPacks.CreateItem(pack, Template())),
                                Get(levelPacks.CreateItem(pack, Template()))};
    EXPECT_EQ(unnamed[0].name, "Level 1");
    EXPECT_EQ(unnamed[1].name, "Level 2");
    // Leaves "One small hop" as the only level of the pack, which the checks of levels.at(0) below
    // rely on.
    for (const Level& each : unnamed)
        Get(levelPacks.DeleteItem(pack, each));

    // Fetched again, because the local record doesn't know the new realm yet. The four realms from
    // before are now at 0, 1, 2 and 4, and Moon is at 3.
    kingdom = Get(kingdoms.Get(kingdom.id));
    ASSERT_EQ(kingdom.realms.size(), 5u);
    EXPECT_EQ(kingdom.realms[4].id, CommunityRealmId) << "new realms must come before the community realm";
    // Swaps the first two realms and swaps them back, so both orders are saved and the original
    // one remains for the rest of the test.
    std::swap(kingdom.realms[0], kingdom.realms[1]);
    Get(kingdoms.UpdateItemsOrder(kingdom));
    std::swap(kingdom.realms[0], kingdom.realms[1]);
    Get(kingdoms.UpdateItemsOrder(kingdom));
    // Drops the community realm from the local record only. Since the request is refused, the
    // server still has all five.
    kingdom.realms.pop_back();
    EXPECT_TRUE(Await(kingdoms.UpdateItemsOrder(kingdom)).failure) << "an order that lacks a realm must be refused";
    Refresh();
    EXPECT_EQ(context.GetNameForRealmId(realm.id), "Coming Soon!");

    Get(levelPacks.Publish(pack));
    EXPECT_FALSE(Get(levelPacks.Get(pack.id)).levels.at(0).IsPublished())
        << "a level that nobody has won must not be published";
    // Realm and kingdom are published although the only new level isn't, so the new realm exists
    // for players but has nothing to play.
    Get(realms.Publish(Get(realms.Get(realm.id))));
    Get(kingdoms.Publish(Get(kingdoms.Get(kingdom.id))));
    Refresh();
    EXPECT_EQ(context.GetRealmIdAfter("snow"), CommunityRealmId) << "a realm without published levels must be skipped";
    // Differs from the content that is saved successfully below in its theme only, so the refusal
    // can have no other cause.
    Level odd = Finished(level);
    odd.theme = static_cast<Theme>(77);
    EXPECT_TRUE(Await(levels.UpdateLevelContent(odd, nullptr)).failure) << "an unknown theme must be refused";
    Get(levels.UpdateLevelContent(Finished(level), nullptr));
    // The first publication left the level out, so the pack needs another one now that the level
    // can be published. The realm and the kingdom follow for the same reason.
    Get(levelPacks.Publish(pack));
    EXPECT_TRUE(Get(levelPacks.Get(pack.id)).levels.at(0).IsPublished());
    Get(realms.Publish(Get(realms.Get(realm.id))));
    EXPECT_TRUE(Get(kingdoms.Publish(Get(kingdoms.Get(kingdom.id)))).IsPublished());
    // Only fetches the progress, like a game that has been running all the time.
    Get(kingdoms.GetKingdomProgress(nullptr));
    // Moon follows three other realms, so its number is 4. A no-break space separates the number
    // from the name.
    EXPECT_EQ(context.GetDisplayNameForRealmId(realm.id, true), "4.\u00a0Moon");
    EXPECT_EQ(context.GetNameForLevelId(level.id), "One small hop");
    EXPECT_EQ(Get(levels.PlayKingdomLevel(level.id, nullptr)).level.id, level.id);
    // The lobby is generated or completed for the player, so its definition is searched for the
    // ids that gates refer to.
    const Level lobby = Get(realms.PlayLobby(realm.id, nullptr)).level;
    EXPECT_TRUE(lobby.isLobby);
    EXPECT_NE(lobby.jsonDefinition.find("level_pack." + pack.id), std::string::npos)
        << "the lobby must have a gate for the level pack";
    EXPECT_EQ(lobby.jsonDefinition.find("forest_pack"), std::string::npos)
        << "gates must not lead to packs of another realm";
    // These lists tell the editor what players have: what they can play, which packs have a gate
    // in a lobby, and what differs from the published version.
    PlayersKingdom players = Get(kingdoms.Get(kingdom.id)).players;
    const auto has = [](const std::vector<std::string>& ids, const std::string& id) {
        return std::ranges::find(ids, id) != ids.end();
    };
    EXPECT_TRUE(has(players.played, realm.id) && has(players.played, pack.id) && has(players.played, level.id));
    EXPECT_TRUE(has(players.gated, pack.id) && !has(players.gated, realm.id));
    // Nothing has been edited since the publication, so draft and published version agree.
    EXPECT_TRUE(players.changed.empty());
    EXPECT_EQ(Get(levels.BuildLevel(lobby.id, nullptr)).jsonDefinition, lobby.jsonDefinition);
    // The lobby was played above, but that must not be recorded as a session.
    EXPECT_TRUE(Get(sessions.GetSessions(lobby.id, nullptr)).sessions.empty());

    realm = Get(realms.Get(realm.id));
    realm.name = "Full Moon";
    Get(realms.UpdateProperty(realm, "name"));
    Refresh();
    // Players still see the published name, while the list of changes and the level for editing
    // already follow the draft.
    EXPECT_EQ(context.GetNameForRealmId(realm.id), "Moon");
    EXPECT_TRUE(has(Get(kingdoms.Get(kingdom.id)).players.changed, realm.id));
    EXPECT_EQ(Get(levels.BuildLevel(lobby.id, nullptr)).name, "Full Moon");
    EXPECT_FALSE(Get(realms.Unpublish(realm)).IsPublished());
    Refresh();
    EXPECT_EQ(context.GetNameForRealmId(realm.id), "Coming Soon!");
    // Publishing the realm alone is enough to bring it back with its new name, since the kingdom
    // still contains it.
    Get(realms.Publish(realm));
    Refresh();
    EXPECT_EQ(context.GetNameForRealmId(realm.id), "Full Moon");

    Get(kingdoms.DeleteItem(kingdom, realm));
    EXPECT_FALSE(Await(realms.PlayLobby(realm.id, nullptr)).failure)
        << "players must keep the realm until the kingdom is published";
    Get(kingdoms.Publish(kingdom));
    EXPECT_TRUE(Await(realms.PlayLobby(realm.id, nullptr)).failure) << "publishing must remove the deleted realm";
    // DeleteItem took the realm out of the kingdom but left its record, so the pack can still be
    // moved from there into another realm.
    Get(realms.MoveItem(realm, kingdom.realms[0], pack));
    EXPECT_TRUE(Get(realms.Get(realm.id)).levelPacks.empty());
    EXPECT_EQ(Get(realms.Get(kingdom.realms[0].id)).levelPacks.back().id, pack.id);
    Get(levelPacks.DeleteItem(pack, level));
    EXPECT_TRUE(Get(levelPacks.Get(pack.id)).levels.empty());
    EXPECT_TRUE(Await(kingdoms.Delete(kingdom.id)).failure) << "the only kingdom must not be deleted";
    EXPECT_TRUE(Await(kingdoms.DeleteItem(kingdom, Get(realms.Get(CommunityRealmId)))).failure);

    // Deleting a level pack or realm also removes it from the list that contains it.
    Get(levelPacks.Delete(pack.id));
    // The list of realms counts the four of the kingdom and Moon, which belongs to no kingdom any
    // more.
    EXPECT_EQ(Get(realms.List()).size(), 5u);
    Get(realms.Delete(realm.id));
    kingdom = Get(kingdoms.List()).at(0);
    EXPECT_EQ(kingdom.realms.size(), 4u);
    // The check itself unpublishes the realm if it can. Of the four realms, the first two are
    // withdrawn, the third is then the last ordinary one and refused, and so is the community
    // realm, which makes 2.
    const auto isRefused = [this](const Realm& each) { return Await(realms.Unpublish(each)).failure.has_value(); };
    EXPECT_EQ(std::ranges::count_if(kingdom.realms, isRefused), 2)
        << "the last realm and the community realm must stay published";
}

TEST_F(ContentClientTest, APresentInAKingdomLevelCanBeTakenOnce) {
    auto& inventory = server.AddComponent<ZBPRemoteInventoryManager>();
    LevelPack pack = Get(levelPacks.Get("forest_pack_1"));
    Level level = Finished(Get(levelPacks.CreateItem(pack, Template())));
    constexpr std::string_view Tree = "\"tree\"";
    // Replaces the first tree with a present. If the template had no tree, find would return npos
    // and replace would throw, so the test can't go on without a present.
    level.jsonDefinition.replace(level.jsonDefinition.find(Tree), Tree.size(), "\"reward\"");
    Get(levels.UpdateLevelContent(level, nullptr));
    Get(levelPacks.Publish(pack));
    Refresh();
    const auto hasPresent = [](const PlayLevelResponse& play) {
        return play.level.jsonDefinition.find("\"reward\"") != std::string::npos;
    };
    // Opens the backend's own database, to set up published states directly instead of through
    // requests.
    Database data(folder.Path() / "backend.sqlite");
    data.Transaction([&] { data.Run("UPDATE content SET published = NULL WHERE kind = 'reward'"); });
    EXPECT_FALSE(hasPresent(Get(levels.PlayKingdomLevel(level.id, nullptr))))
        << "without published rewards, there must be no present";
    // The published rewards are still missing at this point, so the present that appears below
    // comes from this rabbit alone.
    data.Transaction([&] { // leaves only one rabbit that can be in the present
        data.Run("UPDATE content SET published = json_set(published, '$.pools', json('[4]')) "
                 "WHERE id = 'rabbit_merlin' AND kind = 'item'");
    });

    const PlayLevelResponse play = Get(levels.PlayKingdomLevel(level.id, nullptr));
    EXPECT_TRUE(hasPresent(play));
    // A copy of the player's progress in this level. Its id is what a claim refers to, and it is
    // changed below to make the level count as won.
    UserLevelData record = *play.userLevelData;
    const auto claim = [&] { return Await(inventory.GenerateAndClaimLevelDropReward(record.id, nullptr)); };
    EXPECT_TRUE(claim().failure) << "the level isn't won yet";
    record.wonAt = "2026-01-01T00:00:00Z";
    // Names wonAt as the member to store, so the rest of the progress isn't part of this update.
    Get(levelData.UpdateUserLevelData(record, User::Current().id, {"wonAt"}, nullptr));
    const auto first = claim();
    ASSERT_TRUE(first.success);
    ASSERT_EQ(first.success->responseObject.rewards.size(), 1u);
    EXPECT_EQ(first.success->responseObject.rewards[0].itemInfo->skinName, "merlin");
    const auto again = claim(); // claims again, as after a lost response
    ASSERT_TRUE(again.success);
    // The repeated claim must return the reward of the first one, not draw a new one and not fail,
    // so that a client can ask again if it never received the response.
    EXPECT_EQ(ToJson(again.success->responseObject), ToJson(first.success->responseObject));
    // For a player who has taken the present, the level no longer contains it.
    EXPECT_FALSE(hasPresent(Get(levels.PlayKingdomLevel(level.id, nullptr))));
}

// Two administrators edit the same content at the same time.
TEST_F(ContentClientTest, ConflictingEditsAreRefusedAndReturnTheStoredVersion) {
    // Plays both administrators. Both know the version "opened"; the first save succeeds, and the
    // second is refused and gets the stored version in return. Saving on top of that version then
    // works. The function ends with "mine" stored, which the calls below can build on. The
    // function "save" returns the failure, so an empty result means success.
    const auto expectBoth = [](const auto& opened, const auto& theirs, const auto& mine, const auto& save) {
        using Content = std::decay_t<decltype(opened)>;
        // Must be computed before the first save. Some callers pass a reference to a member, such
        // as kingdom.name, that their save function overwrites.
        const ContentHashes known = {ContentHash(opened)};
        EXPECT_FALSE(save(theirs, known)) << ToJson(opened);
        const std::optional<RequestFailureInfo> refusal = save(mine, known);
        ASSERT_TRUE(refusal) << ToJson(opened);
        EXPECT_EQ(refusal->error->message, "Somebody else has changed this since you opened it.");
        const auto stored = FromJson<Content>(refusal->info.Find("stored")->text);
        ASSERT_TRUE(stored);
        EXPECT_EQ(ContentHash(*stored), ContentHash(theirs));
        // The known hash is outdated by now, but the stored version already equals this edit, so
        // there is nothing to lose and no conflict.
        EXPECT_FALSE(save(theirs, known)) << "a retry of a saved edit must succeed";
        EXPECT_FALSE(save(mine, {ContentHash(*stored)})) << "an edit of the stored version must be saved";
    };
    // Takes the record by value and returns the edited copy, so that each variant starts from the
    // same unchanged original.
    const auto change = [](auto record, const auto& edit) {
        edit(record);
        return record;
    };

    const Reward reward = Get(rewards.Create());
    const auto weighs = [&](int32_t weight) { return change(reward, [&](Reward& it) { it.dropWeight = weight; }); };
    expectBoth(reward, weighs(3), weighs(4), [&](const Reward& changed, const ContentHashes& replaced) {
        return Await(rewards.UpdateUpdatableProperties(changed, replaced)).failure;
    });
    // Starts with weight 4, because the call above has left that version in the store. Here the
    // conflict is found while publishing rather than while saving.
    expectBoth(weighs(4), weighs(5), weighs(6), [&](const Reward& changed, const ContentHashes& replaced) {
        return Await(rewards.Publish(changed, replaced)).failure;
    });

    const BuilderGroup group = Get(builderGroups.List()).at(0);
    const auto without = [&](size_t item) {
        return change(group, [&](BuilderGroup& it) {
            it.builderItems.erase(it.builderItems.begin() + static_cast<std::ptrdiff_t>(item));
        });
    };
    // No hashes are passed here, so these refusals are about the missing item and not about a
    // conflict.
    for (const size_t needed : {0, 1, 2, 3}) // ground, rabbit, exit and gold must stay in the group
        EXPECT_TRUE(Await(builderGroups.UpdateUpdatableProperties(without(needed))).failure) << needed;
    // Each variant leaves out one item of the original group, so the second one contains item 4
    // again.
    expectBoth(group, without(4), without(5), [&](const BuilderGroup& changed, const ContentHashes& replaced) {
        return Await(builderGroups.UpdateUpdatableProperties(changed, replaced)).failure;
    });

    const BuilderItem item = Get(builderItems.GetBuilderItems()).at(0);
    const auto called = [&](const char* name) { return change(item, [&](BuilderItem& it) { it.displayName = name; }); };
    expectBoth(item, called("A"), called("B"), [&](const BuilderItem& changed, const ContentHashes& replaced) {
        return Await(builderItems.UpdateBuilderItem(changed, replaced)).failure;
    });

    const StoreCatalog catalog = Get(catalogs.GetStoreCatalogs(nullptr)).at(0);
    const auto from = [&](const char* version) {
        return change(catalog, [&](StoreCatalog& it) { it.minAppVersionByAppId["zb-race"] = version; });
    };
    expectBoth(catalog, from("2"), from("3"), [&](const StoreCatalog& changed, const ContentHashes& replaced) {
        return Await(catalogs.UpdateStoreCatalog(changed, nullptr, {}, replaced)).failure;
    });

    // The administrator changes the rabbit, but not its price.
    StoreProduct clover;
    clover.id = "rabbit_clover";
    // Product and item form one record for the comparison, so a change of the item alone also
    // counts as a conflict.
    const UpdateStoreProductRequest sold{Get(products.GetStoreProduct(clover, nullptr)),
                                         Get(items.GetItem(clover.id, nullptr))};
    const auto limitedTo = [&](int32_t supply) {
        return change(sold, [&](UpdateStoreProductRequest& it) { it.item->initialSupply = supply; });
    };
    expectBoth(sold, limitedTo(8), limitedTo(9),
               [&](const UpdateStoreProductRequest& changed, const ContentHashes& replaced) {
                   return Await(products.UpdateStoreProduct(changed.storeProduct, changed.item, nullptr, {}, replaced))
                       .failure;
               });

    Kingdom kingdom = Get(kingdoms.Get(KingdomId));
    // Only the name is compared here, not the whole kingdom, so edits of other properties don't
    // conflict with a new name.
    expectBoth(kingdom.name, std::string("A"), std::string("B"),
               [&](const std::string& name, const ContentHashes& replaced) {
                   kingdom.name = name;
                   return Await(kingdoms.UpdateProperty(kingdom, "name", replaced)).failure;
               });
    Level level = Get(levels.GetLevel("forest_1", nullptr));
    expectBoth(level.name, std::string("A"), std::string("B"),
               [&](const std::string& name, const ContentHashes& replaced) {
                   level.name = name;
                   return Await(levels.UpdateLevelName(level, nullptr, {}, replaced)).failure;
               });
    // The swaps leave the community realm at the end, where it has to be, so the order itself is
    // acceptable in both variants.
    const auto idsWithSwapped = [&](size_t a, size_t b) {
        return change(kingdoms.ItemIds(kingdom), [&](std::vector<std::string>& ids) { std::swap(ids[a], ids[b]); });
    };
    expectBoth(kingdoms.ItemIds(kingdom), idsWithSwapped(0, 1), idsWithSwapped(1, 2),
               [&](const std::vector<std::string>& ids, const ContentHashes& replaced) {
                   // The request takes a kingdom instead of a list of ids, so its realms are
                   // brought into the wanted order first. Each realm is sorted by the position of
                   // its id: for the ids b, a, c, realm b gets position 0 and a gets 1.
                   std::ranges::sort(kingdom.realms, {},
                                     [&](const Realm& realm) { return std::ranges::find(ids, realm.id); });
                   return Await(kingdoms.UpdateItemsOrder(kingdom, replaced)).failure;
               });
}

// An administrator's mistake must not keep players from playing.
TEST_F(ContentClientTest, AnInvalidKingdomCantBePublished) {
    // Replaces one thing in the forest lobby, tries to publish the realm and returns the reason
    // for the refusal, or an empty string if there was none. Afterwards it restores and publishes
    // the old lobby, so that the next call starts from a valid one.
    const auto publishLobbyWith = [&](std::string_view thing, std::string_view instead) {
        Realm realm = Get(realms.Get("forest"));
        Level lobby = Get(levels.GetLevel(realm.level, nullptr));
        const std::string before = lobby.jsonDefinition;
        // Includes the key and the quotes, so that only a complete name matches. Only the first
        // match is replaced, so the check for a missing rabbit relies on the lobby having just
        // one.
        const std::string name = "\"name\":\"" + std::string(thing) + "\"";
        lobby.jsonDefinition.replace(before.find(name), name.size(), "\"name\":\"" + std::string(instead) + "\"");
        // Saving the faulty lobby must succeed, since a draft may be unfinished. The check takes
        // place when the realm is published.
        Get(levels.UpdateLevelContent(lobby, nullptr));
        const auto refusal = Await(realms.Publish(realm)).failure;
        lobby.jsonDefinition = before;
        Get(levels.UpdateLevelContent(lobby, nullptr));
        Get(realms.Publish(realm));
        return refusal ? refusal->error->message : std::string();
    };
    EXPECT_EQ(publishLobbyWith("rabbit", "tree"),
              "The lobby has no rabbit: players would arrive as nobody. Place one there.");
    EXPECT_EQ(publishLobbyWith("tree", "portal_ground"),
              "The lobby has the portal that ends a level: whoever stepped on it would be trapped. Take it out.");

    Kingdom kingdom = Get(kingdoms.Get(KingdomId));
    // Moves the last realm to the front: a, b, c, community becomes community, a, b, c. The server
    // accepts this order but puts the community realm back at the end.
    std::ranges::rotate(kingdom.realms, kingdom.realms.end() - 1);
    ASSERT_EQ(kingdom.realms.front().id, CommunityRealmId);
    Get(kingdoms.UpdateItemsOrder(kingdom));
    EXPECT_EQ(Get(kingdoms.Get(KingdomId)).realms.back().id, CommunityRealmId)
        << "the community realm must stay the last one";
    EXPECT_TRUE(Await(realms.Unpublish(kingdom.realms.front())).failure);
    EXPECT_TRUE(Await(realms.Delete(CommunityRealmId)).failure);

    const std::string level = Get(levelPacks.Get("snow_pack_1")).levels.at(0).id;
    // Shows that the level can be played at first, so the 404 below must come from withdrawing its
    // realm.
    Get(levels.PlayKingdomLevel(level, nullptr));
    Get(realms.Unpublish(Get(realms.Get("snow"))));
    EXPECT_EQ(Await(levels.PlayKingdomLevel(level, nullptr)).failure->statusCode, 404);
}

TEST_F(ContentClientTest, ALevelPackCanBeGeneratedFromPlayersLevels) {
    // The shipped players have published levels of their own, which could otherwise be chosen for
    // the pack.
    RemoveShippedPlayers();
    const Realm realm = Get(realms.Get("forest"));
    EXPECT_TRUE(Await(realms.GenerateLevelPack(realm)).failure) << "no player has published a level yet";
    const Level theirs = Publish();
    const LevelPack pack = Get(realms.GenerateLevelPack(realm));
    ASSERT_EQ(pack.levels.size(), 1u);
    // The pack gets a copy that belongs to the kingdom, so the player's own level keeps its id and
    // stays independent.
    EXPECT_NE(pack.levels[0].id, theirs.id);
    EXPECT_TRUE(pack.levels[0].isKingdom);
    EXPECT_EQ(Get(realms.Get("forest")).levelPacks.back().id, pack.id);

    // Gives ReplaceLevel a second level to choose from. The replacement must take the same place
    // in the pack.
    Publish();
    const Level other = Get(levelPacks.ReplaceLevel(pack, pack.levels[0]));
    EXPECT_EQ(Get(levelPacks.Get(pack.id)).levels.at(0).id, other.id);
}

TEST_F(ContentClientTest, RewardsArePreparedAndPublished) {
    const size_t shipped = Get(rewards.List()).size();
    Reward reward = Get(rewards.Create());
    reward.itemClass = ItemClass::Gem;
    reward.uses = 5;
    reward.dropWeight = 100;
    Get(rewards.UpdateUpdatableProperties(reward));
    reward.name = "Five gems";
    Get(rewards.UpdateProperty(reward, "name"));
    EXPECT_TRUE(Get(rewards.Publish(reward)).IsPublished());
    EXPECT_FALSE(reward.IsPublished()) << "only the returned record is published";
    const Reward stored = Get(rewards.Get(reward.id));
    EXPECT_TRUE(stored.IsPublished());
    EXPECT_EQ(stored.name, "Five gems");
    EXPECT_EQ(stored.uses, 5);
    // The weight is 100, and the other rewards add up to 100 as well, so the rate is 100 of 200,
    // or 50 percent.
    EXPECT_EQ(stored.dropRate, 50) << "all other rewards together have the same weight";

    reward.uses = -5;
    EXPECT_TRUE(Await(rewards.UpdateUpdatableProperties(reward)).failure);
    // A valid edit after the refused one. It stays a draft until RepublishAll publishes it along
    // with the other rewards.
    reward.uses = 6;
    Get(rewards.UpdateUpdatableProperties(reward));
    Get(rewards.RepublishAll());
    EXPECT_FALSE(Get(rewards.Unpublish(stored)).IsPublished());
    // A reward that isn't published can't be drawn, so its rate is 0 whatever its weight.
    EXPECT_EQ(Get(rewards.Get(reward.id)).dropRate, 0);
    Get(rewards.Delete(reward.id));
    EXPECT_EQ(Get(rewards.List()).size(), shipped);
    EXPECT_EQ(Await(rewards.Get(reward.id)).failure->statusCode, 404);
}

TEST_F(ContentClientTest, TheToolboxIsPublishedAsAWhole) {
    using LocalBuilderItemManager::GetBuilderGroup, LocalBuilderItemManager::GetBuilderItem;
    // Starts from a copy of a shipped item, so that only the members set below differ. The server
    // assigns the new id, which later updates need.
    BuilderItem box = *GetBuilderItem("crate_wood");
    box.name = "crate_gold";
    box.minAppVersion = "1.0.0";
    box.unlockPrice = Price{50, CurrencyType::Gold};
    box.id = Get(builderItems.CreateNewBuilderItem(box));
    EXPECT_TRUE(Await(builderItems.CreateNewBuilderItem(box)).failure) << "names of builder items must be unique";
    BuilderGroup group;
    group.name = "_new_group";
    group = Get(builderGroups.Create(group));
    group.name = "main";
    EXPECT_TRUE(Await(builderGroups.UpdateUpdatableProperties(group)).failure)
        << "another group must not take the name of the main group";
    group.name = "boxes";
    // The group refers to its items by id, while GetBuilderItemNames below returns their names.
    group.builderItems = {"crate_wood", box.id};
    Get(builderGroups.UpdateUpdatableProperties(group));

    // Neither the item nor the group has been published, so an ordinary fetch must not reveal
    // them.
    Refresh();
    EXPECT_FALSE(GetBuilderItem("crate_gold"));
    EXPECT_FALSE(GetBuilderGroup("boxes"));
    // Fetches the drafts instead of the published toolbox, so that an administrator can try them
    // out before publishing.
    Get(referenceData.GetBuilderItemsTest(nullptr));
    EXPECT_EQ(GetBuilderGroup("boxes")->GetBuilderItemNames(), (std::vector<std::string>{"crate_wood", "crate_gold"}));
    Get(builderItems.PublishBuilderItems());
    Refresh();
    // Publishing an item with a price has created a product for it. The id is kept, because the
    // price is looked up in the store from here on.
    const std::string product = GetBuilderItem("crate_gold")->storeProduct;
    EXPECT_TRUE(GetBuilderGroup("boxes"));

    // Members that the client leaves out are cleared.
    box.minAppVersion.clear();
    // None and a missing value mean the same, and the server returns it as a missing value.
    box.materialType = MaterialType::None;
    box.unlockPrice->amount = 70;
    Get(builderItems.UpdateBuilderItem(box));
    EXPECT_EQ(Get(builderItems.GetBuilderItem(box)).minAppVersion, "");
    EXPECT_FALSE(Get(builderItems.GetBuilderItem(box)).materialType);
    // Returns the price that players see, or 0 if the item isn't on sale. The new price of 70 is a
    // draft at first, so this gives 50 until the next publication.
    const auto price = [&] {
        const std::vector<StoreProduct> sold = Sold(ItemClass::BuilderItem);
        const auto found = std::ranges::find(sold, product, &StoreProduct::id);
        return found == sold.end() ? 0 : found->price;
    };
    EXPECT_EQ(price(), 50);
    Get(builderItems.PublishBuilderItems());
    EXPECT_EQ(price(), 70);

    // Limits the crate to newer games. Older games must still know it, because players may meet it in levels.
    box.minAppVersion = "1000.0.0";
    Get(builderItems.UpdateBuilderItem(box));
    Get(builderItems.PublishBuilderItems());
    Refresh();
    EXPECT_TRUE(GetBuilderItem("crate_gold"));
    EXPECT_EQ(GetBuilderGroup("boxes")->GetBuilderItemNames(), std::vector<std::string>{"crate_wood"});
    EXPECT_EQ(price(), 0);
    // Puts the crate back on sale for 70, which the checks around its deletion below expect.
    box.minAppVersion.clear();
    Get(builderItems.UpdateBuilderItem(box));
    Get(builderItems.PublishBuilderItems());

    Level level = Template();
    level = Get(levels.CreateLevel(level, nullptr));
    // Kept to take the crate out of the level again. As long as the level uses it, the item can't
    // be deleted.
    const std::string without = level.jsonDefinition;
    // The 8 characters are the six of the word and its two quotes.
    level.jsonDefinition.replace(level.jsonDefinition.find("\"rabbit\""), 8, "\"crate_gold\"");
    Get(levels.UpdateLevelContent(level, nullptr));
    EXPECT_TRUE(Await(builderItems.DeleteBuilderItem(box)).failure) << "a level still uses this item";
    EXPECT_TRUE(Await(builderItems.DeleteBuilderItem(*GetBuilderItem("bramblewick"))).failure)
        << "the game needs this item to show hints";
    BuilderItem coin = *GetBuilderItem("gold");
    coin.unlockPrice = Price{50, CurrencyType::Gold};
    EXPECT_TRUE(Await(builderItems.UpdateBuilderItem(coin)).failure)
        << "every published level needs gold, so it must stay free";
    // Each attempt first undoes the previous change, so that every refusal has a single cause. The
    // same goes for the main group below.
    coin.unlockPrice.reset();
    coin.minAppVersion = "1000.0.0";
    EXPECT_TRUE(Await(builderItems.UpdateBuilderItem(coin)).failure);
    coin.minAppVersion.clear();
    coin.name = "penny";
    EXPECT_TRUE(Await(builderItems.UpdateBuilderItem(coin)).failure) << "levels refer to the item by its name";
    BuilderGroup main = *GetBuilderGroup("main");
    EXPECT_TRUE(Await(builderGroups.Delete(main.id)).failure);
    main.isSpecial = false;
    EXPECT_TRUE(Await(builderGroups.UpdateUpdatableProperties(main)).failure) << "the main group must stay special";
    main.isSpecial = true;
    main.name = "many";
    EXPECT_TRUE(Await(builderGroups.UpdateUpdatableProperties(main)).failure)
        << "the level editor finds the main group by its name";
    level.jsonDefinition = without;
    Get(levels.UpdateLevelContent(level, nullptr));

    // Accepted now, since the level has its old content back and no longer refers to the crate.
    Get(builderItems.DeleteBuilderItem(box));
    EXPECT_EQ(price(), 70) << "a deleted item must stay on sale until the next publication";
    Get(builderItems.PublishBuilderItems());
    EXPECT_EQ(price(), 0);
    Refresh();
    EXPECT_EQ(GetBuilderGroup("boxes")->GetBuilderItemNames(), std::vector<std::string>{"crate_wood"})
        << "a deleted item must disappear from its group";
    Get(builderGroups.Delete(group.id));
    Get(builderItems.PublishBuilderItems());
    Refresh();
    EXPECT_FALSE(GetBuilderItem("crate_gold"));
    EXPECT_FALSE(GetBuilderGroup("boxes"));
}

TEST_F(ContentClientTest, ANewRabbitIsSoldOnceItsCatalogueIsPublished) {
    StoreCatalog catalog = Get(catalogs.GetStoreCatalogs(nullptr)).at(0);
    StoreProduct pepper;
    pepper.itemClass = ItemClass::Rabbit;
    pepper.quantity = 1000;
    EXPECT_TRUE(Await(catalogs.CreateStoreProduct(catalog, pepper, nullptr)).failure)
        << "rabbits must not be sold in quantities";
    // The same product without a quantity is accepted below, so the quantity was the cause of the
    // refusal.
    pepper.quantity.reset();
    pepper.displayName = "Pepper";
    pepper.price = 300;
    pepper.currencyType = CurrencyType::Gold;
    pepper = Get(catalogs.CreateStoreProduct(catalog, pepper, nullptr));
    EXPECT_EQ(Get(products.GetStoreProducts(ItemClass::Rabbit, catalog.id, nullptr)).size(), 2u)
        << "the catalogue lacks the new rabbit and the default one";

    // Saves the product with its item, and then the item alone, like the product editor.
    const auto save = [&](const std::optional<DateRange>& season) {
        // Fetches the item anew each time, so that the edit starts from its stored version. The
        // result is the record that the server returns for the second save.
        Item item = Get(items.GetItem(pepper.id, nullptr));
        item.skinName = "pepper";
        item.availability = season;
        Get(products.UpdateStoreProduct(pepper, item, nullptr));
        return Get(items.UpdateItem(item, nullptr));
    };
    const auto today =
        std::chrono::year_month_day(std::chrono::floor<std::chrono::days>(std::chrono::system_clock::now()));
    // Three months ahead is never the current month, and the addition wraps at the end of the
    // year: November gives February. The days 1 and 2 exist in every month.
    const auto otherMonth = static_cast<int32_t>(static_cast<unsigned>((today.month() + std::chrono::months(3))));
    EXPECT_TRUE(save(DateRange{{otherMonth, 1}, {otherMonth, 1}}).IsScheduledForLater())
        << "a season can be a single day";
    EXPECT_TRUE(save(DateRange{{otherMonth, 1}, {otherMonth, 2}}).IsScheduledForLater());

    // Adding the product changes the draft of the catalogue only, so it isn't on sale yet.
    Get(catalogs.AddStoreProduct(catalog, pepper, nullptr));
    EXPECT_FALSE(IsSold(pepper));
    Get(catalogs.PublishCatalog(catalog, nullptr));
    EXPECT_FALSE(IsSold(pepper)) << "the rabbit must not be sold out of season";
    // An empty season means that the rabbit is available all year. The item says so at once, but
    // the store still uses the published season.
    EXPECT_TRUE(save({}).isAvailable);
    EXPECT_FALSE(IsSold(pepper)) << "a changed season must not apply before it is published";
    Get(catalogs.PublishCatalog(catalog, nullptr));
    EXPECT_TRUE(IsSold(pepper));
    EXPECT_EQ(Sold(ItemClass::Hint).size(), 2u) << "other products must stay on sale";

    // Goes through sys_days, because adding a day has to carry into the next month or year.
    const std::chrono::year_month_day tomorrow = std::chrono::sys_days(today) + std::chrono::days(1);
    const auto dateOf = [](const std::chrono::year_month_day& day) {
        return MonthDay{static_cast<int32_t>(static_cast<unsigned>(day.month())),
                        static_cast<int32_t>(static_cast<unsigned>(day.day()))};
    };
    // The new rabbit was added to the catalogue last, so it is the last one in the list. Without a
    // season, its end is empty.
    const auto end = [&] { return Sold(ItemClass::Rabbit).back().expiresAt; };
    EXPECT_EQ(end(), "");
    save(DateRange{dateOf(today), dateOf(tomorrow)});
    Get(catalogs.PublishCatalog(catalog, nullptr));
    // The last day of a season still counts, so the offer ends when the following day begins. A
    // season from 30 to 31 January ends at the start of 1 February, two days after its first day.
    EXPECT_EQ(end(), DateTimeExtensions::ToISO8601String(std::chrono::sys_days(today) + std::chrono::days(2)));

    Get(products.DeleteStoreProduct(pepper, nullptr));
    // Deleting a product takes effect without a publication, unlike removing it from a catalogue.
    // Its item is deleted along with it.
    EXPECT_FALSE(IsSold(pepper));
    EXPECT_EQ(Await(items.GetItem(pepper.id, nullptr)).failure->statusCode, 404);
}

TEST_F(ContentClientTest, AFreeProductCanBeTakenOnce) {
    const StoreCatalog catalog = Get(catalogs.GetStoreCatalogs(nullptr)).at(0);
    StoreProduct pepper;
    pepper.itemClass = ItemClass::Rabbit;
    // Set explicitly, because RedeemProduct identifies a product by this member and not by its id.
    // The price is left unset, which makes the product free.
    pepper.productId = "zb2.rabbit.pepper";
    pepper = Get(catalogs.CreateStoreProduct(catalog, pepper, nullptr));
    Get(catalogs.AddStoreProduct(catalog, pepper, nullptr));
    // The catalogue keeps track of products whose changes players can't see yet. Publishing
    // empties that list.
    EXPECT_TRUE(Get(catalogs.GetCatalog(catalog, nullptr)).HasUnpublished(pepper.id));
    EXPECT_TRUE(Get(catalogs.PublishCatalog(catalog, nullptr)).unpublished.empty());
    EXPECT_TRUE(IsSold(pepper)) << "a free product must be listed for every currency";
    auto& inventory = server.AddComponent<ZBPRemoteInventoryManager>();
    Get(inventory.RedeemProduct({pepper.productId, {}}, nullptr));
    EXPECT_TRUE(Await(inventory.RedeemProduct({pepper.productId, {}}, nullptr))
                    .failure->Is(RequestError::Code::AlreadyPurchased));

    Item item = Get(items.GetItem(pepper.id, nullptr));
    // An ordinary rabbit stays available after a player has taken one. Only the change of rarity
    // below limits it to a single copy.
    EXPECT_TRUE(item.isAvailable);
    item.rarity = Rarity::NFT;
    EXPECT_FALSE(Get(items.UpdateItem(item, nullptr)).isAvailable) << "the only copy of a unique rabbit is taken";
}

TEST_F(ContentClientTest, TheStoreSellsTheNewestCatalogue) {
    // The shipped catalogue has version 1. A new one gets the next version, but doesn't affect the
    // store before it is published.
    StoreCatalog catalog = Get(catalogs.CreateStoreCatalog(nullptr));
    EXPECT_EQ(catalog.version, 2);
    catalog.minAppVersionByAppId["warren"] = "1.0.0";
    Get(catalogs.UpdateStoreCatalog(catalog, nullptr));
    StoreProduct hint = Sold(ItemClass::Hint).at(0);
    Get(catalogs.AddStoreProduct(catalog, hint, nullptr));
    hint.price = -1;
    EXPECT_TRUE(Await(products.UpdateStoreProduct(hint, {}, nullptr)).failure);
    hint.price = 7;
    Get(products.UpdateStoreProduct(hint, {}, nullptr));
    // The store still uses the shipped catalogue with its two hints, so the new catalogue and the
    // new price are drafts.
    EXPECT_EQ(Sold(ItemClass::Hint).size(), 2u);
    EXPECT_EQ(Get(catalogs.PublishCatalog(catalog, nullptr)).storeProducts.at(0).price, 7);
    // The published catalogue replaces the older one as a whole instead of adding to it. It
    // contains one hint and no rabbits, so nothing else is on sale.
    ASSERT_EQ(Sold(ItemClass::Hint).size(), 1u);
    EXPECT_EQ(Sold(ItemClass::Hint)[0].price, 7);
    EXPECT_TRUE(Sold(ItemClass::Rabbit).empty());
    EXPECT_TRUE(Get(items.NotifyNewItems()));

    Get(catalogs.RemoveStoreProduct(catalog, hint, nullptr));
    catalog = Get(catalogs.GetCatalog(catalog, nullptr));
    EXPECT_TRUE(catalog.storeProducts.empty());
    // Adding and removing products must leave the other members of the catalogue as they were.
    EXPECT_EQ(*catalog.minAppVersionByAppId.Find("warren"), "1.0.0");
    StoreCatalog last = catalog;
    last.version = std::numeric_limits<int32_t>::max();
    EXPECT_TRUE(Await(catalogs.UpdateStoreCatalog(last, nullptr)).failure)
        << "no later catalogue could have a higher version";
    EXPECT_EQ(Sold(ItemClass::Hint).size(), 1u) << "removed products must stay on sale until the next publication";
    // Without the newest catalogue, the store returns to the shipped one at once, and both hints
    // are back.
    Get(catalogs.DeleteStoreCatalog(catalog, nullptr));
    EXPECT_EQ(Sold(ItemClass::Hint).size(), 2u);
}

} // namespace
} // namespace warren
