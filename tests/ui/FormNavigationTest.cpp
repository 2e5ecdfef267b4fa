/*
 * Checks how keys and controller buttons move the selection through forms, click controls, and
 * raise the submit and back events. A test reads templates, opens the canvas, makes an object, and
 * puts its FormNavigation on key layer 1, which is also made the active layer so that the form
 * hears the presses. It then plays a series of presses and compares the names of the selected
 * controls, or the events heard, with the expected ones. With lists it also waits between presses,
 * because the selection moves along with the scrolling.
 */
#include "ui/keys/FormNavigation.h"
#include "ui/Button.h"
#include "ui/Child.h"
#include "ui/Dropdown.h"
#include "ui/ScrollList.h"
#include "ui/Slider.h"
#include "ui/TextField.h"
#include "ui/Toggle.h"
#include "ui/WorkedInterface.h"

namespace warren {
namespace {

struct FormNavigationTest : WorkedInterface {
    FormNavigation* form = nullptr;

    // Opens a column of first, second, off and a row with left and right. The off button is
    // disabled, so the keys have to pass over it, and second is the default selection. The
    // template page, a form without controls, is only read here, not made.
    void OpenForm() {
        Read(R"({"page": {"FormNavigation": {}}, "test_form": {
            "FormNavigation": {"defaultSelection": "second"}, "Column": {"gap": 10},
            "children": {
                "first": {"is": "button"}, "second": {"is": "button"}, "off": {"is": "button"},
                "last": {"Row": {"gap": 10}, "children": {"left": {"is": "button"}, "right": {"is": "button"}}}}}})");
        Open();
        form = canvas->Make("test_form").GetComponent<FormNavigation>();
        form->keyListenerLayer = 1;
        Child<Button>(*form, "off").SetInteractable(false);
        keys->SetActiveKeyListenerLayer(1);
    }
};

TEST_F(FormNavigationTest, KeysSelectTheNearestControlAndWrapAround) {
    OpenForm();
    std::string way;
    // The first Down only selects the default, second. The next passes over the disabled off to
    // left, Right and Left go to right and back, and Tab goes on to right. Down then wraps to
    // first, Up wraps back to left, and Tab ends at right.
    for (const SDL_Scancode key : {SDL_SCANCODE_DOWN, SDL_SCANCODE_DOWN, SDL_SCANCODE_RIGHT, SDL_SCANCODE_LEFT,
                                   SDL_SCANCODE_TAB, SDL_SCANCODE_DOWN, SDL_SCANCODE_UP, SDL_SCANCODE_TAB}) {
        PressKey(key);
        way += SelectedName() + " ";
    }
    EXPECT_EQ(way, "second left right left right first left right ");
}

// A form below a bar of buttons, as in the menu. After the last control of the form, Tab leads to the bar.
TEST_F(FormNavigationTest, TabFollowsTheReadingOrder) {
    Read(R"({"login": {"Column": {"gap": 10}, "children": {
        "bar": {"FormNavigation": {}, "Row": {"gap": 10, "isEven": true}, "children": {
            "profile": {"is": "icon_button"}, "search": {"is": "icon_button"}, "settings": {"is": "icon_button"}}},
        "form": {"FormNavigation": {}, "Column": {"gap": 10}, "children": {
            "mail": {"is": "text_field"},
            "who": {"Row": {"gap": 10}, "children": {"name": {"is": "text_field", "Element": {"width": 200}},
                                                     "age": {"is": "text_field", "Element": {"width": 60}}}},
            "password": {"is": "text_field"}, "terms": {"is": "check_box", "Element": {"x": "Left"}},
            "go": {"is": "button"}}}}}})");
    Open();
    const SceneObject& page = canvas->Make("login");
    for (FormNavigation* each : page.GetComponentsInChildren<FormNavigation>())
        each->keyListenerLayer = 1;
    keys->SetActiveKeyListenerLayer(1);
    // Neighbours are found by their position, so the page needs a layout before the first key.
    Frame();
    canvas->Select(&Child<TextField>(*page.GetComponent<Element>(), "mail").Owner());
    std::string way;
    for (int i = 0; i < 6; ++i) {
        PressKey(SDL_SCANCODE_TAB);
        way += SelectedName() + " ";
    }
    EXPECT_EQ(way, "name age password terms go profile ");
    PressKey(SDL_SCANCODE_UP); // wraps around
    way.clear();
    // The Up before this led from profile to go, so the five steps back start there and end at
    // mail. Shift has to stay down for all of them.
    PressedDevices::Set(SDL_SCANCODE_LSHIFT, true);
    for (int i = 0; i < 5; ++i) {
        PressKey(SDL_SCANCODE_TAB);
        way += SelectedName() + " ";
    }
    PressedDevices::Set(SDL_SCANCODE_LSHIFT, false);
    EXPECT_EQ(way, "terms password age name mail ");
}

