// The backend alone, for everybody in the house: server --data DIR --port N [--host ADDRESS] [--admin EMAIL]...
// With --maintenance MINUTES it tells the games for so long when it will be back.
// Also beside a running one: server --data DIR --gift PRODUCT prints a new gift code.

#include "server/LocalBackend.h"

#include <charconv>
#include <csignal>
#include <cstdio>
#include <exception>
#include <malloc.h>
#include <stdexcept>
#include <string>
#include <vector>

namespace {

using namespace warren;

int* NumberOf(const std::string& option, LocalBackend::Settings& settings) {
    return option == "--port"          ? &settings.http.port
           : option == "--maintenance" ? &settings.data.maintenanceMinutes
                                       : nullptr;
}

struct Arguments {
    LocalBackend::Settings settings;
    std::string gift; // id of a product
};

Arguments ParseArguments(const std::vector<std::string>& words) {
    Arguments arguments;
    LocalBackend::Settings& settings = arguments.settings;
    settings.http.host = "0.0.0.0";
    settings.http.connections = 256;
    for (size_t i = 0; i < words.size(); i += 2) {
        const std::string& option = words[i];
        if (i + 1 == words.size())
            throw std::runtime_error("a value is missing after " + option);
        const std::string& value = words[i + 1];
        const char* end = value.data() + value.size();
        if (option == "--data")
            settings.data.folder = value;
        else if (option == "--host")
            settings.http.host = value;
        else if (option == "--admin")
            settings.data.admins.push_back(value);
        else if (option == "--gift")
            arguments.gift = value;
        else if (int* number = NumberOf(option, settings);
                 !number || std::from_chars(value.data(), end, *number).ptr != end)
            throw std::runtime_error(option + " " + value + " is not understood");
    }
    if (settings.data.folder.empty())
        throw std::runtime_error("--data DIR is missing");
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
        const Arguments arguments = ParseArguments({words + 1, words + count});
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
