#pragma once

#include <csignal>
#include <sys/prctl.h>
#include <sys/types.h>
#include <sys/wait.h>

namespace warren {

// Another process that this one has started, to kill it in the midst of something; at the latest when this goes.
class ChildProcess {
public:
    ChildProcess() = default;
    ChildProcess(const ChildProcess&) = delete;
    ChildProcess& operator=(const ChildProcess&) = delete;
    ~ChildProcess() { Kill(); }

    pid_t id = 0;

    // In the other process: should this one crash, nobody would kill it.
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
