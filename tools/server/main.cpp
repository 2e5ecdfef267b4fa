// The backend as a program of its own, for all players in a network.

#include "core/CommandLine.h"
#include "server/DataCopy.h"
#include "server/Database.h"
#include "server/LocalBackend.h"
#include "server/Secrets.h"

#include <csignal>
#include <cstdio>
#include <exception>
#include <filesystem>
#include <malloc.h>
#include <stdexcept>
#include <string>
#include <sys/resource.h>
#include <utility>
#include <vector>

namespace {

using namespace warren;

constexpr const char* Usage =
    "usage: server --data DIR [--port N] [OPTION VALUE]...\n"
    "  --host ADDRESS         at which it listens; 127.0.0.1 lets nobody else in\n"
    "  --name NAME            by which others call this machine, beside its own; behind a proxy the whole\n"
    "                         address that they use: https://game.example.org\n"
    "  --admin EMAIL          of an account that administers it\n"
    "  --room MEGABYTES       for all that players leave, and its copies, 500 at least; 12288 unless you say so\n"
    "  --maintenance MINUTES  for so long it only says when it will be back\n"
    "  --gift PRODUCT         prints a gift code for what the store has by that product id, "
    "also beside a running server\n"
    "  --copy FOLDER          copies all data into this new folder, also beside a running server";

struct Arguments {
    LocalBackend::Settings settings;
    std::vector<std::string> gifts; // product ids
    std::string copy;               // folder for --copy
};

Arguments ReadArguments(CommandLine line) {
    Arguments arguments;
    LocalBackend::Settings& settings = arguments.settings;
    settings.http.host = line.Take("--host", "0.0.0.0");
    settings.http.port = line.TakeNumber("--port").value_or(settings.http.port);
    settings.http.threads = 256;
    settings.data.folder = line.Take("--data");
    settings.data.admins = line.TakeAll("--admin");
    settings.data.names = line.TakeAll("--name");
    constexpr int LeastRoom = 500; // in MB; a few players who build many levels would fill a smaller space
    if (const auto megabytes = line.TakeNumber("--room", LeastRoom))
        settings.data.room = int64_t{*megabytes} << 20;
    settings.data.maintenanceMinutes = line.TakeNumber("--maintenance").value_or(0);
    arguments.gifts = line.TakeAll("--gift");
    arguments.copy = line.Take("--copy");
    line.TakeRest(0);
    if (settings.data.folder.empty())
        throw std::invalid_argument("--data DIR is missing");
    return arguments;
}

int Give(const Arguments& arguments) {
    try {
        const std::filesystem::path& folder = arguments.settings.data.folder;
        // Refuses a folder without a database. Otherwise the gift codes would belong to a new, empty server.
        if (!std::filesystem::exists(Database::FileIn(folder)))
            throw std::runtime_error("no server keeps its data in " + folder.string());
        Backend backend(arguments.settings.data);
        for (const std::string& productId : arguments.gifts)
            std::puts(backend.CreateGiftCode(productId).c_str());
        return 0;
    } catch (const std::exception& exception) {
        std::fprintf(stderr, "There is no gift code: %s\n", exception.what());
        return 1;
    }
}

int Copy(const Arguments& arguments) {
    try {
        CopyData(arguments.settings.data.folder, arguments.copy);
        return 0;
    } catch (const std::exception& exception) {
        std::fprintf(stderr, "There is no good copy: %s\n", exception.what());
        return 1;
    }
}

// Each connection needs an open file. Raises the limit to the maximum that the system allows.
void AllowOpenFiles() {
    rlimit files{};
    getrlimit(RLIMIT_NOFILE, &files);
    files.rlim_cur = files.rlim_max;
    setrlimit(RLIMIT_NOFILE, &files);
}

int Serve(CommandLine line) {
    Arguments arguments = ReadArguments(std::move(line));
    if (!arguments.gifts.empty())
        return Give(arguments);
    if (!arguments.copy.empty())
        return Copy(arguments);
    // Lets all threads share two heaps. Otherwise, each of hundreds of threads would keep its freed memory for itself.
    // Allocates long texts outside the heaps, because a heap can't shrink while anything behind a freed text is in use.
    constexpr int LongText = 128 << 10;
    mallopt(M_ARENA_MAX, 2);
    mallopt(M_MMAP_THRESHOLD, LongText);
    mallopt(M_TRIM_THRESHOLD, 64 * LongText);

    // Block the signals before any thread starts, so that only sigwait() below receives them.
    sigset_t endings;
    sigemptyset(&endings);
    sigaddset(&endings, SIGINT);
    sigaddset(&endings, SIGTERM);
    pthread_sigmask(SIG_BLOCK, &endings, nullptr);
    AllowOpenFiles();
    const LocalBackend backend(arguments.settings);
    std::printf("Serving at port %d\nOthers join with ./play --server %s\n", backend.Port(),
                backend.ReachableAddress().c_str());
    std::fflush(stdout);
    int signal = 0;
    sigwait(&endings, &signal);
    return 0;
}

} // namespace

// KeepMemory() must run before anything uses OpenSSL, and one of the libraries already does so during its
// initialization.
[[gnu::section(".preinit_array"), gnu::used]] void (*const FirstOfAll)() = Secrets::KeepMemory;

int main(int count, char** words) {
    try {
        return RunProgram(Usage, count, words, Serve);
    } catch (const std::exception& exception) {
        std::fprintf(stderr, "The server can't start: %s\n", exception.what());
        return 1;
    }
}
