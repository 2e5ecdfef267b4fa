// Uses the builder with mouse, fingers, keys and a controller.

#include "BuilderSceneFixture.h"

#include "backend/FileManager.h"
#include "backend/kingdom/ZBPRemoteInventoryManager.h"
#include "backend/records/UserData.h"
#include "builder/tools/BuilderMarks.h"
#include "core/DebugDevice.h"
#include "engine/Files.h"
#include "presentation/EntityView.h"
#include "presentation/FigureComponent.h"
#include "presentation/LevelView.h"
#include "server/Database.h"
#include "server/LocalBackend.h"
#include "shell/links/DeepLinks.h"
#include "shell/loading/SceneTransitioner.h"
#include "ui/Child.h"
#include "ui/ScrollList.h"
#include "ui/TextField.h"
#include "ui/pullout/PulloutPage.h"
#include "workshop/builder/BuilderControls.h"
#include "workshop/builder/EditFieldPanel.h"
#include "workshop/builder/EditLevelNamePanel.h"
#include "workshop/editing/TileEditor.h"

namespace warren {
namespace {

using BuilderSceneTest = BuilderSceneFixture;

// Goes through one session from the first object to the saved level. The steps depend on each
// other: what one leaves in the hand or in the history is what the next one uses.
TEST_F(BuilderSceneTest, ALevelIsBuiltWithTheMouseAndSaved) {
    OpenNewLevel();
    // Free in a new level: the rabbit starts below it at {7, 6} and the portal stands above it at
    // {7, 8}.
    const Coordinate middle = {7, 7};
    DragMouse(PixelOfCard("gold"), PixelOf(middle));
    EXPECT_TRUE(Has("gold", middle));

    // After a click on a card, the object is in hand. The next click places it.
    ClickAt(PixelOfCard("gold"));
    EXPECT_EQ(Builder().Hand().NameInHand(), "gold");
    ClickAt(PixelOf({8, 7}));
    EXPECT_TRUE(Has("gold", {8, 7}));

    // Pressing the toolbox deletes the held object.
    ClickAt(PixelOf({8, 7}));
    // The click before picked up the gold, and this one deletes it. It also takes land in hand,
    // which the next drag needs for painting.
    ClickAt(PixelOfCard("ground"));
    EXPECT_FALSE(Has("gold", {8, 7}));

    // Painted land is one undo step.
    DragMouse(PixelOf({4, 6}), PixelOf({4, 9}));
    // {4, 8} lies between the ends of the drag, so this also shows that no cells are left out on
    // the way.
    EXPECT_TRUE(Has("ground", {4, 6}) && Has("ground", {4, 8}) && Has("ground", {4, 9}));
    PressKey(SDL_SCANCODE_U);
    EXPECT_FALSE(Has("ground", {4, 6}) || Has("ground", {4, 9}));
    // Undo changes the level but not the hand, so the player can go on painting.
    EXPECT_EQ(Builder().Hand().NameInHand(), "ground");
    PressKey(SDL_SCANCODE_R);
    EXPECT_TRUE(Has("ground", {4, 9}));
    // PushKey leaves the key down until it's pushed again with false, so Ctrl stays held for the
    // next steps too.
    PushKey(SDL_SCANCODE_LCTRL, true);
    PressKey(SDL_SCANCODE_Z);
    EXPECT_FALSE(Has("ground", {4, 9}));
    // With Shift added to Ctrl, Z repeats the step instead of undoing it.
    PushKey(SDL_SCANCODE_LSHIFT, true);
    PushKey(SDL_SCANCODE_Z, true);
    RunTicks(2);
    // The modifiers are released while Z is still down. That must not count as another Z and undo
    // the land again.
    PushKey(SDL_SCANCODE_LSHIFT, false);
    PushKey(SDL_SCANCODE_LCTRL, false);
    RunTicks(2);
    PushKey(SDL_SCANCODE_Z, false);
    RunTicks(2);
    EXPECT_TRUE(Has("ground", {4, 9}));

    // The button is enabled only while there is something to save, so it must be off again after
    // the save.
    ASSERT_TRUE(NavBar().saveButton->IsInteractable());
    PressKey(SDL_SCANCODE_S);
    EXPECT_TRUE(WaitUntil([this] { return ToastText() == "Level saved"; })) << ToastText();
    EXPECT_FALSE(NavBar().saveButton->IsInteractable());
    EXPECT_FALSE(Builder().Manager().HasChanges());

    // The saved level also says how its ground is drawn, which doesn't affect its hash.
    const Level& saved = *Builder().Visit()->level;
    // Reads the definition back from what was stored, as the one in the builder wouldn't show
    // whether the details were written.
    const auto stored = saved.LoadLevelDefinition();
    ASSERT_TRUE(stored);
    const auto& look = (*stored)->TileAtCoordinate({4, 9})->GroundObject()->tilesetInfo;
    EXPECT_TRUE(look && !look->directionsString.empty());
    EXPECT_FALSE((*stored)->sandSpriteNameCoordinates.empty());
    EXPECT_EQ(saved.definitionHash, Definition().GetHashCode());
}

TEST_F(BuilderSceneTest, ALevelIsBuiltWithFingers) {
    constexpr int LongPress = 18; // ticks
    OpenNewLevel();
    BuilderCamera& camera = Builder().Stage().Camera();
    // Touching and releasing a card takes its object in hand, as a click does.
    Finger(SDL_FINGERDOWN, PixelOfCard("gold"));
    Finger(SDL_FINGERUP, PixelOfCard("gold"));
    RunTicks(2);
    BuilderMarks marks;
    Builder().Hand().Draw(marks);
    EXPECT_TRUE(Builder().Hand().IsMoving() && marks.held.empty())
        << "the object must stay hidden until a finger drags it";
    DragFinger(PixelOfCard("gold"), PixelOf({7, 7}));
    EXPECT_TRUE(Has("gold", {7, 7}));

    // A finger pans the view, and after a long press it picks up the object below.
    const Vector2 place = camera.Place();
    DragFinger(PixelOf({7, 7}), PixelOf({9, 7}));
    EXPECT_TRUE(Has("gold", {7, 7}));
    // The view follows the finger: a drag by two cells to the right moves the camera two tiles to
    // the left.
    EXPECT_NEAR(camera.Place().x, place.x - 2, 0.1f);
    // The finger rests for 18 ticks before it moves, so the same gesture now carries the gold
    // instead of moving the view.
    DragFinger(PixelOf({7, 7}), PixelOf({8, 8}), LongPress);
    EXPECT_TRUE(Has("gold", {8, 8}));
    // A long press that doesn't move, on a cell with nothing to pick up, zooms out.
    DragFinger(PixelOf({3, 3}), PixelOf({3, 3}), LongPress);
    EXPECT_TRUE(camera.IsZoomedOut());

    // While the player holds land, one finger paints, and two pan the view.
    const Vector2 card = PixelOfCard("ground");
    Finger(SDL_FINGERDOWN, card);
    Finger(SDL_FINGERUP, card);
    DragFinger(PixelOf({4, 6}), PixelOf({4, 9}));
    EXPECT_TRUE(Has("ground", {4, 6}) && Has("ground", {4, 8}));
    const Vector2 before = camera.Place();
    // Both fingers start on cells without land and move 40 pixels to the right. The first one
    // touches the screen alone for a tick, and even so no land may remain below either of them.
    const Vector2 first = PixelOf({10, 9});
    const Vector2 second = PixelOf({10, 7});
    const Vector2 way = {40, 0};
    Finger(SDL_FINGERDOWN, first, 1);
    Finger(SDL_FINGERDOWN, second, 2);
    Finger(SDL_FINGERMOTION, first + way, 1);
    Finger(SDL_FINGERMOTION, second + way, 2);
    Finger(SDL_FINGERUP, first + way, 1);
    Finger(SDL_FINGERUP, second + way, 2);
    EXPECT_LT(camera.Place().x, before.x - 0.5f);
    EXPECT_FALSE(Has("ground", {10, 9}) || Has("ground", {10, 7}));

    // The player still holds land. Another tap on its card puts the land away.
    EXPECT_TRUE(Builder().Hand().IsBrush());
    Finger(SDL_FINGERDOWN, card);
    Finger(SDL_FINGERUP, card);
    EXPECT_FALSE(Builder().Hand().IsMoving());

    // If another finger turns the page of the toolbox, the card disappears, and the drag is cancelled.
    Finger(SDL_FINGERDOWN, PixelOfCard("crate_wood"));
    Finger(SDL_FINGERMOTION, PixelOf({7, 6}));
    Finger(SDL_FINGERMOTION, PixelOf({7, 7}));
    EXPECT_TRUE(Builder().Hand().IsMoving());
    // Called directly, in place of the second finger.
    Builder().Hud().toolbox->Toolbox().PageRight();
    Finger(SDL_FINGERUP, PixelOf({7, 7}));
    EXPECT_FALSE(Builder().Hand().IsMoving());
}

// Players without mouse and keyboard must be able to build as well.
TEST_F(BuilderSceneTest, AControllerDoesWhatAMouseDoes) {
    ASSERT_NO_FATAL_FAILURE(OpenNewLevel());
    SDL_SetHint(SDL_HINT_JOYSTICK_ALLOW_BACKGROUND_EVENTS, "1"); // needed because the window never has the focus
    // Stands in for a real controller, so the test needs no hardware.
    DebugDevice controller;
    const auto press = [&](ControllerControl control) { PressOn(controller, control, 2); };
    press(ControllerControl::LeftStickUp); // activates the controller's pointer
    // Steers the pointer with the stick in short steps, first sideways and then up or down, until
    // it's within 15 canvas units on both axes. A step can overshoot, so the direction is chosen
    // anew each time. It gives up after 100 steps, and then the checks below fail instead of the
    // test hanging.
    const auto pointAt = [&](Vector2 pixel) {
        constexpr float Near = 15;
        // The pointer is measured in canvas units, so the target is converted from pixels before
        // the two are compared.
        const Vector2 place = Builder().GetCanvas().FromPixels(pixel);
        for (int patience = 100; patience > 0; --patience) {
            const Vector2 way = place - Builder().Hud().controls->hand.value_or(Vector2());
            if (std::abs(way.x) > Near)
                press(way.x < 0 ? ControllerControl::LeftStickLeft : ControllerControl::LeftStickRight);
            else if (std::abs(way.y) > Near)
                press(way.y < 0 ? ControllerControl::LeftStickDown : ControllerControl::LeftStickUp);
            else
                return;
        }
    };
    // Two cells to the right of the rabbit, where a new level has room for the gold.
    const Coordinate free = Definition().TileObjectWithName("rabbit").object->startCoordinate + Coordinate{2, 0};
    pointAt(PixelOfCard("gold"));
    press(ControllerControl::Action1);
    pointAt(PixelOf(free));
    press(ControllerControl::Action1);
    EXPECT_TRUE(Has("gold", free));
    // The button opens the tile editor, closes it and opens it again. It has to end open for the
    // check of the options below.
    for (const bool opens : {true, false, true}) {
        press(ControllerControl::Action2);
        RunTicks(3);
        EXPECT_EQ(Builder().Hud().tileEditor->IsEditing(), opens);
    }
    press(ControllerControl::DPadDown);
    press(ControllerControl::Action1);
    EXPECT_TRUE(Builder().Hud().tileEditor->IsEditing())
        << "the button must press the selected option, not the level behind it";
}

TEST_F(BuilderSceneTest, SelectedTilesMoveTogetherAndTheViewScrollsAtTheEdge) {
    OpenNewLevel();
    PushKey(SDL_SCANCODE_LSHIFT, true);
    // With Shift, the drag selects the cells from {7, 6} to {7, 8}, which hold the rabbit and the
    // portal.
    DragMouse(PixelOf({7, 6}), PixelOf({7, 8}));
    PushKey(SDL_SCANCODE_LSHIFT, false);
    // Starts on the cell between the two and moves the whole selection by two cells. One undo has
    // to bring both back.
    DragMouse(PixelOf({7, 7}), PixelOf({9, 7}));
    EXPECT_TRUE(Has("rabbit", {9, 6}) && Has("portal_ground", {9, 8}));
    PressKey(SDL_SCANCODE_U);
    EXPECT_TRUE(Has("rabbit", {7, 6}) && Has("portal_ground", {7, 8}));

    const BuilderCamera& camera = Builder().Stage().Camera();
    const Vector2 place = camera.Place();
    // Four pixels from the right edge, close enough to make the view scroll while an object is
    // held.
    const Vector2 edge = {static_cast<float>(width) - 4, static_cast<float>(height) / 2};
    MoveMouse(PixelOf({7, 8}));
    Mouse(SDL_MOUSEBUTTONDOWN, PixelOf({7, 8}));
    MoveMouse(edge);
    RunTicks(30);
    EXPECT_GT(camera.Place().x, place.x + 2);
    EXPECT_TRUE(Builder().Hand().IsMoving());

    // When the window loses the focus, the drag is cancelled and the portal returns to its cell.
    // The button is released only afterwards and must not place anything at the edge.
    SDL_Event left = EventOf(SDL_WINDOWEVENT);
    left.window.event = SDL_WINDOWEVENT_FOCUS_LOST;
    SDL_PushEvent(&left);
    RunTicks(1);
    Mouse(SDL_MOUSEBUTTONUP, edge);
    EXPECT_FALSE(Builder().Hand().IsMoving());
    EXPECT_TRUE(Has("portal_ground", {7, 8}));
}

// However slowly the player drags, the view must not scroll, and the family popup must not cover the cell.
TEST_F(BuilderSceneTest, DraggingFromTheToolboxDoesNotScrollTheView) {
    OpenNewLevel();
    const Vector2 place = Builder().Stage().Camera().Place();
    const Vector2 card = PixelOfCard("crate_wood");
    const Vector2 end = PixelOf({6, 4});
    constexpr int Steps = 60;
    // Returns a point on the straight line from the card to the target. Step 60 of 60 is the
    // target itself.
    const auto stepTo = [&card](Vector2 to, int step) {
        return card + (to - card) * (static_cast<float>(step) / Steps);
    };
    MoveMouse(card);
    Mouse(SDL_MOUSEBUTTONDOWN, card);
    RunTicks(2);
    // The popup has to be open at the start, or the drag wouldn't show that it gets out of the
    // way.
    ASSERT_TRUE(Builder().Hud().toolbox->FamilyPopup());
    for (int i = 1; i <= Steps; ++i)
        MoveMouse(stepTo(end, i));
    Mouse(SDL_MOUSEBUTTONUP, end);
    // Compared exactly: even a tiny amount of scrolling would shift the cell below the pointer.
    EXPECT_EQ(Builder().Stage().Camera().Place(), place);
    EXPECT_TRUE(Has("crate_wood", {6, 4}));

    // A mouse that rests at the edge must not scroll the view while a finger drags.
    MoveMouse({4, static_cast<float>(height) / 2});
    const Vector2 next = PixelOf({8, 4});
    Finger(SDL_FINGERDOWN, card);
    for (int i = 1; i <= Steps; ++i)
        Finger(SDL_FINGERMOTION, stepTo(next, i));
    Finger(SDL_FINGERUP, next);
    EXPECT_EQ(Builder().Stage().Camera().Place(), place);
    EXPECT_TRUE(Has("crate_wood", {8, 4}));
}

TEST_F(BuilderSceneTest, TheWheelTurnsPagesOfTheToolboxAndZoomsTheLevel) {
    OpenNewLevel();
    const auto turnWheelOver = [this](Vector2 pixel, int steps) {
        // The wheel event gets no position here, so the mouse must be over the target first.
        MoveMouse(pixel);
        SDL_Event wheel = EventOf(SDL_MOUSEWHEEL);
        wheel.wheel.preciseY = static_cast<float>(steps);
        SDL_PushEvent(&wheel);
        RunTicks(1);
    };
    const EntityToolbox& toolbox = Builder().Hud().toolbox->Toolbox();
    ASSERT_GT(toolbox.MaxPageIndex(), 0);
    const Vector2 card = PixelOfCard("ground");
    // The toolbox is on its first page, so turning back has no effect. The next step forward leads
    // to page 1, and neither of them zooms the level.
    turnWheelOver(card, 1);
    EXPECT_EQ(toolbox.Page(), 0);
    turnWheelOver(card, -1);
    EXPECT_EQ(toolbox.Page(), 1);
    EXPECT_FALSE(Builder().Stage().Camera().IsZoomedOut());
    turnWheelOver(PixelOf({7, 7}), -1);
    EXPECT_TRUE(Builder().Stage().Camera().IsZoomedOut());
}

TEST_F(BuilderSceneTest, AHeldObjectIsShownRotated) {
    OpenNewLevel();
    for (const std::string_view name : {"turret_wood_arrow", "saw_rotating_wood"}) {
        Builder().Hand().TakeNew(name);
        MoveMouse(PixelOf({4, 4}));
        PressKey(SDL_SCANCODE_RIGHT);
        RunTicks(1);
        const auto& views = Builder().Stage().GetView().Views();
        // Of the views in the level, the one with a layer of its own is the object in hand.
        const auto held = std::ranges::find_if(views, [](const EntityView* view) { return view->layer.has_value(); });
        ASSERT_NE(held, views.end());
        // One press of the right arrow key turns the object by 90 degrees, and the view must show
        // that before the object is placed.
        EXPECT_EQ((*held)->Rotation(), 90) << name;
    }
}

TEST_F(BuilderSceneTest, ALockedObjectCanBeBoughtAndPlaced) {
    OpenNewLevel();
    // Gives the player gold directly in the backend's database. The game doesn't notice that by
    // itself, so the next line fetches the inventory again.
    Database(folder.Path() / "backend" / "backend.sqlite")
        .Run("UPDATE users SET data = json_set(data, '$.inventory.gold', 100)");
    Await(app->Client<ZBPRemoteInventoryManager>().GetInventory(nullptr));
    EntityToolbox& toolbox = Builder().Hud().toolbox->Toolbox();
    toolbox.PageRight();
    RunTicks(2);
    const EntityToolboxItem& bomb = *toolbox.GetToolboxItem("bomb");
    EXPECT_FALSE(bomb.IsAvailable());
    PulloutPage& page = Builder().Menu().Page();
    std::vector<const CellView*> lit;
    // Collects the rows of the list whose highlight is active. It clears `lit` first, so repeated
    // calls while waiting don't add the same row twice.
    const auto findLit = [&] {
        lit.clear();
        for (const CellView* row : Child<ScrollList>(*page.PageContent(), "list").VisibleCells()) {
            if (Child<Element>(*row, "highlight").Owner().IsActive())
                lit.push_back(row);
        }
        return !lit.empty();
    };
    // Two locked objects in a row show that the highlight moves to the new one and doesn't stay on
    // the old one as well. The menu is closed only after the first, because the purchase below
    // needs it open.
    for (const auto& [name, shown] : {std::pair("snowman", "Snowman"), std::pair("bomb", "Bomb")}) {
        ClickAt(PixelOfCard(name));
        ASSERT_TRUE(WaitUntil([&] { return findLit() && Child<Label>(*lit[0], "name").Shown() == shown; })) << shown;
        RunTicks(20);
        // Looks again after the ticks, since the list may show other rows by now and `lit` only
        // holds pointers to them.
        findLit();
        EXPECT_EQ(lit.size(), 1u);
        if (name == std::string_view("snowman"))
            PressKey(SDL_SCANCODE_ESCAPE, 30);
    }
    const CellView* wanted = lit[0];
    Click(Child<Button>(*wanted, "Button"));
    RunTicks(20);
    // The button in the row only asks; the purchase needs this confirmation.
    Click(page.ActionSheet().PrimaryButton());
    ASSERT_TRUE(WaitUntil([&] { return bomb.IsAvailable(); })) << page.Toast().Text().Shown();
    // 100 gold minus the bomb's price of 60.
    EXPECT_EQ(UserData::Current().inventory.gold, 40);

    // The menu covers the builder, so it has to be closed before the bomb can be dragged.
    PressKey(SDL_SCANCODE_ESCAPE, 20);
    ASSERT_TRUE(WaitUntil([this] { return !Builder().IsPulloutMenuDisplayed(); }));
    RunTicks(20);
    DragMouse(PixelOfCard("bomb"), PixelOf({7, 7}));
    EXPECT_TRUE(Has("bomb", {7, 7}));
}

TEST_F(BuilderSceneTest, TheTutorialIsShownOnce) {
    OpenNewLevel();
    const auto hint = [this] { return Builder().Hud().messagePanel->Text().Shown(); };
    // Waits for the hint, because it doesn't always change in the same tick as the action that
    // leads to it.
    const auto isTold = [&](const char* text) { return WaitUntil([&] { return hint() == text; }); };
    ASSERT_TRUE(isTold("Drag something into your level")) << hint();
    DragMouse(PixelOfCard("crate_wood"), PixelOf({7, 7}));
    PressKey(SDL_SCANCODE_E);
    // Long enough for a hint to appear, so that its absence means something.
    RunTicks(60);
    EXPECT_NE(hint(), "Right-click it to change it") << "the hint must not appear while the eraser is active";
    PressKey(SDL_SCANCODE_E);
    ASSERT_TRUE(isTold("Right-click it to change it")) << hint();
    // Opens the editor without the mouse. This counts as having changed the object, and the
    // tutorial moves on once the editor is closed.
    Builder().Hud().tileEditor->Edit({7, 7});
    RunTicks(20);
    PressKey(SDL_SCANCODE_ESCAPE);
    ASSERT_TRUE(isTold("Drag it to move it")) << hint();
    DragMouse(PixelOf({7, 7}), PixelOf({8, 7}));
    EXPECT_TRUE(Has("crate_wood", {8, 7}));
    // The three lessons are over, and from here on the panel shows what the level still needs.
    ASSERT_TRUE(isTold("Put 3 gold coins in your level (0/3)")) << hint();

    // The progress must survive a restart: a second new level starts with the goal and not with
    // the first lesson.
    Close();
    Start();
    ASSERT_NO_FATAL_FAILURE(ReturnToKingdom());
    (void)app->Builder()->CreateLevel();
    ASSERT_TRUE(WaitUntil([this] { return IsBuilding(); }));
    RunTicks(60);
    EXPECT_EQ(hint(), "Put 3 gold coins in your level (0/3)");
    PressKey(SDL_SCANCODE_H);
    EXPECT_TRUE(isTold("Drag something into your level")) << "the H key must show the tutorial again";
    PressKey(SDL_SCANCODE_H);
    EXPECT_TRUE(isTold("Put 3 gold coins in your level (0/3)"));
}

TEST_F(BuilderSceneTest, AnInvalidPositionIsRefusedWithAMessage) {
    OpenNewLevel();
    const Coordinate rabbit = Definition().TileObjectWithName("rabbit").object->startCoordinate;
    // The rabbit's own cell can't become a hole, so the level stays as it was and a toast tells
    // the player.
    DragMouse(PixelOfCard("hole"), PixelOf(rabbit));
    EXPECT_FALSE(Has("hole", rabbit));
    EXPECT_EQ(ToastText(), "That can't go there");
}

TEST_F(BuilderSceneTest, ALevelCanBeRenamedWithTheKeyboard) {
    OpenNewLevel();
    // Opens the name panel with its shortcut, types one letter and submits with Return. The ticks
    // give the panel time to open and take the text.
    const auto name = [this](char letter) {
        PressKey(SDL_SCANCODE_N);
        RunTicks(10);
        SDL_Event written = EventOf(SDL_TEXTINPUT);
        written.text.text[0] = letter;
        SDL_PushEvent(&written);
        RunTicks(2);
        PressKey(SDL_SCANCODE_RETURN);
    };
    name('A');
    EXPECT_TRUE(WaitUntil([this] { return ToastText() == "Name saved"; })) << ToastText();
    EXPECT_EQ(Builder().Visit()->level->name, "A");

    // Makes the server unreachable and keeps its real address to restore it below.
    const std::string backend = std::exchange(ServerContext::Instance().url, "http://127.0.0.1:1");
    name('C');
    EXPECT_TRUE(WaitUntil([this] { return ToastText().starts_with("No connection"); })) << ToastText();
    RunTicks(10);
    const TextField& field = Builder().Hud().editNamePanel->GetComponent<EditFieldPanel>()->InputField();
    EXPECT_EQ(field.Text(), "C") << "the typed name must be kept after an error";
    const auto* toast = NotificationPanel::FindMainPanel(program->GetScene())->GetComponent<Element>();
    // Vertical positions grow upwards, so the top of the toast must lie below the bottom of the
    // field. Otherwise the error would cover the name that the player wants to send again.
    EXPECT_LT(toast->RectOnCanvas().y + toast->RectOnCanvas().height, field.GetComponent<Element>()->RectOnCanvas().y);
    ServerContext::Instance().url = backend;
    // Submits the kept name without typing it again.
    PressKey(SDL_SCANCODE_RETURN);
    EXPECT_TRUE(WaitUntil([this] { return Builder().Visit()->level->name == "C" && ToastText() == "Name saved"; }));

    PressKey(SDL_SCANCODE_P);
    ASSERT_TRUE(WaitUntil([this] { return !app->Transitioner().IsTransitioning() && !IsBuilding(); }))
        << "after renaming, letter keys must work as shortcuts again";
    RunTicks(20);
    // The panel also works while the level is being tried out, and the name shown in that scene
    // must follow.
    name('B');
    const auto* trial = program->GetScene().Find<ZBPGameplayScene>();
    EXPECT_EQ(Child<Label>(Child<Element>(trial->GetCanvas(), "level_name"), "text").Shown(), "B");
}

TEST_F(BuilderSceneTest, TheNameCanBeSubmittedOnUprightScreens) {
    // Set before the app starts, so that the builder is laid out for an upright screen from the
    // beginning.
    width = 390;
    height = 844;
    OpenNewLevel();
    Click(*Builder().Hud().renameButton);
    RunTicks(20);
    Builder().Hud().editNamePanel->GetComponent<EditFieldPanel>()->InputField().SetText("Home");
    Click(Child<Button>(*Builder().Hud().editNamePanel, "submit"));
    // The tap on the button must submit the name and not open the menu.
    EXPECT_FALSE(Builder().IsPulloutMenuDisplayed());
    EXPECT_EQ(Builder().Visit()->level->name, "Home");
}

TEST_F(BuilderSceneTest, AnIncompleteLevelIsNotSavedAndTheMessageSaysWhy) {
    OpenNewLevel();
    PressKey(SDL_SCANCODE_E);
    EXPECT_TRUE(NavBar().eraseToggle->IsOn());
    // The rabbit's cell in a new level. A level can't do without the rabbit, so the panel names it
    // at once.
    ClickAt(PixelOf({7, 6}));
    EXPECT_FALSE(Definition().TileObjectWithName("rabbit"));
    EXPECT_EQ(Builder().Hud().messagePanel->Text().Shown(), "Your level still needs this: Rabbit");
    PressKey(SDL_SCANCODE_S);
    EXPECT_EQ(ToastText(), "Your level still needs this: Rabbit");
    // The refused save must not mark the level as saved, or the player could lose the edits.
    EXPECT_TRUE(Builder().Manager().HasChanges());
}

TEST_F(BuilderSceneTest, SavingCanBeRetriedAfterALostConnection) {
    LocalBackend::Settings settings;
    // This backend has a folder of its own, which keeps its data while it's stopped.
    settings.data.folder = folder.Path() / "theirs";
    auto backend = std::make_unique<LocalBackend>(settings);
    // The second backend must listen on the same port as the first, since the game keeps the
    // address that it was started with.
    settings.http.port = backend->Port();
    OpenNewLevel(backend->Url());
    DragMouse(PixelOfCard("gold"), PixelOf({7, 7}));
    // Destroying the backend stops it, which is how the connection gets lost.
    backend.reset();
    PressKey(SDL_SCANCODE_S);
    EXPECT_TRUE(WaitUntil([this] { return ToastText() == "No connection. Your level is kept on this device."; }))
        << ToastText();
    // The edit is still there and the button is still enabled, so the player can simply try again.
    EXPECT_TRUE(Has("gold", {7, 7}) && NavBar().saveButton->IsInteractable());

    backend = std::make_unique<LocalBackend>(settings);
    PressKey(SDL_SCANCODE_S);
    EXPECT_TRUE(WaitUntil([this] { return ToastText() == "Level saved"; })) << ToastText();
    EXPECT_FALSE(Builder().Manager().HasChanges());
}

TEST_F(BuilderSceneTest, LeavingAsksAboutUnsavedChanges) {
    OpenNewLevel();
    // Kept for later, because Visit returns null as soon as another scene is open.
    const std::string id = Builder().Visit()->level->id;
    DragMouse(PixelOfCard("gold"), PixelOf({7, 7}));
    const auto question = [this] {
        const Modal* modal = Builder().Modals().DisplayedModal();
        return modal ? modal->Owner().name : std::string();
    };
    (void)app->Navigator().PlayKingdomLevel("forest_1");
    ASSERT_TRUE(WaitUntil([&] { return question() == "LeaveBuilderModal"; }));
    RunTicks(10);
    // Escape means staying: the question disappears and the builder still has the edits.
    PressKey(SDL_SCANCODE_ESCAPE);
    ASSERT_TRUE(WaitUntil([&] { return question().empty(); }));
    EXPECT_TRUE(Has("gold", {7, 7}));

    (void)app->Navigator().PlayKingdomLevel("forest_1");
    ASSERT_TRUE(WaitUntil([&] { return question() == "LeaveBuilderModal"; }));
    RunTicks(10);
    // The action button agrees to leave. The gold must be there when the same level is opened
    // again.
    Builder().Modals().DisplayedModal()->ActionButton().Click();
    EXPECT_TRUE(WaitUntil([this] { return CanPlay(); })) << Message();
    (void)app->Builder()->BuildLevel(id);
    ASSERT_TRUE(WaitUntil([this] { return IsBuilding(); }));
    EXPECT_TRUE(Has("gold", {7, 7}));
}

TEST_F(BuilderSceneTest, ResumingWithoutALevelCreatesOne) {
    Start();
    ASSERT_TRUE(WaitUntil([this] { return CanPlay(); })) << Message();
    // The link names no level and the player has none yet, so a new one must be created instead of
    // showing an error.
    app->Links().OnDeepLinkActivated("warren://build");
    EXPECT_TRUE(WaitUntil([this] { return IsBuilding(); })) << Message();
}

TEST_F(BuilderSceneTest, UnsavedEditsAreOfferedAfterARestart) {
    OpenNewLevel();
    DragMouse(PixelOfCard("gold"), PixelOf({7, 7}));
    // Selects the gold at {7, 7} and the portal at {7, 8}. The drag then moves both by two cells,
    // to {9, 7} and {9, 8}.
    PushKey(SDL_SCANCODE_LSHIFT, true);
    DragMouse(PixelOf({7, 7}), PixelOf({7, 8}));
    PushKey(SDL_SCANCODE_LSHIFT, false);
    DragMouse(PixelOf({7, 7}), PixelOf({9, 7}));
    // Restarts the game and checks two states: first the saved level, without the gold and with
    // the portal in its old place, then the unsaved edits after the player accepts them.
    const auto comeBack = [this] {
        Close();
        Start();
        ASSERT_TRUE(WaitUntil([this] { return CanPlay() || IsBuilding(); })) << Message();
        if (CanPlay()) // the game has opened the level to play it, not to build it
            (void)app->Builder()->ResumeBuildLevel();
        ASSERT_TRUE(WaitUntil([this] { return IsBuilding(); }));
        EXPECT_TRUE(Has("portal_ground", {7, 8}) && !Has("gold", {7, 7}));
        RunTicks(20);
        const Modal* offer = Builder().Modals().DisplayedModal();
        ASSERT_TRUE(offer && offer->Owner().name == "UnsavedEditsModal");
        Click(offer->ActionButton());
        EXPECT_TRUE(Has("portal_ground", {9, 8}) && Has("gold", {9, 7}));
        EXPECT_TRUE(Builder().Manager().HasChanges());
        RunTicks(20);
    };
    comeBack(); // restarts while the moved tiles are still selected
    // Picks up the gold and leaves it in the hand, with the button still down. Its cell is empty
    // at that moment, but the edits offered next must have it back at {9, 7}.
    MoveMouse(PixelOf({9, 7}));
    Mouse(SDL_MOUSEBUTTONDOWN, PixelOf({9, 7}));
    MoveMouse(PixelOf({5, 5}));
    EXPECT_TRUE(Builder().Hand().IsMoving() && !Has("gold", {9, 7}));
    comeBack(); // restarts while the player holds an object, which goes back to its cell
    // The history is restored along with the edits: one undo moves both objects back together.
    PressKey(SDL_SCANCODE_U);
    EXPECT_TRUE(Has("portal_ground", {7, 8}) && !Has("gold", {9, 7}));
}

TEST_F(BuilderSceneTest, ALocalLevelIsSavedOnTheDevice) {
    // Starts the game and opens the local level. It's used for the first visit and after each
    // restart, and every call needs the game to be closed.
    const auto open = [this] {
        Start();
        ASSERT_TRUE(WaitUntil([this] { return CanPlay(); })) << Message();
        (void)app->Builder()->BuildLocalLevel("local");
        ASSERT_TRUE(WaitUntil([this] { return IsBuilding(); }));
    };
    ASSERT_NO_FATAL_FAILURE(open());
    const std::string id = Builder().Visit()->level->id;
    EXPECT_TRUE(id.starts_with("local.")) << id;
    app->Links().OnDeepLinkActivated("warren://build/local.gone");
    EXPECT_TRUE(WaitUntil([this] { return Message() == "LevelRemovedModal"; }));
    RunTicks(10);
    // Closes the message, so the level below can be used again.
    PressKey(SDL_SCANCODE_SPACE);
    RunTicks(10);
    EXPECT_EQ(Builder().Visit()->level->id, id) << "a link to a missing level must not close the open one";
    DragMouse(PixelOfCard("gold"), PixelOf({7, 7}));
    PressKey(SDL_SCANCODE_S);
    // No waiting here, because the level is written to the device and not sent to a server.
    EXPECT_EQ(ToastText(), "Level saved");
    EXPECT_FALSE(Builder().Manager().HasChanges());
    // This gold isn't saved, so it must be gone after the restart although the new name is kept.
    DragMouse(PixelOfCard("gold"), PixelOf({8, 7}));
    Builder().Hud().editNamePanel->Submit("Home");
    RunTicks(2);
    Close();
    ASSERT_NO_FATAL_FAILURE(open());
    EXPECT_EQ(Builder().Visit()->level->id, id);
    EXPECT_EQ(Builder().Visit()->level->name, "Home");
    EXPECT_TRUE(Has("gold", {7, 7}));
    EXPECT_FALSE(Has("gold", {8, 7})) << "renaming must not save other changes";
    Close();

    const auto file = folder.Path() / "levels" / id;
    // Makes both the current file and the one before it unreadable, so nothing can be restored.
    // Write returns something that is true on failure, hence ASSERT_FALSE.
    for (const auto& version : {file, FileManager::PreviousFile(file)})
        ASSERT_FALSE(Files::Write(version, "no level"));
    ASSERT_NO_FATAL_FAILURE(open());
    // The player gets a new level with another id, and the unreadable file stays on the disk
    // instead of being overwritten.
    EXPECT_NE(Builder().Visit()->level->id, id);
    EXPECT_TRUE(std::filesystem::exists(file));
}

TEST_F(BuilderSceneTest, TryingTheLevelKeepsHistoryAndView) {
    OpenNewLevel();
    DragMouse(PixelOfCard("gold"), PixelOf({7, 7}));
    // Dragging with the right button moves the view. Three cells to the right take the camera
    // three tiles to the left, here to about 4.5.
    DragMouse(PixelOf({3, 3}), PixelOf({6, 4}), SDL_BUTTON_RIGHT);
    const Vector2 place = Builder().Stage().Camera().Place();
    EXPECT_NEAR(place.x, 4.5f, 0.2f);
    PressKey(SDL_SCANCODE_SPACE);
    RunTicks(10);
    // Measured after zooming out, so the check below shows that the zoom is restored and not only
    // the position.
    const float widthFromAfar = PixelsPerTile();
    PressKey(SDL_SCANCODE_P);
    // Waits for the scene first and then for the end of the transition, since input during a
    // transition wouldn't reach the scene.
    ASSERT_TRUE(WaitUntil([this] { return app->Transitioner().SceneName() == SceneName::Validation; }));
    ASSERT_TRUE(WaitUntil([this] { return !app->Transitioner().IsTransitioning(); }));
    RunTicks(20);
    PressKey(SDL_SCANCODE_B);
    ASSERT_TRUE(WaitUntil([this] { return IsBuilding(); }));
    EXPECT_EQ(Builder().Stage().Camera().Place(), place);
    EXPECT_NEAR(PixelsPerTile(), widthFromAfar, 0.01f);
    EXPECT_TRUE(Builder().Manager().HasChanges()); // the level was only tried out, not saved
    // The history has survived both scene changes, so undo still removes the gold.
    PressKey(SDL_SCANCODE_U);
    EXPECT_FALSE(Has("gold", {7, 7}));
}

TEST_F(BuilderSceneTest, TheRabbitWearsThePlayersOutfit) {
    OpenNewLevel();
    // Changes only the skin of a copy and equips that, while the builder is already open. The
    // rabbit in the view must change without the level being opened again.
    Item rabbit = UserData::Current().equippedRabbit;
    rabbit.skinName = "clover";
    UserData::UpdateEquippedRabbit(rabbit);
    const LevelView& view = Builder().Stage().GetView();
    const EntityView& shown = *view.FindView(*view.Environment().EntityWithName("rabbit"));
    EXPECT_EQ(shown.Owner().GetComponent<FigureComponent>()->ActiveRig()->Skin().name, "clover");
}

TEST_F(BuilderSceneTest, ChangingTheThemeKeepsLevelHistoryAndView) {
    OpenNewLevel();
    DragMouse(PixelOfCard("gold"), PixelOf({7, 7}));
    const Theme before = Definition().theme;
    const Vector2 place = Builder().Stage().Camera().Place();
    const float widthFromNear = PixelsPerTile();
    PressKey(SDL_SCANCODE_SPACE);
    RunTicks(10);
    // Three presses go through the themes and back to the first one. After each press, the running
    // level must have the same theme as the definition.
    for (int i = 0; i < 3; ++i) {
        PressKey(SDL_SCANCODE_T);
        EXPECT_TRUE(Has("gold", {7, 7}));
        EXPECT_EQ(Builder().Stage().Game().Environment().GetTheme(), Definition().theme);
    }
    EXPECT_EQ(Definition().theme, before);
    EXPECT_EQ(Builder().Stage().Camera().Place(), place);
    // The zoomed-out view shows tiles at two thirds of their size, and changing the theme must not
    // reset that.
    EXPECT_NEAR(PixelsPerTile(), widthFromNear / 1.5f, 0.01f);
    // A single undo reaches the gold, so the theme changes haven't added steps in front of it.
    PressKey(SDL_SCANCODE_U);
    EXPECT_FALSE(Has("gold", {7, 7}));
}

} // namespace
} // namespace warren
