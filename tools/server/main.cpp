// The backend alone, for everybody in the house: server --data DIR --port N [--host ADDRESS] [--admin EMAIL]...
// With --maintenance MINUTES it tells the games for so long when it will be back.
// Also beside a running one: server --data DIR --gift PRODUCT prints a new gift code.

#include "core/CommandLine.h"
#include "server/LocalBackend.h"

#include <csignal>
#include <cstdio>
#include <exception>
#include <malloc.h>
#include <stdexcept>
#include <string>
#include <vector>

namespace {

using namespace warren;

struct Arguments {
    LocalBackend::Settings settings;
    std::string gift; // id of a product
};

Arguments ReadArguments(CommandLine line) {
    Arguments arguments;
    LocalBackend::Settings& settings = arguments.settings;
    settings.http.host = line.Take("--host", "0.0.0.0");
    settings.http.port = line.TakeNumber("--port").value_or(settings.http.port);
    settings.http.connections = 256;
    settings.data.folder = line.Take("--data");
    settings.data.admins = line.TakeAll("--admin");
    settings.data.maintenanceMinutes = line.TakeNumber("--maintenance").value_or(0);
    arguments.gift = line.Take("--gift");
    line.TakeRest(0);
    if (settings.data.folder.empty())
        throw std::invalid_argument("--data DIR is missing");
    return arguments;
}

} // namespace

int main(int count, char** words) {
    // What one thread needed for a moment is there for the next. Otherwise each of hundreds would keep its own, and
    // to get 16 MB anew for each password would take longer than to stretch it.
    constexpr int LargestKept = 32 << 20;
    mallopt(M_ARENA_MAX, 2);
    mallopt(M_MMAP_THRESHOLD, LargestKept);
    mallopt(M_TRIM_THRESHOLD, 2 * LargestKept);

    // Before any thread begins, so that none of them takes the signals.
    sigset_t endings;
    sigemptyset(&endings);
    sigaddset(&endings, SIGINT);
    sigaddset(&endings, SIGTERM);
    pthread_sigmask(SIG_BLOCK, &endings, nullptr);
    try {
        const Arguments arguments = ReadArguments(CommandLine(count, words));
        if (!arguments.gift.empty()) {
            std::puts(Backend(arguments.settings.data).CreateGiftCode(arguments.gift).c_str());
            return 0;
        }
        const LocalBackend backend(arguments.settings);
        std::printf("Serving at port %d\n", backend.Port());
        std::fflush(stdout);
        int signal = 0;
        sigwait(&endings, &signal);
        return 0;
    } catch (const std::exception& exception) {
        std::fprintf(stderr, "The server can't start: %s\n", exception.what());
        return 1;
    }
}
