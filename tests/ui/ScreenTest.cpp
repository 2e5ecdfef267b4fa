// Tests a small screen as a whole: from its template to the picture, with a player's clicks.

#include "GraphicsDriver.h"
#include "Interface.h"

#include "ui/Button.h"
#include "ui/Child.h"
#include "ui/Label.h"

#include <cstdlib>

namespace warren {
namespace {

constexpr std::string_view Greeting = R"({
    "greeting": {
        "is": "panel",
        "Element": {"x": "Center", "y": "Center", "width": 260, "padding": {"x": 20, "y": 20}},
        "Column": {"gap": 12},
        "children": {
            "title": {"is": "title", "Label": {"text": "Good morning, rabbit"}},
            "hop": {"is": "button", "children": {"text": {"Label": {"text": "Hop"}}}}
        }
    }
})";

// Counts the clicks on its button and changes its title, so the test can see that a click has come
// through.
class GreetingPanel : public Component {
public:
    int hops = 0;

    // Looks up the children by name, so the template must contain a title with a Label and a hop
    // with a Button.
    void OnCreate() override {
        _title = &Child<Label>(*this, "title");
        hop = &Child<Button>(*this, "hop");
        hop->onClick.AddForever([this] {
            ++hops;
            _title->SetText("Hopped");
        });
    }

    // Public so that the test can find the button's place and click it; null until OnCreate has
    // run.
    Button* hop = nullptr;

private:
    Label* _title = nullptr;
};

struct ScreenTest : Interface {};

TEST_F(ScreenTest, IsDrawnAndClicked) {
    auto window = Window::Open({.title = "Test", .width = 380, .height = 736, .isOffscreen = true});
    ASSERT_TRUE(window) << window.Error();
    KeepGraphicsDriverLoaded();
    auto renderer = Renderer::Create(sprites->Pages());
    ASSERT_TRUE(renderer) << renderer.Error();

    Read(Greeting);
    // Uses the screen of the window, so that the layout has the same 380 x 736 as the picture.
    Open((*window)->GetScreen());
    auto& greeting = canvas->Make<GreetingPanel>("greeting");
    RunFrame();

    DrawList list;
    canvas->Draw(list);
    const RenderTexture target(380, 736);
    (*renderer)->SetTarget(&target);
    (*renderer)->Clear({0.2f, 0.3f, 0.3f, 1});
    (*renderer)->Draw(list, canvas->GetView());
    const Image image = target.Read();
    // Set this variable to a file name to keep the picture and look at it.
    if (const char* file = std::getenv("WARREN_PICTURE"))
        EXPECT_FALSE(WritePng(file, image));
    const Vector2 button = MiddleOf(*greeting.hop);
    // A spot 90 left of the middle avoids the caption. Rows of the image count from the top while
    // y on the canvas grows upwards, hence 736 - y.
    const Pixel pixel = image.At(static_cast<int>(button.x) - 90, 736 - static_cast<int>(button.y));
    EXPECT_GT(pixel.r, pixel.b + 100) << "the button must be golden";

    Click(*greeting.hop);
    EXPECT_EQ(greeting.hops, 1);
    EXPECT_FALSE(Press({5, 5})) << "a press on an empty place must be left to the level behind the canvas";
}

} // namespace
} // namespace warren
