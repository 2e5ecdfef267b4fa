// An administrator changes the kingdom while others play.

#include "AdminFixture.h"

#include "admin/managers/AdminLevelBar.h"
#include "admin/managers/KingdomStates.h"
#include "app/community/EncounterScene.h"
#include "backend/kingdom/KingdomContext.h"
#include "backend/kingdom/RemoteKingdomManager.h"
#include "backend/kingdom/ZBPRemoteLevelManager.h"
#include "core/DebugDevice.h"
#include "shell/loading/SceneTransitioner.h"
#include "simulation/entities/ground/PortalComponent.h"
#include "workshop/builder/BuilderHud.h"
#include "workshop/builder/BuilderNavBar.h"
#include "workshop/builder/MainToolbox.h"
#include "workshop/builder/ZBPBuilderScene.h"
#include "workshop/editing/TileEditor.h"
#include "workshop/editing/TileObjectMenu.h"
#include "workshop/publishing/ValidationScene.h"

namespace warren {
namespace {

// Plays an administrator who builds, publishes and rearranges realms through the game's own
// buttons, keys and mouse, and then another player who walks through the result. The helpers
// follow the way of a level: BuildTheLevel goes from the builder to the ValidationScene,
// WinTheLevel needs that scene open, and PressWay leaves it for a neighbouring level or the
// managers. They share the running app and program, and wait for a scene before they dereference
// it. Where the screen isn't proof enough, StoredRealm and WinTheLevel ask the backend. A test
// without the game checks the sentences that describe what is missing.
struct KingdomManagerTest : AdminTest {
    KingdomManagerTest() {
        width = 640;
        height = 360;
    }

    // Null while a transition runs, even if the scene is there already. So WaitUntil with this
    // function waits for the scene and for the end of the transition, and callers that dereference
    // the result must have waited first.
    template<class T> T* Opened() {
        return app->Transitioner().IsTransitioning() ? nullptr : program->GetScene().Find<T>();
    }

    ZBPBuilderScene& Builder() { return *Opened<ZBPBuilderScene>(); }
    // Waits for the builder, and dismisses the warning that players already have the level.
    void OpenTheBuilder() {
        // A failed ASSERT leaves just the function it stands in. Callers therefore wrap these
        // helpers in ASSERT_NO_FATAL_FAILURE, or they would go on without a builder.
        ASSERT_TRUE(WaitUntil([this] { return Opened<ZBPBuilderScene>(); })) << ToastText();
        RunTicks(20);
        // The modal is looked for once, after the 20 ticks above. A level without the warning
        // passes straight on.
        if (const Modal* warning = Builder().Modals().DisplayedModal())
            Click(warning->ActionButton());
        RunTicks(20);
    }
    // Goes from the cell to its centre in the level, then to canvas units, then to the pixels that
    // the mouse works with.
    Vector2 PixelOf(Coordinate cell) {
        const Canvas& canvas = Builder().GetCanvas();
        return Builder().Stage().OnCanvas(LevelEnvironment::CenterForCoordinate(cell), canvas) * canvas.PixelsPerUnit();
    }
    void Put(std::string_view card, Coordinate cell) {
        EntityToolbox& toolbox = Builder().Hud().toolbox->Toolbox();
        const Button& next = Child<Button>(toolbox, "right");
        // Pages to the right, from the page that is open now, until the card is there or no page
        // is left. The check below tells these two ends apart.
        while (!toolbox.GetToolboxItem(card) && next.IsInteractable()) {
            Click(next);
            RunTicks(15); // the toolbox slides to its next page
        }
        ASSERT_TRUE(toolbox.GetToolboxItem(card)) << card;
        const Element& element = *toolbox.GetToolboxItem(card)->GetComponent<Element>();
        // Both ends of the drag must be in pixels. The card's middle is in canvas units, so it is
        // scaled here, while PixelOf has done so already.
        DragMouse(element.MiddleOnCanvas() * element.GetCanvas()->PixelsPerUnit(), PixelOf(cell));
        RunTicks(5);
    }

