/*
 * Reads small screens from JSON, has the canvas lay them out and compares the resulting rectangles
 * with expected numbers. A rectangle is x, y, width and height in canvas units with the origin at
 * the lower left, so YMax is the upper edge and later children of a column have a smaller y. Tests
 * change places, texts or the screen size, and PlaceOf brings the layout up to date before it
 * measures.
 */
#include "Interface.h"

#include "ui/Child.h"
#include "ui/Label.h"

namespace warren {
namespace {

struct LayoutTest : Interface {
    // The rectangle of a child, on a canvas of 380 x 736 units.
    Rect PlaceOf(const SceneObject& screen, const char* path) {
        canvas->UpdateLayout();
        return TransformExtensions::FindRecursive(screen, path)->GetComponent<Element>()->RectOnCanvas();
    }
};

TEST_F(LayoutTest, PlacesAnElementInItsParent) {
    Open();
    struct Case {
        const char* place;
        Rect expected;
    };
    // Without a size an element fills its parent; with one it is centred unless x or y says
    // otherwise: (380 - 100) / 2 = 140 and (736 - 50) / 2 = 343. The margin of an axis adds to
    // that of a single side, so the height is 736 - 3 - (3 + 20) = 710. Anchors are fractions of
    // the parent: 0.25 * 736 = 184.
    const Case cases[] = {
        {R"({})", {0, 0, 380, 736}},
        {R"({"margin": {"x": 10, "top": 20, "y": 3}})", {10, 3, 360, 710}},
        {R"({"width": 100, "height": 50})", {140, 343, 100, 50}},
        {R"({"x": "Left", "y": "Top", "width": 100, "height": 50})", {0, 686, 100, 50}},
        {R"({"x": "Right", "y": "Bottom", "width": 100, "height": 50, "margin": {"right": 5, "bottom": 6}})",
         {275, 6, 100, 50}},
        {R"({"maxWidth": 200, "y": "Top", "minHeight": 30})", {90, 706, 200, 30}},
        {R"({"anchorMin": {"x": 0.5, "y": 0.25}, "anchorMax": {"x": 1, "y": 0.5}})", {190, 184, 190, 184}},
    };
    int number = 0;
    for (const Case& each : cases) {
        // Earlier elements stay on the canvas under their own names and must not shift the later
        // ones.
        const std::string name = "case" + std::to_string(number++);
        Read("{\"" + name + "\": {\"Element\": " + each.place + "}}");
        SceneObject& object = canvas->Make(name);
        canvas->UpdateLayout();
        EXPECT_EQ(object.GetComponent<Element>()->RectOnCanvas(), each.expected) << each.place;
    }
}

TEST_F(LayoutTest, RowsDistributeSpareAndMissingSpace) {
    Read(R"({"screen": {
        "Element": {"width": 300, "height": 100, "x": "Left", "y": "Bottom", "padding": {"x": 10}},
        "Row": {"gap": 5},
        "children": {
            "a": {"Element": {"width": 50, "height": 20, "y": "Top"}},
            "badge": {"Element": {"isFree": true, "x": "Right", "y": "Top", "width": 8, "height": 8}},
            "b": {"Element": {"minWidth": 20, "grow": 1}},
            "c": {"Element": {"minWidth": 20, "grow": 3}}
        }}})");
    Open();
    SceneObject& screen = canvas->Make("screen");
    // The padding leaves 300 - 2 * 10 = 280. After 50 for a, two minimum widths of 20 and two gaps
    // of 5, 180 is spare: b gets a quarter, 20 + 45 = 65, and c three quarters, 20 + 135 = 155.
    // The free badge takes up no space or gap and ignores the padding: 300 - 8 = 292.
    EXPECT_EQ(PlaceOf(screen, "a"), (Rect{10, 80, 50, 20}));
    EXPECT_EQ(PlaceOf(screen, "b"), (Rect{65, 0, 65, 100}));
    EXPECT_EQ(PlaceOf(screen, "c"), (Rect{135, 0, 155, 100}));
    EXPECT_EQ(PlaceOf(screen, "badge"), (Rect{292, 92, 8, 8}));

    // The gap of b goes with it, and c takes all that is left: 280 - 50 - 5 = 225.
    TransformExtensions::FindRecursive(screen, "b")->SetActive(false);
    EXPECT_EQ(PlaceOf(screen, "c"), (Rect{65, 0, 225, 100}));
}

TEST_F(LayoutTest, AColumnIsAsHighAsItsText) {
    Read(R"({"screen": {
        "Element": {"width": 200, "y": "Top"},
        "Column": {"gap": 10},
        "children": {"text": {"is": "text", "Label": {"text": "short"}}, "below": {"Element": {"height": 30}}}}})");
    Open();
    SceneObject& screen = canvas->Make("screen");
    const float line = PlaceOf(screen, "text").height;
    Child<Label>(*screen.GetComponent<Element>(), "text").SetText("a text that is much too long to stand on one line");
    const Rect text = PlaceOf(screen, "text");
    EXPECT_GE(text.height, 2 * line);
    // The 40 is the gap of 10 plus the 30 of the element below.
    EXPECT_FLOAT_EQ(screen.GetComponent<Element>()->Size().y, text.height + 40);
    EXPECT_FLOAT_EQ(PlaceOf(screen, "below").YMax(), text.y - 10);
}