// Two panels side by side, below a row of buttons. The keys lead through the fields of one panel, and across to the
// other.
TEST_F(FormNavigationTest, KeysLeadThroughPanelsSideBySide) {
    // The price field stands at the right edge and save at the left, so neither is straight above
    // the other. Down from sold must still stop at price before it reaches save, and Up must take
    // the same way back.
    Read(R"({"desk": {"Column": {"gap": 10}, "FormNavigation": {}, "children": {
        "bar": {"Grid": {"cellWidth": 90, "cellHeight": 44, "gap": {"x": 8, "y": 6}}, "children": {
            "kingdom": {"is": "button"}, "store": {"is": "button"}, "rewards": {"is": "button"}}},
        "panels": {"Row": {"gap": 12}, "Element": {"grow": 1}, "children": {
            "actions": {"Grid": {"columns": 2, "cellHeight": 40}, "Element": {"width": 150}, "children": {
                "create": {"is": "button"}, "publish": {"is": "button"}}},
            "record": {"Column": {"gap": 8}, "Element": {"grow": 1}, "children": {
                "close": {"is": "icon_button", "Element": {"x": "Right"}},
                "name": {"is": "text_field", "Element": {"margin": {"left": 60}}},
                "sold": {"is": "check_box", "Element": {"x": "Left", "margin": {"left": 60}}},
                "price": {"is": "text_field", "Element": {"x": "Right", "width": 60}},
                "save": {"is": "button", "Element": {"x": "Left", "width": 60}}}}}}}}})");
    Open();
    const SceneObject& page = canvas->Make("desk");
    page.GetComponent<FormNavigation>()->keyListenerLayer = 1;
    keys->SetActiveKeyListenerLayer(1);
    Frame();
    canvas->Select(&Child<Button>(*page.GetComponent<Element>(), "publish").Owner());
    std::string way;
    for (const SDL_Scancode key :
         {SDL_SCANCODE_RIGHT, SDL_SCANCODE_DOWN, SDL_SCANCODE_DOWN, SDL_SCANCODE_DOWN, SDL_SCANCODE_DOWN,
          SDL_SCANCODE_UP, SDL_SCANCODE_UP, SDL_SCANCODE_UP, SDL_SCANCODE_UP}) {
        PressKey(key);
        way += SelectedName() + " ";
    }
    EXPECT_EQ(way, "close name sold price save price sold name close ");

    const auto& sold = Child<Toggle>(*page.GetComponent<Element>(), "sold");
    canvas->Select(&sold.Owner());
    PressKey(SDL_SCANCODE_SPACE);
    EXPECT_TRUE(sold.IsOn());
}

TEST_F(FormNavigationTest, TabsAndRingsWrapAround) {
    Read(R"({"tabbed_form": {"FormNavigation": {}, "children": {"tabs": {"is": "tabs", "children": {
                 "first": {"is": "tab"}, "second": {"is": "tab"}, "third": {"is": "tab"}}}}},
             "bar": {"FormNavigation": {"isRing": true}, "Row": {"gap": 10}, "children": {
                 "first": {"is": "button"}, "second": {"is": "button"}, "third": {"is": "button"}}}})");
    Open();
    for (const char* name : {"tabbed_form", "bar"}) {
        SceneObject& object = canvas->Make(name);
        object.GetComponent<FormNavigation>()->keyListenerLayer = 1;
        keys->SetActiveKeyListenerLayer(1);
        std::string way;
        // With nothing selected, Right only selects first. Left then wraps to third, Right wraps
        // back to first, and the last Right goes to second. The tabs do so without a setting,
        // while the row of buttons has isRing.
        for (const SDL_Scancode key : {SDL_SCANCODE_RIGHT, SDL_SCANCODE_LEFT, SDL_SCANCODE_RIGHT, SDL_SCANCODE_RIGHT}) {
            PressKey(key);
            way += SelectedName() + " ";
        }
        EXPECT_EQ(way, "first third first second ") << name;
        // Both objects use layer 1, so the first one and its selection have to be gone before the
        // second gets keys.
        scene.Destroy(object);
        Frame();
    }
}

