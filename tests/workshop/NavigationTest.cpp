/*
 * Enters the scenes of a table one by one and checks where the keys for going back lead. Each row
 * holds a scene, a way to enter it, the keys to try and the scene expected behind it. The scene is
 * entered anew for each key, because the previous key may have left it. Before the key is tried,
 * the menu is opened and closed in several ways, none of which may leave the scene.
 */
#include "BuilderSceneFixture.h"

#include "shell/loading/SceneName.h"
#include "shell/menu/PulloutMenuScene.h"
#include "workshop/builder/BuilderTransitions.h"

#include <variant>
#include <vector>

namespace warren {
namespace {

using AnyKey = std::variant<SDL_Scancode, ControllerControl>;

struct NavigationTest : BuilderSceneFixture {
    DebugDevice controller;

    void Press(const AnyKey& key) {
        // The variant has just two alternatives, so std::get can't throw in the other branch.
        if (const SDL_Scancode* onKeyboard = std::get_if<SDL_Scancode>(&key))
            PressKey(*onKeyboard);
        else
            PressOn(controller, std::get<ControllerControl>(key), 3);
    }
    // Whether this scene is open, without menu or modal.
    bool IsIn(std::string_view scene) {
        // The name alone isn't enough: a transition may still be running, or a menu or modal may
        // cover the scene. Scenes without a pullout menu count as not open.
        const auto* seen = program->GetScene().Find<PulloutMenuScene>();
        return seen && !app->Transitioner().IsTransitioning() && app->Transitioner().SceneName() == scene &&
               !seen->IsPulloutMenuDisplayed() && !seen->Modals().DisplayedModal();
    }
};

// Each key for going back leads to the expected scene. Pressing the key again must not leave that scene.
TEST_F(NavigationTest, BackKeysLeadToTheRightSceneAndNoFarther) {
    SDL_SetHint(SDL_HINT_JOYSTICK_ALLOW_BACKGROUND_EVENTS, "1"); // needed because the window never has the focus
    ASSERT_NO_FATAL_FAILURE(OpenNewLevel());
    // The id is kept because the visits below leave the builder, and the first one needs this
    // level.
    const std::string built = app->Builder()->VisitedLevelId();
    LevelNavigator& navigator = app->Navigator();
    const std::vector<AnyKey> home = {SDL_SCANCODE_K, ControllerControl::RightTrigger};
    const std::vector<AnyKey> toBuilder = {SDL_SCANCODE_B, ControllerControl::Action3};
    struct Visit {
        std::string_view scene;
        std::function<void()> enter;
        std::vector<AnyKey> back;
        std::string_view behind;
    };
    // Where a scene is its own scene behind, as for the lobbies, the key must not lead anywhere.
    const Visit visits[] = {
        {SceneName::Validation, [&] { (void)app->Builder()->TryLevel(built); }, toBuilder, SceneName::Builder},
        {SceneName::KingdomPlay, [&] { (void)navigator.ResumeKingdomPlay(); }, home, SceneName::RealmLobby},
        {SceneName::CommunityPlay, [&] { (void)navigator.PlayCommunityLevel("newest"); }, home, SceneName::RealmLobby},
        {SceneName::Spectate, [&] { (void)navigator.Spectate(); }, home, SceneName::RealmLobby},
        {SceneName::Encounter,
         [&] { navigator.VisitMarket({}); },
         {SDL_SCANCODE_K, ControllerControl::Action2},
         SceneName::Encounter},
        {SceneName::RealmLobby, [&] { (void)navigator.PlayRealmLobby("forest"); }, home, SceneName::RealmLobby},
        {SceneName::KingdomLobby, [&] { (void)navigator.PlayKingdomLobby(); }, home, SceneName::KingdomLobby},
        {SceneName::Builder, [&] { (void)app->Builder()->CreateLevel(); }, {SDL_SCANCODE_K}, SceneName::Builder},
    };
    for (const Visit& visit : visits) {
        SCOPED_TRACE(visit.scene);
        for (const AnyKey& back : visit.back) {
            visit.enter();
            ASSERT_TRUE(WaitUntil([&] { return IsIn(visit.scene); })) << ToastText() << Message();
            RunTicks(40);
            // Some keys have two roles. Action2 closes the menu here but is a key for going back
            // in the encounter, so closing the menu with it must not also leave the scene.
            for (const auto& [open, close] : std::initializer_list<std::pair<AnyKey, AnyKey>>{
                     {SDL_SCANCODE_ESCAPE, SDL_SCANCODE_ESCAPE},
                     {SDL_SCANCODE_ESCAPE, SDL_SCANCODE_BACKSPACE},
                     {ControllerControl::Start, ControllerControl::Start},
                     {ControllerControl::Start, ControllerControl::Action2}}) {
                Press(open);
                EXPECT_FALSE(IsIn(visit.scene));
                Press(close);
                EXPECT_TRUE(IsIn(visit.scene));
            }
            Press(back);
            EXPECT_TRUE(WaitUntil([&] { return IsIn(visit.behind); })) << ToastText() << Message();
            Press(back);
            // Leaving takes a while, so an immediate check could miss a transition that the second
            // press has started.
            RunTicks(60);
            EXPECT_TRUE(IsIn(visit.behind));
        }
    }
}

} // namespace
} // namespace warren
