#pragma once

#include "BuilderSceneFixture.h"

#include "app/menu/PulloutMenuExtensions.h"
#include "app/menu/SubPageData.h"
#include "app/menu/profile/ProfilePageContent.h"
#include "shell/menu/ZBPageData.h"
#include "ui/Child.h"
#include "ui/pullout/PulloutPage.h"
#include "workshop/publishing/MyLevelsPageContent.h"
#include "workshop/publishing/ValidationScene.h"

namespace warren {

// An author who builds a level, wins it and publishes it.
struct AuthorFixture : BuilderSceneFixture {
    // The open scene if it's a `T`. Null otherwise, and during transitions.
    template<class T> T* Open() {
        return app->Transitioner().IsTransitioning() ? nullptr : program->GetScene().Find<T>();
    }

    // Builds a level with the mouse. The rabbit's path leads past the gold to the portal.
    void BuildLevel(int goldCount, const std::string& serverUrl = {}) {
        ASSERT_NO_FATAL_FAILURE(OpenNewLevel(serverUrl));
        const auto [x, y] = Definition().TileObjectWithName("rabbit").object->startCoordinate;
        for (int i = 1; i <= goldCount; ++i)
            DragMouse(PixelOfCard("gold"), PixelOf({x + i, y}));
        DragMouse(PixelOfCard("crate_wood"), PixelOf({x - 1, y}));
        DragMouse(PixelOfCard("saw_wood"), PixelOf({x - 2, y + 1}));
        ASSERT_TRUE(Has("crate_wood", {x - 1, y}) && Has("saw_wood", {x - 2, y + 1}));
        PressKey(SDL_SCANCODE_P);
        ASSERT_TRUE(WaitUntil([this] { return Open<ValidationScene>(); })) << ToastText();
        RunTicks(30);
    }

    void Walk(std::initializer_list<SDL_Scancode> keys) {
        for (const SDL_Scancode key : keys)
            PressKey(key, 12);
    }

    // `ticksBefore` makes the round longer, for tests with spectators.
    void WinWithAllGold(int ticksBefore = 0) {
        Walk({SDL_SCANCODE_RIGHT});
        RunTicks(ticksBefore);
        Walk({SDL_SCANCODE_RIGHT, SDL_SCANCODE_RIGHT, SDL_SCANCODE_LEFT, SDL_SCANCODE_LEFT, SDL_SCANCODE_LEFT,
              SDL_SCANCODE_UP, SDL_SCANCODE_UP});
    }

    void Publish() {
        WinWithAllGold();
        ASSERT_TRUE(WaitUntil([this] { return Question() == "TagLevelModal"; })) << ToastText();
        RunTicks(20);
        Modal& tags = *Open<ValidationScene>()->Modals().DisplayedModal();
        Click(tags.ActionButton());
        EXPECT_EQ(ToastText(), "Choose one first");
        Click(*Child<ToggleGroup>(tags, "tags").Toggles()[1]);
        Click(tags.ActionButton());
        ASSERT_TRUE(WaitUntil([this] { return Question() == "LevelPublishedModal"; })) << ToastText();
    }

    // Opens the list of the player's levels, and the options of the first one.
    ScrollList* OpenOwnLevels() {
        auto& scene = *program->GetScene().Find<PulloutMenuScene>();
        scene.DisplayPulloutMenu();
        auto* profile =
            PulloutMenuExtensions::LoadPage<ProfilePageContent>(scene.Menu(), ZBPageData::ZBPProfilePageData());
        ScrollList& list = Child<ScrollList>(*profile->SelectSubPageData(SubPageData::MyLevelsPageData), "list");
        if (!WaitUntil([&] { return list.CellAt(0) != nullptr; }))
            return nullptr;
        RunTicks(30);
        const auto* built = program->GetScene().Find<IBuilderVisitScene>();
        if (built && built->Visit()->HasUnsavedChanges()) { // the menu first offers to save the changes
            Click(scene.Menu().Page().ActionSheet().SecondaryButton());
            RunTicks(20);
        }
        Click(Child<Button>(*list.CellAt(0), "ToggleButton"));
        RunTicks(5);
        return &list;
    }

    std::string Question() {
        const auto* displayer = ModalDisplayer::TopMostDisplayer(program->GetScene());
        const Modal* modal = displayer ? displayer->DisplayedModal() : nullptr;
        return modal ? modal->Owner().name : std::string();
    }
};

} // namespace warren
