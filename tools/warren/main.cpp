// The game: warren [--server URL] [LEVEL.json...]
//
// Without a URL the player has a backend of his own. Level files are played just so, with neither.

#include "app/App.h"
#include "app/LevelFilePlay.h"

#include <cstdio>
#include <string_view>

namespace {

using namespace warren;

int Fail(const std::string& why) {
    std::fprintf(stderr, "Warren can't start: %s\n", why.c_str());
    return 1;
}

} // namespace

int main(int count, char** words) {
    const std::vector<std::string> arguments(words + 1, words + count);
    const bool hasServer = !arguments.empty() && arguments[0] == "--server";
    if (hasServer && arguments.size() != 2)
        return Fail("--server wants one URL");

    const auto program = Program::Open({.title = "Warren"});
    if (!program)
        return Fail(program.Error());
    if (!arguments.empty() && !hasServer) {
        const auto play = LevelFilePlay::Open(**program, {arguments.begin(), arguments.end()});
        if (!play)
            return Fail(play.Error());
        (*program)->Run();
        return 0;
    }
    const auto interface = Interface::Open(**program);
    if (!interface)
        return Fail(interface.Error());
    App app(**program, **interface, {.serverUrl = hasServer ? arguments[1] : ""});
    (*program)->Run();
    return 0;
}
