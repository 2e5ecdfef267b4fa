// The game: warren [--phone] [--recording] [--server URL | --admin EMAIL] [LINK | LEVEL.json...]
//
// With --phone it looks and teaches as on one, to be tried with the mouse. The key "=" gives it a notch and takes it
// off. With --recording it shows neither its keys nor the way out, for pictures and films of it.
//
// Without a URL the player has a backend of his own, which the account with that address administers. A link, like
// "warren://play/TOKEN", opens in the game that runs, if one does. Level files are played just so, with neither.

#include "admin/Admin.h"
#include "app/Game.h"
#include "core/Device.h"
#include "core/Logger.h"
#include "engine/Console.h"
#include "shell/App.h"
#include "shell/EndSignals.h"
#include "shell/levels/LevelFilePlay.h"
#include "shell/links/DesktopEntry.h"
#include "ui/DeviceSimulator.h"
#include "ui/keys/KeyBadge.h"
#include "workshop/Workshop.h"

#include <SDL2/SDL_messagebox.h>
#include <unistd.h>

#include <cstdio>
#include <optional>
#include <string_view>

namespace {

using namespace warren;

// Whoever starts the game from his desktop sees no terminal.
int Fail(const std::string& why) {
    const std::string text = "Warren can't start: " + why;
    std::fprintf(stderr, "%s\n", text.c_str());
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

} // namespace

int main(int count, char** words) {
    Logger::GetSettings().stripColor = !Console::ShowsColors();
    std::vector<std::string> arguments(words + 1, words + count);
    App::Options options;
    while (!arguments.empty() && arguments[0].starts_with("--")) {
        if (arguments[0] == "--phone") {
            Device::MobileOverride = true;
            Device::SelectionEnabled = false;
            arguments.erase(arguments.begin());
            continue;
        }
        if (arguments[0] == "--recording") {
            KeyBadge::HideKeyBadges = true;
            arguments.erase(arguments.begin());
            continue;
        }
        if (arguments.size() < 2)
            return Fail("a value is missing after " + arguments[0]);
        if (arguments[0] == "--server")
            options.serverUrl = arguments[1];
        else if (arguments[0] == "--admin")
            options.admins.push_back(arguments[1]);
        else
            return Fail(arguments[0] + " is not understood");
        arguments.erase(arguments.begin(), arguments.begin() + 2);
    }
    const bool hasLink = !arguments.empty() && arguments[0].find("://") != std::string::npos;
    if (hasLink)
        options.deepLink = arguments[0];
    const bool hasFiles = !arguments.empty() && !hasLink;

    std::optional<RunningGame> game;
    if (!hasFiles && !game.emplace().IsFirst()) {
        game->HandOver(options.deepLink);
        return 0;
    }
    options.runningGame = hasFiles ? nullptr : &*game;

    const auto program =
        Program::Open(Device::IsMobile() ? Window::Options{.title = "Warren", .width = 390, .height = 844}
                                         : Window::Options{.title = "Warren"});
    if (!program)
        return Fail(program.Error());
    const EndSignals endSignals(**program);
    if (Device::IsMobile())
        AddNotch(**program);
    if (hasFiles)
        return PlayFiles(**program, arguments);
    const auto interface = Interface::Open(**program);
    if (!interface)
        return Fail(interface.Error());
    App app(**program, **interface, options);
    AddGame(app);
    AddWorkshop(app);
    AddAdmin(app);
    DesktopEntry::Register(options.serverUrl.empty() ? std::vector<std::string>{}
                                                     : std::vector<std::string>{"--server", options.serverUrl});
    app.Begin();
    (*program)->Run();
    return 0;
}
