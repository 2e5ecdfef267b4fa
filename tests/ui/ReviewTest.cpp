// Checks that everything in the templates that ship can be read and pressed, in every language and on screens of every
// shape.

#include "Interface.h"

#include "core/Device.h"
#include "core/LanguageHelper.h"
#include "core/TransformExtensions.h"
#include "ui/Child.h"
#include "ui/Control.h"
#include "ui/Review.h"
#include "ui/ScrollList.h"
#include "ui/SparedWhenLow.h"
#include "ui/panels/DisplayPanel.h"
#include "ui/panels/ModalDisplayer.h"

#include <algorithm>
#include <iterator>
#include <map>
#include <utility>

namespace warren {
namespace {

// Also the only screen of the tests that do not depend on the shape.
constexpr Screen Phone = {.width = 380, .height = 736};

// A screen and the kind of device it belongs to. The size alone does not tell them apart, since a
// narrow window on a computer has normal text.
struct Shape {
    Screen screen;
    bool isPhone; // phones have larger text
};
// Covers upright and sideways phones, down to a height of 375, and desktop windows up to a very
// wide one. The first has the size of a phone but normal text.
constexpr Shape Shapes[] = {{Phone, false},
                            {{.width = 390, .height = 844}, true},
                            {{.width = 844, .height = 390}, true},
                            {{.width = 667, .height = 375}, true},
                            {{.width = 1280, .height = 720}, false},
                            {{.width = 2560, .height = 1080}, false}};

// The tabs, each with the page that contains it. That page takes some of the space.
constexpr std::pair<std::string_view, std::string_view> PageOfTab[] = {
    {"market_page", "items_page"},          {"my_items_page", "items_page"},    {"kingdom_page", "play_page"},
    {"community_page", "play_page"},        {"my_levels_page", "profile_page"}, {"player_items_page", "profile_page"},
    {"player_levels_page", "profile_page"}, {"followers_page", "profile_page"}, {"following_page", "profile_page"}};

struct ReviewTest : Interface {
    // The object in which the game places the template; null for the canvas. Pages are placed in the menu.
    SceneObject* PlaceOf(std::string_view name) {
        // Anything but a page, such as a modal or a single button, is placed directly on the
        // canvas.
        if (!name.ends_with("_page"))
            return nullptr;
        SceneObject& menu = canvas->Make("pullout_menu");
        menu.SetActive(true);
        Child<DisplayPanel>(*menu.GetComponent<Element>(), "panel").Display({.slide = 0});
        SceneObject& place = Child<Element>(*menu.GetComponent<Element>(), "page/content").Owner();
        // For market_page this finds items_page, which is then made inside the menu, and the tab
        // goes into its content. A page such as play_page is not listed as a tab and goes straight
        // into the menu.
        const auto* tab = std::ranges::find(PageOfTab, name, &std::pair<std::string_view, std::string_view>::first);
        if (tab == std::end(PageOfTab))
            return &place;
        SceneObject& page = canvas->Make(tab->second, &place);
        // The profile page gives up its stage, the other pages the bar of the menu. Both are
        // looked up by name and used without a check, so the templates must keep these parts.
        if (SparedWhenLow::IsLow(*canvas)) { // hides what the game hides on a low screen
            const bool isProfile = tab->second == "profile_page";
            TransformExtensions::FindRecursive(isProfile ? page : menu, isProfile ? "stage" : "bar")->SetActive(false);
        }
        return &Child<Element>(*page.GetComponent<Element>(), "content").Owner();
    }

    // Shows the page as a new player sees it: without rows, but with the texts and buttons that replace them.
    static void Empty(SceneObject& page) {
        // With a count of 0 there is no row to fill, so the callback has nothing to do.
        for (ScrollList* list : page.GetComponentsInChildren<ScrollList>(true))
            list->Show<CellView>("row", 0, [](CellView&, int) {});
        // A page may have any of these parts or none, so a missing one is skipped.
        for (const char* part : {"nothing", "nobody", "primary"}) {
            if (SceneObject* shown = TransformExtensions::FindRecursive(page, part))
                shown->SetActive(true);
        }
    }

