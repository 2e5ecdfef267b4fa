// The kingdom, changed by its administrator while others play.

#include "AdminFixture.h"

#include "admin/managers/AdminWays.h"
#include "backend/kingdom/RemoteKingdomManager.h"
#include "backend/kingdom/ZBPRemoteLevelManager.h"
#include "builder/operations/PlaceOperation.h"
#include "core/DebugDevice.h"
#include "shell/BuilderWays.h"
#include "workshop/builder/ZBPBuilderScene.h"
#include "workshop/publishing/ValidationScene.h"

namespace warren {
namespace {

struct KingdomManagerTest : AdminTest {
    template<class T> T* Opened() {
        return app->Transitioner().IsTransitioning() ? nullptr : program->GetScene().Find<T>();
    }

    // The rabbit's way leads past three coins to the portal.
    void BuildTheLevel() {
        ASSERT_TRUE(WaitUntil([this] { return Opened<ZBPBuilderScene>(); })) << ToastText();
        BuilderManager& manager = Opened<ZBPBuilderScene>()->Manager();
        const Coordinate rabbit = manager.Definition().TileObjectWithName("rabbit").object->startCoordinate;
        for (int i = 1; i <= 3; ++i) {
            const TileObjectPtr gold = LocalBuilderItemManager::GetTileObject("gold");
            gold->startCoordinate = {rabbit.x + i, rabbit.y};
            manager.Do(std::make_unique<PlaceOperation>(*gold));
        }
        RunTicks(5);
        PressKey(SDL_SCANCODE_P);
        ASSERT_TRUE(WaitUntil([this] { return Opened<ValidationScene>(); })) << ToastText();
        RunTicks(30);
    }
    void WalkToThePortal() {
        for (const SDL_Scancode key : {SDL_SCANCODE_RIGHT, SDL_SCANCODE_RIGHT, SDL_SCANCODE_RIGHT, SDL_SCANCODE_LEFT,
                                       SDL_SCANCODE_LEFT, SDL_SCANCODE_LEFT, SDL_SCANCODE_UP, SDL_SCANCODE_UP})
            PressKey(key, 12);
    }
    void WinTheLevel() {
        WalkToThePortal();
        const std::string id = Opened<ValidationScene>()->LevelId();
        ASSERT_TRUE(WaitUntil([&] {
            const auto level = Await(app->Client<ZBPRemoteLevelManager>().BuildLevel(id, nullptr));
            return level.success && level.success->responseObject.IsPublished();
        })) << ToastText();
        Settle();
    }

    // The control beside the level that only administrators have.
    void PressWay(std::string_view name) {
        Click(Child<Button>(*program->GetScene().Find<AdminWays>(), name));
        RunTicks(5);
    }

    // With one trigger held, the bumper beside it steps.
    void StepBackAndForth() {
        SDL_SetHint(SDL_HINT_JOYSTICK_ALLOW_BACKGROUND_EVENTS, "1"); // the window is never in front
        DebugDevice controller;
        const std::string here = Opened<ValidationScene>()->LevelId();
        const auto step = [&](ControllerControl trigger, ControllerControl bumper) {
            const std::string before = Opened<ValidationScene>()->LevelId();
            for (int tick = 0; tick < 12; ++tick) {
                if (tick < 9)
                    controller.SetInput(trigger);
                if (tick > 2 && tick < 6)
                    controller.SetInput(bumper);
                controller.Update();
                RunTicks(1);
            }
            ASSERT_TRUE(
                WaitUntil([&] { return Opened<ValidationScene>() && Opened<ValidationScene>()->LevelId() != before; }));
            RunTicks(30);
        };
        ASSERT_NO_FATAL_FAILURE(step(ControllerControl::LeftTrigger, ControllerControl::LeftBumper));
        ASSERT_NO_FATAL_FAILURE(step(ControllerControl::RightTrigger, ControllerControl::RightBumper));
        EXPECT_EQ(Opened<ValidationScene>()->LevelId(), here);
    }

