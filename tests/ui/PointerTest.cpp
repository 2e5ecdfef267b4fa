/*
 * Sends mouse and finger events to a canvas and checks which objects hear them, in what order, and
 * whether a gesture becomes a scroll, a click, a selection or nothing. A test reads JSON
 * templates, opens a canvas, makes objects and then calls Press, MoveMouse, Release or Finger. An
 * EventRecorder writes down what arrives, while scrolls, sliders and text fields are judged by
 * their own state. Frames matter in between: they settle the layout before MiddleOf is used, let a
 * released page roll on, and let the time for a double click pass.
 */
#include "Interface.h"

#include "core/Device.h"
#include "ui/Button.h"
#include "ui/Child.h"
#include "ui/Scroll.h"
#include "ui/Slider.h"
#include "ui/TextField.h"

namespace warren {
namespace {

// Records all events that it receives.
class EventRecorder : public Component, public InputListener {
public:
    std::string heard;
    // When false, a drag that starts here can go to a scroll that contains this object.
    bool wantsDrags = true;

    // Presses are always wanted, drags only while wantsDrags is set, and any other gesture is
    // refused.
    bool Wants(Gesture gesture) const override {
        return gesture == Gesture::Press || (gesture == Gesture::Drag && wantsDrags);
    }
    void OnPointerEnter(const PointerEvent&) override { heard += "enter "; }
    void OnPointerExit(const PointerEvent&) override { heard += "exit "; }
    void OnPointerDown(const PointerEvent&) override { heard += "down "; }
    void OnPointerUp(const PointerEvent&) override { heard += "up "; }
    void OnPointerClick(const PointerEvent&) override { heard += "click "; }
    void OnBeginDrag(const PointerEvent&) override { heard += "begin "; }
    void OnDrag(const PointerEvent&) override { heard += "drag "; }
    void OnEndDrag(const PointerEvent&) override { heard += "end "; }
};

struct PointerTest : Interface {
    PointerTest() {
        // The page shows 200 of a column that is 1000 high, so it can scroll by 1000 - 200 = 800.
        Read(R"({
            "surface": {"Element": {"width": 200, "height": 200}},
            "page": {"is": "scroll", "Element": {"width": 200, "height": 200},
                     "children": {"tall": {"Column": {}, "Element": {"height": 1000},
                                           "children": {"top": {"Element": {"height": 100}}}}}}})");
        Open();
    }

