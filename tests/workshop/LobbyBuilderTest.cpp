// Administrators lead the portals of a lobby to where players shall go.

#include "BuilderSceneFixture.h"

#include "backend/accounts/RemoteUserManager.h"
#include "backend/kingdom/RemoteKingdomManager.h"
#include "server/LetterReader.h"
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
    const auto kingdom = Await(app->Client<RemoteKingdomManager>().Get(KingdomId));
    ASSERT_TRUE(kingdom.success);
    (void)app->Builder()->BuildLevel(kingdom.success->responseObject.level);
    ASSERT_TRUE(WaitUntil([this] { return IsBuilding(); })) << Message();

    ASSERT_TRUE(WaitUntil([this] { return Builder().Modals().DisplayedModal() != nullptr; })); // players have it
    RunTicks(15);
    Builder().Modals().DisplayedModal()->ActionButton().Click();
    RunTicks(15);

    const std::string first = "realm." + kingdom.success->responseObject.realms[0].id;
    const std::string second = "realm." + kingdom.success->responseObject.realms[1].id;
    const auto cellOf = [this](const std::string& id) {
        const TileObjectPtr object = Definition().TileObjectWithId(id, false);
        return object ? object->startCoordinate : Coordinate(-1, -1);
    };
    const Coordinate cell = cellOf(first);
    Builder().Stage().Camera().MoveTo(cell.ToVector2());
    RunTicks(2);
    RightClick(PixelOf(cell));
    RunTicks(15);
    ChooseTarget(TileObjectOption::LinkCommunityFilter, 2);
    EXPECT_EQ(cellOf("community_play.hardest"), cell);
    ChooseTarget(TileObjectOption::LinkRealm, 1); // that of another portal
    EXPECT_EQ(cellOf("community_play.hardest"), cell);
    EXPECT_NE(cellOf(second), cell);
    ChooseTarget(TileObjectOption::LinkRealm, 0);
    EXPECT_EQ(cellOf(first), cell);
    EXPECT_FALSE(Builder().Manager().HasChanges());
}

} // namespace
} // namespace warren
