// Higher modules add scenes and pages to the game, which opens them without knowing their classes.

#include "LobbyFixture.h"

#include "app/menu/SubPageData.h"
#include "app/menu/profile/ProfilePageContent.h"
#include "shell/BuilderNavigator.h"
#include "shell/links/DeepLinks.h"
#include "shell/menu/PageClasses.h"
#include "shell/menu/ZBPageData.h"
#include "ui/Button.h"
#include "ui/Child.h"

namespace warren {
namespace {

// Registers a page content and a builder before the game starts, then checks that the game reaches
// both without being told their classes. `AddModules` binds `Shed` to the page data of the
// player's own levels and hands a `Ways` to the game as its builder. Links, a portal in the lobby
// and the offer after the last level then have to arrive at that builder, which notes the calls in
// `taken`. The tests wait on `taken`, since the builder's methods are coroutines that the game
// calls in a later frame.
struct Shed final : SubPageContent {
    std::string PageEventId() const override { return "SHED"; }
};

struct HigherModulesTest : LobbyTest {
    // Notes just the two calls that the tests wait for, and answers the others with neutral
    // values. It writes into a vector of the fixture, because the game owns the builder once
    // `SetBuilder` has taken it.
    struct Ways final : BuilderNavigator {
        explicit Ways(std::vector<std::string>& taken) : taken(taken) {}
        Task<bool> CreateLevel() override {
            taken.emplace_back("create");
            co_return true;
        }
        Task<std::optional<RequestFailureInfo>> ResumeBuildLevel() override {
            taken.emplace_back("resume");
            co_return std::nullopt;
        }
        Task<bool> BuildLevel(std::string) override { co_return true; }
        Task<bool> TryLevel(std::string) override { co_return true; }
        void BuildLevel(const Level&) override {}
        std::string VisitedLevelId() const override { return {}; }
        const Level* VisitedLevel() const override { return nullptr; }
        Task<bool> WatchLevel(std::string) override { co_return true; }
        Task<std::optional<RequestFailureInfo>> BuildLocalLevel(std::string) override { co_return std::nullopt; }

        std::vector<std::string>& taken;
    };

    std::vector<std::string> taken;

    void AddModules(App& game) override {
        LobbyTest::AddModules(game);
        game.Pages().Add<Shed>(SubPageData::MyLevelsPageData);
        game.SetBuilder(std::make_unique<Ways>(taken));
    }

    // Closes the game while `taken` still exists: members of this class are destroyed before the
    // base destructor runs, and the builder holds a reference to `taken`.
    ~HigherModulesTest() override { Close(); }

    void SetUp() override {
        Start();
        ASSERT_TRUE(WaitUntil([this] { return CanPlay(); })) << Message();
    }
};

TEST_F(HigherModulesTest, OwnProfileShowsEditableLevels) {
    auto& scene = *program->GetScene().Find<PulloutMenuScene>();
    scene.DisplayPulloutMenu();
    for (const bool isOwn : {true, false}) {
        auto* page = ComponentCast<ProfilePageContent>(*scene.Menu().LoadPageData(ZBPageData::ZBPProfilePageData()));
        GetProfileResponse profile = page->Profile();
        // The user id alone decides whose profile it is; the rest stays that of the player.
        if (!isOwn)
            profile.user.id = "somebody";
        page->Configure(profile);
        const std::string_view levels = isOwn ? SubPageData::MyLevelsPageData : SubPageData::LevelsPageData;
        EXPECT_EQ(page->SelectSubPageData(levels)->Owner().name, levels);
        // `Shed` was added for the player's own levels only, so the cast must succeed in the first
        // pass and give null in the second.
        EXPECT_EQ(ComponentCast<Shed>(*page->CurrentSubPageContent()) != nullptr, isOwn);
    }
}

TEST_F(HigherModulesTest, LinkAndPortalOpenTheBuilder) {
    app->Links().OnDeepLinkActivated("warren://build");
    EXPECT_TRUE(WaitUntil([this] { return taken == std::vector<std::string>{"resume"}; }));

    (void)app->Navigator().PlayRealmLobby("community");
    // The lobby is looked up anew at each poll, as it is null until its scene has been opened.
    ASSERT_TRUE(WaitUntil([this] {
        const auto* lobby = Lobby<RealmLobbyScene>();
        return lobby && lobby->Manager().ShouldAcceptPlayerInput();
    }));
    ASSERT_TRUE(WalkInto(*Lobby<RealmLobbyScene>(), "create_level"));
    // "resume" from the link is still the first entry, so the portal must add exactly one more.
    EXPECT_TRUE(WaitUntil([this] { return taken.size() == 2 && taken[1] == "create"; }));
}

TEST_F(HigherModulesTest, BuildingIsOfferedAfterTheLastLevel) {
    ASSERT_NO_FATAL_FAILURE(GoToEndOfKingdom());
    PressKey(SDL_SCANCODE_N);
    const auto offer = [this] { return PlayScene()->Modals().DisplayedModal(); };
    ASSERT_TRUE(WaitUntil([&] { return offer() != nullptr; })) << Message();
    RunTicks(20);
    Click(Child<Button>(*offer(), "create"));
    EXPECT_TRUE(WaitUntil([this] { return taken == std::vector<std::string>{"create"}; }));
}

} // namespace
} // namespace warren
