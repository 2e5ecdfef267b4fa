// Uses hints and slow time in a level of the kingdom, by keyboard.

#include "AppFixture.h"
#include "AuthorsMoves.h"

#include "app/gameplay/NeedAHintNotificationPanel.h"
#include "backend/kingdom/ZBPRemoteInventoryManager.h"
#include "backend/kingdom/ZBPRemoteLevelManager.h"
#include "backend/records/UserData.h"
#include "core/TransformExtensions.h"
#include "presentation/camera/ZBCamera.h"
#include "server/LocalBackend.h"
#include "ui/pullout/PulloutPageData.h"

namespace warren {
namespace {

// The accessors call PlayScene() on each use instead of keeping a reference, so they still work
// after the scene has moved on to the next level.
struct PlayAidsTest : AppTest {
    GameplayManager& Manager() { return PlayScene()->Manager(); }
    bool IsHinting() { return Manager().hintModule.IsActive(); }
    bool IsSlow() { return Manager().slowTimeModule.IsActive(); }

    // Waits for the spawn as well as for CanPlay, so that tests don't press keys while entities
    // are still appearing. A failed ASSERT here only leaves this helper; the calling test goes on.
    void Open(const std::string& serverUrl = {}) {
        Start(serverUrl);
        ASSERT_TRUE(WaitUntil([this] { return CanPlay() && Manager().Environment().IsSpawnComplete(); })) << Message();
    }

    // No modal may be displayed at first, so a null result just means another tick of waiting. The
    // offer is recognised by the name of the object that owns the modal.
    bool AwaitOffer(std::string_view name) {
        return WaitUntil([&] {
            const Modal* modal = PlayScene()->Modals().DisplayedModal();
            return modal && modal->Owner().name == name;
        });
    }

