// Uses the shop in the menu, with a backend of its own.

#include "AppFixture.h"
#include "SecondProcess.h"
#include "client/TestClient.h"

#include "app/items/InventoryHeader.h"
#include "app/menu/SubPageData.h"
#include "app/menu/TabbedPageContent.h"
#include "app/menu/items/ConfirmSellItemPageContent.h"
#include "app/menu/items/ItemFilter.h"
#include "app/menu/items/ItemProductCell.h"
#include "app/menu/items/SellItemPageContent.h"
#include "app/menu/items/Shop.h"
#include "app/modals/encounter/EncounterOfferModal.h"
#include "app/modals/rewards/RewardModal.h"
#include "backend/RemoteObjectManagerAsync.h"
#include "backend/items/RemoteGiftCodeManager.h"
#include "backend/items/RemoteMarketManager.h"
#include "backend/kingdom/ZBPRemoteInventoryManager.h"
#include "backend/records/ReferenceData.h"
#include "backend/records/User.h"
#include "backend/records/UserData.h"
#include "server/LocalBackend.h"
#include "shell/menu/PulloutMenuScene.h"
#include "shell/menu/ZBPageData.h"
#include "ui/Button.h"
#include "ui/Canvas.h"
#include "ui/Child.h"
#include "ui/ColorPalette.h"
#include "ui/Label.h"
#include "ui/ParticlePicture.h"
#include "ui/ScrollList.h"
#include "ui/Toggle.h"
#include "ui/pullout/PulloutPage.h"

#include <cstdlib>
#include <random>
#include <utility>

namespace warren {
namespace {

// Plays through the shop of the running app: clicks, keys and drags go in, ticks pass, and then
// the gold, the list and the modals are compared with what the player should see. Tests that look
// at the menu call Open() first, because it starts the app, wins gold and sets the two fields that
// the helpers build on. Look() and WaitForList() bring the list to rest before it is read. One
// test instead kills a second process in the middle of a purchase and checks what its data folder
// still holds.
struct ShopTest : AppTest {
    // Null until Open() has displayed the menu. List(), Buy() and WaitForList() dereference it, so
    // a test that calls Start() directly must do without them.
    PulloutMenu* menu = nullptr;
    // The balance before any purchase. Expectations are relative to it, such as earned - 150 once
    // Clover is paid.
    int32_t earned = 0;

    // The filter is a single shared instance that outlives the test, so a selection left behind
    // would carry over to the next test in the same process.
    ~ShopTest() override {
        ItemFilter::Instance().SelectTabIndex(ItemFilter::ItemClassIndex::Rabbit, ItemFilter::CurrencyTypeIndex::Gem);
    }

    void Open() {
        // The size is chosen ahead of Start(). The drag test relies on it: its x of 190 is half of
        // this width.
        width = 380;
        height = 736;
        Start();
        ASSERT_TRUE(WaitUntil([this] { return CanPlay(); })) << Message();
        // Gold is won before the menu opens, so the shop and its header start out with the final
        // balance.
        EarnGold();
        PlayScene()->DisplayPulloutMenu(ZBPageData::ItemsPageData());
        menu = &PlayScene()->Menu();
        RunTicks(2);
        Look(ItemFilter::ItemClassIndex::Rabbit, ItemFilter::CurrencyTypeIndex::Gold);
    }

    // Wins only some levels, because the header abbreviates numbers from 1000.
    void EarnGold() {
        // These wins bring the 600 gold that the kill test counts on, which stays below the 1000
        // from which the header would abbreviate.
        constexpr size_t LevelCount = 20;
        const std::string& url = ServerContext::Instance().url;
        TestClient player(std::stoi(url.substr(url.rfind(':') + 1)), ServerContext::Instance().deviceToken);
        player.cookie = ServerContext::Instance().cookie;
        const auto levels = player.Send("GET", "/referenceData/v2").As<ZBPReferenceData>().levelIndexById;
        size_t won = 0;
        for (const auto& [id, index] : levels) {
            // The counter is compared before it is raised, so the loop stops at the 21st level,
            // after 20 wins. With fewer levels it simply ends earlier.
            if (won++ == LevelCount)
                break;
            // The win is stored under the id of the player's own record for the level, which is
            // known only from this response.
            const auto play = player.Send("GET", "/levels/" + id + "/kingdomPlay").As<PlayLevelResponse>();
            player.Send("PUT", "/userLevelData/v2/" + play.userLevelData->id,
                        R"({"wonAt":"2026-01-01T00:00:00Z","goldFoundMask":7})");
        }
        // The wins were sent past the app by a separate client, so the app has to fetch the
        // inventory before Gold() can show them.
        const auto inventory = app->Client<ZBPRemoteInventoryManager>().GetInventory(nullptr);
        ASSERT_TRUE(WaitUntil([&] { return inventory.IsDone(); }));
        earned = Gold();
        ASSERT_GT(earned, 200);
    }

