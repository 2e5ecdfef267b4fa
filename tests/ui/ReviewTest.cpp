// Every template that ships, in every language and on screens of every shape: all can be read and hit.

#include "Interface.h"

#include "core/Device.h"
#include "core/LanguageHelper.h"
#include "ui/Control.h"
#include "ui/Review.h"
#include "ui/panels/ModalDisplayer.h"

namespace warren {
namespace {

constexpr Screen Phone = {.width = 380, .height = 736};
constexpr Screen Screens[] = {
    Phone, {.width = 844, .height = 390}, {.width = 1280, .height = 720}, {.width = 2560, .height = 1080}};

struct ReviewTest : Interface {
    std::vector<std::string> FlawsOf(const std::string& name) {
        SceneObject& page = canvas->Make(name);
        Review::Fill(page);
        RunFrame();
        if (name.ends_with("odal"))
            ModalDisplayer::FitToScreen(*page.GetComponent<Element>());
        std::vector<std::string> flaws = Review::FindFlaws(*canvas);
        scene.DestroyImmediately(page);
        return flaws;
    }
};

TEST_F(ReviewTest, NothingThatShipsOverflowsOrOverlaps) {
    for (const Screen& screen : Screens) {
        Device::MobileOverride = screen.height == 390; // there letters are larger on a phone
        Open(screen);
        for (const std::string_view language : LanguageCode::All) {
            terms.language = language;
            for (const std::string& name : templates.Names()) {
                for (const std::string& flaw : FlawsOf(name))
                    ADD_FAILURE() << flaw << " (" << language << ", " << screen.width << " x " << screen.height << ")";
            }
        }
        scene.DestroyImmediately(canvas->Owner());
    }
    Device::MobileOverride = false;
}

TEST_F(ReviewTest, WhateverCanBePressedIsHeard) {
    Open(Phone);
    for (const std::string& name : templates.Names()) {
        SceneObject& part = canvas->Make(name);
        RunFrame();
        if (const Control* control = part.GetComponent<Control>()) {
            sounds.clear();
            Press(MiddleOf(*control));
            EXPECT_FALSE(sounds.empty()) << name;
            Release(MiddleOf(*control));
            sounds.clear();
            TellListeners(&part, [](InputListener& listener) { listener.OnSubmit(); });
            EXPECT_FALSE(sounds.empty()) << name << ", with a key";
        }
        scene.DestroyImmediately(part);
    }
}

struct BadTemplate {
    std::string_view json;
    std::string_view flaw; // empty when there is none
};

class BadTemplateTest : public ReviewTest, public testing::WithParamInterface<BadTemplate> {};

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
