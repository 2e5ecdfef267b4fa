#pragma once

#include <csignal>
#include <sys/prctl.h>
#include <sys/types.h>
#include <sys/wait.h>

namespace warren {

// A child process that a test can kill at any time. The destructor kills the process if it still runs.
class ChildProcess {
public:
    ChildProcess() = default;
    ChildProcess(const ChildProcess&) = delete;
    ChildProcess& operator=(const ChildProcess&) = delete;
    ~ChildProcess() { Kill(); }

    pid_t id = 0;

    // Call this in the child process, so that the child process ends if the test crashes.
    static void EndWithParent() { ::prctl(PR_SET_PDEATHSIG, SIGKILL); }

    void Kill() {
        if (id <= 0)
            return;
        ::kill(id, SIGKILL);
        ::waitpid(id, nullptr, 0);
        id = 0;
    }
};

} // namespace warren