    // The middle of a canvas of 380 x 736, on which y grows upwards.
    static constexpr Vector2 Middle{190, 368};
};

TEST_F(PointerTest, AllListenersOfAnObjectGetAPressInOrder) {
    EventRecorder& recorder = canvas->Make<EventRecorder>("surface");
    EventRecorder& other = recorder.Owner().AddComponent<EventRecorder>();
    EXPECT_TRUE(Press(Middle));
    // A move of 2 is too short to begin a drag. The move to 30 begins one, and the release at 40
    // first moves the pointer there, which gives the second drag. The surface reaches 100 to each
    // side, so the release is still on it and counts as a click.
    MoveMouse(Middle + Vector2{2, 0});
    MoveMouse(Middle + Vector2{30, 0});
    EXPECT_TRUE(Release(Middle + Vector2{40, 0}));
    EXPECT_EQ(recorder.heard, "enter down begin drag drag up click end ");
    EXPECT_EQ(other.heard, recorder.heard);

    recorder.heard.clear();
    // The pointer never left the surface, so no second enter is heard. The release lies outside
    // it: exit comes first, but up and end still go to the object that was pressed.
    Press(Middle);
    Release({5, 5});
    EXPECT_EQ(recorder.heard, "down begin drag exit up end ")
        << "releasing the button elsewhere must not count as a click";
}

// The row refuses drags, so the page around it takes the movement and the row gets no click. It
// still hears up, then exit, because a lifted finger is no longer over anything.
TEST_F(PointerTest, DraggingAButtonScrollsTheListWithoutAClick) {
    Scroll& page = canvas->Make<Scroll>("page");
    EventRecorder& row = TransformExtensions::FindRecursive(page.Owner(), "top")->AddComponent<EventRecorder>();
    row.wantsDrags = false;
    RunFrame();
    const Vector2 start = MiddleOf(row);
    EXPECT_TRUE(Finger(SDL_FINGERDOWN, start));
    EXPECT_TRUE(Finger(SDL_FINGERMOTION, start + Vector2{0, 40}));
    RunFrame();
    EXPECT_TRUE(Finger(SDL_FINGERUP, start + Vector2{0, 40}));
    EXPECT_EQ(row.heard, "enter down up exit ");
    EXPECT_NEAR(page.ScrollPosition(), 40, 0.1);

    // After the release, the page continues to scroll, and stops within its limits.
    RunFrame();
    EXPECT_GT(page.ScrollPosition(), 45);
    for (int i = 0; i < 300; ++i)
        RunFrame();
    EXPECT_LE(page.ScrollPosition(), page.ScrollSize());
    // The target lies far beyond the end, so the page must stop at 800.
    page.ScrollTo(5000);
    for (int i = 0; i < 200; ++i)
        RunFrame();
    EXPECT_EQ(page.ScrollPosition(), 800);
}

TEST_F(PointerTest, TheTopmostObjectGetsThePress) {
    EventRecorder& below = canvas->Make<EventRecorder>("surface");
    EventRecorder& above = canvas->Make<EventRecorder>("surface");
    Press(Middle);
    Release(Middle);
    EXPECT_EQ(below.heard, "");
    EXPECT_EQ(canvas->SceneObjectHits(Middle), (std::vector{&above.Owner(), &below.Owner()}));

    above.GetComponent<Element>()->isTouchable = false;
    // A press on another object soon after the last one may be taken for a double click, so some
    // time has to pass first.
    RunFrame(1);
    Press(Middle);
    EXPECT_EQ(below.heard, "enter down ");

    // A scaled element is touched where it is visible.
    above.GetComponent<Element>()->isTouchable = true;
    // The surface shrinks from 200 to 20 and reaches only 10 from its middle, so a place 15 beside
    // it belongs to the object below.
    above.Owner().scale = {0.1f, 0.1f, 1};
    EXPECT_EQ(canvas->SceneObjectHits(Middle + Vector2{15, 0}), std::vector{&below.Owner()});
}

// The handler destroys the button while its click is still being delivered. After the next frame a
// press at the same place must find nothing.
TEST_F(PointerTest, AListenerMayDestroyItsOwnObject) {
    Button& button = canvas->Make<Button>("surface");
    int clicks = 0;
    button.onClick.AddForever([&] {
        ++clicks;
        scene.Destroy(button.Owner());
    });
    Click(button);
    RunFrame();
    EXPECT_FALSE(Press(Middle));
    EXPECT_EQ(clicks, 1);
}

// The page scrolls vertically, and a strip of cards in it sideways. Each takes the swipes in its own direction.
TEST_F(PointerTest, AStripScrollsSidewaysAndItsPageVertically) {
    Read(R"({"feed": {"is": "scroll", "children": {"content": {"Column": {}, "children": {
                "strip": {"is": "strip", "Element": {"height": 200}, "children": {"cards": {"Row": {}, "children": {
                    "a": {"is": "panel", "Element": {"width": 300}}, "b": {"is": "panel", "Element": {"width": 300}}}}}},
                "rest": {"is": "panel", "Element": {"height": 900}}}}}}})");
    Open();
    auto& page = canvas->Make<Scroll>("feed");
    auto& strip = Child<Scroll>(page, "strip");
    RunFrame();
    // Two cards of 300 are seen through a strip of 380, which leaves 220 to scroll.
    EXPECT_EQ(strip.ScrollSize(), 600 - 380);
    const Vector2 start = MiddleOf(strip);
    // No frame runs between the swipes and the checks, so nothing rolls on and the positions equal
    // the swiped distances.
    const auto swipe = [&](Vector2 way) {
        Press(start);
        MoveMouse(start + way);
        Release(start + way);
    };
    // The larger part, 50 sideways against 10 upwards, decides that the strip takes the swipe, and
    // the page ignores the rest.
    swipe({-50, 10});
    EXPECT_EQ(strip.ScrollPosition(), 50);
    EXPECT_EQ(page.ScrollPosition(), 0);
    swipe({5, 70});
    EXPECT_EQ(page.ScrollPosition(), 70);
    EXPECT_EQ(strip.ScrollPosition(), 50);
}

TEST_F(PointerTest, AFingerMayMissAButtonSlightly) {
    Read(R"({"card": {"is": "panel", "Element": {"width": 200, "height": 200}, "children": {
                "ok": {"is": "button", "Element": {"x": "Center", "y": "Center", "width": 80, "height": 30}}}}})");
    Open();
    Button& button = Child<Button>(canvas->Make<Element>("card"), "ok");
    RunFrame();
    int clicks = 0;
    button.onClick.AddForever([&clicks] { ++clicks; });
    // Returns the clicks of this tap alone, because the exchange sets the counter back to 0.
    const auto tap = [&](float aboveMiddle) {
        const Vector2 place = MiddleOf(button) + Vector2{0, aboveMiddle};
        Finger(SDL_FINGERDOWN, place);
        Finger(SDL_FINGERUP, place);
        return std::exchange(clicks, 0);
    };
    EXPECT_EQ(tap(0), 1);
    // The button is 30 high, so its edge is 15 from the middle. A tap at 22 is 7 beyond the edge
    // and still hits; one at 30 is 15 beyond it and misses.
    EXPECT_EQ(tap(22), 1);
    EXPECT_EQ(tap(30), 0);
    Press(MiddleOf(button) + Vector2{0, 22});
    Release(MiddleOf(button) + Vector2{0, 22});
    EXPECT_EQ(clicks, 0) << "a mouse click must hit the button exactly";

    Element& above = canvas->Make<Element>("card"); // ends at the edge of the button
    above.EditPlace().y = AlignY::Bottom;
    // The lower edge of this card lies on the upper edge of the button, so a tap at 22 now falls 7
    // inside the card.
    above.EditPlace().margin.bottom = button.GetComponent<Element>()->RectOnCanvas().YMax();
    RunFrame();
    EXPECT_EQ(tap(22), 0) << "a touch on another card must not reach the button";
}

