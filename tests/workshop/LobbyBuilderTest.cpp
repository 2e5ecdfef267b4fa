// Administrators choose where the portals of a lobby lead.

#include "BuilderSceneFixture.h"
#include "app/WithAdministrator.h"

#include "backend/kingdom/RemoteKingdomManager.h"
#include "backend/kingdom/RemoteRealmManager.h"
#include "backend/kingdom/ZBPRemoteLevelManager.h"
#include "builder/operations/PlaceOperation.h"
#include "ui/ScrollList.h"
#include "workshop/builder/PortalNames.h"
#include "workshop/editing/PortalTargetModal.h"
#include "workshop/editing/TileEditor.h"
#include "workshop/editing/TileObjectMenu.h"

namespace warren {
namespace {

// The tests identify a portal by the cell it stands on, because the id of its object changes with
// the target chosen for it. Edit opens the editor of such a cell, and ChooseTarget relies on that
// editor being open.
struct LobbyBuilderTest : WithAdministrator<BuilderSceneFixture> {
    void OpenLobby(const std::string& levelId) {
        (void)app->Builder()->BuildLevel(levelId);
        // Comparing the id matters because another level may already be open in the builder.
        // IsBuilding alone would then be true at once, before the lobby has replaced it.
        const auto isOpen = [&] { return IsBuilding() && Builder().Visit()->level->id == levelId; };
        ASSERT_TRUE(WaitUntil(isOpen)) << Message();
    }

    // The coordinate (-1, -1) stands for an object that doesn't exist, so that a test can also
    // check that no portal leads to a target.
    Coordinate CellOf(const std::string& id) {
        const TileObjectPtr object = Definition().TileObjectWithId(id, false);
        return object ? object->startCoordinate : Coordinate(-1, -1);
    }

    void Edit(Coordinate cell) {
        // The camera has to move first, and the two ticks let it take effect before PixelOf turns
        // the cell into a place on the screen.
        Builder().Stage().Camera().MoveTo(cell.ToVector2());
        RunTicks(2);
        RightClick(PixelOf(cell));
        RunTicks(15);
    }

