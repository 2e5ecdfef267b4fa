// Modals over a running level, used by keyboard.

#include "AppFixture.h"

#include "app/modals/ReportBugModal.h"
#include "app/modals/encounter/EncounterQuestRewardModule.h"
#include "app/modals/quests/QuestsModal.h"
#include "app/modals/raffle/RabbitRaffleModal.h"
#include "app/modals/rewards/RewardModal.h"
#include "app/modals/win/WinLevelModal.h"
#include "backend/items/RemoteUserQuestManager.h"
#include "server/Database.h"
#include "shell/menu/ZBPageData.h"
#include "ui/Button.h"
#include "ui/Child.h"
#include "ui/ProgressBar.h"
#include "ui/TextField.h"
#include "ui/Toggle.h"

#include <SDL2/SDL.h>

namespace warren {
namespace {

// Open() must come first in each test of this fixture, because it runs the program until the level
// can be played, and Modals() needs that scene. The tests create a modal in the displayer,
// configure it and display it in this order, then let ticks pass so that it can appear before keys
// arrive.
struct ModalsTest : AppTest {
    void Open() {
        Start();
        ASSERT_TRUE(WaitUntil([this] { return CanPlay(); })) << Message();
    }
    // The scene is looked up on each call and dereferenced without a check, so it must already
    // exist.
    ModalDisplayer& Modals() { return program->GetScene().Find<PulloutMenuScene>()->Modals(); }
};

// D steps the rating through a cycle: from 1 to -1, then to 0. The stored rating of 1 is where it
// starts.
TEST_F(ModalsTest, WinCanBeRatedAndLeftWithKeys) {
    Open();
    Level level;
    UserLevelData data;
    data.rating = 1;
    // The callbacks capture the counters by reference, so a key that triggers the wrong action or
    // triggers one twice shows up as a wrong number.
    int next = 0;
    int restart = 0;
    auto& modal = Modals().Create<WinLevelModal>("WinLevelModal");
    modal.Configure(level, data,
                    {.next = [&] { ++next; },
                     .restart = [&] { ++restart; },
                     .kingdom = {},
                     .upgrades = {},
                     .market = {},
                     .copyLink = {}});
    Modals().DisplayModal(modal);
    RunTicks(20);

    EXPECT_EQ(modal.CurrentRating(), 1);
    PressKey(SDL_SCANCODE_D);
    EXPECT_EQ(modal.CurrentRating(), 1) << "D must not vote at first, because the player may still press it to move";
    // D is ignored 20 ticks after the modal was displayed, but counts after these further 20.
    RunTicks(20);
    PressKey(SDL_SCANCODE_D);
    EXPECT_EQ(modal.CurrentRating(), -1);
    PressKey(SDL_SCANCODE_D);
    EXPECT_EQ(modal.CurrentRating(), 0);
    EXPECT_FALSE(modal.CurrentBuilderTip());

    PressKey(SDL_SCANCODE_SPACE);
    EXPECT_EQ(next, 1);
    EXPECT_EQ(restart, 0);
}

// The size is set before Open() so that the program starts upright. The layout is then compared in
// three steps: upright, on its side and upright again.
TEST_F(ModalsTest, WinnerIsVisibleAfterThePhoneIsTurned) {
    width = 380;
    height = 736;
    Open();
    auto& modal = Modals().Create<WinLevelModal>("WinLevelModal");
    modal.Configure({}, {}, {});
    Modals().DisplayModal(modal);
    RunTicks(20);
    // The card is the element of the modal itself, while the stage is a child that may reach
    // beyond it.
    const auto& card = *modal.GetComponent<Element>();
    const auto& stage = Child<Element>(modal, "stage");
    const auto turn = [this](int newWidth, int newHeight) {
        SDL_SetWindowSize(SDL_GetWindowFromID(1), newWidth, newHeight);
        RunTicks(20);
    };
    const Rect upright = stage.RectOnCanvas();
    EXPECT_GT(upright.YMax(), card.RectOnCanvas().YMax());
    turn(736, 380);
    // The middle of the stage is compared with the left edge of the card, so at least half of the
    // stage must lie beside it. The next check keeps its left edge on the canvas.
    EXPECT_LT(stage.MiddleOnCanvas().x, card.RectOnCanvas().x) << "the winner must stand beside the card";
    EXPECT_GE(stage.RectOnCanvas().x, 0);
    turn(380, 736);
    // The exact comparison shows that turning there and back leaves no offset behind.
    EXPECT_EQ(stage.RectOnCanvas().y, upright.y);
}

TEST_F(ModalsTest, PresentsOpenAndCompleteOnce) {
    Open();
    InventoryItem gems;
    gems.itemClass = ItemClass::Gem;
    gems.initialUses = 3; // marks the gems as claimed, so that opening them sends no request
    int completions = 0;
    auto& modal = Modals().Create<RewardModal>("RewardModal");
    // Two presents are configured, but the callback belongs to the whole modal and must run once,
    // not once per present.
    modal.Configure({{gems, {}}, {gems, {}}}, [&] { ++completions; });
    Modals().DisplayModal(modal);
    RunTicks(10);
    modal.Close(); // simulates a controller, which can do this even while the close button is hidden
    // Closing before the presents are open must neither complete the modal nor remove it, as the
    // next key still has to open them.
    EXPECT_EQ(completions, 0);
    PressKey(SDL_SCANCODE_SPACE);
    EXPECT_TRUE(WaitUntil([&] { return modal.IsComplete(); }));
    // Being complete isn't enough to run the callback. It waits for the player to leave the modal
    // with another key.
    EXPECT_EQ(completions, 0);
    PressKey(SDL_SCANCODE_SPACE);
    // This second press arrives when the modal has already been left, and must not complete it
    // again.
    PressKey(SDL_SCANCODE_SPACE);
    EXPECT_EQ(completions, 1);
    EXPECT_FALSE(Modals().DisplayedModal());
}

TEST_F(ModalsTest, GemsLeadToTheMarket) {
    width = 640;
    height = 360;
    Open();
    InventoryItem gems;
    gems.itemClass = ItemClass::Gem;
    gems.initialUses = 3;
    int completions = 0;
    auto& modal = Modals().Create<RewardModal>("RewardModal");
    modal.Configure({{gems, {}}}, [&] { ++completions; });
    Modals().DisplayModal(modal);
    RunTicks(10);
    PressKey(SDL_SCANCODE_SPACE);
    ASSERT_TRUE(WaitUntil([&] { return modal.IsComplete(); }));
    RunTicks(5);

    const Label& text = modal.DescriptionText();
    const Rect rect = text.GetComponent<Element>()->RectOnCanvas();
    // The search scans the text for its link. It starts at the left end of the greatest y and
    // moves 2 units right until it reaches the right edge, then returns to the left and goes 2
    // units lower. With x from 10 to 14 it tries 10, 12 and 14 before y drops by 2. It ends at the
    // least y even if no link is found.
    Vector2 link = {rect.x, rect.YMax()};
    while (text.LinkAt(link).empty() && link.y > rect.y)
        link = link.x < rect.XMax() ? Vector2{link.x + 2, link.y} : Vector2{rect.x, link.y - 2};
    // The link was found in canvas units, but the click needs pixels. At 2 pixels per unit, (100,
    // 50) becomes (200, 100).
    ClickAt(link * text.GetComponent<Element>()->GetCanvas()->PixelsPerUnit());
    // Following the link must also complete the modal, since otherwise it would stay in front of
    // the menu.
    EXPECT_EQ(completions, 1);
    auto& scene = *program->GetScene().Find<PulloutMenuScene>();
    ASSERT_TRUE(scene.IsPulloutMenuDisplayed());
    EXPECT_EQ(scene.Menu().CurrentPageData(), ZBPageData::ItemsPageData());
}

TEST_F(ModalsTest, EncounterRewardSurvivesClosingTheQuestsEarly) {
    Open();
    RemoteUserQuestManager& quests = app->Client<RemoteUserQuestManager>();
    const auto fetch = [&] {
        const auto response = quests.GetUserQuests({});
        EXPECT_TRUE(WaitUntil([&] { return response.IsDone(); }));
        return response.Result().success->responseObject;
    };
    fetch(); // the first request creates the quests
    Database data(folder.Path() / "backend" / "backend.sqlite");
    // The update has no WHERE clause, so the first row has an encounter as its reward whichever
    // quest it shows. The quests must be fetched again afterwards, because the earlier response
    // holds the old state.
    data.Run("UPDATE userQuests SET json = json_set(json, '$.state', 3, '$.reward.itemClass', 'encounter')");
    PressKey(SDL_SCANCODE_B); // after any key press, the modal selects the first reward when it opens
    auto& modal = Modals().Create<QuestsModal>("QuestsModal");
    modal.Configure(fetch());
    bool hasCome = false;
    modal.onRewardClaimed.AddForever([&](const UserQuest&, const ClaimUserQuestRewardResponse& response) {
        hasCome = response.encounter.has_value();
    });
    Modals().DisplayModal(modal);
    RunTicks(20);
    auto& claim = Child<Button>(*Child<ScrollList>(modal, "list").CellAt(0), "claim");
    ASSERT_TRUE(WaitUntil([&] { return claim.Owner().IsActiveInHierarchy(); }));
    RunTicks(10);
    PressKey(SDL_SCANCODE_RETURN);
    // Escape follows Return without a wait, so the player leaves while the claim may still be
    // under way. The reward must arrive nevertheless.
    PressKey(SDL_SCANCODE_ESCAPE);
    EXPECT_TRUE(WaitUntil([&] { return hasCome; }));
    PressKey(SDL_SCANCODE_ESCAPE);
    EXPECT_FALSE(Modals().DisplayedModal()) << "Escape must close the modal after the reward was claimed";
}

TEST_F(ModalsTest, QuestProgressIsAnimatedOnlyOnce) {
    Open();
    GetUserQuestsResponse quests;
    // Twelve rows let the list jump from row 0 to row 11 and back.
    quests.userQuests.resize(12);
    for (UserQuest& quest : quests.userQuests)
        quest.state = UserQuest::State::Completed;
    auto& modal = Modals().Create<QuestsModal>("QuestsModal");
    modal.Configure(quests);
    Modals().DisplayModal(modal);
    auto& list = Child<ScrollList>(modal, "list");
    // The cell is fetched anew on each call, because a jump may give the row another cell.
    const auto canClaim = [&list](int row) { return Child<Button>(*list.CellAt(row), "claim").Owner().IsActive(); };
    RunTicks(5);
    EXPECT_FALSE(canClaim(0)) << "the reward can't be claimed before its progress bar is full";
    RunTicks(40);
    EXPECT_TRUE(canClaim(0));
    list.JumpTo(11);
    RunTicks(5);
    list.JumpTo(0);
    // Five ticks were too few for the first animation, so a reward that can be claimed after five
    // ticks here proves that the bar didn't fill again.
    RunTicks(5);
    EXPECT_TRUE(canClaim(0));
}

TEST_F(ModalsTest, QuestOfTheSceneNeedsNoBackendAndGuestsAreInvited) {
    Open();
    UserQuest quest;
    quest.id = "a visit";
    quest.state = UserQuest::State::Completed;
    quest.reward.itemClass = ItemClass::Encounter;
    // The module brings its quest from the scene. The modal gets an empty response below, so row 0
    // can come from nowhere else.
    PlayScene()->Owner().AddComponent<EncounterQuestRewardModule>().Configure(quest, {});
    auto& modal = Modals().Create<QuestsModal>("QuestsModal");
    modal.Configure({});
    std::string claimedId;
    modal.onRewardClaimed.AddForever([&](const UserQuest& claimed, const ClaimUserQuestRewardResponse& response) {
        // The id is kept only if the response has an encounter, so one comparison checks both the
        // quest and its reward.
        claimedId = response.encounter ? claimed.id : "";
    });
    Modals().DisplayModal(modal);
    RunTicks(45);
    Child<Button>(*Child<ScrollList>(modal, "list").CellAt(0), "claim").Click();
    // One tick is enough because this claim needs no answer from the backend.
    RunTicks(1);
    EXPECT_EQ(claimedId, quest.id);

    modal.ActionButton().Click();
    const PulloutMenu& menu = PlayScene()->Menu();
    EXPECT_TRUE(WaitUntil([&] { return menu.CurrentPageData() == ZBPageData::CreateAccountPageData(); }));
}

TEST_F(ModalsTest, ReportingAProblemShowsThanksAndContinues) {
    Open();
    ReportBugModal::Display(Modals());
    RunTicks(20);
    Child<TextField>(*Modals().DisplayedModal(), "description_field").SetText("The goat stares at me.");
    Modals().DisplayedModal()->ActionButton().Click();
    // The report gives way to another modal, and there may be none in between, so the pointer is
    // checked before its name is read.
    ASSERT_TRUE(WaitUntil([this] {
        const Modal* shown = Modals().DisplayedModal();
        return shown && shown->Owner().name == "ReportBugSuccessModal" && shown->Owner().IsActiveInHierarchy();
    }));
    RunTicks(20);
    PressKey(SDL_SCANCODE_SPACE);
    EXPECT_FALSE(Modals().DisplayedModal());
}

// The chance is the user's entries divided by the entries of everybody: 1 of 7 + 1 gives 12.5%. A
// raffle without entries must give 0% instead of dividing by zero, and so must a user who has no
// entry.
TEST(RaffleTicketsTest, ShowTheChanceToWin) {
    Raffle raffle;
    EXPECT_EQ(RabbitRaffleModal::Tickets::Of(raffle, "me").ChanceText(), "0%");
    raffle.userEntries = {{"you", 7}, {"me", 1}};
    EXPECT_EQ(RabbitRaffleModal::Tickets::Of(raffle, "me").ChanceText(), "12.5%");
    EXPECT_EQ(RabbitRaffleModal::Tickets::Of(raffle, "nobody").ChanceText(), "0%");
}

} // namespace
} // namespace warren