    // Places three coins on the rabbit's way to the portal.
    void BuildTheLevel() {
        ASSERT_NO_FATAL_FAILURE(OpenTheBuilder());
        const Coordinate rabbit = Builder().Manager().Definition().TileObjectWithName("rabbit").object->startCoordinate;
        // With the rabbit at (2, 4), the coins go to (3, 4), (4, 4) and (5, 4). WalkToThePortal
        // takes three steps to the right to pass them.
        for (int i = 1; i <= 3; ++i)
            ASSERT_NO_FATAL_FAILURE(Put("gold", {rabbit.x + i, rabbit.y}));
        PressKey(SDL_SCANCODE_P);
        ASSERT_TRUE(WaitUntil([this] { return Opened<ValidationScene>(); })) << ToastText();
        RunTicks(30);
    }
    void WalkToThePortal() {
        // Three steps right and three left cancel out, so the rabbit ends two cells above its
        // start. The portal has to be there, and the coins must not be moved without changing
        // these keys.
        for (const SDL_Scancode key : {SDL_SCANCODE_RIGHT, SDL_SCANCODE_RIGHT, SDL_SCANCODE_RIGHT, SDL_SCANCODE_LEFT,
                                       SDL_SCANCODE_LEFT, SDL_SCANCODE_LEFT, SDL_SCANCODE_UP, SDL_SCANCODE_UP})
            PressKey(key, 12);
    }
    void WinTheLevel() {
        WalkToThePortal();
        // The id is read before the wait, because Opened returns null as soon as the scene is
        // being left.
        const std::string id = Opened<ValidationScene>()->LevelId();
        ASSERT_TRUE(WaitUntil([&] {
            const auto level = Await(app->Client<ZBPRemoteLevelManager>().BuildLevel(id, nullptr));
            // Winning is what publishes the level. The backend is asked until it says so, and an
            // answer without success just means another try.
            return level.success && level.success->responseObject.IsPublished();
        })) << ToastText();
        Settle();
    }

    // Presses a button of the bar that administrators see beside a level.
    void PressWay(std::string_view name) {
        // The bar is dereferenced without a check, so a scene that has one must be open.
        Click(Child<Button>(*program->GetScene().Find<AdminLevelBar>(), name));
        RunTicks(5);
    }

    // The next level opens in a scene of the same type, so only the id shows that it has changed.
    // Callers must read `before` ahead of the press that leaves the level.
    void AwaitLevelAfter(const std::string& before) {
        ASSERT_TRUE(
            WaitUntil([&] { return Opened<ValidationScene>() && Opened<ValidationScene>()->LevelId() != before; }));
        RunTicks(30);
    }

    // While a trigger of the controller is held, the bumper on its side opens the next or previous level.
    void StepBackAndForth() {
        DebugDevice controller;
        const std::string here = Opened<ValidationScene>()->LevelId();
        const auto step = [&](ControllerControl trigger, ControllerControl bumper) {
            const std::string before = Opened<ValidationScene>()->LevelId();
            // The trigger is held in ticks 0 to 8 and the bumper in ticks 3 to 5, so the trigger
            // is down before the bumper and still down after it. Ticks 9 to 11 set nothing, which
            // releases both before the next step.
            for (int tick = 0; tick < 12; ++tick) {
                if (tick < 9)
                    controller.SetInput(trigger);
                if (tick > 2 && tick < 6)
                    controller.SetInput(bumper);
                controller.Update();
                RunTicks(1);
            }
            AwaitLevelAfter(before);
        };
        // Goes back first, so the level that is open needs one before it. The test calls this on
        // the second level, where both neighbours of the step exist.
        ASSERT_NO_FATAL_FAILURE(step(ControllerControl::LeftTrigger, ControllerControl::LeftBumper));
        ASSERT_NO_FATAL_FAILURE(step(ControllerControl::RightTrigger, ControllerControl::RightBumper));
        EXPECT_EQ(Opened<ValidationScene>()->LevelId(), here);
    }

    Realm StoredRealm(const std::string& name) {
        const auto kingdom = Await(app->Client<RemoteKingdomManager>().Get(KingdomId));
        const auto& realms = kingdom.success->responseObject.realms;
        const auto found = std::ranges::find(realms, name, &Realm::name);
        // A copy, whose levels are replaced below. If no realm has this name, it stays empty, and
        // the caller's check of the number of packs fails.
        Realm realm = found == realms.end() ? Realm() : *found;
        for (LevelPack& pack : realm.levelPacks) {
            for (Level& level : pack.levels) // fetched one by one, because the list leaves out their recorded rounds
                level = Await(app->Client<ZBPRemoteLevelManager>().GetLevel(level.id, nullptr)).success->responseObject;
        }
        return realm;
    }