    Realm StoredRealm(const std::string& name) {
        const auto kingdom = Await(app->Client<RemoteKingdomManager>().Get(KingdomId));
        const auto& realms = kingdom.success->responseObject.realms;
        const auto realm = std::ranges::find(realms, name, &Realm::name);
        return realm == realms.end() ? Realm() : *realm;
    }

    void LinkPortals(const Realm& realm) {
        auto& levels = app->Client<ZBPRemoteLevelManager>();
        Level lobby = Await(levels.BuildLevel(realm.level, nullptr)).success->responseObject;
        for (size_t i = 0; i < realm.levelPacks.size(); ++i) {
            const std::string free = "level_pack.." + std::to_string(i + 1) + "\"";
            const size_t at = lobby.jsonDefinition.find(free);
            ASSERT_NE(at, std::string::npos);
            lobby.jsonDefinition.replace(at, free.size(), "level_pack." + realm.levelPacks[i].id + "\"");
        }
        lobby.definitionHash = (*lobby.LoadLevelDefinition())->GetHashCode();
        const auto saved = Await(levels.UpdateLevelContent(lobby, nullptr));
        ASSERT_TRUE(saved.success) << saved.failure->error->message;
    }
};

TEST_F(KingdomManagerTest, ANewRealmIsBuiltPublishedAndPlayedThrough) {
    ASSERT_NO_FATAL_FAILURE(PlayAsAdmin());
    Open("KingdomManagerScene");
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
        PressWay("next");
        ASSERT_TRUE(WaitUntil([this] { return Opened<ValidationScene>(); }));
        RunTicks(30);
        if (i == 0)
            ASSERT_NO_FATAL_FAILURE(StepBackAndForth());
        PressKey(SDL_SCANCODE_B);
        ASSERT_NO_FATAL_FAILURE(BuildTheLevel());
        ASSERT_NO_FATAL_FAILURE(WinTheLevel());
    }
    PressWay("managers");
    ASSERT_TRUE(WaitUntil([this] { return Screen() != nullptr; }));
    Settle();
    EXPECT_TRUE(Shows("First steps")) << "he is where he was";
    PressIn("3. Three", "up");
    EXPECT_TRUE(Shows("2. Three"));
    Press("Publish");
    EXPECT_EQ(ToastText(), "Published");

    GoBack();
    Press("Players' best levels");
    Press("2. Meadow 2");
    Press("Publish");
    GoBack();
    const Realm realm = StoredRealm("Meadow");
    ASSERT_EQ(realm.levelPacks.size(), 2u);
    ASSERT_NO_FATAL_FAILURE(LinkPortals(realm));
    Write("Place", "1");
    Press("Save");
    Press("Publish");
    GoBack();
    EXPECT_TRUE(Shows("1. Meadow"));
    Press("Publish");

    ASSERT_NO_FATAL_FAILURE(PlayAsAnother());
    const std::vector<Level>& levels = realm.levelPacks[0].levels;
    for (const Level& level : levels) {
        ASSERT_TRUE(WaitUntil([&] { return CanPlay() && PlayScene()->LevelId() == level.id; })) << level.name;
        EXPECT_EQ(PlayScene()->GetLevel()->name, level.name);
        RunTicks(40);
        WalkToThePortal();
    }
    // After a pack he opens his presents.
    ASSERT_TRUE(WaitUntil([&] {
        const Modal* modal = PlayScene() ? PlayScene()->Modals().DisplayedModal() : nullptr;
        if (modal && modal->ActionButton().IsInteractable())
            Click(modal->ActionButton());
        return CanPlay() && PlayScene()->LevelId() == realm.levelPacks[1].levels[0].id;
    }));
    Press(SDL_SCANCODE_K);
    ASSERT_TRUE(WaitUntil([this] { return Lobby<RealmLobbyScene>() != nullptr; }));
    EXPECT_EQ(Lobby<RealmLobbyScene>()->RealmId(), realm.id);
    ASSERT_TRUE(WalkInto(*Lobby<RealmLobbyScene>(), "level_pack." + realm.levelPacks[0].id));
    EXPECT_TRUE(WaitUntil([&] { return CanPlay() && PlayScene()->LevelId() == levels[0].id; }));
}

} // namespace
} // namespace warren
