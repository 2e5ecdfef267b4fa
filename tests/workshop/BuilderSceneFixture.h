/*
 * Starts the whole app with the workshop modules and offers helpers to work in the level builder
 * like a player. OpenNewLevel comes first; from then on, the accessors reach the open scene,
 * PixelOf and PixelOfCard turn cells and toolbox cards into pixels, and the mouse, finger and key
 * helpers push input there and run ticks. Has then checks the level definition itself and not what
 * is drawn. The accessors look up the scene at each call, so they keep working after a scene
 * change.
 */
#pragma once

#include "app/AppFixture.h"
#include "shell/loading/SceneTransitioner.h"

#include "backend/kingdom/KingdomContext.h"
#include "shell/BuilderNavigator.h"
#include "simulation/LevelEnvironment.h"
#include "ui/Button.h"
#include "ui/Toggle.h"
#include "workshop/Workshop.h"
#include "workshop/builder/BuilderHud.h"
#include "workshop/builder/BuilderNavBar.h"
#include "workshop/builder/BuilderTransitions.h"
#include "workshop/builder/MainToolbox.h"
#include "workshop/builder/ZBPBuilderScene.h"

namespace warren {

// Opens the builder and simulates mouse, fingers and keys.
struct BuilderSceneFixture : AppTest {
    // Set before the app starts. A test can still choose another size if it does so before
    // OpenNewLevel.
    BuilderSceneFixture() {
        width = 640;
        height = 360;
    }

    void AddModules(App& game) override {
        AppTest::AddModules(game);
        AddWorkshop(game);
    }

    // A failed ASSERT leaves only this function, not the test. Callers that can't go on without a
    // builder wrap the call in ASSERT_NO_FATAL_FAILURE.
    void OpenNewLevel(const std::string& serverUrl = {}) {
        Start(serverUrl);
        ASSERT_TRUE(WaitUntil([this] { return CanPlay(); })) << Message();
        (void)app->Builder()->CreateLevel();
        ASSERT_TRUE(WaitUntil([this] { return IsBuilding(); })) << Message();
    }

    // Leaves the level that the game opens after a restart, and plays the first level of the kingdom.
    void ReturnToKingdom() {
        ASSERT_TRUE(WaitUntil([this] { return Visit(); })) << Message();
        (void)app->Navigator().PlayKingdomLevel(KingdomContext::Instance().GetFirstKingdomLevelId());
        ASSERT_TRUE(WaitUntil([this] { return CanPlay(); })) << Message();
    }

    // False during transitions too, when the scene may exist but can't be used yet.
    bool IsBuilding() { return !app->Transitioner().IsTransitioning() && program->GetScene().Find<ZBPBuilderScene>(); }

    // The visit to the builder or the validation scene. Null in other scenes.
    BuilderContext* Visit() {
        auto* scene = program->GetScene().Find<IBuilderVisitScene>();
        return scene && !app->Transitioner().IsTransitioning() ? scene->Visit() : nullptr;
    }

    // Only valid while the builder is open, as the result of Find is dereferenced. Wait for
    // IsBuilding first, and don't keep the reference across a scene change.
    ZBPBuilderScene& Builder() { return *program->GetScene().Find<ZBPBuilderScene>(); }
    LevelDefinition& Definition() { return Builder().Manager().Definition(); }
    BuilderNavBar& NavBar() { return *Builder().Hud().navBar; }

    Vector2 PixelOf(Coordinate cell) {
        const Vector2 onScreen = Builder().Stage().OnScreen(LevelEnvironment::CenterForCoordinate(cell));
        const Vector2 middle = Vector2{static_cast<float>(width), static_cast<float>(height)} * 0.5f;
        // OnScreen measures from the middle of the screen in units of half its height, on both
        // axes. At 640 x 360, {0.5, -0.5} becomes {320 + 90, 180 - 90} = {410, 90}.
        return middle + onScreen * (static_cast<float>(height) / 2);
    }
    float PixelsPerTile() { return PixelOf({1, 0}).x - PixelOf({0, 0}).x; }
    // Turns the pages forward until the card is there and leaves the toolbox on that page. It
    // never turns back, so a card on an earlier page isn't found.
    Vector2 PixelOfCard(std::string_view name) {
        EntityToolbox& toolbox = Builder().Hud().toolbox->Toolbox();
        for (int page = 0; page < toolbox.MaxPageIndex() && !toolbox.GetToolboxItem(name); ++page) {
            toolbox.PageRight();
            RunTicks(2);
        }
        const EntityToolboxItem* card = toolbox.GetToolboxItem(name);
        EXPECT_TRUE(card) << name;
        const Element& element = *card->GetComponent<Element>();
        return element.MiddleOnCanvas() * element.GetCanvas()->PixelsPerUnit();
    }

    void Finger(Uint32 type, Vector2 pixel, SDL_FingerID id = 1) {
        SDL_Event event = EventOf(type);
        event.tfinger.fingerId = id;
        event.tfinger.x = pixel.x / static_cast<float>(width);
        // Pixels here grow upwards from the bottom, SDL's finger positions downwards from the top.
        event.tfinger.y = 1 - pixel.y / static_cast<float>(height);
        SDL_PushEvent(&event);
        RunTicks(1);
    }
    // `ticksBefore` keeps the finger still after it touches the screen, which turns the drag into
    // a long press. The stop halfway makes it a movement in two steps and not a single jump.
    void DragFinger(Vector2 from, Vector2 to, int ticksBefore = 0) {
        Finger(SDL_FINGERDOWN, from);
        RunTicks(ticksBefore);
        Finger(SDL_FINGERMOTION, (from + to) * 0.5f);
        Finger(SDL_FINGERMOTION, to);
        Finger(SDL_FINGERUP, to);
    }

    bool Has(std::string_view name, Coordinate cell) {
        // A cell without a tile counts as not having the object.
        const auto& tile = Definition().TileAtCoordinate(cell);
        return tile &&
               std::ranges::any_of(tile->objects, [&](const TileObjectPtr& object) { return object->name == name; });
    }
};

} // namespace warren
