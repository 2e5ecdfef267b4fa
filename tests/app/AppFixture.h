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

// Starts the whole program in an empty data folder. It runs in real time.
struct AppTest : testing::Test {
    TemporaryFolder folder;
    int width = 320;
    int height = 180;
    static constexpr std::chrono::milliseconds PatienceOfPlayer{2500};
    // How long the game waits for responses, which are late on a busy machine.
    std::chrono::milliseconds patience{20'000};
    std::unique_ptr<Program> program;
    std::unique_ptr<Interface> interface;
    std::unique_ptr<App> app;

    AppTest() { DataFolder::Override(folder.Path()); }
    ~AppTest() override {
        Close();
        DataFolder::Override({});
    }

    // Adds the modules of the program. Tests of higher modules override this.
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

    // The text of the toast, or empty if none is shown.
    std::string ToastText() {
        const NotificationPanel* toast = NotificationPanel::FindMainPanel(program->GetScene());
        return toast && toast->IsDisplayedOrDisplaying() ? toast->Text().Shown() : std::string();
    }

    // Closes the game. Only its files remain.
    void Close() {
        app.reset();
        interface.reset();
        program.reset();
        const std::filesystem::path itsFolder = DataFolder::Path();
        GameStatics::Reset();
        DataFolder::Override(itsFolder);
    }

    // The test runs frames faster than in real time, but the backend can't respond faster. So waits for a response
    // before the frame, but no longer than the frame would last.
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

    // Makes four steps to the left, from where the first level starts.
    void WalkIntoTheWater() {
        for (int step = 1; step < 4; ++step) {
            PressKey(SDL_SCANCODE_LEFT);
            RunTicks(8);
        }
        PressKey(SDL_SCANCODE_LEFT);
    }

    // Presses the control for one tick, and runs the rest of `ticks` without it.
    void PressOn(DebugDevice& controller, ControllerControl control, int ticks) {
        controller.SetInput(control);
        for (int tick = 0; tick < ticks; ++tick) {
            controller.Update();
            RunTicks(1);
        }
    }

    // Clicks at `share` of the control's width, from the left.
    void Click(const Component& control, float share = 0.5f) {
        const Element& element = *control.GetComponent<Element>();
        const Rect rect = element.RectOnCanvas();
        ClickAt(Vector2{rect.x + rect.width * share, rect.y + rect.height / 2} * element.GetCanvas()->PixelsPerUnit());
    }
    // `pixel` counts from the lower left corner of the window.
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
        const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(90); // enough for a busy machine
        while (!isSo() && std::chrono::steady_clock::now() < end) {
            if (!RunFrame())
                return false;
            std::this_thread::sleep_for(std::chrono::milliseconds(1)); // gives other threads of the game some time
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

    // Marks the levels of a pack as won, except the last `leftToWin`, as if this had happened on another device.
    void WinElsewhere(const std::string& packId, size_t leftToWin) {
        const std::vector<std::string>& levels = KingdomContext::Instance().levelPackIndexById.Find(packId)->levels;
        for (size_t i = 0; i + leftToWin < levels.size(); ++i) {
            Database(folder.Path() / "backend" / "backend.sqlite")
                .Run("INSERT OR REPLACE INTO userLevelData (id, user, level, json) VALUES ('won ' || ?1, ?2, ?1, "
                     "json_object('id', 'won ' || ?1, 'wonAt', '2026-01-01T00:00:00Z'))",
                     levels[i], User::Current().id);
        }
    }

    // Opens the last level, for a player who has won all others and claimed their rewards.
    void GoToEndOfKingdom() {
        for (const auto& [pack, index] : KingdomContext::Instance().levelPackIndexById)
            WinElsewhere(pack, 0);
        ASSERT_TRUE(Await(app->Client<RemoteRealmManager>().GetRealmProgress("snow", nullptr)).success);
        Database(folder.Path() / "backend" / "backend.sqlite")
            .Run("UPDATE claims SET json = json_set(json, '$.claimableUses', 0)");
        ASSERT_NO_FATAL_FAILURE(GoTo("snow_5"));
        ASSERT_TRUE(WaitUntil([this] { return PlayScene()->Manager().Environment().IsSpawnComplete(); }));
    }

    // The name of the current system message, or empty.
    std::string Message() {
        const Modal* modal = app->Modals().Displayer().DisplayedModal();
        return modal ? modal->Owner().name : std::string();
    }
};

} // namespace warren