TEST_F(FormNavigationTest, AFormWithoutControlsLeavesTheKeysToTheOneBelow) {
    OpenForm();
    // This form has no controls and shares the layer with test_form. The keys must go past it and
    // select the default control of the other form.
    canvas->Make<FormNavigation>("page").keyListenerLayer = 1;
    keys->SetActiveKeyListenerLayer(1);
    for (const SDL_Scancode key : {SDL_SCANCODE_DOWN, SDL_SCANCODE_RETURN}) {
        canvas->Select(nullptr);
        PressKey(key);
        EXPECT_EQ(SelectedName(), "second");
    }
}

TEST_F(FormNavigationTest, LinksLeadPastDisabledControls) {
    OpenForm();
    auto& first = Child<Button>(*form, "first");
    auto& off = Child<Button>(*form, "off");
    auto& right = Child<Button>(*form, "right");
    // The links make a chain from first over off to right. As off is disabled, Down follows its
    // link as well and arrives at right, although second is the nearest enabled control.
    SelectableExtensions::SetNavigateVerticallyBetween(first, off);
    SelectableExtensions::SetNavigateVerticallyBetween(off, right);
    canvas->Select(&first.Owner());
    PressButton(ControllerControl::DPadDown);
    EXPECT_EQ(SelectedName(), "right");
    // A link from a control to itself keeps the selection in place in that direction.
    SelectableExtensions::SetNavigateTo(first, &first, {Nav::Down});
    canvas->Select(&first.Owner());
    PressKey(SDL_SCANCODE_DOWN);
    EXPECT_EQ(SelectedName(), "first");
}

TEST_F(FormNavigationTest, KeysClickSubmitAndLeaveTheForm) {
    OpenForm();
    std::string heard;
    Child<Button>(*form, "second").onClick.AddForever([&] { heard += "click "; });
    form->onFormSubmit.AddForever([&] { heard += "submit "; });
    form->onBackPressed.AddForever([&] { heard += "back "; });
    PressKey(SDL_SCANCODE_RETURN); // only selects the default control, because none is selected yet
    PressKey(SDL_SCANCODE_RETURN);
    PressButton(ControllerControl::Action1);
    // Space submits the form although a button is selected, while Return and Action1 click that
    // button.
    PressKey(SDL_SCANCODE_SPACE);
    PressKey(SDL_SCANCODE_BACKSPACE);
    // The new back key replaces Backspace, so the next Backspace is not heard. None turns off the
    // keyboard only: Escape then does nothing, but Action2 still goes back. That makes three backs
    // in all.
    form->SetBackKey(Key::Escape);
    PressKey(SDL_SCANCODE_BACKSPACE);
    PressKey(SDL_SCANCODE_ESCAPE);
    form->SetBackKey(Key::None);
    PressKey(SDL_SCANCODE_ESCAPE);
    PressButton(ControllerControl::Action2);
    EXPECT_EQ(heard, "click click submit back back back ");
}

TEST_F(FormNavigationTest, AKeyHeldSinceBeforeTheFormListensIsIgnored) {
    OpenForm();
    int timesBack = 0;
    form->onBackPressed.AddForever([&] { ++timesBack; });
    form->SetBackKey(Key::Escape);
    form->SetKeyListeningEnabled(false);
    // The key goes down while the form does not listen, and is still down when it starts to.
    // Neither holding nor releasing it may count, only a new press.
    PressedDevices::Set(SDL_SCANCODE_ESCAPE, true);
    RunFrame();
    form->SetKeyListeningEnabled(true);
    RunFrame();
    PressedDevices::Set(SDL_SCANCODE_ESCAPE, false);
    RunFrame();
    EXPECT_EQ(timesBack, 0);
    PressKey(SDL_SCANCODE_ESCAPE);
    EXPECT_EQ(timesBack, 1);
}