// A player who double-clicks a price hasn't read the question that opens, and would confirm it by accident.
TEST_F(PointerTest, ADoubleClickDoesNotTriggerWhatItOpened) {
    EventRecorder& price = canvas->Make<EventRecorder>("surface");
    const auto clicks = [this](EventRecorder& recorder, Vector2 place) {
        recorder.heard.clear();
        Press(place);
        Release(place);
        return recorder.heard.find("click") != std::string::npos;
    };
    EXPECT_TRUE(clicks(price, Middle));
    EXPECT_TRUE(clicks(price, Middle)) << "a second click on the same control must count";
    EventRecorder& question = canvas->Make<EventRecorder>("surface");
    RunFrame(0.15f);
    EXPECT_FALSE(clicks(question, Middle + Vector2{8, 3}));
    // This is 0.3 after the click on the price, but only 0.15 after the refused one.
    RunFrame(0.15f);
    EXPECT_FALSE(clicks(question, Middle)) << "another quick click must not confirm the question either";
    RunFrame(0.4f);
    EXPECT_TRUE(clicks(question, Middle));
    // The last click was on the question itself, and a quick second click on the same control
    // would count, as it did for the price. After Forget, the question is treated like a control
    // that has just appeared.
    canvas->lastPress.Forget(); // as if the pressed control did something else now
    RunFrame(0.15f);
    EXPECT_FALSE(clicks(question, Middle));
}

// Behind this button is a level, not a page. A touch slightly beside the button presses it, any other goes to the
// level.
TEST_F(PointerTest, AFingerMayMissAButtonOverALevelSlightly) {
    Read(
        R"({"hud": {"children": {"restart": {"is": "button", "Element": {"x": "Right", "y": "Top", "width": 46, "height": 46,
                                                                           "margin": {"right": 66, "top": 12}}}}}})");
    Open();
    Button& button = Child<Button>(canvas->Make<Element>("hud"), "restart");
    RunFrame();
    int clicks = 0;
    button.onClick.AddForever([&clicks] { ++clicks; });
    // The edge is 23 from the middle. A touch 5 beyond it presses the button; at 8 beyond it,
    // Finger returns false, which leaves the touch to the level.
    for (const auto& [besideMiddle, hits] : {std::pair{23 + 5.f, true}, {23 + 8.f, false}}) {
        const Vector2 place = MiddleOf(button) - Vector2{besideMiddle, 0};
        EXPECT_EQ(Finger(SDL_FINGERDOWN, place), hits) << besideMiddle;
        EXPECT_EQ(Finger(SDL_FINGERUP, place), hits) << besideMiddle;
        EXPECT_EQ(std::exchange(clicks, 0), hits ? 1 : 0) << besideMiddle;
    }
}

TEST_F(PointerTest, AStrokeOverAButtonIsNoClick) {
    EventRecorder& button = canvas->Make<EventRecorder>("surface");
    button.wantsDrags = false;
    RunFrame();
    // Both strokes end on the surface, so only their length matters: 12 still gives a click, 60
    // does not.
    for (const float way : {12.f, 60.f}) {
        Finger(SDL_FINGERDOWN, Middle);
        Finger(SDL_FINGERMOTION, Middle + Vector2{way, 0});
        Finger(SDL_FINGERUP, Middle + Vector2{way, 0});
    }
    EXPECT_EQ(button.heard, "enter down up click exit enter down up exit ");
}