    void SaveAndGoBack() {
        Click(*Builder().Hud().navBar->saveButton);
        // Waits for the message before leaving, so that the managers aren't opened while the save
        // is still under way.
        ASSERT_TRUE(WaitUntil([this] { return ToastText() == "Level saved"; })) << ToastText();
        PressWay("managers");
        ASSERT_TRUE(WaitUntil([this] { return Screen() != nullptr; })) << ToastText();
        Settle();
    }

    void WalkThrough(const std::string& portal) {
        // `portal` is the id of an object, such as "realm." followed by the realm's id, and not
        // its name. The lobby is null between two scenes, so it is looked up anew at each try.
        ASSERT_TRUE(WaitUntil([&] {
            auto* lobby = Lobby<LobbyScene>();
            return lobby && lobby->Manager().Environment().EntityWithObjectId(portal);
        })) << portal;
        ASSERT_TRUE(WalkInto(*Lobby<LobbyScene>(), portal)) << portal;
    }
    // Opens the presents after a level pack and passes the markets, until the level is there.
    bool GoOnTo(const std::string& levelId) {
        // This condition also acts: each try may press a key to close a present or to leave a
        // market.
        return WaitUntil([&] {
            const bool hasPresent = PlayScene() && PlayScene()->Modals().DisplayedModal();
            if (hasPresent)
                Press(SDL_SCANCODE_RETURN);
            else if (Opened<EncounterScene>())
                Press(SDL_SCANCODE_N);
            // `hasPresent` was read before the key press, so the try that closes a present never
            // counts as arrival. The next try has to find the level without one.
            return CanPlay() && PlayScene()->LevelId() == levelId && !hasPresent;
        });
    }
};

TEST(KingdomStates, DescribeWhatIsMissing) {
    const std::string once = "2026-01-01T00:00:00Z";
    Level won;
    won.publishedAt = once;
    // Without `publishedAt`, the level counts as not beaten yet. Its name has to appear in the
    // expected sentence.
    Level built;
    built.name = "Built";
    const auto packOf = [&](std::vector<Level> levels) { return LevelPack{"pack", "Pack", once, std::move(levels)}; };
    // Each case supplies what the one before it lacked: a published realm, a pack, a level in the
    // pack, and at last no level that is still to be beaten. In the fourth case the first level is
    // fine, so the search must go on to the second.
    const std::pair<Realm, std::string> cases[] = {
        {{"meadow", "Meadow", "", {}, ""}, "Meadow is a draft. Publish that first, then this again."},
        {{"meadow", "Meadow", once, {}, ""}, "Meadow has nothing to play in it yet."},
        {{"meadow", "Meadow", once, {packOf({})}, ""}, "Pack has nothing to play in it yet."},
        {{"meadow", "Meadow", once, {packOf({won, built})}, ""}, "Built isn't beaten yet."},
        {{"meadow", "Meadow", once, {packOf({won})}, ""}, ""},
    };
    for (const auto& [realm, waiting] : cases) {
        Kingdom kingdom;
        kingdom.publishedAt = once;
        // The community realm has no packs either, yet no expected sentence names it. It must not
        // be reported as empty.
        kingdom.realms = {{CommunityRealmId, "Community", once, {}, ""}, realm};
        EXPECT_EQ(WhatPlayersHave(kingdom, {}),
                  waiting.empty() ? "Players have it as it is here." : "Players have it, but not all: " + waiting);
    }
}

// Publishing creates the buttons again. If "New" were selected then, another press would create a realm.
TEST_F(KingdomManagerTest, KeepsTheSelectionAfterAnAction) {
    ASSERT_NO_FATAL_FAILURE(PlayAsAdmin());
    Open("KingdomManagerScene");
    // Gives the first text inside the selected object, or an empty string if nothing is selected
    // or it has no label.
    const auto selected = [this] {
        const SceneObject* object = Screen()->GetCanvas().Selected();
        const auto labels = object ? object->GetComponentsInChildren<Label>() : std::vector<Label*>();
        return labels.empty() ? std::string() : labels.front()->Shown();
    };
    PressKey(SDL_SCANCODE_DOWN);
    // The limit ends the search if "New" can't be reached. The comparison with "Publish" then
    // reports it.
    for (int i = 0; i < 20 && selected() != "New"; ++i)
        PressKey(SDL_SCANCODE_DOWN);
    PressKey(SDL_SCANCODE_RIGHT);
    ASSERT_EQ(selected(), "Publish");
    PressKey(SDL_SCANCODE_RETURN);
    ASSERT_TRUE(WaitUntil([this] { return ToastText().starts_with("Published."); }));
    // The selection is read again once the page has settled, because the buttons from before the
    // press are gone by then.
    Settle();
    EXPECT_EQ(selected(), "Publish");

    // The selection must follow a moved realm. Otherwise the next press would move the realm that has taken its place.
    for (int i = 0; i < 20 && selected() != "3. Winterland"; ++i)
        PressKey(SDL_SCANCODE_DOWN);
    PressKey(SDL_SCANCODE_RIGHT);
    // Goes from place 3 to 2 and then to 1, with no arrow key in between. If the selection stayed
    // at the third row, the second press would lift the realm there and put Winterland back to 3.
    for (int i = 0; i < 2; ++i) {
        PressKey(SDL_SCANCODE_RETURN);
        Settle();
    }
    EXPECT_TRUE(Shows("1. Winterland"));
}

TEST_F(KingdomManagerTest, NewRealmCanBeBuiltPublishedAndPlayed) {
    // Another player's game comes first, so that the kingdom can be copied as it is before the
    // administrator touches it. The copy is put back near the end.
    ASSERT_NO_FATAL_FAILURE(PlayAsAnother());
    const KingdomContext asItWas = KingdomContext::Instance();
    ASSERT_NO_FATAL_FAILURE(PlayAsAdmin());
    Open("KingdomManagerScene");
    // "New" adds to the page that is open: first a realm, then a pack in it, then the levels of
    // that pack.
    Press("New");
    Write("Name", "Meadow");
    Press("Save");
    Press("New");
    Write("Name", "First steps");
    Press("Save");
    for (const char* name : {"One", "Two", "Three"}) {
        Press("New");
        Write("Name", name);
        Press("Save");
    }
    Press("1. One");
    Press("Build");
    ASSERT_NO_FATAL_FAILURE(BuildTheLevel());
    ASSERT_NO_FATAL_FAILURE(WinTheLevel());
    for (int i = 0; i < 2; ++i) {
        // Read before the press, because AwaitLevelAfter compares with the level that is being
        // left.
        const std::string before = Opened<ValidationScene>()->LevelId();
        PressWay("next");
        ASSERT_NO_FATAL_FAILURE(AwaitLevelAfter(before));
        if (i == 0)
            ASSERT_NO_FATAL_FAILURE(StepBackAndForth());
        PressKey(SDL_SCANCODE_B);
        ASSERT_NO_FATAL_FAILURE(BuildTheLevel());
        ASSERT_NO_FATAL_FAILURE(WinTheLevel());
    }
    PressWay("managers");
    ASSERT_TRUE(WaitUntil([this] { return Screen() != nullptr; }));
    Settle();
    EXPECT_TRUE(Shows("First steps")) << "the administrator must return to the same page";
    EXPECT_TRUE(Shows("ready, not with players yet"));
    // The levels now stand as One, Three, Two. Players must meet them in this order at the end.
    PressIn("3. Three", "up");
    EXPECT_TRUE(Shows("2. Three"));
    Press("Publish");
    EXPECT_EQ(ToastText(), "Published. Players get it once its realm and the kingdom are published, too.");

    GoBack();
    // The realm gets its second pack this way. The number of packs is checked below.
    Press("Players' best levels");
    Press("2. Meadow 2");
    Press("Publish");
    GoBack();
    // Read before the levels are swapped below. The second swap undoes the first, so this order
    // still holds when the other player follows it.
    const Realm realm = StoredRealm("Meadow");
    ASSERT_EQ(realm.levelPacks.size(), 2u);
    // Publishing goes from the inside out: the packs, the realm, then the kingdom. The messages
    // name what is still to be published around each.
    Press("Publish");
    EXPECT_EQ(ToastText(), "Published. Players get it once the kingdom is published, too.");
    GoBack();
    Press("Publish");
    Press("4. Meadow");
    EXPECT_TRUE(Shows("Players have it in their menu. No gate of the kingdom's lobby leads there yet."));
    const auto swapFirstLevels = [this] { // changes the pack itself, not its levels
        Press("1. First steps");
        // The direction depends on where One stands, so calling this twice restores the order:
        // One, Three, Two becomes Three, One, Two and then One, Three, Two again.
        PressIn(Shows("1. One") ? "1. One" : "2. One", Shows("1. One") ? "down" : "up");
        GoBack();
    };
    swapFirstLevels();
    // The pack says so on the realm's page, and after going back the realm must say the same on
    // the kingdom's page.
    EXPECT_TRUE(Shows("published, changed since"));
    GoBack();
    EXPECT_TRUE(Shows("published, changed since"));
    EXPECT_FALSE(Shows("Players have it as it is here."));
    Press("4. Meadow");
    // The order is as published again, so the only thing left to report is the gate that is
    // missing.
    swapFirstLevels();
    GoBack();
    EXPECT_TRUE(Shows("Players have it, but no gate of its lobby leads to Meadow yet. Place one there and publish "
                      "again."));

    Press("Build lobby");
    ASSERT_NO_FATAL_FAILURE(OpenTheBuilder());
    constexpr Coordinate InTheWater = {7, 4}; // a gate here can be entered from the south
    ASSERT_NO_FATAL_FAILURE(Put("portal_wall_pack_forest", InTheWater));
    const LevelEnvironment& lobby = Builder().Stage().Game().Environment();
    // The gate gets its id from the realm it leads to. WalkThrough looks for the same id later.
    ASSERT_TRUE(WaitUntil([&] { return lobby.EntityWithObjectId("realm." + realm.id) != nullptr; }));
    EXPECT_TRUE(lobby.EntityWithObjectId("realm." + realm.id)->portalComponent->IsOpen())
        << "the gate must be open in the builder, as players see it";
    // Saving alone must not reach the players. The lobby waits until the kingdom is published once
    // more.
    ASSERT_NO_FATAL_FAILURE(SaveAndGoBack());
    EXPECT_TRUE(Shows("Players have it as it was published last. What was changed since waits for you to publish it "
                      "again."));
    Press("Publish");
    EXPECT_EQ(ToastText(), "Published. Players have it as it is here.");

    width = 64; // a small window saves time, because many levels follow
    height = 36;
    ASSERT_NO_FATAL_FAILURE(PlayAsAnother());
    KingdomContext::Instance() = asItWas; // this game still has the kingdom as it was before the changes
    Press(SDL_SCANCODE_K);
    ASSERT_TRUE(WaitUntil([this] { return Lobby<RealmLobbyScene>() != nullptr; }));
    const LevelEnvironment& garden = Lobby<RealmLobbyScene>()->Manager().Environment();
    // This portal is looked up by name, while the gates that follow have ids made from the stored
    // records.
    ASSERT_NO_FATAL_FAILURE(WalkThrough(garden.EntityWithName("portal_ground_kingdom")->Id()));
    ASSERT_NO_FATAL_FAILURE(WalkThrough("realm." + realm.id));
    // Both lobbies are of the same type, so the realm's id must be compared as well.
    ASSERT_TRUE(WaitUntil([&] { return Lobby<RealmLobbyScene>() && Lobby<RealmLobbyScene>()->RealmId() == realm.id; }));
    EXPECT_TRUE(Shows("Meadow")) << "players must see the realm's new name";
    // Just the first pack is entered through a gate. From there, GoOnTo must get from level to
    // level and on to the next pack.
    ASSERT_NO_FATAL_FAILURE(WalkThrough("level_pack." + realm.levelPacks[0].id));
    for (const LevelPack& pack : realm.levelPacks) {
        for (const Level& level : pack.levels) {
            ASSERT_TRUE(GoOnTo(level.id)) << level.name;
            EXPECT_EQ(PlayScene()->GetLevel()->name, level.name);
            const auto run = [this] { return RunFrame(); };
            // Repeats the recorded round that beat the level. The recording is there because
            // StoredRealm fetched each level singly.
            ASSERT_TRUE(PlayLikeItsAuthor(PlayScene()->Play().Game(), *level.validation->replay->GetReplay(), run,
                                          [this] { return PlayScene()->Manager().gameState->HasEnded(); }))
                << level.name;
        }
    }
}

} // namespace
} // namespace warren
