#pragma once

#include "ChildProcess.h"

#include "backend/Worker.h"
#include "server/LocalBackend.h"

#include <unistd.h>

namespace warren {

// Runs the backend in a process of its own, which can be killed. Create it only while this process has no other
// threads: locks that they hold would stay locked in the new process.
class ServerProcess {
public:
    explicit ServerProcess(const LocalBackend::Settings& settings) {
        Worker::Instance().Finish();
        int ports[2];
        if (::pipe(ports) != 0)
            return;
        _process.id = ::fork();
        if (_process.id == 0) {
            ChildProcess::EndWithParent();
            const LocalBackend backend(settings);
            const int port = backend.Port();
            ::_exit(::write(ports[1], &port, sizeof port) == sizeof port && ::pause());
        }
        ::close(ports[1]); // otherwise the read below would never end if the process can't serve
        if (::read(ports[0], &_port, sizeof _port) != sizeof _port)
            _port = 0;
        ::close(ports[0]);
    }

    int Port() const { return _port; } // 0 if the server couldn't start

    void Kill() { _process.Kill(); }

private:
    ChildProcess _process;
    int _port = 0;
};

} // namespace warren
