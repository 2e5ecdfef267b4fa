#pragma once

#include "ChildProcess.h"

#include "engine/DataFolder.h"

#include <cstdlib>
#include <fcntl.h>
#include <filesystem>
#include <spawn.h>
#include <string>
#include <unistd.h>

namespace warren {

// Runs a disabled test of this program in a child process, which a test can kill at any time. The child reports its
// progress with Say().
class SecondProcess {
public:
    // `folder` is the data folder of the child process.
    SecondProcess(const std::string& test, const std::filesystem::path& folder) {
        ::setenv(FolderVariable, folder.c_str(), 1);
        // The child must run the test even if this process runs only a share of all tests.
        ::unsetenv("GTEST_TOTAL_SHARDS");
        ::unsetenv("GTEST_SHARD_INDEX");
        int ends[2];
        if (::pipe2(ends, O_CLOEXEC) != 0)
            return;
        posix_spawn_file_actions_t files;
        posix_spawn_file_actions_init(&files);
        posix_spawn_file_actions_adddup2(&files, ends[1], ReportDescriptor);
        const std::string filter = "--gtest_filter=" + test;
        const char* arguments[] = {"second", filter.c_str(), "--gtest_also_run_disabled_tests", nullptr};
        ::posix_spawn(&_process.id, "/proc/self/exe", &files, nullptr, const_cast<char**>(arguments), environ);
        posix_spawn_file_actions_destroy(&files);
        ::close(ends[1]);
        _reports = ends[0];
    }
    SecondProcess(const SecondProcess&) = delete;
    SecondProcess& operator=(const SecondProcess&) = delete;
    ~SecondProcess() { ::close(_reports); }

    // Waits for the next Say() of the child process. Returns false if the process has ended instead.
    bool Hear() const {
        char word = 0;
        return ::read(_reports, &word, 1) == 1;
    }

    void Kill() { _process.Kill(); }

    // Call it first in the child process. Returns false if the test wasn't started by a SecondProcess.
    static bool Begin() {
        const char* folder = std::getenv(FolderVariable);
        if (!folder)
            return false;
        ChildProcess::EndWithParent();
        DataFolder::Override(folder);
        return true;
    }
    static bool Say() { return ::write(ReportDescriptor, "!", 1) == 1; }

private:
    static constexpr const char* FolderVariable = "WARREN_SECOND_PROCESS";
    static constexpr int ReportDescriptor = 3; // the file descriptor for reports to the parent

    ChildProcess _process;
    int _reports = -1;
};

} // namespace warren
