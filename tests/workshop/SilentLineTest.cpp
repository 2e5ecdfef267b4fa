// The backend gets all requests, but its responses don't arrive. The player must be able to go on after a moment, and
// be told why an action failed.

#include "StalledBackend.h"
#include "app/AppFixture.h"
#include "app/BlockedPlayer.h"

#include "app/lobbies/KingdomLobbyScene.h"
#include "server/Database.h"
#include "shell/BuilderNavigator.h"
#include "shell/Toast.h"
#include "shell/links/DeepLinks.h"
#include "shell/menu/ZBPageData.h"
#include "workshop/Workshop.h"
#include "workshop/builder/ZBPBuilderScene.h"

namespace warren {
namespace {

struct SilentLineTest : AppTest {
    TemporaryFolder serverFolder;
    StalledBackend backend{serverFolder.Path()};

    SilentLineTest() { patience = PatienceOfPlayer; }
    ~SilentLineTest() override {
        backend.LetGo();
        Close();
    }

    void AddModules(App& game) override {
        AppTest::AddModules(game);
        AddWorkshop(game);
    }

    // Returns how long the player must wait before acting again, in real time.
    float SecondsUntilFree() {
        const auto begin = std::chrono::steady_clock::now();
        RunTicks(2);
        EXPECT_TRUE(WaitUntil([this] { return FindBlocker(*app).empty(); }));
        return std::chrono::duration<float>(std::chrono::steady_clock::now() - begin).count();
    }
};

TEST_F(SilentLineTest, ActionsTimeOutAndLateResponsesCount) {
    Start(backend.Url());
    ASSERT_TRUE(WaitUntil([this] { return CanPlay() && FindBlocker(*app).empty(); })) << Message();
    LevelNavigator& navigator = app->Navigator();
    const std::pair<const char*, std::function<void()>> wishes[] = {
        {"build a level", [this] { (void)app->Builder()->CreateLevel(); }},
        {"go on building", [this] { app->Links().OnDeepLinkActivated("warren://build"); }},
        {"open a player's level", [this] { app->Links().OnDeepLinkActivated("warren://play/nobody"); }},
        {"play levels of others", [&] { (void)navigator.PlayCommunityLevel("recommended"); }},
        {"watch others", [&] { (void)navigator.Spectate(); }},
    };
    backend.Hold();
    for (const auto& [name, wish] : wishes) {
        const bool isFirst = !WebTransport::Instance().isSilent;
        wish();
        RunTicks(2);
        EXPECT_FALSE(FindBlocker(*app).empty()) << name;
        EXPECT_LT(SecondsUntilFree(), isFirst ? 5 : 2.5f) << name; // the limit allows for a busy machine
        EXPECT_TRUE(WaitUntil([this] { return ToastText() == "No answer yet. Please try again in a moment."; }))
            << name;
        Toast::Dismiss();
        ASSERT_TRUE(CanPlay()) << name << " led to " << app->Transitioner().SceneName();
    }
    for (const PulloutPageData* page : {ZBPageData::ItemsPageData(), ZBPageData::ZBPProfilePageData()}) {
        PlayScene()->DisplayPulloutMenu(page);
        EXPECT_LT(SecondsUntilFree(), 2.5f) << page->name;
        PlayScene()->DismissPulloutMenu();
        RunTicks(30);
    }

    backend.LetGo();
    (void)app->Builder()->CreateLevel();
    EXPECT_TRUE(WaitUntil([this] { return program->GetScene().Find<ZBPBuilderScene>() != nullptr; })) << ToastText();
    Database data(serverFolder.Path() / "backend.sqlite");
    Rows levels = data.Select("SELECT count(*) FROM levels WHERE owner = ?", User::Current().id);
    levels.Next();
    EXPECT_EQ(levels.Integer(0), 1) << "the second request must not create another level";
}

// The first start caches the lobby. After the second one, the game restarts by itself when the backend responds again.
TEST_F(SilentLineTest, TheLobbyOpensWithoutAResponse) {
    Start(backend.Url());
    ASSERT_TRUE(WaitUntil([this] { return CanPlay(); })) << Message();
    Close();
    backend.Hold();
    Start(backend.Url());
    EXPECT_LT(SecondsUntilFree(), 8) << "the limit allows for a busy machine";
    EXPECT_TRUE(program->GetScene().Find<KingdomLobbyScene>()) << Message();
    backend.LetGo();
    EXPECT_TRUE(WaitUntil([this] { return CanPlay(); })) << Message();
}

} // namespace
} // namespace warren