TEST_F(FormNavigationTest, AHeldKeyMovesASliderAndReportsOnRelease) {
    OpenForm();
    SceneObject& object = canvas->Make("slider", &form->Owner());
    auto& slider = *object.GetComponent<Slider>();
    slider.SetRange(0, 10);
    std::string told;
    form->onSliderValueChanged.AddForever([&](const Control&) { told += "changed "; });
    form->sliderSpeed = 10;
    canvas->Select(&object);
    PressedDevices::Set(SDL_SCANCODE_RIGHT, true);
    // At a speed of 10 per second, half a second moves the value from 0 to about 5. The tolerance
    // allows for whole frames: at 60 a second, one frame is about 0.17.
    Wait(0.5f);
    EXPECT_NEAR(slider.Value(), 5, 0.4f);
    EXPECT_EQ(told, "");
    PressedDevices::Set(SDL_SCANCODE_RIGHT, false);
    Frame();
    EXPECT_EQ(told, "changed ");
    EXPECT_EQ(canvas->Selected(), &object);

    // The slider also reports its value if the page closes before the key is released.
    slider.onReleased.AddForever([&] { told += "released "; });
    PressedDevices::Set(SDL_SCANCODE_RIGHT, true);
    Wait(0.1f);
    // Closing the form ends the movement. The slider raises onReleased, but the form does not
    // report a second change.
    form->Owner().SetActive(false);
    PressedDevices::Set(SDL_SCANCODE_RIGHT, false);
    Frame();
    EXPECT_EQ(told, "changed released ");
}

TEST_F(FormNavigationTest, ATextFieldGetsTypingKeysUntilItIsLeftOrDestroyed) {
    OpenForm();
    int submits = 0;
    form->onFormSubmit.AddForever([&] { ++submits; });
    SceneObject& object = canvas->Make("text_field", &form->Owner());
    canvas->Select(&object);
    // The selected field takes Space as typing, so the form is not submitted. Action3 submits it
    // even while the field is selected.
    PressKey(SDL_SCANCODE_SPACE);
    EXPECT_EQ(submits, 0);
    PressButton(ControllerControl::Action3);
    EXPECT_EQ(submits, 1);
    scene.Destroy(object);
    Frame();
    // The field was destroyed while selected. Space must belong to the form again all the same.
    PressKey(SDL_SCANCODE_SPACE);
    EXPECT_EQ(submits, 2);
}

TEST_F(FormNavigationTest, KeysLeadThroughAListOfAnyLength) {
    Read(R"({"test_list": {"ScrollerFormNavigation": {}, "children": {"list": {"is": "list"}}},
             "test_row": {"is": "button"}})");
    Open();
    SceneObject& object = canvas->Make("test_list");
    object.GetComponent<FormNavigation>()->keyListenerLayer = 1;
    keys->SetActiveKeyListenerLayer(1);
    auto& list = Child<ScrollList>(*object.GetComponent<FormNavigation>(), "list");
    list.Show<CellView>("test_row", 1000, [](CellView&, int) {});
    Wait();
    // These are 41 presses: the first selects row 0, and the other 40 lead to row 40.
    for (int i = 0; i <= 40; ++i) {
        PressKey(SDL_SCANCODE_DOWN);
        Wait(0.1f);
    }
    ASSERT_TRUE(canvas->Selected());
    // The row template is itself a button, so the CellView is on the selected object. Where a row
    // contains buttons, it is on their parent.
    EXPECT_EQ(canvas->Selected()->GetComponent<CellView>()->dataIndex, 40);

    for (const int row : {500, 999, 0}) {
        list.JumpTo(row);
        Wait();
        PressKey(SDL_SCANCODE_DOWN);
        ASSERT_TRUE(canvas->Selected()) << row;
        // After a jump, Down must select a row near the new position instead of going on from the
        // old one. The 25 rows either way leave room for what is in view.
        EXPECT_NEAR(canvas->Selected()->GetComponent<CellView>()->dataIndex, row, 25);
    }
}

