#pragma once

#include "GraphicsDriver.h"
#include "PushedEvents.h"

#include "app/Game.h"
#include "app/gameplay/KingdomPlayScene.h"
#include "backend/Credential.h"
#include "backend/ServerContext.h"
#include "backend/WebTransport.h"
#include "backend/kingdom/KingdomContext.h"
#include "backend/kingdom/RemoteRealmManager.h"
#include "backend/records/User.h"
#include "backend/records/UserAppSession.h"
#include "backend/records/UserDevice.h"
#include "core/DebugDevice.h"
#include "engine/DataFolder.h"
#include "engine/PerGame.h"
#include "engine/TemporaryFolder.h"
#include "server/Database.h"
#include "shell/App.h"
#include "shell/Interface.h"
#include "shell/LevelNavigator.h"
#include "shell/Program.h"
#include "shell/loading/SceneTransitioner.h"
#include "shell/modals/SystemModals.h"
#include "ui/Label.h"
#include "ui/panels/NotificationPanel.h"

#include <chrono>
#include <functional>
#include <gtest/gtest.h>
#include <thread>

namespace warren {

// The program as it starts on somebody's machine, with a folder of its own and real time.
struct AppTest : testing::Test {
    TemporaryFolder folder;
    int width = 320;
    int height = 180;
    static constexpr std::chrono::milliseconds PatienceOfPlayer{2500};
    std::chrono::milliseconds patience{20'000}; // with answers, which are late on a busy machine
    std::unique_ptr<Program> program;
    std::unique_ptr<Interface> interface;
    std::unique_ptr<App> app;

    AppTest() { DataFolder::Override(folder.Path()); }
    ~AppTest() override {
        Close();
        DataFolder::Override({});
    }

    // What the program puts together; tests of a room above it add that.
    virtual void AddModules(App& game) { AddGame(game); }

    void Start(const std::string& serverUrl = {}, const std::string& deepLink = {}) {
        auto opened = Program::Open({.title = "Test", .width = width, .height = height, .isOffscreen = true});
        ASSERT_TRUE(opened) << opened.Error();
        program = std::move(*opened);
        program->framesPerPicture = 16;
        KeepGraphicsDriverLoaded();
        auto over = Interface::Open(*program);
        ASSERT_TRUE(over) << over.Error();
        interface = std::move(*over);
        WebTransport::Instance().usualPatience = patience;
        app = std::make_unique<App>(*program, *interface, App::Options{serverUrl, deepLink});
        AddModules(*app);
        app->Begin();
    }

    // What the toast says while it is there.
    std::string ToastText() {
        const NotificationPanel* toast = NotificationPanel::FindMainPanel(program->GetScene());
        return toast && toast->IsDisplayedOrDisplaying() ? toast->Text().Shown() : std::string();
    }

    // Only the files are left.
    void Close() {
        app.reset();
        interface.reset();
        program.reset();
        const std::filesystem::path itsFolder = DataFolder::Path();
        GameStatics::Reset();
        DataFolder::Override(itsFolder);
    }

    // Frames need less time than they show. Whoever awaits an answer doesn't wait longer for that.
    bool RunFrame(float delta = MainLoop::FixedDelta) {
        WebTransport::Instance().WaitForNews(std::chrono::milliseconds(static_cast<int>(delta * 1000)));
        return program->RunFrame(delta);
    }
    void RunTicks(int count) {
        for (int i = 0; i < count; ++i)
            ASSERT_TRUE(RunFrame());
    }

    void PressKey(SDL_Scancode key, int ticks = 2) {
        PushKey(key, true);
        RunTicks(ticks);
        PushKey(key, false);
        RunTicks(2);
    }

    // Four steps left of the start of the first level.
    void WalkIntoTheWater() {
        for (int step = 1; step < 4; ++step) {
            PressKey(SDL_SCANCODE_LEFT);
            RunTicks(8);
        }
        PressKey(SDL_SCANCODE_LEFT);
    }

    // For one of so many ticks.
    void PressOn(DebugDevice& controller, ControllerControl control, int ticks) {
        controller.SetInput(control);
        for (int tick = 0; tick < ticks; ++tick) {
            controller.Update();
            RunTicks(1);
        }
    }

    // At that share of the control's width.
    void Click(const Component& control, float share = 0.5f) {
        const Element& element = *control.GetComponent<Element>();
        const Rect rect = element.RectOnCanvas();
        ClickAt(Vector2{rect.x + rect.width * share, rect.y + rect.height / 2} * element.GetCanvas()->PixelsPerUnit());
    }
    // Counted from the lower left.
    void ClickAt(Vector2 pixel) {
        for (const Uint32 type : {SDL_MOUSEMOTION, SDL_MOUSEBUTTONDOWN, SDL_MOUSEBUTTONUP}) {
            PushMouse(type, {pixel.x, static_cast<float>(height) - pixel.y});
            RunTicks(2);
        }
    }

    void MoveMouse(Vector2 pixel) { Mouse(SDL_MOUSEMOTION, pixel); }
    void Mouse(Uint32 type, Vector2 pixel, Uint8 button = SDL_BUTTON_LEFT) {
        PushMouse(type, {pixel.x, static_cast<float>(height) - pixel.y}, button);
        RunTicks(1);
    }
    void RightClick(Vector2 pixel) {
        MoveMouse(pixel);
        Mouse(SDL_MOUSEBUTTONDOWN, pixel, SDL_BUTTON_RIGHT);
        Mouse(SDL_MOUSEBUTTONUP, pixel, SDL_BUTTON_RIGHT);
    }
    void DragMouse(Vector2 from, Vector2 to, Uint8 button = SDL_BUTTON_LEFT) {
        MoveMouse(from);
        Mouse(SDL_MOUSEBUTTONDOWN, from, button);
        MoveMouse((from + to) * 0.5f);
        MoveMouse(to);
        Mouse(SDL_MOUSEBUTTONUP, to, button);
    }

    bool WaitUntil(const std::function<bool()>& isSo) {
        const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(90); // on a busy machine
        while (!isSo() && std::chrono::steady_clock::now() < end) {
            if (!RunFrame())
                return false;
            std::this_thread::sleep_for(std::chrono::milliseconds(1)); // other threads work for the game, too
        }
        return isSo();
    }

    template<class T> T Await(const Task<T>& task) {
        EXPECT_TRUE(WaitUntil([&task] { return task.IsDone(); }));
        return task.Result();
    }

    KingdomPlayScene* PlayScene() { return program->GetScene().Find<KingdomPlayScene>(); }
    bool CanPlay() { return PlayScene() && !app->Transitioner().IsTransitioning(); }
    void GoTo(const std::string& levelId) {
        (void)app->Navigator().PlayKingdomLevel(levelId);
        ASSERT_TRUE(WaitUntil([&] { return CanPlay() && PlayScene()->LevelId() == levelId; })) << Message();
    }

    // All levels of a pack but so many at its end, on another device, say.
    void WinElsewhere(const std::string& packId, size_t leftToWin) {
        const std::vector<std::string>& levels = KingdomContext::Instance().levelPackIndexById.Find(packId)->levels;
        for (size_t i = 0; i + leftToWin < levels.size(); ++i) {
            Database(folder.Path() / "backend" / "backend.sqlite")
                .Run("INSERT OR REPLACE INTO userLevelData (id, user, level, json) VALUES ('won ' || ?1, ?2, ?1, "
                     "json_object('id', 'won ' || ?1, 'wonAt', '2026-01-01T00:00:00Z'))",
                     levels[i], User::Current().id);
        }
    }

    // To its last level, as somebody who has won all and taken what it brought.
    void GoToEndOfKingdom() {
        for (const auto& [pack, index] : KingdomContext::Instance().levelPackIndexById)
            WinElsewhere(pack, 0);
        ASSERT_TRUE(Await(app->Client<RemoteRealmManager>().GetRealmProgress("snow", nullptr)).success);
        Database(folder.Path() / "backend" / "backend.sqlite")
            .Run("UPDATE claims SET json = json_set(json, '$.claimableUses', 0)");
        ASSERT_NO_FATAL_FAILURE(GoTo("snow_5"));
        ASSERT_TRUE(WaitUntil([this] { return PlayScene()->Manager().Environment().IsSpawnComplete(); }));
    }

    // The name of the message that the player sees, if any.
    std::string Message() {
        const Modal* modal = app->Modals().Displayer().DisplayedModal();
        return modal ? modal->Owner().name : std::string();
    }
};

} // namespace warren
