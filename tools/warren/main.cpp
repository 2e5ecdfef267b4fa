// The game: warren [--phone] [--recording] [--server URL | --admin EMAIL] [LINK | LEVEL.json...]
//
// --phone simulates a phone, to be used with the mouse. The key "=" adds or removes a notch.
// --recording hides key hints and the exit button, for pictures and films.
//
// Without a server, the player has a backend on this machine; --admin makes an account its administrator. A link such
// as "warren://play/TOKEN" opens in the game that is already running, or else on the server that it names. Level files
// are played without the menu and without a backend.

#include "admin/Admin.h"
#include "app/Game.h"
#include "backend/WebRequest.h"
#include "core/CommandLine.h"
#include "core/Device.h"
#include "core/Logger.h"
#include "engine/Console.h"
#include "engine/Resources.h"
#include "shell/App.h"
#include "shell/Interface.h"
#include "shell/Program.h"
#include "shell/TerminationSignals.h"
#include "shell/levels/LevelFilePlay.h"
#include "shell/links/DesktopEntry.h"
#include "shell/links/SingleInstance.h"
#include "ui/DeviceSimulator.h"
#include "ui/keys/KeyBadge.h"
#include "workshop/Workshop.h"

#include <SDL2/SDL.h>
#include <unistd.h>

#include <cstdio>
#include <optional>
#include <stdexcept>
#include <utility>

namespace {

using namespace warren;

constexpr const char* Usage =
    "usage: warren [--phone] [--recording] [--server URL | --admin EMAIL] [LINK | LEVEL.json...]";

// Prints why the game can't start. Also shows a message box if there is no terminal, e.g. when the game was started
// from the desktop.
int Fail(const std::string& why) {
    const std::string text = "Warren can't start: " + why;
    Console::Write(Console::Severity::Error, text);
    if (!isatty(STDERR_FILENO))
        SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_ERROR, "Warren", text.c_str(), nullptr);
    return 1;
}

void AddNotch(Program& program) {
    SceneObject& phone = program.GetScene().Create("phone");
    program.GetScene().SetPersistent(phone);
    phone.AddComponent<DeviceSimulator>().devices = &program.Devices();
}

int PlayFiles(Program& program, const std::vector<std::string>& files) {
    const auto play = LevelFilePlay::Open(program, {files.begin(), files.end()});
    if (!play)
        return Fail(play.Error());
    program.Run();
    return 0;
}

int PlayGame(Program& program, const App::Options& options) {
    const auto interface = Interface::Open(program);
    if (!interface)
        return Fail(interface.Error());
    App app(program, **interface, options);
    AddGame(app);
    AddWorkshop(app);
    AddAdmin(app);
    DesktopEntry::Register(options.serverUrl.empty() ? std::vector<std::string>{}
                                                     : std::vector<std::string>{"--server", options.serverUrl});
    app.Begin();
    program.Run();
    return 0;
}

Window::Options DesktopWindow() {
    std::string png;
    Result<Image> icon = Resources::Read("warren.png", png) ? Image() : ReadPng(png);
    return {.title = "Warren", .icon = icon ? std::move(*icon) : Image()};
}

// A window as large as a phone, upright unless the screen is too low for that.
Window::Options PhoneWindow() {
    Window::Options phone = DesktopWindow();
    phone.width = 390;
    phone.height = 844;
    SDL_Rect room;
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) == 0 && SDL_GetDisplayUsableBounds(0, &room) == 0 && room.h < phone.height)
        std::swap(phone.width, phone.height);
    return phone;
}

App::Options TakeOptions(CommandLine& line) {
    if (line.TakeFlag("--phone"))
        Device::PlayPhone();
    if (line.TakeFlag("--recording"))
        KeyBadge::HideKeyBadges = true;
    const std::string server = line.Take("--server");
    App::Options options{.serverUrl = Url::ServerAddress(server), .admins = line.TakeAll("--admin")};
    if (!server.empty() && options.serverUrl.empty())
        throw std::invalid_argument("--server needs an address, like 192.168.0.5:8080");
    return options;
}

// Whether the options can't be applied by the game that is already running.
bool NeedsRestart(const App::Options& options) {
    const bool isThere = options.serverUrl == Url::ServerAddress(DesktopEntry::ValueOf("--server"));
    return Device::IsMobile() || !options.admins.empty() || (!options.serverUrl.empty() && !isThere);
}

int Play(CommandLine line) {
    App::Options options = TakeOptions(line);
    std::vector<std::string> files = line.TakeRest();
    if (!files.empty() && files[0].find("://") != std::string::npos)
        options.deepLink = std::exchange(files, {})[0];

    std::optional<SingleInstance> game;
    if (files.empty() && !game.emplace().IsFirst()) {
        game->HandOver(options.deepLink);
        return NeedsRestart(options) ? Fail("it is running. Close it first: its options count at its start") : 0;
    }
    options.singleInstance = game ? &*game : nullptr;

    const auto program = Program::Open(Device::IsMobile() ? PhoneWindow() : DesktopWindow());
    if (!program)
        return Fail(program.Error());
    const TerminationSignals terminationSignals(**program);
    if (Device::IsMobile())
        AddNotch(**program);
    return files.empty() ? PlayGame(**program, options) : PlayFiles(**program, files);
}

} // namespace

int main(int count, char** words) {
    Logger::GetSettings().stripColor = !Console::ShowsColors();
    return RunProgram(Usage, count, words, Play);
}