    // Takes the whole path from the key to the confirmed offer, but doesn't wait for the aid
    // itself. Callers wait for IsHinting or IsSlow afterwards, because the purchase is still under
    // way when this returns.
    void Accept(SDL_Scancode key, std::string_view offer) {
        PressKey(key);
        ASSERT_TRUE(AwaitOffer(offer));
        EXPECT_TRUE(Manager().IsPaused());
        RunTicks(10);
        PressKey(SDL_SCANCODE_RETURN);
    }
};

TEST_F(PlayAidsTest, HintContinuesAfterAMenuAndARestart) {
    Open();
    Accept(SDL_SCANCODE_H, "UseHintModal");
    ASSERT_TRUE(WaitUntil([this] { return IsHinting(); }));
    // The player starts with three hints, so one purchase leaves 3 - 1 = 2.
    EXPECT_EQ(UserData::Current().inventory.hint, 2);
    RunTicks(40);

    PressKey(SDL_SCANCODE_R);
    RunTicks(5);
    // A restart ends the hint and clears hintUsed, so the new round counts as the player's own.
    EXPECT_FALSE(IsHinting());
    EXPECT_FALSE(Manager().gameState->roundResult.hintUsed);

    PressKey(SDL_SCANCODE_H); // starts the hint again, which the player has already paid for
    // Checked without waiting: a hint that is already paid for must start with the key press
    // itself, with neither an offer nor a request in between.
    ASSERT_TRUE(IsHinting());
    RunTicks(40);
    PressKey(SDL_SCANCODE_ESCAPE);
    EXPECT_TRUE(Manager().IsPaused());
    RunTicks(30);
    PressKey(SDL_SCANCODE_ESCAPE);
    // The first Escape paused the game and the second resumed it. The hint must then carry on and
    // finish the level by itself.
    ASSERT_TRUE(WaitUntil([this] { return Manager().gameState->HasEnded(); }));
    EXPECT_EQ(Manager().gameState->roundResult.endResult, EndResult::UseHint);
    EXPECT_TRUE(WaitUntil([this] { return CanPlay() && PlayScene()->LevelId() == "forest_2"; }));
}

TEST_F(PlayAidsTest, SlowTimeIsOfferedOnceAndCanBeToggled) {
    Open();
    PressKey(SDL_SCANCODE_T);
    ASSERT_TRUE(AwaitOffer("UseSlowTimeModal"));
    RunTicks(10);
    PressKey(SDL_SCANCODE_ESCAPE);
    ASSERT_TRUE(WaitUntil([this] { return !Manager().IsPaused(); }));
    // Escape declines the offer, so the game resumes at normal speed and nothing is paid.
    EXPECT_FALSE(IsSlow());
    RunTicks(10); // the offer slides out

    Accept(SDL_SCANCODE_T, "UseSlowTimeModal");
    ASSERT_TRUE(WaitUntil([this] { return IsSlow(); }));
    // Only the accepted offer costs something: 3 - 1 = 2, although the offer was shown twice.
    EXPECT_EQ(UserData::Current().inventory.slowtime, 2);
    RunTicks(20);
    // Slow time drains the colours, which shows as a saturation below 0. Once it is off, the value
    // must be back at exactly 0, so the ticks before each check leave time for the change.
    EXPECT_LT(PlayScene()->Play().Stage().Camera().GetColorSaturation(), 0);
    PressKey(SDL_SCANCODE_T);
    EXPECT_FALSE(IsSlow());
    RunTicks(20);
    EXPECT_EQ(PlayScene()->Play().Stage().Camera().GetColorSaturation(), 0);
    // Turning it on again in the same level needs no second offer, so the effect is expected at
    // once.
    PressKey(SDL_SCANCODE_T);
    EXPECT_TRUE(IsSlow());
}

TEST_F(PlayAidsTest, OpensTheShopIfThereAreNoHintsLeft) {
    Open();
    // Three levels use up all three hints and all three slow times. The level being played is not
    // among them, since an aid that was paid for there would start instead of opening the shop.
    for (const char* level : {"forest_2", "forest_3", "forest_4"}) {
        ASSERT_TRUE(Await(app->Client<ZBPRemoteInventoryManager>().UseHint(level, nullptr)).success);
        ASSERT_TRUE(Await(app->Client<ZBPRemoteInventoryManager>().UseSlowTime(level, nullptr)).success);
    }
    for (const SDL_Scancode key : {SDL_SCANCODE_H, SDL_SCANCODE_T}) {
        PressKey(key);
        ASSERT_TRUE(WaitUntil([this] { return PlayScene()->IsPulloutMenuDisplayed(); }));
        RunTicks(20);
        EXPECT_EQ(PlayScene()->Menu().CurrentPageData()->name, "hints_page");
        EXPECT_TRUE(Manager().IsPaused());
        PressKey(SDL_SCANCODE_ESCAPE);
        EXPECT_TRUE(WaitUntil([this] { return !Manager().IsPaused(); }));
        // Closing the shop without buying must not start either aid.
        EXPECT_FALSE(IsHinting() || IsSlow());
    }
}

// If the response is lost, the player may have paid for the hint. The next key press must start it without asking
// again.
TEST_F(PlayAidsTest, LostResponseIsRequestedAgain) {
    // Both backends get these settings, so the second one opens the same data as the first and
    // knows the same player.
    LocalBackend::Settings settings;
    settings.data.folder = folder.Path() / "theirs";
    auto backend = std::make_unique<LocalBackend>(settings);
    // The first backend picks its port. Keeping it lets the second one listen at the address that
    // the game was started with.
    settings.http.port = backend->Port();
    Open("http://127.0.0.1:" + std::to_string(backend->Port()));
    PressKey(SDL_SCANCODE_H);
    ASSERT_TRUE(AwaitOffer("UseHintModal"));
    RunTicks(10);
    // The backend goes away while the offer is open, so the request that Return sends can't be
    // answered.
    backend.reset();
    PressKey(SDL_SCANCODE_RETURN);
    ASSERT_TRUE(WaitUntil([this] { return !Manager().IsPaused(); }));
    EXPECT_FALSE(IsHinting());

    backend = std::make_unique<LocalBackend>(settings);
    RunTicks(10);
    PressKey(SDL_SCANCODE_H);
    // Nothing presses Return this time, so a second offer would leave the hint unstarted and the
    // wait would fail.
    EXPECT_TRUE(WaitUntil([this] { return IsHinting(); }));
}

TEST_F(PlayAidsTest, FailedHintIsRefundedAndWinsTheLevel) {
    Open();
    Accept(SDL_SCANCODE_H, "UseHintModal");
    ASSERT_TRUE(WaitUntil([this] { return IsHinting(); }));
    // Without the player's entity the hint can't play the level to its end.
    Manager().Environment().RemoveEntity(*Manager().Environment().localPlayer);
    ASSERT_TRUE(WaitUntil([this] { return CanPlay() && PlayScene()->LevelId() == "forest_2"; })) << Message();
    // The hint had lowered the count to 2, and the refund brings it back to 3.
    EXPECT_EQ(UserData::Current().inventory.hint, 3);
    const auto played = Await(app->Client<ZBPRemoteLevelManager>().PlayKingdomLevel("forest_1", nullptr));
    ASSERT_TRUE(played.success);
    EXPECT_FALSE(played.success->responseObject.userLevelData->wonAt.empty());
    // 7 is binary 111, so the three lowest bits must be set, even though the hint never finished.
    EXPECT_EQ(played.success->responseObject.userLevelData->goldFoundMask, 7);
}

TEST_F(PlayAidsTest, HintCanBeStoppedAtAnyTime) {
    Open();
    // Both aids are paid for up front, so that inside the loops each key acts at once instead of
    // opening an offer.
    Accept(SDL_SCANCODE_H, "UseHintModal");
    ASSERT_TRUE(WaitUntil([this] { return IsHinting(); }));
    Accept(SDL_SCANCODE_T, "UseSlowTimeModal");
    ASSERT_TRUE(WaitUntil([this] { return IsSlow(); }));
    for (const SDL_Scancode key : {SDL_SCANCODE_R, SDL_SCANCODE_H, SDL_SCANCODE_T}) {
        // The moments are 0, 7, 14, 21, 28 and 35 ticks after the start, so each of the three keys
        // interrupts the hint at six different points.
        for (int moment = 0; moment < 42; moment += 7) {
            SCOPED_TRACE(std::string(SDL_GetScancodeName(key)) + " after " + std::to_string(moment));
            if (!IsHinting())
                PressKey(SDL_SCANCODE_H);
            ASSERT_TRUE(IsHinting());
            RunTicks(moment);
            PressKey(key);
            EXPECT_TRUE(WaitUntil([this] { return Manager().ShouldAcceptPlayerInput(); }));
            EXPECT_FALSE(IsHinting() || Manager().IsStandingStill());
            EXPECT_EQ(Manager().Environment().EntityWithName("bramblewick"), nullptr);
            // Stopping must leave the simulation running: two ticks of the program have to advance
            // the gameplay by exactly two.
            const int tick = Manager().Environment().gameplayTick;
            RunTicks(2);
            EXPECT_EQ(Manager().Environment().gameplayTick, tick + 2);
        }
    }
}

TEST_F(PlayAidsTest, HintIsOfferedAfterManyLosses) {
    width = 180;
    height = 360;
    Open();
    const auto* notice = program->GetScene().Find<NeedAHintNotificationPanel>();
    // Loses on purpose until the attempt reaches the level's own threshold. The notice must stay
    // hidden before each loss, so that showing it too early fails as well.
    while (Manager().gameState->roundResult.attempt < PlayScene()->GetLevel()->hintNotificationAttempt) {
        ASSERT_FALSE(notice->IsDisplayedOrDisplaying());
        // Remembered before the loss, because only a higher number proves that the next round has
        // begun.
        const int attempt = Manager().gameState->roundResult.attempt;
        WalkIntoTheWater();
        ASSERT_TRUE(WaitUntil([&] {
            return Manager().gameState->roundResult.attempt > attempt && Manager().Environment().IsSpawnComplete();
        }));
    }
    EXPECT_TRUE(notice->IsDisplayedOrDisplaying());
    RunTicks(20);
    const auto placeOf = [this](std::string_view name) {
        const SceneObject* part = TransformExtensions::FindRecursive(PlayScene()->GetCanvas().Owner(), name);
        return part->GetComponent<Element>()->RectOnCanvas();
    };
    const Rect offer = notice->GetComponent<Element>()->RectOnCanvas();
    // The lower edge of the notice is y + height. With y = 10 and height = 30, for example, both
    // parts must begin beyond 40.
    for (const char* part : {"hint", "pack_progress"})
        EXPECT_LT(offer.y + offer.height, placeOf(part).y) << "the notice must not cover " << part;
}

} // namespace
} // namespace warren