    // Makes one template where the game would show it, fills it, lays it out in a frame and
    // returns its flaws. Empty comes after Fill, so that its changes are the ones that last.
    std::vector<std::string> FlawsOf(const std::string& name, bool isEmpty = false) {
        SceneObject* place = PlaceOf(name);
        SceneObject& page = canvas->Make(name, place);
        Review::Fill(page);
        if (isEmpty)
            Empty(page);
        if (name == "pullout_menu" && Device::IsMobile())
            // Hides the quit bar, as the game does on phones and tablets.
            Child<Element>(*page.GetComponent<Element>(), "quit_bar").Owner().SetActive(false);
        RunFrame();
        // The shortened ending matches names that end in Modal as well as in modal.
        if (name.ends_with("odal"))
            ModalDisplayer::FitToScreen(*page.GetComponent<Element>());
        // Looks at the whole canvas, so a page is also checked against the menu and the page
        // around it.
        std::vector<std::string> flaws = Review::FindFlaws(*canvas);
        // The canvas is used again for the next template. Whatever stayed on it would be reported
        // there once more.
        TransformExtensions::DestroyChildren(canvas->Owner());
        scene.EndFrame();
        return flaws;
    }
};

TEST_F(ReviewTest, ShippedTemplatesHaveNoFlaws) {
    for (const auto& [screen, isPhone] : Shapes) {
        // Must be set before Open and before any template is made, so that all of them are built
        // for this kind of device.
        Device::MobileOverride = isPhone;
        Open(screen);
        for (const std::string_view language : LanguageCode::All) {
            // Texts are chosen while a template is made and filled, so the language is set first.
            terms.language = language;
            for (const std::string& name : templates.Names()) {
                std::vector<std::string> flaws = FlawsOf(name);
                // A page is checked twice, once filled and once as a new player sees it, and both
                // lists of flaws are reported together.
                if (name.ends_with("_page"))
                    std::ranges::move(FlawsOf(name, true), std::back_inserter(flaws));
                for (const std::string& flaw : flaws)
                    ADD_FAILURE() << flaw << " (" << language << ", " << screen.width << " x " << screen.height << ")";
            }
        }
        scene.DestroyImmediately(canvas->Owner());
    }
    // The override is static and would otherwise carry over to later tests. ADD_FAILURE does not
    // end the test, so this line is reached even when flaws were found.
    Device::MobileOverride = false;
}

TEST_F(ReviewTest, EveryButtonHasASound) {
    Open(Phone);
    for (const std::string& name : templates.Names()) {
        SceneObject& part = canvas->Make(name);
        // Lays out the part so that MiddleOf is right. The long frame also keeps this press apart
        // from the one on the template before, which could otherwise make it look like a double
        // click.
        RunFrame(1);
        if (const Control* control = part.GetComponent<Control>()) {
            // Only sounds made by the press itself may count, so the list is emptied before it,
            // and again after the release for the check of the key.
            sounds.clear();
            Press(MiddleOf(*control));
            EXPECT_FALSE(sounds.empty()) << name;
            Release(MiddleOf(*control));
            sounds.clear();
            TellListeners(&part, [](InputListener& listener) { listener.OnSubmit(); });
            EXPECT_FALSE(sounds.empty()) << name << " must make a sound when it is activated by a key";
        }
        // The next template is made on the same canvas, and a part left there could cover it or be
        // covered by it.
        scene.DestroyImmediately(part);
    }
}

// Players often press these buttons without looking, level after level.
TEST_F(ReviewTest, ButtonsAboveALevelNeverMove) {
    // Each bar is listed with its guests, the buttons that are shown only at times.
    const std::pair<const char*, std::vector<const char*>> bars[] = {{"kingdom_play_hud", {"skip"}},
                                                                     {"validation_hud", {"hint"}}};
    for (const Shape& shape : Shapes) {
        Open(shape.screen);
        for (const auto& [hud, guests] : bars) {
            const Element& bar = Child<Element>(*canvas->Make(hud).GetComponent<Element>(), "nav_bar");
            // Maps the name of each button to its place after a fresh layout. Names must differ
            // within a bar, because a second button of the same name would replace the first.
            const auto places = [&] {
                canvas->UpdateLayout();
                std::map<std::string, Rect> found;
                for (const Control* button : bar.Owner().GetComponentsInChildren<Control>())
                    found[button->Owner().name] = button->GetComponent<Element>()->RectOnCanvas();
                return found;
            };
            const auto show = [&](const char* name, bool isThere) {
                TransformExtensions::FindRecursive(bar.Owner(), name)->SetActive(isThere);
            };
            for (const char* guest : guests)
                show(guest, true);
            // Taken with all guests shown, so it has an entry for every button that is compared
            // below; at would throw for an unknown name.
            const auto all = places();
            // Hides one guest at a time and shows it again, so that a failure names the guest
            // whose absence moved a button.
            for (const char* guest : guests) {
                show(guest, false);
                for (const auto& [name, place] : places())
                    EXPECT_EQ(place, all.at(name)) << name << " without " << guest << " in " << hud;
                show(guest, true);
            }
        }
        scene.DestroyImmediately(canvas->Owner());
    }
}

struct BadTemplate {
    std::string_view json;
    std::string_view flaw; // the expected flaw; empty if there is none
};

class BadTemplateTest : public ReviewTest, public testing::WithParamInterface<BadTemplate> {};

// The name page has no underscore before it, so PlaceOf returns null and the template stands alone
// on the canvas. An expected flaw only has to be among those found, but a template without one
// must have none at all.
TEST_P(BadTemplateTest, IsFound) {
    Read(GetParam().json);
    Open(Phone);
    std::string flaws;
    for (const std::string& flaw : FlawsOf("page"))
        flaws += flaw + "\n";
    if (GetParam().flaw.empty())
        EXPECT_EQ(flaws, "");
    else
        EXPECT_NE(flaws.find(GetParam().flaw), flaws.npos) << flaws;
}

// The templates without a flaw are near twins of faulty ones: two buttons are fine in a Column but
// overlap without it, and a list is fine with a ScrollerFormNavigation but not with a
// FormNavigation.
INSTANTIATE_TEST_SUITE_P(
    Review, BadTemplateTest,
    testing::Values(
        BadTemplate{R"({"page": {"Column": {}, "children": {"one": {"is": "button"}, "two": {"is": "button"}}}})", ""},
        BadTemplate{R"({"page": {"children": {"one": {"is": "button"}, "two": {"is": "button"}}}})",
                    "page/two lies over page/one"},
        BadTemplate{R"({"page": {"is": "button", "Element": {"x": "Left", "width": 60}}})",
                    "page/text has no room for \"Next level\""},
        BadTemplate{R"({"page": {"is": "panel", "Element": {"y": "Top", "height": 60}, "Column": {},
                                 "children": {"one": {"is": "button"}, "two": {"is": "button"}}}})",
                    "page/two sticks out"},
        BadTemplate{R"({"page": {"is": "toggle", "Element": {"x": "Right", "margin": {"right": -30}}}})",
                    "page sticks out"},
        BadTemplate{R"({"page": {"FormNavigation": {}, "children": {"list": {"is": "list"}}}})",
                    "page/list needs a ScrollerFormNavigation"},
        BadTemplate{R"({"page": {"ScrollerFormNavigation": {}, "children": {"list": {"is": "list"}}}})", ""}));

} // namespace
} // namespace warren
