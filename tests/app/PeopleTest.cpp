// Tests the player's profile, items and notifications. Each test has its own backend.

#include "AppFixture.h"
#include "client/TestClient.h"

#include "app/items/ItemCollectionCell.h"
#include "app/items/NonConsumableItemCardToggle.h"
#include "app/menu/PulloutMenuExtensions.h"
#include "app/menu/SubPageData.h"
#include "app/menu/TabbedPageContent.h"
#include "app/menu/UserExtensions.h"
#include "app/menu/collection/AttachRingPageContent.h"
#include "app/menu/items/ItemFilter.h"
#include "app/menu/notifications/NotificationRows.h"
#include "app/menu/profile/ProfilePageContent.h"
#include "backend/accounts/GuestName.h"
#include "backend/records/User.h"
#include "backend/records/UserData.h"
#include "backend/social/RemoteNotificationsManager.h"
#include "core/StringExtensions.h"
#include "server/Database.h"
#include "shell/menu/ZBPageData.h"
#include "ui/Button.h"
#include "ui/Child.h"
#include "ui/Label.h"
#include "ui/ScrollList.h"
#include "ui/pullout/PulloutPage.h"

namespace warren {
namespace {

// The tests change the backend's database directly and then check whether the menu notices. Open()
// prepares the player's rabbits and the profile page, Press() and Choose() act on the current
// page, and WaitForList() must follow whatever loads a page before its content is used.
struct PeopleTest : AppTest {
    // It is null until Open() has set it, and the helpers below dereference it.
    PulloutMenu* menu = nullptr;

    void Open(int rabbitCount) {
        width = 380;
        height = 736;
        Start();
        ASSERT_TRUE(WaitUntil([this] { return CanPlay(); })) << Message();
        // The filter is shared by the whole process, so a choice left by an earlier test would
        // otherwise decide which items are listed.
        ItemFilter::Instance().SelectTabIndex(ItemFilter::ItemClassIndex::Rabbit, ItemFilter::CurrencyTypeIndex::Gem);
        // The rabbits must be in the database before the profile page opens, so that its first
        // request already finds them.
        Give(rabbitCount);
        PlayScene()->DisplayPulloutMenu(ZBPageData::ZBPProfilePageData());
        menu = &PlayScene()->Menu();
        WaitForList();
    }

    // Inserts the rabbits in one transaction, with ids counted from 0 and numberIds from 1: a
    // count of 2 gives rabbit0 with number 1 and rabbit1 with number 2. A count of 0 inserts
    // nothing. The current user becomes their owner, so the player must be logged in.
    void Give(int rabbitCount) {
        Database data(folder.Path() / "backend" / "backend.sqlite");
        data.Transaction([&] {
            for (int i = 0; i < rabbitCount; ++i)
                data.Run("INSERT INTO inventoryItems (id, user, itemClass, rarity, json) VALUES (?1, ?2, 'rabbit', 0, "
                         "json_object('itemClass', 'rabbit', 'sourceInfo', json_object('skinName', 'clover', "
                         "'displayName', 'Clover', 'rarity', 0, 'numberId', ?3)))",
                         "rabbit" + std::to_string(i), User::Current().id, static_cast<int64_t>(i + 1));
        });
    }

