#pragma once

#include "Await.h"

#include "backend/RemoteObjectManagerAsync.h"
#include "backend/ServerContext.h"

#include <gtest/gtest.h>
#include <httplib.h>
#include <thread>

namespace warren {

// An HTTP server on this machine whose responses are set by the test.
class ScriptedBackend {
public:
    httplib::Server handlers;

    // Starts the server, and returns its address. Register all handlers before.
    std::string Start() {
        handlers.set_tcp_nodelay(true);
        handlers.set_keep_alive_max_count(1); // otherwise stopping would wait for idle connections
        const int port = handlers.bind_to_any_port("127.0.0.1");
        _thread = std::thread([this] { handlers.listen_after_bind(); });
        while (!handlers.is_running())
            std::this_thread::yield();
        return "http://127.0.0.1:" + std::to_string(port);
    }
    ~ScriptedBackend() {
        handlers.stop();
        if (_thread.joinable())
            _thread.join();
    }

private:
    std::thread _thread;
};

// Gives tests access to protected functions.
class OpenClient : public RemoteObjectManagerAsync {
public:
    using RemoteObjectManagerAsync::DELETERequest;
    using RemoteObjectManagerAsync::GETRequest;
    using RemoteObjectManagerAsync::POSTRequest;
    using RemoteObjectManagerAsync::PUTRequest;
    using RemoteObjectManagerAsync::SendRequestAsync;
};

struct ScriptedBackendTest : testing::Test {
    ScriptedBackend server;
    Scene scene;
    MainLoop loop{scene};
    OpenClient& client = scene.Create("server").AddComponent<OpenClient>();

    ScriptedBackendTest() { ServerContext::Instance() = {}; }

    void StartServer() { ServerContext::Instance().url = server.Start(); }

    template<class T> T Await(const Task<T>& task) { return warren::Await(loop, task); }
};

} // namespace warren
