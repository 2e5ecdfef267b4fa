#pragma once

#include "ChildProcess.h"

#include "backend/Worker.h"
#include "server/LocalBackend.h"

#include <unistd.h>

namespace warren {

// The backend in a process of its own, to be killed. This one has no other threads by then: what they had locked would
// stay locked in the new one.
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
        ::close(ports[1]); // or a process that can't serve would be waited for
        if (::read(ports[0], &_port, sizeof _port) != sizeof _port)
            _port = 0;
        ::close(ports[0]);
    }

    int Port() const { return _port; } // 0 when it doesn't serve

    void Kill() { _process.Kill(); }

private:
    ChildProcess _process;
    int _port = 0;
};

} // namespace warren
