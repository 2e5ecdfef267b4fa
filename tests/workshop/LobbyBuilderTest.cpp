// Administrators lead the portals of a lobby to where players shall go.

#include "BuilderSceneFixture.h"

#include "backend/accounts/RemoteUserManager.h"
#include "backend/kingdom/RemoteKingdomManager.h"
#include "client/LetterReader.h"
#include "server/LocalBackend.h"
#include "ui/ScrollList.h"
#include "workshop/editing/PortalTargetModal.h"
#include "workshop/editing/TileEditor.h"
#include "workshop/editing/TileObjectMenu.h"

namespace warren {
namespace {

struct LobbyBuilderTest : BuilderSceneFixture {
    static constexpr auto Admin = "ada@example.org";

    TemporaryFolder serverFolder;
    std::unique_ptr<LocalBackend> backend;

    LobbyBuilderTest() {
        LocalBackend::Settings settings;
        settings.data.folder = serverFolder.Path();
        settings.data.admins = {Admin};
        backend = std::make_unique<LocalBackend>(std::move(settings));
    }
    ~LobbyBuilderTest() override { Close(); }

    void BecomeAdmin() {
        auto& users = app->Client<RemoteUserManager>();
        CreateAccountRequest request;
        request.email = Admin;
        request.password = "correct horse";
        request.usernameDisplay = "Ada";
        request.signUpAge = 30;
        ASSERT_TRUE(Await(users.CreateAccount(request, nullptr)).success);
        ASSERT_NE(FollowLetter(serverFolder.Path(), "confirm-" + User::Current().id), "");
        ASSERT_TRUE(Await(users.Login(Admin, "correct horse", nullptr)).success);
    }

    void OpenLobby(const std::string& levelId) {
        (void)app->Builder()->BuildLevel(levelId);
        const auto isOpen = [&] { return IsBuilding() && Builder().VisitedLevel()->id == levelId; };
        ASSERT_TRUE(WaitUntil(isOpen)) << Message();
        if (WaitUntil([this] { return Builder().Modals().DisplayedModal() != nullptr; })) { // players have it already
            RunTicks(15);
            Builder().Modals().DisplayedModal()->ActionButton().Click();
            RunTicks(15);
        }
    }

    Coordinate CellOf(const std::string& id) {
        const TileObjectPtr object = Definition().TileObjectWithId(id, false);
        return object ? object->startCoordinate : Coordinate(-1, -1);
    }

    void Edit(Coordinate cell) {
        Builder().Stage().Camera().MoveTo(cell.ToVector2());
        RunTicks(2);
        RightClick(PixelOf(cell));
        RunTicks(15);
    }

    void ChooseTarget(TileObjectOption option, size_t row) {
        const Button* button = Builder().Hud().tileEditor->ObjectMenu().ButtonOf(option);
        ASSERT_TRUE(button);
        Click(*button);
        const auto rows = [this] {
            const Modal* modal = Builder().Modals().DisplayedModal();
            return modal ? modal->Owner().GetComponentsInChildren<CellView>() : std::vector<CellView*>();
        };
        ASSERT_TRUE(WaitUntil([&] { return rows().size() > row; }));
        RunTicks(15);
        Click(*rows()[row]);
        RunTicks(15);
    }
};

TEST_F(LobbyBuilderTest, APortalLeadsWhereTheListSays) {
    Start(backend->Url());
    ASSERT_TRUE(WaitUntil([this] { return CanPlay(); })) << Message();
    BecomeAdmin();
    (void)app->Builder()->BuildLocalLevel("local");
    ASSERT_TRUE(WaitUntil([this] { return IsBuilding(); })) << Message();
    EXPECT_TRUE(Builder().VisitedLevel()->isLobby);
    EXPECT_TRUE(Builder().Manager().IsBuilderItemAvailable("snowman"));
    const auto answer = Await(app->Client<RemoteKingdomManager>().Get(KingdomId));
    ASSERT_TRUE(answer.success);
    const Kingdom& kingdom = answer.success->responseObject;

    const std::string first = "realm." + kingdom.realms[0].id;
    const std::string second = "realm." + kingdom.realms[1].id;
    ASSERT_NO_FATAL_FAILURE(OpenLobby(kingdom.level));
    const Coordinate cell = CellOf(first);
    Edit(cell);
    ChooseTarget(TileObjectOption::LinkCommunityFilter, 2);
    EXPECT_EQ(CellOf("community_play.hardest"), cell);
    ChooseTarget(TileObjectOption::LinkRealm, 1); // that of another portal
    EXPECT_EQ(CellOf("community_play.hardest"), cell);
    EXPECT_NE(CellOf(second), cell);
    ChooseTarget(TileObjectOption::LinkRealm, 0);
    EXPECT_EQ(CellOf(first), cell);
    EXPECT_FALSE(Builder().Manager().HasChanges());

    // A realm has portals to its own packs.
    const std::string pack = "level_pack." + kingdom.realms[0].levelPacks[0].id;
    ASSERT_NO_FATAL_FAILURE(OpenLobby(kingdom.realms[0].level));
    const Coordinate cellOfPack = CellOf(pack);
    Edit(cellOfPack);
    ChooseTarget(TileObjectOption::LinkCommunityFilter, 2);
    EXPECT_EQ(CellOf(pack), Coordinate(-1, -1));
    ChooseTarget(TileObjectOption::LinkLevelPack, 0);
    EXPECT_EQ(CellOf(pack), cellOfPack);
}

} // namespace
} // namespace warren
