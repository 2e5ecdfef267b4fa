// Sets the properties of objects by clicks.

#include "BuilderSceneFixture.h"

#include "builder/operations/PlaceOperation.h"
#include "core/DebugDevice.h"
#include "level/LocalBuilderItemManager.h"
#include "shell/levels/GameplayScene.h"
#include "shell/loading/SceneTransitioner.h"
#include "simulation/entities/machines/ToggleComponent.h"
#include "ui/Child.h"
#include "ui/Picture.h"
#include "workshop/editing/OptionPopup.h"
#include "workshop/editing/PointingEditor.h"
#include "workshop/editing/TileEditor.h"
#include "workshop/editing/TileObjectMenu.h"

#include <set>
#include <tuple>
#include <utility>

namespace warren {
namespace {

struct TileEditorTest : BuilderSceneFixture {
    TileEditorTest() { // makes the window large enough for all cards on one page
        width = 960;
        height = 540;
    }

    TileEditor& Editor() { return *Builder().Hud().tileEditor; }

    TileObjectPtr Top(Coordinate cell) {
        const auto& tile = Definition().TileAtCoordinate(cell);
        return tile ? *std::ranges::max_element(tile->objects, {}, &TileObject::layer) : nullptr;
    }

    void Put(std::string_view name, Coordinate cell) { DragMouse(PixelOfCard(name), PixelOf(cell)); }

