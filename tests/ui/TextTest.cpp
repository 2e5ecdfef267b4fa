/*
 * Checks labels and the components around them on a canvas: parameters and languages, shrinking,
 * links, fading, and layout around a notch. A test usually reads JSON templates, opens the canvas,
 * makes an object from a template by name, changes it, and then draws or updates the layout before
 * it measures. Texts come from `terms`, whose language can change while a label exists. Links go
 * to `openAddress`, which the link test replaces with a recorder.
 */
#include "Interface.h"

#include "engine/text/Markup.h"
#include "ui/Child.h"
#include "ui/DeviceSimulator.h"
#include "ui/GraphicExtensions.h"
#include "ui/Label.h"
#include "ui/LocalizeExtensions.h"
#include "ui/Picture.h"
#include "ui/SafeArea.h"
#include "ui/TextLinkClickHandler.h"

namespace warren {
namespace {

struct TextTest : Interface {};

TEST_F(TextTest, TagsInNamesAreShownAsText) {
    Read(R"({"offer": {"is": "text", "Label": {"term": "Store/BUY_PRODUCT", "isRich": true}}})");
    Open();
    Label& label = canvas->Make<Label>("offer");
    // The first value contains a tag and the name of the second parameter. Both must appear
    // literally: values are inserted once and not searched for placeholders or markup again.
    label.SetParam("DISPLAY_NAME", "<size=9>{DISPLAY_PRICE}");
    label.SetParam("DISPLAY_PRICE", "</b>");
    const Markup shown = Markup::Parse(label.Shown());
    EXPECT_EQ(shown.text, "Buy <size=9>{DISPLAY_PRICE} for </b>?");
    // If the size tag had worked as markup, a span would have a size other than 1.
    for (const Markup::Span& span : shown.spans)
        EXPECT_EQ(span.style.size, 1);

    LocalizeExtensions::SetLocalizationEnabled(label, false);
    label.SetText("<b>x</b>");
    EXPECT_EQ(label.Shown(), "<b>x</b>");
}

TEST_F(TextTest, TextFollowsTheLanguageAndIsShortenedToFit) {
    Read(
        R"({"word": {"is": "text", "Label": {"term": "Items/Pickup/KEY", "isWrapped": false}, "Element": {"width": 40, "height": 20}}})");
    Open();
    Label& label = canvas->Make<Label>("word");
    terms.language = "de";
    // The label isn't told about the new language; Shown must look it up.
    EXPECT_EQ(label.Shown(), "Öffnet ein Schloss!");
    terms.language = "ru";
    DrawList list;
    canvas->Draw(list);
    // The Russian text is too long for 40 units on one line. After the short text is drawn, the
    // scale must return to exactly 1 instead of keeping the old value.
    EXPECT_LT(label.ShrunkTo(), 0.7f);
    label.SetText("Go");
    canvas->Draw(list);
    EXPECT_EQ(label.ShrunkTo(), 1);
}

TEST_F(TextTest, OpensOnlySafeLinks) {
    Read(R"({"links": {"is": "text", "Label": {"align": "Left"}, "Element": {"width": 300, "height": 30},
                      "TextLinkClickHandler": {"linkUrls": [{"id": "terms", "url": "https://warren.example/terms"}]}}})");
    Open();
    std::vector<std::string> opened;
    std::vector<std::string> told;
    openAddress = [&](const std::string& address) { opened.push_back(address); };
    auto& handler = canvas->Make<TextLinkClickHandler>("links");
    const auto click = [&](const char* link) {
        // The text is aligned to the left and starts with the link, so a point 20 units from the
        // left edge hits "read them".
        handler.GetComponent<Label>()->SetRichText("<link=" + std::string(link) + ">read them</link> or not");
        DrawList list;
        canvas->Draw(list);
        const Rect rect = handler.GetComponent<Element>()->RectOnCanvas();
        const Vector2 onLink = {rect.x + 20, rect.y + 15};
        Press(onLink);
        Release(onLink);
    };
    // "terms" is translated through linkUrls, and the https address opens as it is. The other
    // three must open nothing: a file, a script, and a text that starts like a command line
    // option.
    for (const char* link : {"terms", "https://a.example", "file:///etc/passwd", "javascript:x", "-x"})
        click(link);
    EXPECT_EQ(opened, (std::vector<std::string>{"https://warren.example/terms", "https://a.example"}));
    // With a callback, an id that is neither in linkUrls nor an address is passed on instead of
    // being dropped.
    handler.Configure([&](const std::string& id) { told.push_back(id); });
    click("market");
    EXPECT_EQ(told, std::vector<std::string>{"market"});
    Press({300, 368});
    Release({300, 368});
    EXPECT_EQ(told.size(), 1u);
}

