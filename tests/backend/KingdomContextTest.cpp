/*
 * Checks how the campaign is walked: which level follows another, which pack or realm is the first
 * incomplete one, and what each is called. MakeContext builds a small kingdom whose ids tell their
 * place, so "g2b" is the second level of pack "g2" in the realm "garden". The tests add progress
 * or change names in their own context and then query it. Unknown ids and missing records must
 * lead to empty or substitute answers. Translated names also depend on the terms in the shared
 * ServerContext.
 */
#include "backend/kingdom/KingdomContext.h"

#include "backend/ServerContext.h"
#include "engine/text/Terms.h"

#include <gtest/gtest.h>

namespace warren {
namespace {

// Two realms of the campaign, and the community realm.
KingdomContext MakeContext() {
    KingdomContext context;
    // The order of this list is the order of the campaign, and gives the realms their numbers.
    context.kingdomIndex.realms = {"garden", "snow", CommunityRealmId};
    // The last field, level, is the realm's lobby. It is in none of the packs, so a lookup such as
    // GetRealmIdForLevelId("s") can't be answered from the packs' level lists.
    context.realmIndexById["garden"] = {
        .id = "garden", .name = "Garden", .levels = {}, .levelPacks = {"g1", "g2", "g3", "g4"}, .level = "g"};
    context.realmIndexById["snow"] = {.id = "snow", .name = "Snow", .levels = {}, .levelPacks = {"s1"}, .level = "s"};
    context.realmIndexById[CommunityRealmId] = {
        .id = CommunityRealmId, .name = "Community", .levels = {}, .levelPacks = {"c1"}, .level = "c"};
    for (const char* pack : {"g1", "g2", "g3", "g4", "s1", "c1"}) {
        LevelPackIndex& index = context.levelPackIndexById[pack];
        index.id = pack;
        for (const char* level : {"a", "b", "c"}) {
            // The position in this list decides which level follows: a, then b, then c.
            index.levels.push_back(std::string(pack) + level);
            context.levelIndexById[index.levels.back()] = {index.levels.back(), std::string("Level ") + level};
        }
    }
    return context;
}

TEST(KingdomContextTest, OrderOfTheCampaign) {
    KingdomContext context = MakeContext();
    EXPECT_EQ(context.GetFirstKingdomLevelId(), "g1a");
    EXPECT_EQ(context.GetLevelIdAfter("g1a"), "g1b");
    EXPECT_EQ(context.GetLevelIdAfter("g4c"), "s1a") << "the last level of a realm must lead to the next realm";
    EXPECT_EQ(context.GetLevelIdAfter("s1c"), "") << "the community is no part of the campaign";
    EXPECT_EQ(context.GetLastLevelIdInPack("g2"), "g2c");
    EXPECT_EQ(context.GetRealmIdForLevelId("s"), "snow") << "a lobby must belong to its realm";

    auto pack = std::make_shared<LevelPackProgress>();
    // Completed and GoldCompleted both count as done, so the search after g1c passes g2a and g2b
    // and stops at g2c.
    pack->levelProgressById["g2a"].progressState = ProgressState::Completed;
    pack->levelProgressById["g2b"].progressState = ProgressState::GoldCompleted;
    context.levelPackProgressById["g2"] = pack;
    EXPECT_EQ(context.GetLevelIdAfter("g1c"), "g2c") << "completed levels must be skipped";
    // Now the whole of g2 is done and no open level is left in it. The answer falls back to the
    // first level of the pack, and doesn't move on to g3.
    pack->levelProgressById["g2c"].progressState = ProgressState::Completed;
    EXPECT_EQ(context.GetLevelIdAfter("g1c"), "g2a");
}

TEST(KingdomContextTest, TheFirstIncompletePackAndRealm) {
    KingdomContext context = MakeContext();
    const auto win = [&context](const std::string& packId, std::string_view levels) {
        auto& pack = context.levelPackProgressById[packId] = std::make_shared<LevelPackProgress>();
        for (const char level : levels)
            pack->levelProgressById[packId + level].progressState = ProgressState::Completed;
    };
    // Only g2 has a progress record now. A pack without a record counts as incomplete, so g1 comes
    // first.
    win("g2", "abc");
    EXPECT_EQ(context.GetFirstIncompleteLevelPackIdInRealm("garden"), "g1");
    for (const char* pack : {"g1", "g3", "g4"})
        win(pack, "abc");
    EXPECT_EQ(context.GetFirstIncompleteLevelPackIdInRealm("garden"), "");

    const auto completeRealm = [&context](const std::string& realmId) {
        context.realmProgressById[realmId] = std::make_shared<RealmProgress>();
        // The realm's own record decides here, not the records of its packs: snow will count as
        // completed although s1 was never won.
        context.realmProgressById[realmId]->levelPacksProgress = {ProgressState::Completed};
    };
    completeRealm("garden");
    EXPECT_EQ(context.GetFirstIncompleteRealmId(), "snow");
    completeRealm("snow");
    // The community realm has no progress either, but it must not be offered as the next realm to
    // complete.
    EXPECT_EQ(context.GetFirstIncompleteRealmId(), "");
}

TEST(KingdomContextTest, AnEmptyKingdomHasNoNextLevel) {
    KingdomContext context;
    EXPECT_EQ(context.GetFirstKingdomLevelId(), "");
    EXPECT_EQ(context.GetRealmIdAfter("garden"), "");
    EXPECT_EQ(context.GetLevelIdAfter("g1a"), "");
    EXPECT_EQ(context.GetFirstIncompleteLevelIdInPack("g1"), "");
    EXPECT_EQ(context.RealmId(), "");
    // The level is unknown, yet levelProgress is dereferenced next, so the update must leave a
    // record there, with an empty name.
    context.UpdateLevelProgress("g1a");
    EXPECT_EQ(context.levelProgress->name, "");

    context = MakeContext();
    // The first realm has no packs any more. The answer must then be empty, rather than the first
    // level of snow.
    context.realmIndexById.Find("garden")->levelPacks.clear();
    EXPECT_EQ(context.GetFirstKingdomLevelId(), "");
}

TEST(KingdomContextTest, Names) {
    const KingdomContext context = MakeContext();
    // The number is the realm's place in the list, counted from 1. A no-break space keeps it on
    // one line with the name.
    EXPECT_EQ(context.GetDisplayNameForRealmId("snow", true), "2.\u00a0Snow");
    EXPECT_EQ(context.GetDisplayNameForRealmId("snow", false), "Snow");
    EXPECT_EQ(context.GetDisplayNameForRealmId(CommunityRealmId, true), "Community");
    // An unknown realm gets this substitute name, without a number even though one is asked for.
    EXPECT_EQ(context.GetDisplayNameForRealmId("moon", true), "Coming Soon!");
    EXPECT_EQ(context.GetDisplayNameForLevelPackId("g1"), "Garden I");
    EXPECT_EQ(context.GetDisplayNameForLevelPackId("g2"), "Garden II");
    // The numeral isn't simply the place in the realm: the fourth pack is expected to have III.
    EXPECT_EQ(context.GetDisplayNameForLevelPackId("g4"), "Garden III");
    EXPECT_EQ(context.GetDisplayNameForLevelPackId("x"), "Unlinked");
    EXPECT_EQ(context.GetNameForLevelId("g1a"), "Level a");
    EXPECT_EQ(context.GetDisplayNameForLevel("s", "New realm"), "Snow") << "a lobby must have the name of its realm";
    EXPECT_EQ(context.GetDisplayNameForLevel("x", "Own"), "Own");
}

TEST(KingdomContextTest, DisplayNamesAreInThePlayersLanguage) {
    Result<Terms> terms = Terms::Load();
    ASSERT_TRUE(terms) << terms.Error();
    terms->language = "de";
    // Only a pointer to the local terms is stored, so it is set back to null at the end of the
    // test.
    ServerContext::Instance().terms = &*terms;
    KingdomContext context = MakeContext();
    // Gives the level a name that has a translation; the generated names, such as "Level b", have
    // none.
    context.levelIndexById["g1a"].name = "Scapegoat";
    EXPECT_EQ(context.GetDisplayNameForRealmId("garden", true), "1.\u00a0Garten");
    EXPECT_EQ(context.GetDisplayNameForLevelPackId("g2"), "Garten II");
    EXPECT_EQ(context.GetDisplayNameForLevel("g1a", ""), "Sündenbock");
    EXPECT_EQ(context.GetDisplayNameForLevel("g1b", ""), "Level b")
        << "a name without a translation must stay unchanged";
    // A level that isn't in the kingdom keeps the name passed in, even if the terms have a
    // translation for the same word.
    EXPECT_EQ(context.GetDisplayNameForLevel("built by somebody", "Scapegoat"), "Scapegoat");
    EXPECT_EQ(context.GetNameForRealmId("garden"), "Garden") << "the stored name must not depend on the language";
    ServerContext::Instance().terms = nullptr;
}

} // namespace
} // namespace warren