    void Edit(Coordinate cell) {
        RightClick(PixelOf(cell));
        ASSERT_EQ(Editor().Cell(), cell);
        RunTicks(15); // waits until the view has moved
    }
    void Choose(TileObjectOption option) {
        const Button* button = Editor().ObjectMenu().ButtonOf(option);
        ASSERT_TRUE(button) << static_cast<int>(option);
        Click(*button);
        RunTicks(15);
    }
    void ChooseCard(const ChoiceBar& bar, int index) {
        Click(bar.CardAt(index));
        RunTicks(2);
    }
};

class TileEditorOnScreenTest : public TileEditorTest, public testing::WithParamInterface<std::pair<int, int>> {};

// The editor opens below the tile, or beside it on low screens such as that of a phone held sideways.
TEST_P(TileEditorOnScreenTest, EditorAndTileAreVisibleAndTheViewComesBack) {
    std::tie(width, height) = GetParam();
    OpenNewLevel();
    constexpr Coordinate Lowest = {7, 4};
    ClickAt(PixelOfCard("ground"));
    DragMouse(PixelOf({7, 5}), PixelOf(Lowest));
    PressKey(SDL_SCANCODE_ESCAPE);
    const Vector2 view = Builder().Stage().Camera().Aim();
    ASSERT_NO_FATAL_FAILURE(Edit(Lowest));
    const Element& panel = Child<Element>(Editor(), "panel");
    const Rect room = Builder().Hud().RoomForLevel();
    const Rect place = panel.RectOnCanvas();
    const Vector2 tile = PixelOf(Lowest) * (1 / panel.GetCanvas()->PixelsPerUnit());
    EXPECT_TRUE(room.Contains({place.x + 1, place.y + 1}) && room.Contains({place.XMax() - 1, place.YMax() - 1}));
    EXPECT_TRUE(room.Contains(tile) && !place.Contains(tile));
    PressKey(SDL_SCANCODE_ESCAPE);
    EXPECT_FALSE(Editor().IsEditing());
    EXPECT_EQ(Builder().Stage().Camera().Aim(), view);
}

INSTANTIATE_TEST_SUITE_P(Screens, TileEditorOnScreenTest, testing::Values(std::pair(960, 540), std::pair(844, 390)));

TEST_F(TileEditorTest, ObjectsConfiguredByClicksWorkInTheGame) {
    OpenNewLevel();
    ClickAt(PixelOfCard("ground"));
    DragMouse(PixelOf({3, 6}), PixelOf({11, 6}));
    PressKey(SDL_SCANCODE_ESCAPE);

    Put("lever_wood", {6, 6}); // next to the rabbit
    Put("piston", {4, 6});
    PressKey(SDL_SCANCODE_S);
    EXPECT_EQ(ToastText(), "Link this to something: Wooden lever");
    RunTicks(15); // waits until the view has moved
    Edit({6, 6});
    Choose(TileObjectOption::Link);
    ClickAt(PixelOf({4, 6}));
    const std::string pistonId = Top({4, 6})->id;
    EXPECT_EQ(Top({6, 6})->linkedObjectIds, std::vector<std::string>{pistonId});
    PressKey(SDL_SCANCODE_ESCAPE);
    EXPECT_TRUE(Editor().IsEditing() && !Builder().Hud().pointingEditor->IsEditing());

    Put("saw_wood", {9, 6});
    EXPECT_FALSE(Editor().IsEditing());
    Edit({9, 6});
    Choose(TileObjectOption::PositionalMovement);
    DragMouse(PixelOf({9, 6}), PixelOf({9, 9}));
    ClickAt(PixelOf({9, 9}));
    RunTicks(15);
    ChooseCard(Builder().Hud().pointingEditor->Cards(), 2);
    const std::string sawId = Top({9, 6})->id;
    EXPECT_EQ(Top({9, 6})->positionalMovement->vector, Coordinate(0, 3));
    EXPECT_EQ(Top({9, 6})->positionalMovement->speed, 3);

    Put("turret_wood_arrow", {10, 6});
    Edit({10, 6});
    Choose(TileObjectOption::RotationDirection);
    Choose(TileObjectOption::RotationSpeed);
    ChooseCard(Editor().Popup().Cards(), 1);
    EXPECT_EQ(Top({10, 6})->rotationalMovement, (RotationalMovement{{2}, false}));

    Put("crate_wood", {11, 6});
    Edit({11, 6});
    Choose(TileObjectOption::Container);
    ChooseCard(Editor().Popup().Cards(), 1);
    EXPECT_EQ(Top({11, 6})->GetContainedObject()->name, "key_metal");

    Edit({8, 6});
    Choose(TileObjectOption::Music);
    ChooseCard(Editor().Popup().Cards(), 2);
    EXPECT_EQ(Top({8, 6})->musicNote, 2);

    PressKey(SDL_SCANCODE_S);
    EXPECT_TRUE(WaitUntil([this] { return ToastText() == "Level saved"; })) << ToastText();

    PressKey(SDL_SCANCODE_P);
    ASSERT_TRUE(WaitUntil([this] { return app->Transitioner().SceneName() == SceneName::Validation; }));
    ASSERT_TRUE(WaitUntil([this] { return !app->Transitioner().IsTransitioning(); }));
    RunTicks(30);
    LevelEnvironment& environment = program->GetScene().Find<GameplayScene>()->Manager().Environment();
    const auto isOut = [&] { return environment.EntityWithObjectId(pistonId)->GetComponent<ToggleComponent>()->isOn; };
    EXPECT_FALSE(isOut());
    PressKey(SDL_SCANCODE_LEFT, 12);
    EXPECT_TRUE(WaitUntil(isOut));
    EXPECT_GT(environment.EntityWithObjectId(sawId)->WorldCenter().y, 6.6f);
}

// Checks all kinds that can be in a level, also those without a card in the toolbox.
TEST_F(TileEditorTest, EveryObjectHasASprite) {
    constexpr Coordinate Place = {3, 6};
    const std::set<std::string> onlyInPlay = {"explosion", "fire", "ice", "poison", "paddle"};
    OpenNewLevel();
    const ChoiceBar& layers = *Child<Element>(Editor(), "layers").GetComponent<ChoiceBar>();
    for (const std::string& name : LocalBuilderItemManager::EntityNames()) {
        const TileObjectPtr object = LocalBuilderItemManager::GetTileObject(name);
        if (object->type == TileObjectType::OffGround || onlyInPlay.contains(name))
            continue;
        object->startCoordinate = Place;
        Builder().Manager().Do(std::make_unique<PlaceOperation>(*object));
        Editor().Edit(Place);
        RunTicks(1);
        const size_t count = Definition().TileAtCoordinate(Place)->objects.size();
        for (size_t i = 0; i < count; ++i)
            EXPECT_TRUE(Child<Picture>(layers.CardAt(static_cast<int>(i)), "picture").GetSprite()) << name;
        Editor().EndEditing();
        Builder().Manager().Undo();
    }
}

TEST_F(TileEditorTest, HolesCanBeLinkedByClicks) {
    constexpr int Hole = 3; // index in the ground's family
    OpenNewLevel();
    ClickAt(PixelOfCard("ground"));
    DragMouse(PixelOf({4, 6}), PixelOf({10, 6}));
    PressKey(SDL_SCANCODE_ESCAPE);
    const std::array<Coordinate, 4> holes = {{{4, 6}, {5, 6}, {9, 6}, {10, 6}}};
    for (const Coordinate cell : holes) {
        Edit(cell);
        Choose(TileObjectOption::Variant);
        ChooseCard(Editor().Popup().Cards(), Hole);
        ASSERT_EQ(Top(cell)->name, "hole");
    }
    const auto link = [this](Coordinate from, Coordinate to) {
        Edit(from);
        Choose(TileObjectOption::Link);
        ClickAt(PixelOf(to));
        PressKey(SDL_SCANCODE_ESCAPE);
        PressKey(SDL_SCANCODE_ESCAPE);
    };
    link(holes[0], holes[1]);
    link(holes[2], holes[3]);
    EXPECT_EQ(Top(holes[0])->linkedObjectIds, std::vector<std::string>{Top(holes[1])->id});
    link(holes[0], holes[3]);
    EXPECT_EQ(Top(holes[0])->linkedObjectIds, std::vector<std::string>{Top(holes[3])->id});
    EXPECT_EQ(Top(holes[1])->linkedObjectIds, std::vector<std::string>{Top(holes[2])->id});
}

// Undo and redo can change what is on the tile. The panel shows the new objects, and closes if there are none.
TEST_F(TileEditorTest, TheMenuFollowsTheTileAndClosesWithIt) {
    OpenNewLevel();
    Put("crate_wood", {7, 7});
    Edit({7, 7});
    EXPECT_EQ(Editor().SelectedId(), Top({7, 7})->id);
    PressKey(SDL_SCANCODE_U);
    EXPECT_EQ(Editor().SelectedId(), Top({7, 7})->id);
    EXPECT_EQ(Top({7, 7})->name, "ground");
    PressKey(SDL_SCANCODE_R);
    PressKey(SDL_SCANCODE_TAB);
    Choose(TileObjectOption::Delete);
    EXPECT_EQ(Top({7, 7})->name, "ground");
    Choose(TileObjectOption::Delete);
    EXPECT_FALSE(Editor().IsEditing());

    const std::function<void()> ends[] = {
        [this] { PressKey(SDL_SCANCODE_ESCAPE); }, [this] { PressKey(SDL_SCANCODE_E); },
        [this] { PressKey(SDL_SCANCODE_T); },      [this] { ClickAt(PixelOf({7, 6})); }, // picks up no object
        [this] { RightClick(PixelOf({3, 8})); },   [this] { DragMouse(PixelOf({7, 6}), PixelOf({7, 8})); },
    };
    for (const auto& end : ends) {
        Edit({7, 6});
        end();
        RunTicks(2);
        EXPECT_FALSE(Editor().IsEditing()) << "after action " << &end - ends;
        EXPECT_FALSE(Builder().IsPulloutMenuDisplayed() || Builder().Hand().IsMoving());
        if (NavBar().eraseToggle->IsOn())
            PressKey(SDL_SCANCODE_E);
    }
}

// One tap opens the menu, and the next one selects the object below.
TEST_F(TileEditorTest, TheMenuWorksWithTouchOrKeysOnly) {
    OpenNewLevel();
    Put("piston", {7, 7});
    const Vector2 pixel = PixelOf({7, 7});
    for (const std::string_view name : {"piston", "ground", "piston"}) {
        Finger(SDL_FINGERDOWN, pixel);
        Finger(SDL_FINGERUP, pixel);
        RunTicks(15);
        EXPECT_EQ(Definition().TileObjectWithId(Editor().SelectedId(), false)->name, name);
    }

    PressKey(SDL_SCANCODE_TAB);
    EXPECT_EQ(Definition().TileObjectWithId(Editor().SelectedId(), false)->name, "ground");
    PressKey(SDL_SCANCODE_2);
    EXPECT_EQ(Definition().TileObjectWithId(Editor().SelectedId(), false)->name, "piston");
    const float before = Top({7, 7})->StartRotation();
    PressKey(SDL_SCANCODE_DOWN); // selects the first card
    PressKey(SDL_SCANCODE_DOWN); // selects the first option below the card
    PressKey(SDL_SCANCODE_RETURN);
    EXPECT_NE(Top({7, 7})->StartRotation(), before);
    EXPECT_EQ(Builder().Hud().messagePanel->Text().Shown(), "Turn it");
    PressKey(SDL_SCANCODE_BACKSPACE);
    EXPECT_FALSE(Editor().IsEditing());
}

TEST_F(TileEditorTest, AControllerReturnsToTheOptionThatItOpened) {
    OpenNewLevel();
    Put("lever_wood", {7, 7});
    DebugDevice controller;
    const auto press = [&](ControllerControl control) { PressOn(controller, control, 5); };
    const auto isSelected = [this](TileObjectOption option) {
        return Editor().ObjectMenu().ButtonOf(option)->IsSelected();
    };
    RunTicks(2);
    Edit({7, 7});
    press(ControllerControl::DPadDown); // selects the first card
    press(ControllerControl::DPadDown); // selects the first option below the card
    press(ControllerControl::Action1);
    EXPECT_TRUE(Builder().Hud().pointingEditor->IsEditing());
    press(ControllerControl::Action2);
    EXPECT_FALSE(Builder().Hud().pointingEditor->IsEditing());
    EXPECT_TRUE(Editor().IsEditing() && isSelected(TileObjectOption::Link));

    press(ControllerControl::DPadRight);
    press(ControllerControl::Action1);
    press(ControllerControl::DPadDown);
    press(ControllerControl::DPadRight);
    press(ControllerControl::Action1);
    EXPECT_EQ(Top({7, 7})->name, "lever_metal");
    EXPECT_TRUE(isSelected(TileObjectOption::Variant));

    Builder().DisplayPulloutMenu(); // a click on a locked card opens the menu, too
    RunTicks(15);
    press(ControllerControl::Start);
    RunTicks(15);
    EXPECT_FALSE(Builder().IsPulloutMenuDisplayed());
    EXPECT_TRUE(isSelected(TileObjectOption::Variant));
}

} // namespace
} // namespace warren