    // Reads the app's own record of the user, not the label in the header. GoldShown() reads the
    // label, and the two can differ while coins are being counted.
    static int32_t Gold() { return UserData::Current().inventory.gold; }

    // Selects a filter and returns once its list is there. A test that wants two selections to
    // overlap calls SelectTabIndex() itself for the first one.
    void Look(ItemFilter::ItemClassIndex itemClass, ItemFilter::CurrencyTypeIndex currency) {
        ItemFilter::Instance().SelectTabIndex(itemClass, currency);
        WaitForList();
    }
    void WaitForList() {
        // Gives the page time to begin loading. Without these ticks the wait below could end at
        // once, on a list that still belongs to the previous filter.
        RunTicks(2);
        ASSERT_TRUE(WaitUntil([this] { return !menu->IsLoading(); }));
        RunTicks(2);
    }

    // Looks the list up again on each call, because another page may have replaced the content
    // since the last one.
    ScrollList& List() { return Child<ScrollList>(*menu->Page().PageContent(), "list"); }
    // The names in the visible rows.
    std::string Names() {
        std::string names;
        for (const CellView* row : List().VisibleCells()) {
            // Row 0 is no ordinary product row, so it is left out. Each name ends with a comma,
            // which lets a comparison with "Clover,Pebble," match whole names.
            if (row->dataIndex > 0)
                names += Child<Label>(*row, "Text").Source() + ",";
        }
        return names;
    }
    // Creates the code directly in the data folder of the backend and then redeems it through the
    // app's client, so the player gets the product without paying gold.
    void Redeem(const char* product) {
        LocalBackend::Settings settings;
        settings.data.folder = folder.Path() / "backend";
        const std::string code = Backend(settings.data).CreateGiftCode(product);
        ASSERT_TRUE(Await(app->Client<RemoteGiftCodeManager>().Redeem(code, nullptr)).success);
    }
    // Opens the sheet of a row, lets it slide in for 15 ticks and confirms. It returns without
    // waiting for the payment, so the caller has to watch Gold(). Row 1 is the first product.
    void Buy(int row) {
        InRow<Button>(row, "Button").Click();
        RunTicks(15);
        menu->Page().ActionSheet().PrimaryButton().Click();
    }
    template<class T> T& InRow(int index, const char* name) { return Child<T>(*List().CellAt(index), name); }
    // The text can be compared with std::to_string() only as long as the balance is below 1000.
    std::string GoldShown() {
        return Child<Label>(InventoryHeader::Find(program->GetScene())->GetBadge("gold")[0], "count").Source();
    }
};

TEST_F(ShopTest, PurchaseIsPaidAndEquipped) {
    Open();
    EXPECT_TRUE(Names().starts_with("Clover,Pebble,")) << Names();
    EXPECT_EQ(GoldShown(), std::to_string(earned));
    PressKey(SDL_SCANCODE_DOWN); // selects the keyboard as the input device
    InRow<Button>(1, "Button").Click();
    RunTicks(15);
    EXPECT_EQ(Gold(), earned) << "the rabbit must not be paid before the player confirms the purchase";
    // Two purchases would cost 300. With at least 400 a mistaken second payment would go through
    // and be noticed, instead of being refused for lack of gold.
    ASSERT_GE(earned, 400) << "the player needs enough gold for a second purchase";
    menu->Page().ActionSheet().PrimaryButton().Click();
    menu->Page().ActionSheet().PrimaryButton().Click(); // a second press, while the sheet slides out
    ASSERT_TRUE(WaitUntil([this] { return Gold() == earned - 150; }));
    // The purchase makes the list load again, and the bought rabbit is then looked for in row 0,
    // on the card named "first".
    WaitForList();
    const auto& card = Child<Element>(*List().CellAt(0), "first");
    EXPECT_TRUE(WaitUntil([&] { return Child<ParticlePicture>(card, "burst").IsAlive(); }))
        << "the bought rabbit must be highlighted";
    // A second payment that arrived after the wait above would show up here as earned - 300.
    EXPECT_EQ(GoldShown(), std::to_string(earned - 150));
    // Asks the backend what the player owns, so that a double purchase is found even if the app's
    // own record hides it.
    const auto owned = app->Client<RemoteMarketManager>().GetUserItems(0, User::Current().id, ItemClass::Rabbit);
    ASSERT_TRUE(WaitUntil([&] { return owned.IsDone(); }));
    const std::vector<InventoryItem>& items = owned.Result().success->responseObject.result;
    EXPECT_EQ(std::ranges::count_if(items, [](const auto& item) { return item.GetItemInfo().skinName == "clover"; }),
              1);
    EXPECT_EQ(UserData::Current().equippedRabbit.skinName, "clover");
    PulloutMenuScene& scene = *program->GetScene().Find<PulloutMenuScene>();
    EXPECT_TRUE(scene.IsPulloutMenuDisplayed()) << "the menu must stay open for further purchases";
}

// The player may still be swiping, after leading the rabbit to the market's stall.
TEST_F(ShopTest, IgnoresDraggingWhileTheMenuOpens) {
    Open();
    // Open() has left the menu fully open. It is closed and displayed again so that the first drag
    // falls into the opening movement.
    PlayScene()->DismissPulloutMenu();
    RunTicks(15);
    PlayScene()->DisplayPulloutMenu();
    const Vector2 from = {190, 250};
    const Vector2 to = {190, 400};
    DragMouse(from, to);
    RunTicks(15);
    EXPECT_EQ(List().ScrollPosition(), 0);
    // The same drag scrolls once the menu has come to rest. This proves that the first one was
    // ignored and did not merely miss the list.
    DragMouse(from, to);
    EXPECT_GT(List().ScrollPosition(), 0);
}

// The second click of a double click must do nothing. Otherwise it would answer a question that has only just appeared:
// it would buy an item, or take off the one that was just equipped.
TEST_F(ShopTest, DoubleClickHasTheEffectOfOneClick) {
    Open();
    // Goes by way of the news page so that the items page is loaded afresh. A sheet or selection
    // left by the previous click would otherwise distort the next comparison.
    const auto open = [this](ItemFilter::ItemClassIndex itemClass, std::string_view tab) {
        menu->LoadPageData(ZBPageData::NewsPageData());
        auto* page = static_cast<TabbedPageContent*>(menu->LoadPageData(ZBPageData::ItemsPageData()));
        page->SelectSubPageData(tab);
        Look(itemClass, ItemFilter::CurrencyTypeIndex::Gold);
        ASSERT_TRUE(WaitUntil([this] { return !menu->IsLoading(); }));
    };
    // Collects what a player could click now: controls that are active, interactable and have
    // their middle inside the page. One that is scrolled out of view would not receive the click.
    // The pointers belong to the page as it is loaded now, so the list is collected again after
    // each open().
    const auto controls = [this] {
        const Rect seen = menu->Page().GetComponent<Element>()->RectOnCanvas();
        std::vector<Control*> there = menu->Page().PageContent()->Owner().GetComponentsInChildren<Control>();
        std::erase_if(there, [&](const Control* control) {
            return !control->IsInteractable() || !control->IsActiveAndEnabled() ||
                   !seen.Contains(control->GetComponent<Element>()->MiddleOnCanvas());
        });
        return there;
    };
    // Turns the whole menu into one string for comparison. Active labels "A" and "B" with one
    // toggle on and one off give "A|B|10".
    const auto whatIsSeen = [this] {
        std::string seen;
        for (const Label* label : menu->Owner().GetComponentsInChildren<Label>())
            seen += label->IsActiveAndEnabled() ? label->Shown() + "|" : "";
        for (const Toggle* toggle : menu->Owner().GetComponentsInChildren<Toggle>())
            seen += toggle->IsOn() ? "1" : "0";
        return seen;
    };
    for (const auto itemClass : {ItemFilter::ItemClassIndex::Rabbit, ItemFilter::ItemClassIndex::Ring}) {
        for (const std::string_view tab : {SubPageData::MarketPageData, SubPageData::MyItemsPageData}) {
            open(itemClass, tab);
            const size_t count = controls().size();
            // Guards against an empty loop, which would pass without having clicked anything.
            ASSERT_GT(count, 3u);
            for (size_t i = 0; i < count; ++i) {
                std::string seen[2];
                // Each round starts from a fresh page, once with one click and once with two, and
                // stores its result in seen[0] or seen[1].
                for (const int clicks : {1, 2}) {
                    open(itemClass, tab);
                    // The place is noted before the first click, because that click may move or
                    // remove the control while the second must land on the same spot. at() throws
                    // if the reloaded page has fewer controls than were counted.
                    const Vector2 place = controls().at(i)->GetComponent<Element>()->MiddleOnCanvas();
                    for (int click = 0; click < clicks; ++click)
                        ClickAt(place * interface->FrontCanvas().PixelsPerUnit());
                    // Both results are read after the same 30 ticks, so that sheets and pages have
                    // settled and a half-finished movement is not taken for a difference.
                    RunTicks(30);
                    seen[clicks - 1] = whatIsSeen();
                }
                EXPECT_EQ(seen[0], seen[1]) << tab << ", control " << i;
            }
        }
    }
    // No click in the whole series may have bought anything.
    EXPECT_EQ(Gold(), earned);
}

// A request after a successful purchase fails. If the player only saw that failure, they would pay again.
TEST_F(ShopTest, OtherFailuresDontHideASuccessfulPurchase) {
    Open();
    Redeem("rabbit_clover"); // the sheet offers "buy another" only if the player owns the rabbit
    Look(ItemFilter::ItemClassIndex::Rabbit, ItemFilter::CurrencyTypeIndex::Gold);
    // Sends the matching requests to port 1 of this machine, where a connection is expected to
    // fail, while the purchase itself still reaches the backend.
    const Subscription away = RemoteObjectManagerAsync::OnRequestCreated().Add([](WebRequest& request) {
        if (request.url.ends_with("/market/inventoryItems"))
            request.url = "http://127.0.0.1:1/";
    });
    // Yields an empty string while the panel is hidden, so that the text of an earlier toast is
    // not mistaken for a current one.
    const auto toast = [this] {
        const NotificationPanel& panel = menu->Page().Toast();
        return panel.IsDisplayedOrDisplaying() ? panel.Text().Shown() : std::string();
    };
    InRow<Button>(1, "Button").Click();
    RunTicks(15);
    // For a rabbit that is already owned, the secondary button asks for another one. The primary
    // button of the following sheet then confirms, as in Buy().
    menu->Page().ActionSheet().SecondaryButton().Click();
    RunTicks(15);
    menu->Page().ActionSheet().PrimaryButton().Click();
    ASSERT_TRUE(WaitUntil([&] { return toast() == "Yours now: Clover!"; })) << toast();
    WaitForList();
    // Leaves time for the failure to arrive. The toast must still speak of the purchase
    // afterwards.
    RunTicks(30);
    EXPECT_EQ(toast(), "Yours now: Clover!");
    const Modal* rabbit = menu->modalDisplayer->DisplayedModal();
    // The cast also yields null if no modal is displayed, so the test ends here before it
    // dereferences the pointer.
    ASSERT_TRUE(dynamic_cast<const RewardModal*>(rabbit)) << "the bought rabbit must be shown in a modal";
    EXPECT_EQ(rabbit->HeaderText().Shown(), "Yours now: Clover!");
    EXPECT_TRUE(WaitUntil([&] { return menu->modalDisplayer->DisplayedModal() != rabbit; }))
        << "the failed request must be reported afterwards";
}

// Runs as the second process of the kill test. The prefix DISABLED_ makes GoogleTest skip it in an
// ordinary run. It speaks twice, first when the purchase has been confirmed and again when the
// lower balance has reached the app.
TEST_F(ShopTest, DISABLED_Buyer) {
    ASSERT_TRUE(SecondProcess::Begin());
    Open();
    Buy(1);
    ASSERT_TRUE(SecondProcess::Say());
    ASSERT_TRUE(WaitUntil([this] { return Gold() == earned - 150; }));
    ASSERT_TRUE(SecondProcess::Say());
    // The condition never holds, so the process keeps running its ticks while it waits to be
    // killed.
    WaitUntil([] { return false; });
}

// A purchase must be stored as a whole or not at all, and what the player has seen must be stored. WARREN_KILLS sets
// how often this is tried.
TEST_F(ShopTest, KillingTheGameDuringAPurchaseLosesNothing) {
    constexpr int LongestDelay = 500'000; // microseconds
    // atoi() gives 0 for text that is no number, and then the loop does not run at all. Without
    // the variable there are two tries.
    const char* setting = std::getenv("WARREN_KILLS");
    // The fixed seed gives the same series of delays in each run.
    std::mt19937 random(1);
    for (int kills = setting ? std::atoi(setting) : 2; kills > 0; --kills) {
        // Each try needs a new player with the full 600 gold, so nothing of the previous one may
        // remain.
        std::filesystem::remove_all(folder.Path());
        std::filesystem::create_directories(folder.Path());
        SecondProcess buyer("ShopTest.DISABLED_Buyer", folder.Path());
        ASSERT_TRUE(buyer.Hear());
        // The buyer has just confirmed, so the kill falls anywhere from 0 to 499,999 microseconds
        // into the purchase.
        std::this_thread::sleep_for(std::chrono::microseconds(random() % LongestDelay));
        buyer.Kill();
        // Heard after the kill, this tells whether the second message was still sent, that is,
        // whether the buyer had already seen the lower balance.
        const bool hasSeen = buyer.Hear();

        Start();
        ASSERT_TRUE(WaitUntil([this] { return CanPlay(); })) << Message();
        const auto owned =
            Await(app->Client<RemoteMarketManager>().GetUserItems(0, User::Current().id, ItemClass::Rabbit));
        ASSERT_TRUE(owned.success);
        const bool hasRabbit = !owned.success->responseObject.result.empty();
        // Clover costs 150, so 600 becomes 450. A rabbit with 600 left, or 450 without a rabbit,
        // would be half a purchase.
        EXPECT_EQ(Gold(), hasRabbit ? 450 : 600);
        // If the buyer has seen the payment, the rabbit must be there. If not, both outcomes are
        // allowed.
        EXPECT_TRUE(hasRabbit || !hasSeen);
        Close();
    }
}

TEST_F(ShopTest, ShowsOnlyTheLastFilter) {
    Open();
    ItemFilter& filter = ItemFilter::Instance();
    filter.SelectTabIndex(ItemFilter::ItemClassIndex::Ring, ItemFilter::CurrencyTypeIndex::Gold);
    // One tick lets the request for the rings get under way before the next selection overtakes
    // it.
    RunTicks(1);
    Look(ItemFilter::ItemClassIndex::Rabbit, ItemFilter::CurrencyTypeIndex::Gem);
    // A late answer for the rings has time to arrive here and must not replace the rabbits.
    RunTicks(30);
    EXPECT_TRUE(Names().starts_with("Clover,Pebble,Buzz,")) << Names();
    Look(ItemFilter::ItemClassIndex::Rabbit, ItemFilter::CurrencyTypeIndex::Ether);
    EXPECT_FALSE(List().Owner().IsActive()) << "unique items must replace the list";
}

TEST_F(ShopTest, OfferShowsRemainingSupplyAndTime) {
    Open();
    StoreProductWithClassProduct offer;
    offer.id = "rabbit_buzz";
    offer.productId = "zb2.rabbit.buzz";
    offer.displayName = "Buzz";
    auto& cell = interface->FrontCanvas().Make<ItemProductCell>("product_row");
    std::string ended;
    // Configures the cell anew and returns "secondary|tertiary", with nothing before the bar if
    // the secondary label is hidden. Twelve characters of the tertiary text are enough to tell the
    // keys apart: "Modal/COUNT_" is exactly that long.
    const auto show = [&](std::optional<int32_t> supply, std::chrono::seconds left) {
        offer.remainingSupply = supply;
        offer.expiresAt = DateTimeExtensions::ToISO8601String(std::chrono::system_clock::now() + left);
        cell.Configure(offer, *menu->Page().PageContent()->GetComponent<Shop>(), nullptr, false,
                       [&](const StoreProduct& product) { ended = product.id; });
        const auto& secondary = Child<Label>(cell, "secondary");
        return (secondary.Owner().IsActive() ? secondary.Source() : "") + "|" +
               Child<Label>(cell, "tertiary").Source().substr(0, 12);
    };
    // One second in the past, so no remaining time is shown.
    constexpr std::chrono::seconds Over(-1);
    // With neither supply nor time to show, the rarity takes the tertiary label. In the cases
    // below it moves up to the secondary one.
    EXPECT_EQ(show({}, Over), "|RARE");
    EXPECT_EQ(show(3, Over), "RARE|Modal/COUNT_");
    EXPECT_TRUE(Child<Button>(cell, "Button").IsInteractable());
    // A supply of 0 means sold out and locks the button, whereas an empty supply means that no
    // number is shown.
    EXPECT_EQ(show(0, Over), "RARE|Modal/SOLD_O");
    EXPECT_FALSE(Child<Button>(cell, "Button").IsInteractable());
    // The last digit is left open, because a moment of the three seconds may already have passed.
    EXPECT_TRUE(show({}, std::chrono::seconds(3)).starts_with("RARE|00:00:0"));
    // The callback must wait for the time to run out. Offers that had already ended when they were
    // configured have not triggered it either.
    EXPECT_EQ(ended, "");
    EXPECT_TRUE(WaitUntil([&] { return ended == offer.id; }));
}

TEST_F(ShopTest, PriceCanBeTypedAndIsChecked) {
    Open();
    ItemInfo info;
    info.itemClass = ItemClass::Ring;
    info.skinName = "daisy";
    bool hasLeft = false;
    auto* page = static_cast<SellItemPageContent*>(menu->LoadPageData(ZBPageData::SellItemPageData()));
    page->Configure(InventoryItem(info), [&] { hasLeft = true; });
    const auto press = [&](const std::string& keys) {
        for (const char key : keys)
            Child<Button>(*menu->Page().PageContent(), "key_" + std::string(1, key)).Click();
    };
    const auto price = [&] { return Child<Label>(*menu->Page().PageContent(), "price").Source(); };
    press("009");
    Child<Button>(*page, "preview").Click();
    EXPECT_EQ(menu->Page().PageContent(), page) << "a price below the minimum must be rejected";
    Child<Toggle>(*page, "gold").Click();
    // The digit is typed and deleted again, so the price is still "009".
    PressKey(SDL_SCANCODE_4);
    PressKey(SDL_SCANCODE_BACKSPACE);
    // The second key goes down before the first is released, as in fast typing. Each must count
    // exactly once, which makes "00912".
    for (const bool isDown : {true, false}) { // presses both keys, then releases both
        PushKey(SDL_SCANCODE_1, isDown);
        RunTicks(1);
        PushKey(SDL_SCANCODE_KP_2, isDown);
        RunTicks(1);
    }
    // The 3 still fits and gives "009123", but the 4 is dropped because a price in gold ends at
    // six characters here.
    press("34");
    EXPECT_EQ(price(), "009123");
    // Gems allow one character less, so the switch cuts off the last digit.
    Child<Toggle>(*page, "gems").Click();
    EXPECT_EQ(price(), "00912");

    PressKey(SDL_SCANCODE_RETURN); // selects the button
    PressKey(SDL_SCANCODE_RETURN);
    PulloutPageContent* confirmation = menu->Page().PageContent();
    ASSERT_NE(confirmation, page);
    EXPECT_TRUE(WaitUntil([&] { return Child<Element>(*confirmation, "offer").Owner().IsActive(); }));
    EXPECT_EQ(Child<Label>(Child<Element>(*confirmation, "listing"), "price").Source(), "912")
        << "the listing must show the price that the seller entered";
    Child<Button>(*confirmation, "cancel").Click();
    RunTicks(2);
    // The way back hands over the price as a number, so the leading zeros are gone.
    EXPECT_EQ(price(), "912");
    menu->Page().BackButton().Click();
    EXPECT_TRUE(hasLeft);
}

TEST_F(ShopTest, MissingMarketConditionsAreRequestedAgain) {
    Open();
    ItemInfo info;
    info.itemClass = ItemClass::Ring;
    info.skinName = "daisy";
    InventoryItem ring(info);
    ring.id = "ring";
    ring.universalListing.emplace().web2Price.emplace().amount = 20;
    // Makes the backend unreachable and keeps the real address, which is put back below before the
    // modal's button repeats the request.
    const std::string url = std::exchange(ServerContext::Instance().url, "http://127.0.0.1:1");
    auto* page = static_cast<ConfirmSellItemPageContent*>(menu->LoadPageData(ZBPageData::ConfirmSellItemPageData()));
    page->Configure(ring, {});
    ASSERT_TRUE(WaitUntil([this] { return menu->modalDisplayer->DisplayedModal(); }));
    ServerContext::Instance().url = url;
    RunTicks(15);
    Click(menu->modalDisplayer->DisplayedModal()->ActionButton());
    EXPECT_TRUE(WaitUntil([page] { return Child<Element>(*page, "offer").Owner().IsActive(); }));
}

TEST_F(ShopTest, EncounterSellsForBothCurrencies) {
    Open();
    Encounter::Offer offer;
    offer.itemClass = ItemClass::Rabbit;
    offer.skinName = "clover";
    // The price equals the balance exactly, which must still count as affordable. The 999 gems are
    // more than the player has.
    offer.storeProduct.emplace().price = earned;
    offer.storeProduct->currencyType = CurrencyType::Gold;
    offer.secondaryStoreProduct.emplace().price = 999;
    offer.secondaryStoreProduct->currencyType = CurrencyType::Gems;
    auto& modal = PlayScene()->Modals().Create<EncounterRabbitOfferModal>("EncounterRabbitOfferModal");
    modal.Configure(offer);
    PlayScene()->Modals().DisplayModal(modal);
    const auto asks = [&modal] { return Child<Label>(modal.ActionButton(), "text").Source(); };
    auto& other = Child<Button>(modal, "secondary_buy");
    const auto isRed = [](const Button& button) {
        return Child<Label>(button, "text").GetColor() == MediaOf(button).palette.errorColor;
    };
    EXPECT_TRUE(isRed(other)) << "a price that the player can't pay must be red";
    EXPECT_FALSE(isRed(modal.ActionButton()));
    other.Click();
    // A click on the price that can't be paid switches the offer but does not yet lead to the
    // confirmation.
    EXPECT_EQ(asks(), "Modal/BUY_FOR");
    modal.ActionButton().Click();
    EXPECT_EQ(asks(), "Modal/CONFIRM_BUY_FOR");
    EXPECT_FALSE(isRed(other)) << "the second button now leads back, so it must not be red";
}

TEST(SellItemTest, FeeIsRoundedUpInSinglePrecision) {
    // 0.1f is slightly more than 0.1, so in double precision the product would lie just above 1
    // and be rounded up to 2. In single precision it is exactly 1.
    EXPECT_EQ(ConfirmSellItemPageContent::FeeOf(10, 0.1f), 1);
    EXPECT_EQ(ConfirmSellItemPageContent::FeeOf(15, 0.1f), 2);
    // 100 times 0.125 is 12.5, which is rounded up to 13.
    EXPECT_EQ(ConfirmSellItemPageContent::FeeOf(100, 0.125f), 13);
}

// The event for a changed inventory may be raised in the frame in which the page closes.
TEST_F(ShopTest, ClosingPageIgnoresInventoryUpdates) {
    Open();
    Scene& scene = program->GetScene();
    // The event is raised with no tick in between, so it meets a header that is already marked for
    // destruction.
    scene.Destroy(InventoryHeader::Find(scene)->Owner());
    UserData::OnInventoryUpdated().Raise(UserData::Current());
    RunTicks(1);
    EXPECT_EQ(InventoryHeader::Find(scene), nullptr);
}

TEST_F(ShopTest, CoinsAreCountedAsTheyArrive) {
    Open();
    bool haveAllArrived = false;
    InventoryHeader::Find(program->GetScene())->DisplayChangeCount("gold", 100, {100, 300}, [&] {
        haveAllArrived = true;
    });
    // The count starts below the true balance by the amount that is still on its way.
    EXPECT_EQ(GoldShown(), std::to_string(earned - 100));
    int steps = 0;
    // Looks at the label once per tick and counts how often it changes, so that a single jump to
    // the final number would fail the test.
    for (std::string shown = GoldShown(); !haveAllArrived && steps < 100; RunTicks(1)) {
        if (GoldShown() != shown)
            ++steps;
        shown = GoldShown();
    }
    EXPECT_GT(steps, 5);
    EXPECT_EQ(GoldShown(), std::to_string(earned));
    // After the last coin the label shows the gain for a while and then returns to the balance.
    EXPECT_TRUE(WaitUntil([this] { return GoldShown() == "+100"; }));
    EXPECT_TRUE(WaitUntil([this] { return GoldShown() == std::to_string(earned); }));
}

} // namespace
} // namespace warren
