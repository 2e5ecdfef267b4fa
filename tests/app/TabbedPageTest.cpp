// Tests pages with tabs, in a menu.

#include "GraphicsDriver.h"

#include "app/menu/TabbedPageContent.h"
#include "engine/ObjectTemplates.h"
#include "shell/Program.h"
#include "shell/menu/PageClasses.h"
#include "ui/Child.h"
#include "ui/ColorPalette.h"
#include "ui/InterfaceTemplates.h"
#include "ui/Label.h"
#include "ui/Toggle.h"
#include "ui/pullout/PulloutMenu.h"
#include "ui/pullout/PulloutPage.h"
#include "ui/pullout/PulloutPageData.h"

#include <gtest/gtest.h>

namespace warren {
namespace {

class Chapter final : public SubPageContent {
public:
    // Both chapters answer with this same id, so the test tells them apart by the name of the
    // object that owns them.
    std::string PageEventId() const override { return "CHAPTER"; }
};

class Book final : public TabbedPageContent {
public:
    void OnCreate() override {
        TabbedPageContent::OnCreate();
        // Built once, on the first call, and shared by later books. Both ids lead to the same
        // class.
        static const PageClasses Chapters = [] {
            PageClasses classes;
            classes.Add<Chapter>("first_chapter");
            classes.Add<Chapter>("second_chapter");
            return classes;
        }();
        // The ids pair up with the tabs of the template in their order: "first_chapter" goes with
        // the tab labelled KINGDOM, "second_chapter" with MARKET.
        SetTabs(Chapters, {"first_chapter", "second_chapter"});
    }
};

// Each chapter holds a single button and differs from the other in name only. "tabbed_page", "tab"
// and "button" aren't defined here, so the interface templates have to be read before these.
constexpr std::string_view Templates = R"({
    "book": {"is": "tabbed_page", "children": {"tabs": {"children": {
        "first": {"is": "tab", "children": {"text": {"Label": {"term": "KINGDOM"}}}},
        "second": {"is": "tab", "children": {"text": {"Label": {"term": "MARKET"}}}}}}}},
    "first_chapter": {"children": {"one": {"is": "button"}}},
    "second_chapter": {"children": {"two": {"is": "button"}}}})";

TEST(TabbedPageTest, ShowsOneTabAndItsTitle) {
    const auto program = Program::Open({.title = "Test", .width = 380, .height = 736, .isOffscreen = true});
    ASSERT_TRUE(program) << program.Error();
    KeepGraphicsDriverLoaded();
    ComponentTypes types;
    AddInterfaceTypes(types);
    ObjectTemplates templates(types, "Element");
    ASSERT_FALSE(ReadInterfaceTemplates(templates));
    ASSERT_FALSE(templates.Read(Templates));
    const Result<ColorPalette> palette = ColorPalette::Load();
    ASSERT_TRUE(palette) << palette.Error();
    Media& media = (*program)->GetMedia();
    Canvas& canvas = Canvas::Create((*program)->GetScene(),
                                    {templates, *palette, media.Sprites(), media.GetFonts(), media.GetTerms()},
                                    (*program)->GetWindow().GetScreen());

    PulloutPageData page;
    page.titleTerm = "SETTINGS";
    SceneObject& frame = canvas.Make("pullout_menu");
    frame.SetActive(true);
    PulloutMenu& menu = Child<PulloutMenu>(*frame.GetComponent<Element>(), "menu");
    // Ignores the page data, so whatever page is loaded gets a Book inside the area that the menu
    // provides.
    menu.makePageContent = [&](const PulloutPageData&, SceneObject& area) -> PulloutPageContent& {
        return canvas.Make<Book>("book", &area);
    };
    // The cast holds because makePageContent above returns nothing but a Book.
    Book& book = static_cast<Book&>(*menu.LoadPageData(&page));
    (*program)->RunFrame(0.02f);
    // An object made from a template bears the template's name, which shows the chosen chapter.
    // The title comes from the label of the tab and replaces the "SETTINGS" of the page data.
    EXPECT_EQ(book.CurrentSubPageContent()->Owner().name, "first_chapter");
    EXPECT_EQ(menu.Page().TitleText().Source(), "KINGDOM");

    book.HeaderButtonForSubPageData("second_chapter")->Click();
    (*program)->RunFrame(0.02f);
    SubPageContent* second = book.CurrentSubPageContent();
    EXPECT_EQ(second->Owner().name, "second_chapter");
    EXPECT_EQ(menu.Page().TitleText().Source(), "MARKET");
    // One child means that the first chapter has left the area, rather than lying hidden beside
    // the second.
    EXPECT_EQ(second->Owner().Parent()->Children().size(), 1u);
    // An unknown id changes nothing and returns the chapter that is already there.
    EXPECT_EQ(book.SelectSubPageData("third_chapter"), second);
}

} // namespace
} // namespace warren