// In a low window, the next row's button may be out of sight, and the button above or below the list is nearer. The
// keys must lead to the next row nevertheless.
TEST_F(FormNavigationTest, AListOfHighRowsIsLeftOnlyAtItsEnds) {
    // Two rows of 130 take up 260 of the shop's height of 270, and the two buttons need room as
    // well, so the list cannot show two whole rows.
    Read(R"({"shop": {"ScrollerFormNavigation": {}, "Column": {}, "Element": {"height": 270}, "children": {
                "filter": {"is": "button"}, "list": {"is": "list", "Element": {"grow": 1}}, "leave": {"is": "button"}}},
             "test_row": {"Element": {"height": 130}, "children": {
                "seller": {"is": "button", "Element": {"y": "Top", "height": 20, "margin": {"top": 30}}}}}})");
    Open();
    auto& shop = *canvas->Make("shop").GetComponent<FormNavigation>();
    shop.keyListenerLayer = 1;
    keys->SetActiveKeyListenerLayer(1);
    auto& list = Child<ScrollList>(shop, "list");
    list.Show<CellView>("test_row", 8, [](CellView&, int) {});
    Wait();
    canvas->Select(&Child<Button>(shop, "filter").Owner());
    const auto walk = [&](SDL_Scancode key) {
        std::string way;
        // Ten presses make one full round of eight rows and two buttons. The second walk starts at
        // filter, where the first one ends, so its first Up wraps to leave.
        for (int i = 0; i < 10; ++i) {
            PressKey(key);
            Wait(0.4f);
            const auto* row = canvas->Selected()->Parent()->GetComponent<CellView>();
            way += (row ? std::to_string(row->dataIndex) : SelectedName()) + " ";
        }
        return way;
    };
    EXPECT_EQ(walk(SDL_SCANCODE_DOWN), "0 1 2 3 4 5 6 7 leave filter ");
    EXPECT_EQ(walk(SDL_SCANCODE_UP), "leave 7 6 5 4 3 2 1 0 filter ");

    list.JumpTo(4);
    Wait();
    // The selection is still on filter. Down must take a row that is in view after the jump, not
    // row 0, and the row just before the target is accepted too.
    PressKey(SDL_SCANCODE_DOWN);
    EXPECT_GE(canvas->Selected()->Parent()->GetComponent<CellView>()->dataIndex, 3)
        << "the key must select a visible row";
}

// The list looks like that of the quest modal, where only finished quests have a button.
TEST_F(FormNavigationTest, RowsWithoutControlsAreScrolledPast) {
    Read(R"({"card": {"ScrollerFormNavigation": {}, "Column": {}, "Element": {"height": 380}, "children": {
                "close": {"is": "button"}, "list": {"is": "list", "Element": {"grow": 1}}, "done": {"is": "button"}}},
             "quest": {"Element": {"height": 80}, "children": {"claim": {"is": "button"}}}})");
    Open();
    auto& card = *canvas->Make("card").GetComponent<FormNavigation>();
    card.keyListenerLayer = 1;
    keys->SetActiveKeyListenerLayer(1);
    auto& list = Child<ScrollList>(card, "list");
    // The rows read this by reference when they are filled, so a change takes effect with
    // ReloadData. The value -1 matches no row.
    int claimable = 0;
    list.Show<CellView>("quest", 9, [&claimable](CellView& row, int index) {
        Child<Button>(row, "claim").Owner().SetActive(index == claimable);
    });
    Wait();
    // Nine rows of 80 are 720 high, and the list is lower than the card's 380, so it has to
    // scroll. Otherwise the checks of the scroll position would prove nothing.
    ASSERT_GT(list.ScrollSize(), 300);
    // Presses a key until the selection changes.
    const auto leave = [&](SDL_Scancode key) {
        const SceneObject* from = canvas->Selected();
        // A press may scroll the list and leave the selection alone, so several can be needed. The
        // limit of ten ends the loop if the selection is stuck.
        for (int i = 0; i < 10 && canvas->Selected() == from; ++i) {
            PressKey(key);
            Wait();
        }
        return SelectedName();
    };
    canvas->Select(&Child<Button>(card, "done").Owner());
    EXPECT_EQ(leave(SDL_SCANCODE_DOWN), "close");
    EXPECT_NEAR(list.ScrollPosition(), list.ScrollSize(), 2);
    // The list is at its end, and its only button, in row 0, is out of view. Down therefore goes
    // from close to done, and Up has to scroll back to find claim.
    EXPECT_EQ(leave(SDL_SCANCODE_DOWN), "done");
    EXPECT_EQ(leave(SDL_SCANCODE_UP), "claim");
    EXPECT_EQ(leave(SDL_SCANCODE_UP), "close");

    claimable = -1;
    list.ReloadData();
    Wait();
    // Although no row has a button now, Down must bring the whole list into view before it goes on
    // to done.
    EXPECT_EQ(leave(SDL_SCANCODE_DOWN), "done");
    EXPECT_NEAR(list.ScrollPosition(), list.ScrollSize(), 2);
}

