// An administrator changes the store, the rewards and the toolbox, and a player sees the result.

#include "AdminFixture.h"
#include "SecondProcess.h"

#include "backend/ContentManagers.h"
#include "backend/StoreManagers.h"
#include "backend/items/RemoteInventoryManager.h"
#include "backend/items/RemoteItemManager.h"
#include "backend/records/Notification.h"
#include "backend/records/User.h"
#include "backend/social/RemoteNotificationsManager.h"
#include "engine/Files.h"
#include "engine/RecordJson.h"
#include "server/Database.h"
#include "shell/BuilderNavigator.h"
#include "shell/loading/SceneTransitioner.h"
#include "shell/menu/ZBPageData.h"
#include "ui/Picture.h"
#include "workshop/builder/BuilderHud.h"
#include "workshop/builder/MainToolbox.h"
#include "workshop/builder/ZBPBuilderScene.h"

namespace warren {
namespace {

// Adds dragging and a look into the store to the administrator's fixture. The tests change content
// on the administrator's screens, then check it through the client or as another player.
struct ContentManagersTest : AdminTest {
    // Drags `grip` to a height on the canvas, and holds it there for `ticks`.
    void Drag(const Component& grip, float endHeight, int ticks = 2) {
        const Element& from = *grip.GetComponent<Element>();
        const float scale = from.GetCanvas()->PixelsPerUnit();
        const auto push = [&](Uint32 type, Vector2 place) {
            // Canvas heights count from the bottom, but mouse heights from the top. With a window
            // height of 195 and a scale of 1, a place at height 50 becomes 145.
            PushMouse(type, {place.x * scale, static_cast<float>(height) - place.y * scale});
            RunTicks(2);
        };
        // Taken before the button goes down, because the grip may move during the drag. Only the
        // height changes, so the drag is vertical.
        const Vector2 start = from.MiddleOnCanvas();
        const Vector2 end = {start.x, endHeight};
        push(SDL_MOUSEMOTION, start);
        push(SDL_MOUSEBUTTONDOWN, start);
        // Stops halfway, so that the drag consists of several movements instead of one jump.
        push(SDL_MOUSEMOTION, (start + end) * 0.5f);
        push(SDL_MOUSEMOTION, end);
        // With many ticks, the pointer rests at the end long enough for a list to scroll under it.
        RunTicks(ticks);
        push(SDL_MOUSEBUTTONUP, end);
        Settle();
    }