    void ChooseTarget(TileObjectOption option, size_t row) {
        const Button* button = Builder().Hud().tileEditor->ObjectMenu().ButtonOf(option);
        ASSERT_TRUE(button);
        Click(*button);
        // The cells are looked up again on each call. Without a modal the list is empty, so
        // waiting simply goes on until the modal has opened and filled its list.
        const auto rows = [this] {
            const Modal* modal = Builder().Modals().DisplayedModal();
            return modal ? modal->Owner().GetComponentsInChildren<CellView>() : std::vector<CellView*>();
        };
        // The row counts from 0, so row 2 needs at least three cells before it can be clicked.
        ASSERT_TRUE(WaitUntil([&] { return rows().size() > row; }));
        RunTicks(15);
        Click(*rows()[row]);
        RunTicks(15);
    }
};

TEST_F(LobbyBuilderTest, TheTargetOfAPortalCanBeChosen) {
    ASSERT_NO_FATAL_FAILURE(Play());
    ASSERT_NO_FATAL_FAILURE(BecomeAdmin());
    (void)app->Builder()->BuildLocalLevel("local");
    ASSERT_TRUE(WaitUntil([this] { return IsBuilding(); })) << Message();
    EXPECT_TRUE(Builder().Visit()->level->isLobby);
    EXPECT_TRUE(Builder().Manager().IsBuilderItemAvailable("snowman"));
    const auto response = Await(app->Client<RemoteKingdomManager>().Get(KingdomId));
    ASSERT_TRUE(response.success);
    const Kingdom& kingdom = response.success->responseObject;

    // The id of a portal's object consists of the kind and the id of its target, so a realm with
    // the id "forest" gives "realm.forest".
    const std::string first = "realm." + kingdom.realms[0].id;
    const std::string second = "realm." + kingdom.realms[1].id;
    ASSERT_NO_FATAL_FAILURE(OpenLobby(kingdom.level));
    const Coordinate cell = CellOf(first);
    Edit(cell);
    ChooseTarget(TileObjectOption::LinkCommunityFilter, 2);
    EXPECT_EQ(CellOf("community_play.hardest"), cell);
    ChooseTarget(TileObjectOption::LinkRealm, 1); // changes nothing, because another portal leads there
    EXPECT_EQ(CellOf("community_play.hardest"), cell);
    EXPECT_NE(CellOf(second), cell);
    ChooseTarget(TileObjectOption::LinkRealm, 0);
    EXPECT_EQ(CellOf(first), cell);
    // The last choice restores the target that the portal had at the start. The level equals its
    // saved version again, and that counts rather than the number of edits made.
    EXPECT_FALSE(Builder().Manager().HasChanges());

    // In the lobby of a realm, portals can lead to the realm's packs, including those that aren't published yet.
    LevelPack next;
    next.name = "Wild Corner";
    // The pack is created after the kingdom was fetched, so kingdom.realms[0].levelPacks doesn't
    // contain it.
    const auto created = Await(app->Client<RemoteRealmManager>().CreateItem(kingdom.realms[0], next));
    ASSERT_TRUE(created.success);
    const std::string draft = "level_pack." + created.success->responseObject.id;
    const std::string pack = "level_pack." + kingdom.realms[0].levelPacks[0].id;
    ASSERT_NO_FATAL_FAILURE(OpenLobby(kingdom.realms[0].level));
    const Coordinate cellOfPack = CellOf(pack);
    Edit(cellOfPack);
    ChooseTarget(TileObjectOption::LinkCommunityFilter, 2);
    EXPECT_EQ(CellOf(pack), Coordinate(-1, -1));
    // The size of the outdated list is the row of the new pack. With three known packs in rows 0
    // to 2, the draft is in row 3.
    ChooseTarget(TileObjectOption::LinkLevelPack, kingdom.realms[0].levelPacks.size());
    EXPECT_EQ(program->GetScene().Find<PortalNames>()->NameOver(draft), "Wild Corner");
    ChooseTarget(TileObjectOption::LinkLevelPack, 0);
    EXPECT_EQ(CellOf(pack), cellOfPack);
}

TEST_F(LobbyBuilderTest, SavingOverAnotherAdministratorsVersionWarnsFirst) {
    ASSERT_NO_FATAL_FAILURE(Play());
    ASSERT_NO_FATAL_FAILURE(BecomeAdmin());
    ASSERT_NO_FATAL_FAILURE(OpenLobby("forest_lobby"));
    auto& levels = app->Client<ZBPRemoteLevelManager>();
    const auto stored = [&] {
        return Await(levels.GetLevel("forest_lobby", nullptr)).success->responseObject.jsonDefinition;
    };
    // This is a copy, so the builder's own level keeps the definition it was opened with.
    Level other = *Builder().Visit()->level;
    constexpr std::string_view Tree = "\"tree\"";
    // The quotes belong to the search, so only a complete JSON string matches and not a longer
    // name that contains the word. The level must contain a tree, since replace throws if find
    // returns npos.
    other.jsonDefinition.replace(other.jsonDefinition.find(Tree), Tree.size(), "\"flag_metal\"");
    ++other.definitionHash;
    ASSERT_TRUE(Await(levels.UpdateLevelContent(other, nullptr)).success);

    // Erasing the statue gives the builder a change of its own to save, which conflicts with the
    // version just stored.
    Builder().Manager().Do(std::make_unique<EraseOperation>(*Definition().TileObjectWithName("statue_rabbit").object));
    Click(*NavBar().saveButton);
    ASSERT_TRUE(WaitUntil([this] { return ToastText().starts_with("This level was saved elsewhere"); }));
    // The first click must only warn: the other version is still stored, and the builder's change
    // is still unsaved.
    EXPECT_EQ(stored(), other.jsonDefinition);
    EXPECT_TRUE(Builder().Manager().HasChanges());
    // Saving a second time, after the warning, replaces the other version.
    Click(*NavBar().saveButton);
    ASSERT_TRUE(WaitUntil([this] { return !Builder().Manager().HasChanges(); }));
    EXPECT_EQ(stored(), Builder().Visit()->level->jsonDefinition);
}

} // namespace
} // namespace warren
