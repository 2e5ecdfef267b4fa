// The game: warren [--server URL] [LINK | LEVEL.json...]
//
// Without a URL the player has a backend of his own. A link, like "warren://play/TOKEN", opens in the game that runs,
// if one does. Level files are played just so, with neither.

#include "app/App.h"
#include "app/LevelFilePlay.h"

#include <cstdio>
#include <optional>
#include <string_view>

namespace {

using namespace warren;

int Fail(const std::string& why) {
    std::fprintf(stderr, "Warren can't start: %s\n", why.c_str());
    return 1;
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
    std::vector<std::string> arguments(words + 1, words + count);
    App::Options options;
    if (!arguments.empty() && arguments[0] == "--server") {
        if (arguments.size() < 2)
            return Fail("--server wants a URL");
        options.serverUrl = arguments[1];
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

    const auto program = Program::Open({.title = "Warren"});
    if (!program)
        return Fail(program.Error());
    if (hasFiles)
        return PlayFiles(**program, arguments);
    const auto interface = Interface::Open(**program);
    if (!interface)
        return Fail(interface.Error());
    App app(**program, **interface, options);
    (*program)->Run();
    return 0;
}
