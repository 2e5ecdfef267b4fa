// The builder as somebody uses it with a mouse, fingers and keys.

#include "app/AppFixture.h"

#include "shell/BuilderWays.h"
#include "simulation/LevelEnvironment.h"
#include "ui/Button.h"
#include "ui/Toggle.h"
#include "workshop/Workshop.h"
#include "workshop/builder/BuilderHud.h"
#include "workshop/builder/BuilderNavBar.h"
#include "workshop/builder/MainToolbox.h"
#include "workshop/builder/ZBPBuilderScene.h"

namespace warren {
namespace {

struct BuilderSceneTest : AppTest {
    BuilderSceneTest() {
        width = 640;
        height = 360;
    }

    void AddRooms(App& game) override {
        AppTest::AddRooms(game);
        AddWorkshop(game);
    }

    void OpenNewLevel() {
        Start();
        ASSERT_TRUE(WaitUntil([this] { return CanPlay(); })) << Message();
        (void)app->Builder()->CreateLevel();
        ASSERT_TRUE(WaitUntil([this] { return IsBuilding(); })) << Message();
    }

    bool IsBuilding() { return !app->Transitioner().IsTransitioning() && program->GetScene().Find<ZBPBuilderScene>(); }

    ZBPBuilderScene& Builder() { return *program->GetScene().Find<ZBPBuilderScene>(); }
    LevelDefinition& Definition() { return Builder().Manager().Definition(); }
    BuilderNavBar& NavBar() { return *Builder().Hud().navBar; }

    Vector2 PixelOf(Coordinate cell) {
        const Vector2 onScreen = Builder().Stage().OnScreen(LevelEnvironment::CenterForCoordinate(cell));
        const Vector2 middle = Vector2{static_cast<float>(width), static_cast<float>(height)} * 0.5f;
        return middle + onScreen * (static_cast<float>(height) / 2);
    }
    Vector2 PixelOfCard(std::string_view name) {
        const EntityToolboxItem* card = Builder().Hud().toolbox->Toolbox().GetToolboxItem(name);
        EXPECT_TRUE(card) << name;
        const Element& element = *card->GetComponent<Element>();
        return element.MiddleOnCanvas() * element.GetCanvas()->PixelsPerUnit();
    }

    // From the lower left.
    void MoveMouse(Vector2 pixel) { Mouse(SDL_MOUSEMOTION, pixel); }
    void Mouse(Uint32 type, Vector2 pixel) {
        PushMouse(type, {pixel.x, static_cast<float>(height) - pixel.y});
        RunTicks(1);
    }
    void DragMouse(Vector2 from, Vector2 to) {
        MoveMouse(from);
        Mouse(SDL_MOUSEBUTTONDOWN, from);
        MoveMouse((from + to) * 0.5f);
        MoveMouse(to);
        Mouse(SDL_MOUSEBUTTONUP, to);
    }

    bool Has(std::string_view name, Coordinate cell) {
        const auto& tile = Definition().TileAtCoordinate(cell);
        return tile &&
               std::ranges::any_of(tile->objects, [&](const TileObjectPtr& object) { return object->name == name; });
    }
};

TEST_F(BuilderSceneTest, ALevelIsBuiltWithTheMouseAndSaved) {
    OpenNewLevel();
    const Coordinate middle = {7, 7};
    DragMouse(PixelOfCard("gold"), PixelOf(middle));
    EXPECT_TRUE(Has("gold", middle));

    // A click leaves it in the hand, and another one puts it down.
    ClickAt(PixelOfCard("gold"));
    EXPECT_EQ(Builder().Hand().NameInHand(), "gold");
    ClickAt(PixelOf({8, 7}));
    EXPECT_TRUE(Has("gold", {8, 7}));

    // Land is painted, in one step.
    ClickAt(PixelOfCard("ground"));
    DragMouse(PixelOf({4, 6}), PixelOf({4, 9}));
    EXPECT_TRUE(Has("ground", {4, 6}) && Has("ground", {4, 8}) && Has("ground", {4, 9}));
    PressKey(SDL_SCANCODE_U);
    EXPECT_FALSE(Has("ground", {4, 6}) || Has("ground", {4, 9}));
    EXPECT_EQ(Builder().Hand().NameInHand(), "ground");
    PressKey(SDL_SCANCODE_R);
    EXPECT_TRUE(Has("ground", {4, 9}));

    ASSERT_TRUE(NavBar().saveButton->IsInteractable());
    PressKey(SDL_SCANCODE_S);
    EXPECT_TRUE(WaitUntil([this] { return ToastText() == "Level saved"; })) << ToastText();
    EXPECT_FALSE(NavBar().saveButton->IsInteractable());
    EXPECT_FALSE(Builder().Manager().HasChanges());
}

TEST_F(BuilderSceneTest, WhatIsMissingIsNamedAndNothingIsSaved) {
    OpenNewLevel();
    PressKey(SDL_SCANCODE_E);
    EXPECT_TRUE(NavBar().eraseToggle->IsOn());
    ClickAt(PixelOf({7, 6}));
    EXPECT_FALSE(Definition().TileObjectWithName("rabbit"));
    PressKey(SDL_SCANCODE_S);
    EXPECT_EQ(ToastText(), "Your level still needs this: Rabbit");
    EXPECT_TRUE(Builder().Manager().HasChanges());
}

TEST_F(BuilderSceneTest, WhoeverLeavesIsAskedWhatBecomesOfHisChanges) {
    OpenNewLevel();
    DragMouse(PixelOfCard("gold"), PixelOf({7, 7}));
    const auto question = [this] {
        const Modal* modal = Builder().Modals().DisplayedModal();
        return modal ? modal->Owner().name : std::string();
    };
    (void)app->Ways().PlayKingdomLevel("forest_1");
    ASSERT_TRUE(WaitUntil([&] { return question() == "LeaveBuilderModal"; }));
    RunTicks(10);
    PressKey(SDL_SCANCODE_ESCAPE);
    ASSERT_TRUE(WaitUntil([&] { return question().empty(); }));
    EXPECT_TRUE(Has("gold", {7, 7}));

    (void)app->Ways().PlayKingdomLevel("forest_1");
    ASSERT_TRUE(WaitUntil([&] { return question() == "LeaveBuilderModal"; }));
    RunTicks(10);
    Builder().Modals().DisplayedModal()->ActionButton().Click();
    EXPECT_TRUE(WaitUntil([this] { return CanPlay(); })) << Message();
    (void)app->Builder()->ResumeBuildLevel();
    ASSERT_TRUE(WaitUntil([this] { return IsBuilding(); }));
    EXPECT_TRUE(Has("gold", {7, 7}));
}

TEST_F(BuilderSceneTest, AnotherThemeKeepsLevelHistoryAndView) {
    OpenNewLevel();
    DragMouse(PixelOfCard("gold"), PixelOf({7, 7}));
    const Theme before = Definition().theme;
    const Vector2 place = Builder().Stage().Camera().Place();
    for (int i = 0; i < 3; ++i) {
        PressKey(SDL_SCANCODE_T);
        EXPECT_TRUE(Has("gold", {7, 7}));
        EXPECT_EQ(Builder().Stage().Game().Environment().GetTheme(), Definition().theme);
    }
    EXPECT_EQ(Definition().theme, before);
    EXPECT_EQ(Builder().Stage().Camera().Place(), place);
    PressKey(SDL_SCANCODE_U);
    EXPECT_FALSE(Has("gold", {7, 7}));
}

} // namespace
} // namespace warren