TEST_F(LayoutTest, ACardTooHighForTheScreenFolds) {
    Read(R"({"screen": {
        "Element": {"x": "Center", "y": "Center"},
        "FoldingColumn": {"gap": 10, "above": "title", "beside": "figure", "width": 300, "foldedWidth": 520},
        "children": {"title": {"Element": {"height": 30}}, "figure": {"Element": {"height": 300}},
                     "text": {"Element": {"height": 80}}, "button": {"Element": {"height": 40}}}}})");
    Open({.width = 390, .height = 844});
    SceneObject& screen = canvas->Make("screen");
    // Stacked, the card needs 30 + 300 + 80 + 40 and three gaps of 10, which makes 480. Folded,
    // the text and the button stand beside the figure, so 30 + 10 + 300 = 340 is enough.
    const Rect upright = PlaceOf(screen, "figure");
    EXPECT_EQ(upright.width, 300);
    EXPECT_EQ(PlaceOf(screen, "text").YMax(), upright.y - 10);

    canvas->SetScreen({.width = 844, .height = 390});
    const Rect figure = PlaceOf(screen, "figure");
    EXPECT_EQ(PlaceOf(screen, "title").width, 520);
    EXPECT_EQ(figure.YMax(), PlaceOf(screen, "title").y - 10);
    EXPECT_EQ(PlaceOf(screen, "text").x, figure.XMax() + 20);
    EXPECT_EQ(PlaceOf(screen, "button").x, figure.XMax() + 20);
}

// Scrolling content shrinks, so that the button below it stays on the screen.
TEST_F(LayoutTest, AListShrinksInACardTooHighForTheScreen) {
    Read(R"({"screen": {
        "Element": {"x": "Center", "y": "Center", "padding": {"y": 20}},
        "FoldingColumn": {"gap": 10, "width": 300},
        "children": {"list": {"is": "scroll", "children": {"rows": {"Element": {"height": 2000}}}},
                     "button": {"Element": {"height": 40}}}}})");
    Open({.width = 844, .height = 390});
    SceneObject& screen = canvas->Make("screen");
    // The padding of the card is 20, so its edges stay 16 away from those of the canvas, although
    // the rows alone are 2000 high.
    EXPECT_NEAR(PlaceOf(screen, "button").y, 16 + 20, 0.1f);
    EXPECT_NEAR(PlaceOf(screen, "list").YMax(), canvas->Root().Size().y - 16 - 20, 0.1f);
}

TEST_F(LayoutTest, GridsFillRowsFromTheTop) {
    Read(R"({"screen": {
        "Element": {"width": 100, "height": 100, "x": "Left", "y": "Bottom"},
        "Grid": {"cellWidth": 30, "cellHeight": 20, "gap": {"x": 5, "y": 4}},
        "children": {"a": {}, "b": {}, "c": {}, "d": {}}}})");
    Open();
    SceneObject& screen = canvas->Make("screen");
    // Three cells fill the width exactly: 3 * 30 + 2 * 5 = 100. The fourth starts a new row at 80
    // - 4 - 20 = 56.
    EXPECT_EQ(PlaceOf(screen, "a"), (Rect{0, 80, 30, 20}));
    EXPECT_EQ(PlaceOf(screen, "c"), (Rect{70, 80, 30, 20}));
    EXPECT_EQ(PlaceOf(screen, "d"), (Rect{0, 56, 30, 20}));
}

// A change to an inactive element must be laid out when the element returns, even if nothing above it has changed.
TEST_F(LayoutTest, LaysOutChangesMadeWhileInactive) {
    Read(R"({"screen": {"children": {"page": {"children": {"card": {"Element": {"x": "Left", "width": 50}}}}}}})");
    Open();
    SceneObject& screen = canvas->Make("screen");
    EXPECT_EQ(PlaceOf(screen, "card").width, 50);
    SceneObject& page = *screen.Children().front();
    page.SetActive(false);
    // Settles the deactivation, so that nothing else is pending when the card is edited. The
    // update after the edit runs while the card is still inactive, and must not make the canvas
    // forget the change.
    canvas->UpdateLayout();
    page.Children().front()->GetComponent<Element>()->EditPlace().width = 70;
    canvas->UpdateLayout();
    page.SetActive(true);
    EXPECT_EQ(PlaceOf(screen, "card").width, 70);
    page.Children().front()->GetComponent<Element>()->EditPlace().width = 90;
    EXPECT_EQ(PlaceOf(screen, "card").width, 90);
}

TEST_F(LayoutTest, DecorationsAreHiddenOnAPhoneHeldSideways) {
    Read(R"({"screen": {"Column": {}, "children": {"figure": {"SparedWhenLow": {}, "Element": {"height": 90}},
                                                   "field": {"Element": {"height": 40}}}}})");
    Open({.width = 844, .height = 390});
    const SceneObject& screen = canvas->Make("screen");
    // The column has no gap, so the space above the field is the height of the figure, 90, or 0
    // while the figure is hidden.
    const auto spaceOverField = [&] {
        const Rect field = PlaceOf(screen, "field");
        return screen.GetComponent<Element>()->Size().y - field.YMax();
    };
    EXPECT_EQ(spaceOverField(), 0);
    canvas->SetScreen({.width = 390, .height = 844});
    EXPECT_EQ(spaceOverField(), 90);
    canvas->SetScreen({.width = 844, .height = 390});
    EXPECT_EQ(spaceOverField(), 0);
}

TEST_F(LayoutTest, ReportsAChildThatIsMissing) {
    Read(R"({"screen": {}})");
    Open();
    const SceneObject& screen = canvas->Make("screen");
    // Both streams are captured, so the check holds whichever of them gets the message. SetText
    // must also return normally although the child doesn't exist.
    testing::internal::CaptureStderr();
    testing::internal::CaptureStdout();
    Child<Label>(*screen.GetComponent<Element>(), "title").SetText("goes on");
    const std::string written = testing::internal::GetCapturedStderr() + testing::internal::GetCapturedStdout();
    EXPECT_NE(written.find("\"screen\" has no Label named \"title\""), std::string::npos) << written;
}

} // namespace
} // namespace warren
