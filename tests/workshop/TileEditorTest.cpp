// What an object does is set by clicks alone.

#include "BuilderSceneFixture.h"

#include "workshop/editing/OptionPopup.h"
#include "workshop/editing/PointingEditor.h"
#include "workshop/editing/TileEditor.h"
#include "workshop/editing/TileObjectMenu.h"

namespace warren {
namespace {

struct TileEditorTest : BuilderSceneFixture {
    TileEditorTest() { // all cards on one page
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
        RunTicks(15); // the view makes room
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

TEST_F(TileEditorTest, MachinesAreSetByClicksAndSaved) {
    OpenNewLevel();
    ClickAt(PixelOfCard("ground"));
    DragMouse(PixelOf({3, 6}), PixelOf({11, 6}));
    PressKey(SDL_SCANCODE_ESCAPE);

    Put("lever_wood", {3, 6});
    Put("piston", {5, 6});
    PressKey(SDL_SCANCODE_S);
    EXPECT_EQ(ToastText(), "Link this to something: Wooden lever");
    RunTicks(15); // the view shows it
    Edit({3, 6});
    Choose(TileObjectOption::Link);
    ClickAt(PixelOf({5, 6}));
    EXPECT_EQ(Top({3, 6})->linkedObjectIds, std::vector<std::string>{Top({5, 6})->id});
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
    EXPECT_EQ(Top({9, 6})->positionalMovement->vector, Coordinate(0, 3));
    EXPECT_EQ(Top({9, 6})->positionalMovement->speed, 3);

    Put("crate_wood", {11, 6});
    Edit({11, 6});
    Choose(TileObjectOption::Container);
    ChooseCard(Editor().Popup().Cards(), 1);
    EXPECT_EQ(Top({11, 6})->GetContainedObject()->name, "key_metal");

    Edit({4, 6});
    Choose(TileObjectOption::Music);
    ChooseCard(Editor().Popup().Cards(), 2);
    EXPECT_EQ(Top({4, 6})->musicNote, 2);

    PressKey(SDL_SCANCODE_S);
    EXPECT_TRUE(WaitUntil([this] { return ToastText() == "Level saved"; })) << ToastText();
}

} // namespace
} // namespace warren
