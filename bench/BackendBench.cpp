/*
 * Measures what a request costs the client, with and without a cached response, and how long a
 * megabyte takes to encrypt. For the requests, an HTTP server runs on a second thread of this
 * process, and the global ServerContext is pointed at it. A request starts on the benchmark's
 * thread and completes while that thread runs frames of a MainLoop. The CPU time of the longest
 * frame is reported beside the wall time, since a single slow frame would be hidden in the total.
 */
#include "backend/Encryption.h"
#include "backend/HttpCache.h"
#include "backend/RemoteObjectManagerAsync.h"
#include "backend/ServerContext.h"
#include "backend/WebTransport.h"
#include "engine/MainLoop.h"
#include "level/BuilderItem.h"

#include <algorithm>
#include <benchmark/benchmark.h>
#include <ctime>
#include <httplib.h>
#include <thread>

namespace warren {
namespace {

// The CPU time of this thread, so that other processes don't affect the result.
double Milliseconds() {
    timespec time{};
    ::clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    // For example, 2 s and 500,000 ns give 2000 + 0.5 = 2000.5.
    return static_cast<double>(time.tv_sec) * 1e3 + static_cast<double>(time.tv_nsec) / 1e6;
}

struct Client : RemoteObjectManagerAsync {
    using RemoteObjectManagerAsync::GETRequest;
    using RemoteObjectManagerAsync::SendRequestAsync;
};

// A local server that always returns the same body, or "304 Not Modified" if the client has it cached.
struct FixedResponseServer {
    httplib::Server server;
    std::thread thread;
    Scene scene;
    MainLoop loop{scene};
    // The loop and this reference are set up from the scene, so the scene has to be declared above
    // both.
    Client& client = scene.Create("server").AddComponent<Client>();
    double longestFrame = 0; // in milliseconds

    explicit FixedResponseServer(const std::string& body) {
        server.set_tcp_nodelay(true);
        server.set_keep_alive_max_count(1'000'000);
        server.set_keep_alive_timeout(1);
        // The handler keeps its own copy of the body, because it runs on the server's side long
        // after the constructor's argument is gone.
        server.Get("/items", [body](const httplib::Request& request, httplib::Response& response) {
            response.set_header("ETag", "1");
            // The tag's value isn't compared: the body never changes, so whatever the client has
            // cached is current.
            if (request.has_header("If-None-Match"))
                response.status = 304;
            else
                response.set_content(body, "application/json");
        });
        ServerContext::Instance().url = "http://127.0.0.1:" + std::to_string(server.bind_to_any_port("127.0.0.1"));
        thread = std::thread([this] { server.listen_after_bind(); });
        // Each server sends the same ETag. An entry left by the run with 20 items would be
        // confirmed with 304 in the run with 10,000.
        HttpCache::Instance() = {};
        WebTransport::Instance(); // created here, as the program does at its start, so that it isn't measured
    }
    ~FixedResponseServer() {
        // Makes `listen_after_bind` return. Without it, the join below would wait forever.
        server.stop();
        thread.join();
    }

    template<class Work> void Frame(Work work) {
        const double start = Milliseconds();
        work();
        longestFrame = std::max(longestFrame, Milliseconds() - start);
    }

    void Get() {
        std::optional<Task<RequestResult<std::vector<BuilderItem>>>> task;
        // Sending counts as a frame of its own, so its cost also enters `longestFrame`.
        Frame([&] { task = client.SendRequestAsync<std::vector<BuilderItem>>(client.GETRequest("/items"), &client); });
        while (!task->IsDone())
            Frame([&] { loop.RunFrame(0.001f); });
        if (!task->Result().success)
            throw std::runtime_error("the request failed");
    }
};

std::string Items(int count) {
    std::vector<BuilderItem> items(count);
    for (BuilderItem& item : items) {
        item.id = "0123456789abcdef";
        item.name = item.displayName = "wall_wood";
    }
    return ToJson(items);
}

void CachedGet(benchmark::State& state) {
    FixedResponseServer backend(Items(static_cast<int>(state.range(0))));
    // Fills the cache. This request gets the full body, so its frames are dropped from the maximum
    // below.
    backend.Get();
    backend.longestFrame = 0;
    for (auto _ : state)
        backend.Get();
    state.counters["longest_frame_ms"] = backend.longestFrame;
}
BENCHMARK(CachedGet)->Arg(20)->Arg(10'000)->Unit(benchmark::kMillisecond)->UseRealTime();

void FreshGet(benchmark::State& state) {
    FixedResponseServer backend(Items(static_cast<int>(state.range(0))));
    for (auto _ : state) {
        HttpCache::Instance().RemoveEntry("/items");
        backend.Get();
    }
    state.counters["longest_frame_ms"] = backend.longestFrame;
}
BENCHMARK(FreshGet)->Arg(20)->Arg(10'000)->Unit(benchmark::kMillisecond)->UseRealTime();

void Seal(benchmark::State& state) {
    const std::string text(1'000'000, 'x');
    for (auto _ : state)
        benchmark::DoNotOptimize(Encryption::Encrypt(text));
}
BENCHMARK(Seal)->Unit(benchmark::kMillisecond);

} // namespace
} // namespace warren