    // The product with this name that players can buy.
    StoreProduct Sold(const std::string& itemClass, std::string_view name) {
        const auto store = Await(app->Client<RemoteStoreCatalogManager>().GetStore({itemClass}, nullptr));
        const auto* products = store.success->responseObject.storeProductsByItemClass.Find(itemClass);
        // `products` is null if the store has nothing of this class. The iterator is then only a
        // placeholder, which the check of `products` below keeps from being used.
        const auto product =
            products ? std::ranges::find(*products, name, &StoreProduct::displayName) : decltype(products->begin()){};
        // A product that isn't sold comes back as an empty one, so the tests recognise it by its
        // empty id.
        return products && product != products->end() ? *product : StoreProduct();
    }
};

TEST_F(ContentManagersTest, NewRabbitIsSoldAndPlayersAreNotified) {
    // Makes sure that this player exists before all players are told. The last part of the test
    // returns to the same device folder, and so to the same player.
    ASSERT_NO_FATAL_FAILURE(PlayAsAnother());
    ASSERT_NO_FATAL_FAILURE(PlayAsAdmin());
    Open("StoreManagerScene");
    Press("Catalogue 1");
    Press("Clover");
    Write("Amount", "-5");
    Press("Save");
    EXPECT_EQ(ToastText(), "\"Amount\" is a number from 0 to 1000000.");
    Write("Amount", "99");
    // The new amount is typed but not saved yet, so publishing must be refused.
    Press("Publish");
    EXPECT_EQ(ToastText(), "Save what you have changed first.");
    Press("Save");
    EXPECT_EQ(ToastText(), "Clover updated");

    Press("New");
    // The typed skin fills in the rest: "Sea Captain" gives the id part "sea_captain" and the same
    // words as the name.
    Write("Skin", "Sea Captain");
    EXPECT_TRUE(Shows("zb2.rabbit.sea_captain"));
    EXPECT_EQ(Beside<TextField>("Name")->Text(), "Sea Captain");
    Press("Choose a look...");
    // Choosing a look must replace the typed skin and the id that was made from it.
    Press("Captain");
    EXPECT_EQ(Beside<TextField>("Skin")->Text(), "captain");
    EXPECT_TRUE(Shows("zb2.rabbit.captain"));
    // The name looks like markup. The toast, the list and the store must all show it as plain
    // text.
    Write("Name", "<b>Nemo");
    Choose("Price", "Gold");
    Write("Amount", "77");
    Switch("Only in season");
    RunTicks(5);
    // Write() takes the last label with this text, which here belongs to the end of the season, as
    // the message shows.
    Write("Day", "99"); // an invalid day for the end of the season
    Press("Add");
    EXPECT_EQ(ToastText(), "\"Until\" needs a day from 1 to 31.");
    Write("Day", "31");
    Press("Add");
    EXPECT_EQ(ToastText(), "<b>Nemo added");
    EXPECT_TRUE(Shows("<b>Nemo"));
    // The price of 99 is saved by now, but not published.
    EXPECT_EQ(Sold(ItemClass::Rabbit, "Clover").price, 150)
        << "players must see the old price until the new one is published";
    Press("Publish");
    EXPECT_TRUE(ScrollDownTo("Legendary, 120 gems, 0 sold")) << "the administrator must see how many were sold";
    GoBack();
    Press("Tell players...");
    Press("Tell them");
    EXPECT_EQ(ToastText(), "All players are told");

    ASSERT_NO_FATAL_FAILURE(PlayAsAnother());
    const auto& badges = app->Client<RemoteNotificationsManager>();
    EXPECT_TRUE(WaitUntil([&] { return badges.ShouldEnableNotificationBadge(NotificationType::NewItems); }));
    EXPECT_EQ(Sold(ItemClass::Rabbit, "Clover").price, 99);
    // Publishing must leave the products that weren't edited on sale at their price.
    EXPECT_EQ(Sold(ItemClass::Hint, "Hint").price, 50);
    EXPECT_FALSE(Sold(ItemClass::SlowTime, "5 Slow Times").id.empty());
    PlayScene()->DisplayPulloutMenu(ZBPageData::ItemsPageData());
    ASSERT_TRUE(WaitUntil([this] { return Shows("Clover"); }));
    // The new rabbit costs gold, so the list is switched before the search for it.
    Child<Toggle>(program->GetScene().Find<PulloutMenuScene>()->GetCanvas().Root(), "gold").Click();
    RunTicks(20);
    EXPECT_TRUE(ScrollDownTo("<b>Nemo"));
}

// A catalogue applies from a certain game version on. The test moves this limit above and then
// below the version of the running game, and looks at whether hints are still sold.
TEST_F(ContentManagersTest, OldVersionsKeepTheirCatalogue) {
    ASSERT_NO_FATAL_FAILURE(PlayAsAdmin());
    Open("StoreManagerScene");
    Press("New catalogue");
    Press("Catalogue 2");
    Press("Add another...");
    Press("Clover");
    Press("Add");
    // Clover was just added, so the list of items on offer must no longer contain it.
    EXPECT_FALSE(Shows("Clover")) << "an item that is already in the catalogue must not be offered again";
    GoBack();
    EXPECT_TRUE(Shows("Clover"));
    // The running game is older than 99.0, so it must keep using catalogue 1, even after catalogue
    // 2 is published.
    Write("Warren from version", "99.0");
    Press("Save");
    Press("Publish");
    // Catalogue 2 contains only Clover, so publishing it would take these other kinds of items
    // away from the players it applies to.
    ASSERT_TRUE(Shows("Players could no longer buy rings, hints, slow times, level slots. Publish it all the same?"));
    Press("Publish"); // the button in the question, which lies over the first "Publish" button
    EXPECT_EQ(ToastText(), "Published");
    EXPECT_FALSE(Sold(ItemClass::Hint, "Hint").id.empty());
    // Now the running game is new enough for catalogue 2, which has no hints.
    Write("Warren from version", "0.1");
    Press("Save");
    Press("Publish");
    EXPECT_TRUE(Sold(ItemClass::Hint, "Hint").id.empty());

    GoBack();
    // The small button only asks; "Delete" in the question removes the catalogue.
    PressIn("Catalogue 1", "remove");
    Press("Delete");
    EXPECT_FALSE(Shows("Catalogue 1"));
}

TEST_F(ContentManagersTest, NewRewardCanBeFoundInAnEgg) {
    ASSERT_NO_FATAL_FAILURE(PlayAsAdmin());
    Open("RewardManagerScene");
    Press("New");
    Choose("Gives", "Hints");
    Write("How many", "7");
    // The weight is meant to exceed those of the other rewards by far, so that nearly every egg
    // contains this one.
    Write("Weight", "1000000");
    Press("Publish");
    EXPECT_TRUE(Shows("7 hints"));
    EXPECT_FALSE(Shows("Save")) << "a published reward must be withdrawn before it can be changed";

    ASSERT_NO_FATAL_FAILURE(PlayAsAnother());
    SalesItem eggs;
    eggs.id = "eggs";
    eggs.itemClass = ItemClass::Egg;
    eggs.claimableUses = 5; // gives the player five eggs; almost always, at least four contain the new reward
    // Writes the claim straight into the server's database, so that the player has eggs to claim
    // without buying or earning them.
    Database(serverFolder.Path() / "backend.sqlite")
        .Run("INSERT INTO claims (id, user, json) VALUES (?, ?, ?)", eggs.id, User::Current().id, ToJson(eggs));
    const auto claimed = Await(app->Client<RemoteInventoryManager>().ClaimItem(eggs.id, nullptr));
    ASSERT_TRUE(claimed.success);
    // Five eggs with 7 hints each would give 35. The limit of 28 allows for one egg with another
    // reward.
    EXPECT_GE(claimed.success->responseObject.inventory->hint, 7 * 4);
}

TEST_F(ContentManagersTest, RepublishingOnlyDraftsWarnsTheAdministrator) {
    ASSERT_NO_FATAL_FAILURE(PlayAsAdmin());
    Open("RewardManagerScene");
    // Publishing must succeed while there are published rewards. The same button gets another
    // answer once all of them are withdrawn.
    Press("Republish all");
    EXPECT_EQ(ToastText(), "Published");
    auto& rewards = app->Client<RemoteRewardManager>();
    const auto known = Await(rewards.List());
    // Withdraws each reward through the client instead of the screen, and waits for each answer
    // before the next request.
    for (const Reward& reward : known.success->responseObject)
        (void)Await(rewards.Unpublish(reward));
    Press("Republish all");
    EXPECT_EQ(ToastText(), "All are drafts: players find none of them. Open one and publish it.");
}

// Follows a builder item from its creation, through the order of the toolbox, to a player who
// builds. The first part ends with the checks in this process; a second process then starts the
// game afresh with the published items.
TEST_F(ContentManagersTest, NewBuilderItemsAppearInTheToolbox) {
    ASSERT_NO_FATAL_FAILURE(PlayAsAdmin());
    Open("BuilderItemManagerScene");
    Press("Rabbit");
    // Scrolls the old page down first. Otherwise the check for position 0 would prove nothing.
    ScrollTo(*Beside<Toggle>("Faces"));
    Press("New");
    EXPECT_EQ(Child<Scroll>(Screen()->GetCanvas().Root(), "scroll").ScrollPosition(), 0)
        << "a new page must start at its top";
    // No such entity exists yet, so the item must be refused. The template page below then writes
    // a file for it.
    Write("Entity", "crate_of_air");
    Write("Name", "Air");
    Press("Create");
    EXPECT_EQ(ToastText(), "\"Entity\" is no thing that the game knows.");
    Press("New template");
    Write("Entity", "crate_of_air");
    Press("Write");
    std::string entity;
    // Files::Read reports an error by a value that counts as true, so false means that the file
    // was read.
    EXPECT_FALSE(Files::Read(DataFolder::Path() / "entities" / "crate_of_air.json", entity)) << ToastText();
    EXPECT_NE(entity.find("\"is\": \"solid\""), entity.npos) << entity;
    Press("Back");
    // Only the entity is replaced. The name "Air" stays in the form, so turret_wood is later
    // listed as "Air".
    Write("Entity", "turret_wood");
    Press("Create");
    EXPECT_TRUE(Shows("Entity: turret_wood"));

    Press("Toolbox");
    ASSERT_TRUE(
        WaitUntil([this] { return Screen() && app->Transitioner().SceneName() == "BuilderGroupManagerScene"; }));
    Settle();
    Press("main");
    // Moves Rabbit up one place, which must make it the first item.
    PressIn("Rabbit", "up");
    Drag(Child<Picture>(*FindButton("Ground"), "picture"),
         FindButton("Gold")->GetComponent<Element>()->MiddleOnCanvas().y);
    const Rect list = Child<Element>(Screen()->GetCanvas().Root(), "list").RectOnCanvas();
    // The y of a rectangle is its lower edge, so the item is held at the bottom of the list for
    // 200 ticks while the list scrolls to its end.
    Drag(Child<Picture>(*FindButton("Wood Wall"), "picture"), list.y, 200);
    Press("Add items...");
    ASSERT_TRUE(ScrollDownTo("Air"));
    // Air is added behind Wood Wall. That is why wall_wood is expected as the last but one below,
    // and turret_wood as the last.
    Press("Air");
    GoBack();
    Press("Save");
    Press("Publish all");
    EXPECT_EQ(ToastText(), "Builder items published!");

    ASSERT_NO_FATAL_FAILURE(PlayAsAnother());
    const std::vector<std::string> names = LocalBuilderItemManager::GetBuilderGroup("main")->GetBuilderItemNames();
    EXPECT_EQ(names.front(), "rabbit");
    EXPECT_EQ(names[3], "ground") << "Ground must be behind Gold, where it was dragged";
    EXPECT_EQ(names[names.size() - 2], "wall_wood") << "the list must scroll while an item is dragged to its end";
    EXPECT_EQ(names.back(), "turret_wood");

    // Starts a new process, whose game must load the entity at the start, and be able to build with it.
    TemporaryFolder home;
    // The child process reads the address of the backend from this file.
    ASSERT_FALSE(Files::Write(home.Path() / "server", backend->Url()));
    // The name must match the disabled test below exactly. `player` is declared after `home`, so
    // the child process is killed before its data folder is removed.
    const SecondProcess player("ContentManagersTest.DISABLED_SecondPlayerBuilds", home.Path());
    // Blocks until the child reports success. If the child fails or crashes, the pipe closes and
    // this returns false.
    EXPECT_TRUE(player.Hear());
}

// Disabled, so that a normal run of the tests skips it. It is only useful in the child process
// that the test above starts.
TEST_F(ContentManagersTest, DISABLED_SecondPlayerBuilds) {
    // Ends at once without a failure if someone runs the disabled tests directly.
    if (!SecondProcess::Begin())
        return;
    std::string server;
    ASSERT_FALSE(Files::Read(DataFolder::Path() / "server", server));
    Start(server);
    ASSERT_TRUE(WaitUntil([this] { return CanPlay(); })) << Message();
    (void)app->Builder()->BuildLocalLevel("local");
    // The builder opens after a transition, so the scene has to be awaited.
    ASSERT_TRUE(WaitUntil([this] { return program->GetScene().Find<ZBPBuilderScene>() != nullptr; }));
    RunTicks(20);
    const EntityToolbox& toolbox = program->GetScene().Find<ZBPBuilderScene>()->Hud().toolbox->Toolbox();
    ASSERT_TRUE(toolbox.GetToolboxItem("rabbit") && toolbox.GetToolboxItem("gold"));
    // The cards lie side by side, so their order can be read from their x positions.
    const auto xOf = [&](std::string_view card) {
        return toolbox.GetToolboxItem(card)->GetComponent<Element>()->MiddleOnCanvas().x;
    };
    EXPECT_LT(xOf("rabbit"), xOf("gold"));
    EXPECT_LT(xOf("gold"), xOf("ground")) << "the published order must replace the order shipped with the game";
    // Stays silent after a failed check, so that Hear() in the parent process returns false when
    // this process ends.
    if (!HasFailure())
        SecondProcess::Say();
}

} // namespace
} // namespace warren