// Two lists side by side, in which the keys remove rows.
TEST_F(FormNavigationTest, TheSelectionStaysInAListWhenRowsAreRemoved) {
    Read(R"({"lists": {"ScrollerFormNavigation": {}, "Row": {}, "children": {
                "left": {"is": "list", "Element": {"grow": 1}}, "right": {"is": "list", "Element": {"grow": 1}}}},
             "test_row": {"is": "row", "children": {"open": {"is": "button"}, "remove": {"is": "button"}}}})");
    Open();
    auto& both = *canvas->Make("lists").GetComponent<FormNavigation>();
    both.keyListenerLayer = 1;
    keys->SetActiveKeyListenerLayer(1);
    for (const std::string_view name : {"left", "right"}) {
        auto& list = Child<ScrollList>(both, name);
        const auto show = [&list](size_t count) { list.Show<CellView>("test_row", count, [](CellView&, int) {}); };
        show(100);
        Wait();
        // Row 0 is selected from the start, so 40 presses are enough to reach row 40.
        canvas->Select(&Child<Button>(*list.CellAt(0), "remove").Owner());
        for (int i = 0; i < 40; ++i) {
            PressKey(SDL_SCANCODE_DOWN);
            Wait(0.1f);
        }
        const auto selectedRow = [&] {
            const SceneObject* selected = canvas->Selected();
            const auto* row = selected ? selected->Parent()->GetComponent<CellView>() : nullptr;
            return row ? row->dataIndex : -1;
        };
        EXPECT_EQ(selectedRow(), 40) << name;
        // Row 40 still exists among 99 rows, so the index stays. With 10 rows it is past the end,
        // and the selection moves to the last row, 9, where it keeps to the remove button.
        show(99);
        Wait();
        EXPECT_EQ(selectedRow(), 40) << name;
        show(10);
        Wait();
        EXPECT_EQ(selectedRow(), 9) << name;
        EXPECT_EQ(SelectedName(), "remove");
    }
}

TEST_F(FormNavigationTest, OnlyAnOpenDropdownGetsTheKeys) {
    OpenForm();
    SceneObject& object = canvas->Make("dropdown", &form->Owner());
    auto& dropdown = *object.GetComponent<Dropdown>();
    dropdown.SetOptions({"one", "two", "three"});
    int backs = 0;
    form->onBackPressed.AddForever([&] { ++backs; });
    canvas->Select(&object);
    PressKey(SDL_SCANCODE_RETURN);
    ASSERT_TRUE(dropdown.IsOpen());
    // The open list starts at the current option, index 0, so two steps down lead to index 2.
    PressKey(SDL_SCANCODE_DOWN);
    PressKey(SDL_SCANCODE_DOWN);
    PressKey(SDL_SCANCODE_RETURN);
    EXPECT_FALSE(dropdown.IsOpen());
    EXPECT_EQ(dropdown.Value(), 2);
    EXPECT_EQ(canvas->Selected(), &object);

    Wait();
    PressButton(ControllerControl::Action1);
    // Up moves away from the chosen option, but Action2 closes the list without taking the new
    // one, so the value stays 2. The form must not hear that press as a back.
    PressButton(ControllerControl::DPadUp);
    PressButton(ControllerControl::Action2);
    EXPECT_FALSE(dropdown.IsOpen());
    EXPECT_EQ(dropdown.Value(), 2);
    EXPECT_EQ(backs, 0);
}

} // namespace
} // namespace warren
