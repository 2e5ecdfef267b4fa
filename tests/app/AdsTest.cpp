// Tests advertisements with a test provider, because the game has no real one.

#include "AppFixture.h"

#include "backend/kingdom/ZBPRemoteLevelManager.h"
#include "backend/records/AdImpression.h"
#include "backend/records/UserData.h"
#include "server/Database.h"
#include "shell/ads/AdDisplayHelper.h"
#include "shell/ads/AdProviders.h"
#include "shell/ads/TestAdProvider.h"
#include "ui/Button.h"
#include "ui/Child.h"

#include <memory>

namespace warren {
namespace {

// Runs the game with the backend in its own data folder, whose database the tests edit to bring
// about situations that would take long to play.
struct AdsTest : AppTest {
    void StartWithAds() {
        Start();
        ASSERT_TRUE(WaitUntil([this] { return CanPlay(); })) << Message();
        EXPECT_FALSE(app->Ads().interstitialProvider.HasAdReady()) << "the game must have no ads without an ad network";
        for (MediatedAdProvider* provider :
             {&app->Ads().interstitialProvider, &app->Ads().kingdomLevelSkipVideoProvider,
              &app->Ads().notificationGemsVideoProvider}) {
            std::vector<std::unique_ptr<IAdProvider>> networks;
            networks.push_back(std::make_unique<TestAdProvider>(interface->FrontCanvas()));
            // The providers are rebuilt in place, so references to them that the program already
            // holds reach the new ones. Each gets a test network of its own, which draws on the
            // front canvas.
            std::destroy_at(provider);
            std::construct_at(provider, std::move(networks), [] { return std::vector<std::string>{"test-ads"}; });
        }
        // Must come after the exchange, so that the ads are loaded by the test networks.
        app->Ads().LoadAds();
    }

    // Finds the advertisement among the direct children of the front canvas. Null means that none
    // is on the screen, which the tests use as a condition.
    Element* Sign() {
        for (const auto& shown : interface->FrontCanvas().Owner().Children()) {
            if (shown->name == "test_ad")
                return shown->GetComponent<Element>();
        }
        return nullptr;
    }
};

TEST_F(AdsTest, AdvertisementGivesNewPlays) {
    StartWithAds();
    auto& levels = app->Client<ZBPRemoteLevelManager>();
    ASSERT_TRUE(Await(levels.PlayKingdomLevel("forest_1", nullptr)).success);
    Database(folder.Path() / "backend" / "backend.sqlite")
        .Run("UPDATE users SET memory = json_set(memory, '$.playsLeft', 0)");
    // Asks the backend directly, past the navigator. The refusal proves that the change in the
    // database has taken effect, so the success further down must be due to the advertisement.
    const auto played = Await(levels.PlayKingdomLevel("forest_2", nullptr));
    ASSERT_TRUE(played.failure && played.failure->Is(RequestError::Code::OutOfPlays));

    // The task is kept and awaited later, because it can't finish before the advertisement has
    // been seen and has ended.
    const auto opening = app->Navigator().PlayKingdomLevel("forest_2");
    ASSERT_TRUE(WaitUntil([this] { return Sign(); }));
    EXPECT_TRUE(Await(opening).success);
    EXPECT_FALSE(Sign());
    EXPECT_TRUE(app->Ads().interstitialProvider.HasAdReady()) << "the next ad must be loaded";
}

TEST_F(AdsTest, VideoSkipsLevelUnlessClosedEarly) {
    StartWithAds();
    ASSERT_NO_FATAL_FAILURE(GoTo("forest_2"));
    // The first round closes the video early and must return to the same level, running and not
    // lost or won. The second round lets the video end, which leads from forest_2 to forest_3.
    for (const bool isClosed : {true, false}) {
        // In the second round this also makes sure that the level is ready for the key again.
        ASSERT_TRUE(WaitUntil([this] { return PlayScene()->Manager().Environment().IsSpawnComplete(); }));
        PressKey(SDL_SCANCODE_N);
        ASSERT_TRUE(WaitUntil([this] { return PlayScene()->Modals().DisplayedModal(); }));
        RunTicks(10);
        Click(Child<Button>(*PlayScene()->Modals().DisplayedModal(), "skip"));
        ASSERT_TRUE(WaitUntil([this] { return Sign(); }));
        RunTicks(2);
        if (isClosed) {
            Click(Child<Button>(*Sign(), "close"));
            ASSERT_TRUE(WaitUntil([this] { return !PlayScene()->Manager().IsPaused(); }));
            EXPECT_FALSE(PlayScene()->Manager().gameState->HasEnded());
        }
    }
    ASSERT_TRUE(WaitUntil([this] { return CanPlay() && PlayScene()->LevelId() == "forest_3"; }));

    // Takes away the hints in the backend. The same key must still open the message with the
    // button for skipping.
    Database(folder.Path() / "backend" / "backend.sqlite")
        .Run("UPDATE users SET data = json_set(data, '$.inventory.hint', 0)");
    RunTicks(40);
    PressKey(SDL_SCANCODE_N);
    ASSERT_TRUE(WaitUntil([this] { return PlayScene()->Modals().DisplayedModal(); }))
        << "players without hints must also be offered to skip the level";
    EXPECT_TRUE(Child<Button>(*PlayScene()->Modals().DisplayedModal(), "skip").Owner().IsActive());
}

TEST_F(AdsTest, VideoGivesGemsOncePerDay) {
    StartWithAds();
    const int32_t before = UserData::Current().inventory.gem;
    // Only starts the video and returns its task, so that the test can look for the advertisement
    // while the task is pending.
    const auto watch = [this] {
        return AdDisplayHelper::WatchAd(*app, app->Ads().notificationGemsVideoProvider,
                                        CreateAdImpressionRequest::NotificationGems, "Test");
    };
    const auto watching = watch();
    ASSERT_TRUE(WaitUntil([this] { return Sign(); }));
    const auto watched = Await(watching);
    ASSERT_TRUE(watched.success && watched.success->responseObject.rewards.size() == 1);
    // The reward must already be in the current user data when the task is done: a player with 10
    // gems has 12 then.
    EXPECT_EQ(UserData::Current().inventory.gem, before + 2);
    // The second try comes on the same day, so it must fail.
    EXPECT_TRUE(Await(watch()).failure) << "a video that gives no reward must not be shown";
}

} // namespace
} // namespace warren
