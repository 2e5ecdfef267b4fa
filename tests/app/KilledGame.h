#pragma once

#include "engine/DataFolder.h"

#include <chrono>
#include <csignal>
#include <cstdlib>
#include <fcntl.h>
#include <filesystem>
#include <random>
#include <spawn.h>
#include <string>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>

namespace warren {

// A game in a process of its own, which is killed: a disabled test of this program. It tells letter by letter how far
// it has come.
class KilledGame {
public:
    // What that test does first, and then whenever something happens.
    static void Join() { DataFolder::Override(std::getenv(Folder)); }
    static void Tell(char letter) { (void)!::write(Voice, &letter, 1); }

    // Returns once it has told something.
    KilledGame(const std::filesystem::path& folder, const std::string& test) {
        ::setenv(Folder, folder.c_str(), 1);
        // It plays, whichever share of the tests this process runs.
        ::unsetenv("GTEST_TOTAL_SHARDS");
        ::unsetenv("GTEST_SHARD_INDEX");
        int ends[2];
        if (::pipe2(ends, O_CLOEXEC) != 0)
            return;
        posix_spawn_file_actions_t files;
        posix_spawn_file_actions_init(&files);
        posix_spawn_file_actions_adddup2(&files, ends[1], Voice);
        const std::string filter = "--gtest_filter=" + test;
        const char* arguments[] = {"game", filter.c_str(), "--gtest_also_run_disabled_tests", nullptr};
        ::posix_spawn(&_process, "/proc/self/exe", &files, nullptr, const_cast<char**>(arguments), environ);
        posix_spawn_file_actions_destroy(&files);
        ::close(ends[1]);
        _ear = ends[0];
        Listen();
    }
    KilledGame(const KilledGame&) = delete;
    ~KilledGame() {
        Kill();
        ::close(_ear);
    }

    // After at most so long. Gives all that it has told.
    std::string KillWithin(std::chrono::microseconds longest) {
        static std::mt19937 random(1);
        std::this_thread::sleep_for(std::chrono::microseconds(random() % longest.count()));
        Kill();
        while (Listen()) {
        }
        return _told;
    }

private:
    static constexpr const char* Folder = "WARREN_KILLED_FOLDER";
    static constexpr int Voice = 3; // its descriptor

    bool Listen() {
        char letter = 0;
        if (::read(_ear, &letter, 1) != 1)
            return false;
        _told += letter;
        return true;
    }
    void Kill() {
        if (_process > 0) {
            ::kill(_process, SIGKILL);
            ::waitpid(_process, nullptr, 0);
        }
        _process = 0;
    }

    pid_t _process = 0;
    int _ear = -1;
    std::string _told;
};

// A few, unless WARREN_KILLS says how many.
inline int KillCount() {
    const char* setting = std::getenv("WARREN_KILLS");
    return setting ? std::atoi(setting) : 2;
}

} // namespace warren