// Selecting a text field would open the phone's on-screen keyboard.
TEST_F(PointerTest, ScrollingByATextFieldDoesNotSelectIt) {
    Read(R"({"form": {"is": "scroll", "children": {"content": {"Column": {}, "Element": {"height": 2000}, "children": {
                "name": {"is": "text_field"}, "about": {"is": "text_area", "Element": {"height": 200}}}}}}})");
    Open();
    auto& form = canvas->Make<Scroll>("form");
    RunFrame();
    const auto rest = [&] { // waits until the page has stopped scrolling, then returns to its top
        for (int i = 0; i < 300; ++i)
            RunFrame();
        // The field must be back where start was measured, or the next tap would miss it. A page
        // that still rolled would leave the top again, hence the wait before this.
        form.SetScrollPosition(0);
        RunFrame();
    };
    for (const char* name : {"name", "about"}) {
        const TextField& field = Child<TextField>(form, name);
        const Vector2 start = MiddleOf(field);
        Finger(SDL_FINGERDOWN, start);
        // The touch may yet become a scroll, so the selection waits until the finger is lifted.
        EXPECT_FALSE(field.IsSelected()) << name;
        Finger(SDL_FINGERMOTION, start + Vector2{0, 40});
        Finger(SDL_FINGERUP, start + Vector2{0, 40});
        EXPECT_FALSE(field.IsSelected()) << name;
        EXPECT_NEAR(form.ScrollPosition(), 40, 0.1) << name;
        rest();
        Finger(SDL_FINGERDOWN, start);
        Finger(SDL_FINGERUP, start);
        EXPECT_TRUE(field.IsSelected()) << name;
    }
}

// A selected button would show its caption until the next touch.
TEST_F(PointerTest, TouchingAButtonOnAPhoneDoesNotSelectIt) {
    Read(
        R"({"form": {"is": "panel", "Column": {}, "children": {"ok": {"is": "button"}, "name": {"is": "text_field"}}}})");
    Open();
    const auto& form = canvas->Make<Element>("form");
    RunFrame();
    const auto stateAfterTouch = [&](const Control& control) {
        Finger(SDL_FINGERDOWN, MiddleOf(control));
        Finger(SDL_FINGERUP, MiddleOf(control));
        return control.GetState();
    };
    // The setting is static and outlives this test, so the old value is put back at the end.
    // EXPECT lets the function reach that line even after a failure.
    const bool before = std::exchange(Device::SelectionEnabled, false);
    EXPECT_EQ(stateAfterTouch(Child<TextField>(form, "name")), Control::State::Selected);
    EXPECT_EQ(stateAfterTouch(Child<Button>(form, "ok")), Control::State::Normal);
    Device::SelectionEnabled = before;
}

// On a low screen the fields cover most of the form, so the player must be able to scroll by dragging a field.
TEST_F(PointerTest, DraggingAFieldScrollsItsForm) {
    Read(R"({"form": {"is": "scroll", "children": {"fields": {"Column": {}, "children": {
                "name": {"is": "text_field"}, "volume": {"is": "slider", "Slider": {"value": 1}},
                "rest": {"Element": {"height": 900}}}}}}})");
    Open();
    auto& form = canvas->Make<Scroll>("form");
    RunFrame();
    auto& volume = Child<Slider>(form, "volume");
    int releases = 0;
    volume.onReleased.AddForever([&releases] { ++releases; });
    const auto drag = [this](const Component& field, Vector2 way) {
        const Vector2 start = MiddleOf(field);
        Finger(SDL_FINGERDOWN, start);
        Finger(SDL_FINGERMOTION, start + way);
        Finger(SDL_FINGERUP, start + way);
    };
    drag(Child<TextField>(form, "name"), {10, 40});
    EXPECT_EQ(form.ScrollPosition(), 40);
    EXPECT_FALSE(canvas->Selected()) << "dragging a field must not select it";
    RunFrame();
    // The frame before this may have let the page roll on, so the position is at least 40 + 30 =
    // 70. Had the slider taken the touch at its middle, its value would be near 0.5 and not 1.
    drag(volume, {10, 30});
    EXPECT_GE(form.ScrollPosition(), 70);
    EXPECT_EQ(volume.Value(), 1);
    EXPECT_EQ(releases, 0);
    form.SetScrollPosition(0);
    RunFrame();
    // A touch that does not move is a tap, which sets the slider to the touched place, its middle.
    drag(volume, {0, 0});
    EXPECT_NEAR(volume.Value(), 0.5f, 0.01f);
    drag(volume, {-20, 3});
    EXPECT_LT(volume.Value(), 0.49f);
    EXPECT_EQ(releases, 2);

    const Vector2 knob = MiddleOf(volume);
    Press(knob);
    // A finger moving this steeply would scroll the form, but the slider has to keep the mouse.
    MoveMouse(knob + Vector2{3, 10});
    MoveMouse(knob + Vector2{40, 10});
    Release(knob + Vector2{40, 10});
    EXPECT_GT(volume.Value(), 0.51f) << "the mouse must keep dragging the slider it pressed";
    EXPECT_EQ(form.ScrollPosition(), 0);
}

} // namespace
} // namespace warren