TEST_F(TextTest, EasesAlphaByFrames) {
    Open();
    Picture& picture = canvas->Make<Picture>("panel");
    int ends = 0;
    // The duration is counted in frames, not seconds. After 8 of 9 frames, alpha is 1 - 8/9 = 1/9,
    // although each frame lasts half a second. The ninth reaches 0 and calls the callback.
    GraphicExtensions::AnimateAlpha(picture, 9, 1, 0, EaseFunction::Linear, [&] { ++ends; });
    for (int frame = 0; frame < 8; ++frame)
        RunFrame(0.5f);
    EXPECT_NEAR(picture.GetColor().a, 1 / 9.f, 0.001f);
    EXPECT_EQ(ends, 0);
    RunFrame();
    EXPECT_EQ(picture.GetColor().a, 0);
    EXPECT_EQ(ends, 1);
    // Without any frames, the final alpha is set at once and the callback runs before the call
    // returns.
    GraphicExtensions::AnimateAlpha(picture, 0, 1, 0.5f, EaseFunction::Linear, [&] { ++ends; });
    EXPECT_EQ(picture.GetColor().a, 0.5f);
    picture.Owner().SetActive(false);
    // An inactive object isn't faded and keeps its alpha, but the callback still runs at once, so
    // code that waits for the end doesn't hang.
    GraphicExtensions::AnimateAlpha(picture, 9, 1, 0, EaseFunction::Linear, [&] { ++ends; });
    EXPECT_EQ(picture.GetColor().a, 0.5f);
    EXPECT_EQ(ends, 3);
}

TEST_F(TextTest, BarsKeepTheirContentOutOfTheNotch) {
    Read(R"({"bar": {"NavBarSafeArea": {}, "Element": {"y": "Top", "height": 50}},
             "page": {"SafeArea": {}}})");
    Open({.width = 760, .height = 1472});
    auto& simulator = canvas->Root().Owner().AddComponent<DeviceSimulator>();
    auto& page = canvas->Make<SafeArea>("page");
    auto& bar = canvas->Make<NavBarSafeArea>("bar");
    int updates = 0;
    page.onSafeAreaUpdated.AddForever([&] { ++updates; });
    RunFrame();
    EXPECT_EQ(updates, 0);
    simulator.ToggleSimulator();
    canvas->UpdateLayout();
    EXPECT_EQ(updates, 1);
    // The canvas is 736 units high, half of the 1472 pixels. The inset is about 736 * 0.0542 =
    // 39.9 units, so the bar grows from 50 to 89.9 and the page ends at 696.1.
    const float inset = 736 * (1 - 0.04187192f - 0.9039409f);
    EXPECT_NEAR(bar.GetComponent<Element>()->Size().y, 50 + inset, 0.1f);
    EXPECT_NEAR(page.GetComponent<Element>()->RectOnCanvas().YMax(), 736 - inset, 0.1f);
    simulator.ToggleSimulator();
    canvas->UpdateLayout();
    EXPECT_EQ(page.GetComponent<Element>()->Size().y, 736);
    EXPECT_EQ(bar.GetComponent<Element>()->Size().y, 50);
}

// On a phone held sideways the notch is at the left, where the menu comes from.
TEST_F(TextTest, TheMenuKeepsItsPagesOutOfTheNotch) {
    Open({.width = 844, .height = 390});
    auto& simulator = canvas->Root().Owner().AddComponent<DeviceSimulator>();
    SceneObject& menu = canvas->Make("pullout_menu");
    menu.SetActive(true);
    RunFrame();
    const auto& pages = Child<Element>(*menu.GetComponent<Element>(), "nav_bar");
    const auto& page = Child<Element>(*menu.GetComponent<Element>(), "page");
    // Measured before the notch appears. The pages then move right by the inset, and this width
    // must stay the same.
    const float usualWidth = page.Size().x;
    simulator.ToggleSimulator();
    canvas->UpdateLayout();
    EXPECT_NEAR(pages.RectOnCanvas().x, 0.054187194f * canvas->Root().Size().x, 0.1f);
    EXPECT_NEAR(page.Size().x, usualWidth, 0.1f) << "the notch must not make the page narrower";
}

} // namespace
} // namespace warren
