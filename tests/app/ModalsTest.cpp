// What lies on the modal presenter, over a running level and worked by keys alone.

#include "AppFixture.h"

#include "app/modals/raffle/RabbitRaffleModal.h"
#include "app/modals/rewards/RewardModal.h"
#include "app/modals/win/WinLevelModal.h"
#include "ui/Toggle.h"

#include <SDL2/SDL.h>

namespace warren {
namespace {

struct ModalsTest : AppTest {
    void Open() {
        Start();
        ASSERT_TRUE(WaitUntil([this] { return CanPlay(); })) << Message();
    }
    ModalDisplayer& Modals() { return program->GetScene().Find<PulloutMenuScene>()->Modals(); }
};

TEST_F(ModalsTest, AWinIsRatedAndLeftByKeys) {
    Open();
    Level level;
    UserLevelData data;
    data.rating = 1;
    int next = 0;
    int restart = 0;
    auto& modal = Modals().Create<WinLevelModal>("WinLevelModal");
    modal.Configure(
        level, data,
        {.next = [&] { ++next; }, .restart = [&] { ++restart; }, .upgrades = {}, .market = {}, .copyLink = {}});
    Modals().DisplayModal(modal);
    RunTicks(20);

    EXPECT_EQ(modal.CurrentRating(), 1);
    PressKey(SDL_SCANCODE_D);
    EXPECT_EQ(modal.CurrentRating(), -1);
    PressKey(SDL_SCANCODE_D);
    EXPECT_EQ(modal.CurrentRating(), 0);
    EXPECT_FALSE(modal.CurrentBuilderTip());

    PressKey(SDL_SCANCODE_SPACE);
    EXPECT_EQ(next, 1);
    EXPECT_EQ(restart, 0);
}

TEST_F(ModalsTest, PresentsOpenAndAreLeftOnce) {
    Open();
    InventoryItem gems;
    gems.itemClass = ItemClass::Gem;
    gems.initialUses = 3; // claimed already: nobody is asked
    int completions = 0;
    auto& modal = Modals().Create<RewardModal>("RewardModal");
    modal.Configure({{gems, {}}, {gems, {}}}, [&] { ++completions; });
    Modals().DisplayModal(modal);
    RunTicks(10);
    modal.Close(); // a controller asks for that at any time
    EXPECT_EQ(completions, 0);
    PressKey(SDL_SCANCODE_SPACE);
    RunTicks(30);
    EXPECT_TRUE(modal.IsComplete());
    EXPECT_EQ(completions, 0);
    PressKey(SDL_SCANCODE_SPACE);
    PressKey(SDL_SCANCODE_SPACE);
    EXPECT_EQ(completions, 1);
    EXPECT_FALSE(Modals().DisplayedModal());
}

TEST(RaffleTicketsTest, SayHowLikelyAPrizeIs) {
    Raffle raffle;
    EXPECT_EQ(RabbitRaffleModal::Tickets::Of(raffle, "me").ChanceText(), "0%");
    raffle.userEntries = {{"you", 7}, {"me", 1}};
    EXPECT_EQ(RabbitRaffleModal::Tickets::Of(raffle, "me").ChanceText(), "12.5%");
    EXPECT_EQ(RabbitRaffleModal::Tickets::Of(raffle, "nobody").ChanceText(), "0%");
}

} // namespace
} // namespace warren