    void WaitForList() {
        // These ticks let a requested load begin. Without them the menu might not be loading yet,
        // and the wait would end at once.
        RunTicks(2);
        ASSERT_TRUE(WaitUntil([this] { return !menu->IsLoading(); }));
        RunTicks(2);
    }
    // The page is looked up on each call, because loading another page replaces the content.
    PulloutPageContent& Page() { return *menu->Page().PageContent(); }
    // A button may appear only after its page has loaded, so the click waits until it is visible.
    // A failed assertion leaves just this helper, and the test goes on.
    void Press(const char* name) {
        auto& button = Child<Button>(Page(), name);
        ASSERT_TRUE(WaitUntil([&] { return button.Owner().IsActiveInHierarchy(); })) << name;
        button.Click();
        RunTicks(2);
    }
    // Clicks a card in the first row, counted from 0. The cards are collected anew each time
    // because the row may have changed, and at() throws if there is no such column.
    void Choose(size_t column) {
        std::vector<Toggle*> cards;
        const auto& row = static_cast<ItemCollectionCell&>(*Child<ScrollList>(Page(), "list").CellAt(0));
        row.ForEachCard(
            [&](NonConsumableItemCardToggle& card, const InventoryItem&) { cards.push_back(&card.GetToggle()); });
        cards.at(column)->Click();
        RunTicks(2);
    }
};

TEST_F(PeopleTest, MarketTabHasABadgeForNewItems) {
    Open(1);
    auto& shop = *PulloutMenuExtensions::LoadPage<TabbedPageContent>(*menu, ZBPageData::ItemsPageData());
    WaitForList();
    // The market must not be the open tab, since opening it is what clears the badge at the end.
    shop.SelectSubPageData(SubPageData::MyItemsPageData);
    WaitForList();
    Toggle& market = *shop.HeaderButtonForSubPageData(SubPageData::MarketPageData);
    const auto isMarked = [&] { return TransformExtensions::FindRecursive(market.Owner(), "badge")->IsActive(); };
    EXPECT_FALSE(isMarked());
    Database(folder.Path() / "backend" / "backend.sqlite")
        .Run("INSERT INTO notifications (user, type, json) VALUES (?, 1, '{\"type\": 1}')", User::Current().id);
    // The row was written behind the app's back, so the app has to ask for its badges before the
    // tab can be marked.
    app->Client<RemoteNotificationsManager>().GetBadges();
    EXPECT_TRUE(WaitUntil(isMarked));
    Click(market);
    EXPECT_TRUE(WaitUntil([&] { return !isMarked(); }));
}

// A merge takes three rabbits. With two, the same button that otherwise opens the merge page leads
// to the items page.
TEST_F(PeopleTest, OffersTheMarketIfThereAreTooFewRabbitsToMerge) {
    Open(2);
    Press("primary");
    EXPECT_EQ(menu->CurrentPageData(), ZBPageData::ItemsPageData());
}

// Follows a merge from the profile through choosing and confirming to the new rabbit, then equips
// that rabbit.
TEST_F(PeopleTest, ThreeRabbitsMergeIntoABetterOne) {
    Open(3);
    ASSERT_EQ(menu->CurrentPageData(), ZBPageData::ZBPProfilePageData());
    Press("primary");
    WaitForList();
    ASSERT_EQ(menu->CurrentPageData(), ZBPageData::MergeItemsPageData());
    Choose(0);
    Choose(1);
    Press("merge");
    EXPECT_EQ(menu->CurrentPageData(), ZBPageData::MergeItemsPageData()) << "two rabbits aren't enough to merge";
    Choose(2);
    Press("merge");
    ASSERT_EQ(menu->CurrentPageData(), ZBPageData::ConfirmMergeItemsPageData());
    Press("confirm");
    PulloutActionSheet& sheet = menu->Page().ActionSheet();
    ASSERT_TRUE(WaitUntil([&] { return sheet.Owner().IsActiveInHierarchy(); })) << "the new rabbit must be shown";
    RunTicks(20);
    sheet.PrimaryButton().Click();
    WaitForList();
    ASSERT_EQ(menu->CurrentPageData(), ZBPageData::ZBPProfilePageData());
    // Three rabbits became one, and the default rabbit is counted too: 3 - 3 + 1 + 1 = 2.
    EXPECT_EQ(Child<Label>(Page(), "items/number").Shown(), "2")
        << "only the new rabbit and the default rabbit must be left";
    // The new rabbit comes first, before the default one.
    Choose(0);
    ASSERT_TRUE(WaitUntil([&] { return sheet.Owner().IsActiveInHierarchy(); }));
    RunTicks(20);
    sheet.PrimaryButton().Click();
    // Equipping takes a while, so the test waits for an item id before it reads the skin. The id
    // is empty until the new rabbit is worn.
    ASSERT_TRUE(WaitUntil([&] { return !UserData::Current().equippedRabbit.inventoryItemId.empty(); }));
    EXPECT_NE(UserData::Current().equippedRabbit.skinName, "clover");
}

TEST_F(PeopleTest, RabbitSoldElsewhereDoesntCountForTheMerge) {
    Open(4);
    Press("primary");
    WaitForList();
    // Three of four rabbits are chosen. Both rabbit1 and rabbit2 are among them, whether the list
    // begins with rabbit0 or with rabbit3.
    for (size_t column = 0; column < 3; ++column)
        Choose(column);
    const Label& count = Child<Label>(Child<Button>(Page(), "merge"), "text");
    // The text for three chosen rabbits is kept for comparison, so the test doesn't depend on its
    // wording.
    const std::string ready = count.Shown();
    // The sale happens while the menu is closed. It is displayed again without naming a page, so
    // that it returns to the merge page and has to bring the earlier choice up to date.
    const auto sellElsewhere = [this](const char* rabbit) {
        PlayScene()->DismissPulloutMenu();
        RunTicks(20);
        Database(folder.Path() / "backend" / "backend.sqlite")
            .Run("UPDATE inventoryItems SET price = 20, currency = 3 WHERE id = ?", rabbit);
        PlayScene()->DisplayPulloutMenu();
    };
    sellElsewhere("rabbit1");
    EXPECT_TRUE(WaitUntil([&] { return count.Shown() != ready; }));
    // Three rabbits are left, but one of the chosen ones is gone, so two remain chosen and the
    // button must have no effect.
    Press("merge");
    EXPECT_EQ(menu->CurrentPageData(), ZBPageData::MergeItemsPageData());
    // Now 4 - 2 = 2 rabbits are left, and no choice could reach three.
    sellElsewhere("rabbit2");
    EXPECT_TRUE(WaitUntil([&] { return !count.Owner().IsActiveInHierarchy(); }))
        << "merging must not be offered if too few rabbits are left";
}

TEST_F(PeopleTest, DefaultRabbitCanBeEquippedAgain) {
    Open(1);
    PulloutActionSheet& sheet = menu->Page().ActionSheet();
    // Equips the rabbit in the given column through the action sheet. The sheet closes when this
    // is done, so the equipped rabbit can be checked right after the call.
    const auto wear = [&](size_t column) {
        Choose(column);
        ASSERT_TRUE(WaitUntil([&] { return sheet.Owner().IsActiveInHierarchy(); }));
        RunTicks(20);
        sheet.PrimaryButton().Click();
        ASSERT_TRUE(WaitUntil([&] { return !sheet.Owner().IsActiveInHierarchy(); }));
    };
    wear(0);
    EXPECT_EQ(UserData::Current().equippedRabbit.inventoryItemId, "rabbit0");
    // The default rabbit stands behind the owned one, so column 0 is rabbit0 and column 1 is the
    // default.
    wear(1);
    EXPECT_EQ(UserData::Current().equippedRabbit.skinName, "marigold");
    // Going back to rabbit0 shows that the default rabbit can also be replaced again.
    wear(0);
    EXPECT_EQ(UserData::Current().equippedRabbit.skinName, "clover");
}

TEST_F(PeopleTest, ClosingTheMenuDuringAMergeKeepsTheNewItem) {
    Open(3);
    Press("primary");
    WaitForList();
    for (size_t column = 0; column < 3; ++column)
        Choose(column);
    Press("merge");
    Press("confirm");
    // The missing back button is the sign that the merge has begun. Closing the menu before that
    // would not test an interruption.
    ASSERT_TRUE(WaitUntil([this] { return !menu->Page().BackButton().Owner().IsActive(); }))
        << "the player must not be able to go back while the rabbits merge";
    PlayScene()->DismissPulloutMenu();
    RunTicks(20);
    // The menu must really be closed here, or displaying it below would prove nothing.
    ASSERT_FALSE(menu->IsActiveAndEnabled());
    PlayScene()->DisplayPulloutMenu(ZBPageData::ZBPProfilePageData());
    WaitForList();
    EXPECT_EQ(menu->CurrentPageData(), ZBPageData::ZBPProfilePageData());
}

TEST_F(PeopleTest, RingMovesToAnotherRabbit) {
    Open(2);
    Database data(folder.Path() / "backend" / "backend.sqlite");
    data.Run("INSERT INTO inventoryItems (id, user, itemClass, rarity, json) VALUES ('ring', ?, 'ring', 0, "
             "json_object('itemClass', 'ring'))",
             User::Current().id);
    InventoryItem ring;
    ring.id = "ring";
    ring.itemClass = ItemClass::Ring;
    Item worn;
    // The player wears rabbit0 with the ring, which has the same id as the row in the database.
    worn.inventoryItemId = "rabbit0";
    worn.equippedRing = std::make_shared<ItemInfo>(ring.GetItemInfo());
    UserData::UpdateEquippedRabbit(worn);

    auto* page = PulloutMenuExtensions::LoadPage<AttachRingPageContent>(*menu, ZBPageData::AttachRingPageData());
    // The callback runs when the ring has been attached. It loads the profile page, and the test
    // uses that change of page as its signal.
    page->Configure(ring, [this] { menu->LoadPageData(ZBPageData::ZBPProfilePageData()); });
    WaitForList();
    Choose(1);
    menu->Page().ActionSheet().PrimaryButton().Click();
    ASSERT_TRUE(WaitUntil([this] { return menu->CurrentPageData() == ZBPageData::ZBPProfilePageData(); }));
    // A ring can be on one rabbit at a time, so giving it to another takes it from the worn one.
    EXPECT_EQ(UserData::Current().equippedRabbit.equippedRing, nullptr);
}

TEST_F(PeopleTest, DefaultRabbitCanWearARingAndTakeItOff) {
    Open(0);
    Database data(folder.Path() / "backend" / "backend.sqlite");
    data.Run("INSERT INTO inventoryItems (id, user, itemClass, rarity, json) VALUES ('ring', ?, 'ring', 0, "
             "json_object('itemClass', 'ring', 'sourceInfo', json_object('skinName', 'daisy')))",
             User::Current().id);
    // The count is changed both in the database and in the app's copy, so that the two agree when
    // the page decides what to show.
    data.Run("UPDATE users SET data = json_set(data, '$.itemsCount', 1) WHERE id = ?", User::Current().id);
    UserData::Current().itemsCount = 1;
    // Visiting another page makes the profile page open afresh, which is when it can choose the
    // filter.
    menu->LoadPageData(ZBPageData::ZBPSettingsPageData());
    menu->LoadPageData(ZBPageData::ZBPProfilePageData());
    ASSERT_TRUE(WaitUntil([] { return ItemFilter::Instance().IsRingsFilter(); }))
        << "a player without rabbits must see the rings";
    WaitForList();
    // The list shows rings now, so this chooses the ring. Its action sheet leads to the page where
    // a rabbit is picked for it.
    Choose(0);
    PulloutActionSheet& sheet = menu->Page().ActionSheet();
    ASSERT_TRUE(WaitUntil([&] { return sheet.Owner().IsActiveInHierarchy(); }));
    sheet.PrimaryButton().Click();
    ASSERT_TRUE(WaitUntil([this] { return menu->CurrentPageData() == ZBPageData::AttachRingPageData(); }));
    WaitForList();
    // The player owns no rabbit, so the first card here is the default one.
    Choose(0);
    ASSERT_TRUE(WaitUntil([&] { return sheet.Owner().IsActiveInHierarchy(); }));
    sheet.PrimaryButton().Click();
    ASSERT_TRUE(WaitUntil([] { return UserData::Current().equippedRabbit.equippedRing != nullptr; }));
    EXPECT_EQ(UserData::Current().equippedRabbit.equippedRing->inventoryItemId, "ring");

    // The previous page opens again, with the action sheet for the rabbit.
    ASSERT_TRUE(WaitUntil([&] {
        return menu->CurrentPageData() == ZBPageData::ZBPProfilePageData() && sheet.Owner().IsActiveInHierarchy();
    }));
    RunTicks(20);
    // With the ring on, the third button of the sheet takes it off.
    sheet.TertiaryButton().Click();
    EXPECT_TRUE(WaitUntil([&] { return !UserData::Current().equippedRabbit.equippedRing; }));
}

TEST_F(PeopleTest, SoldItemsDisappearFromTheCollection) {
    Open(2);
    Database data(folder.Path() / "backend" / "backend.sqlite");
    data.Run("UPDATE inventoryItems SET price = 50, currency = 2, listedAt = '2999-01-01T00:00:00Z' "
             "WHERE id = 'rabbit0'");
    // The page is loaded again so that it knows the price of rabbit0 before that rabbit
    // disappears.
    menu->LoadPageData(ZBPageData::ZBPProfilePageData());
    WaitForList();
    Choose(0);
    // The list still shows the deleted rabbit. Using its action sheet must reveal that it is gone,
    // close the sheet and update the cards.
    data.Run("DELETE FROM inventoryItems WHERE id = 'rabbit0'");
    PulloutActionSheet& sheet = menu->Page().ActionSheet();
    sheet.PrimaryButton().Click();
    EXPECT_TRUE(WaitUntil([&] { return !sheet.Owner().IsActive(); }));
    EXPECT_TRUE(WaitUntil([this] {
        size_t count = 0;
        const auto& row = static_cast<ItemCollectionCell&>(*Child<ScrollList>(Page(), "list").CellAt(0));
        row.ForEachCard([&](NonConsumableItemCardToggle&, const InventoryItem&) { ++count; });
        return count == 2; // one of them is the default rabbit
    }));

    PlayScene()->DismissPulloutMenu();
    RunTicks(20);
    data.Run("DELETE FROM inventoryItems");
    program->OnResume().Raise(); // must update the list even while it is hidden
    PlayScene()->DisplayPulloutMenu();
    // Once no item is owned, the list has no rows, not even one for the default rabbit.
    EXPECT_TRUE(WaitUntil([this] { return Child<ScrollList>(Page(), "list").Count() == 0; }));
}

// A purchase at a market, for example, changes the filter while the menu is closed.
TEST_F(PeopleTest, FilterChangedWhileTheMenuIsClosedApplies) {
    Open(1);
    PlayScene()->DismissPulloutMenu();
    RunTicks(20);
    ItemFilter::Instance().SelectTabIndex(ItemFilter::ItemClassIndex::Rabbit, ItemFilter::CurrencyTypeIndex::Gem);
    PlayScene()->DisplayPulloutMenu();
    // Count() gives rows, not cards: rabbit0 and the default rabbit share one row.
    EXPECT_TRUE(WaitUntil([this] { return Child<ScrollList>(Page(), "list").Count() == 1; }));
}

TEST_F(PeopleTest, NotificationsAreFetchedWheneverThePageOpens) {
    Open(0);
    menu->LoadPageData(PulloutPageData::Find("notifications_page"));
    WaitForList();
    const ScrollList& list = Child<ScrollList>(Page(), "list");
    const int count = list.Count();
    // Lets another guest follow the player while the menu is closed, then displays the menu again.
    // Returns whether the backend accepted this. Each call needs a device of its own, so that the
    // second follower is a different guest from the first.
    const auto isFollowedMeanwhile = [this](const char* device) {
        PlayScene()->DismissPulloutMenu();
        RunTicks(20);
        const std::string& url = ServerContext::Instance().url;
        // The port is what follows the last colon of the URL, so an ending of ":8080" gives 8080.
        // The first colon would be the one after the scheme.
        TestClient fan{std::stoi(url.substr(url.rfind(':') + 1)), device};
        fan.LogInAsGuest();
        const bool follows = fan.Send("POST", "/userFollows/follow/" + User::Current().id).status == 200;
        PlayScene()->DisplayPulloutMenu();
        return follows;
    };
    ASSERT_TRUE(isFollowedMeanwhile("the device of somebody who follows"));
    EXPECT_TRUE(WaitUntil([&] { return list.Count() > count; }));
    auto& profile = *PulloutMenuExtensions::LoadPage<TabbedPageContent>(*menu, ZBPageData::ZBPProfilePageData());
    EXPECT_TRUE(WaitUntil([this] { return Child<Label>(Page(), "followers/number").Shown() == "1"; }));

    // The same must hold for a tab inside the profile: a second follower has to appear both in the
    // list and in the number above it.
    profile.SelectSubPageData(SubPageData::FollowersPageData);
    const ScrollList& followers = Child<ScrollList>(profile, "list");
    EXPECT_TRUE(WaitUntil([&] { return followers.Count() == 1; }));
    ASSERT_TRUE(isFollowedMeanwhile("the device of another one"));
    EXPECT_TRUE(WaitUntil([&] { return followers.Count() == 2; }));
    EXPECT_TRUE(WaitUntil([&] { return Child<Label>(profile, "followers/number").Shown() == "2"; }));
}

TEST(NotificationRowsTest, RowsWithActionsComeFirstThenTheDays) {
    const auto notification = [](NotificationType type, const char* time) {
        Notification made;
        made.type = type;
        made.createdAt = time;
        return made;
    };
    GetNotificationsPageContentResponse response;
    // An empty response still yields a row, which tells the player that there is nothing.
    EXPECT_TRUE(std::holds_alternative<NotificationRow::Nothing>(NotificationRow::Of(response, {}).at(0)));
    // The four notifications cover two days. The unpassable levels move up to the rows with
    // actions, and the emails get no row, so one notification is left for each day.
    response.notifications = {notification(NotificationType::NewFollowers, "2026-01-02T20:00:00Z"),
                              notification(NotificationType::UnpassableLevelsUnpublished, "2026-01-02T19:00:00Z"),
                              notification(NotificationType::Emails, "2026-01-02T18:00:00Z"),
                              notification(NotificationType::ItemSaleExpired, "2026-01-01T23:00:00Z")};
    // The news is older than the follower of the same day but still comes right after the heading
    // of the day.
    response.latestNewsUpdateCreatedAt = "2026-01-02T01:00:00Z";
    response.claimableSalesItems.resize(1);
    response.availableGemsAdProduct.emplace();
    response.availableDiscordVerificationProduct.emplace();
    // Writes the rows as their indices in the variant, so a change to the order of its types
    // changes the numbers expected below.
    const auto kinds = [&response](const NotificationRow::Offers& offers) {
        std::string text;
        for (const NotificationRow::Any& row : NotificationRow::Of(response, offers))
            text += std::to_string(row.index()) + " ";
        return text;
    };
    // The rows are: sign up, sale, account, gems and unpassable levels; then January 2 with news and a follower; then
    // January 1.
    EXPECT_EQ(kinds({.canSignUp = true, .hasAdReady = true, .hasCommunity = true}), "1 5 9 10 3 4 2 12 4 12 ");
    // The response still has both products, but without the offers the rows 1, 9 and 10 disappear.
    // The rest keeps its order.
    EXPECT_EQ(kinds({}), "5 3 4 2 12 4 12 ");
}

TEST(UserNameTest, GuestsWithoutANameAreCalledGuest) {
    // The name is made from an id in the same way as for real guests, so that it can be recognized
    // as a generated one.
    const std::string made = GuestName::Make("6af644dffc769555cceb7641");
    const auto shown = [](const std::string& name, const std::string& confirmedAt) {
        UserInfo user;
        user.usernameDisplay = name;
        user.confirmedAt = confirmedAt;
        // The colour markup is removed so that the plain names can be compared.
        return StringExtensions::StripColor(UserExtensions::ToRichTextUsername(user));
    };
    EXPECT_EQ(shown(made, ""), "Guest");
    // A confirmed account shows even a generated name. "Guest" needs both a generated name and an
    // empty confirmation time.
    EXPECT_EQ(shown(made, "2026-01-01T00:00:00Z"), made);
    EXPECT_EQ(shown("guestofhonour", ""), "guestofhonour")
        << "a chosen name must be shown even before the account is confirmed";
    EXPECT_EQ(shown("", ""), "");
}

} // namespace
} // namespace warren
