// A request over real HTTP, as the client's processor and the server's together see it.

#include "backend/records/PlayLevel.h"
#include "client/TestClient.h"
#include "engine/TemporaryFolder.h"
#include "server/LocalBackend.h"

#include <benchmark/benchmark.h>

namespace warren {

namespace {

void AskServer(benchmark::State& state, const std::string& verb, const std::string& path, const std::string& json) {
    const TemporaryFolder folder;
    LocalBackend::Settings settings;
    settings.data.folder = folder.Path();
    const LocalBackend backend(settings);
    TestClient client(backend.Port());
    client.LogInAsGuest();
    int request = 0;
    for (auto _ : state) {
        if (client.Send(verb, path, json, {{"Request-Id", std::to_string(++request)}}).status != 200) {
            state.SkipWithError("refused");
            break;
        }
    }
    state.SetItemsProcessed(state.iterations());
}

void ServerReads(benchmark::State& state) {
    AskServer(state, "GET", "/users", "");
}
BENCHMARK(ServerReads)->MeasureProcessCPUTime();

void ServerWrites(benchmark::State& state) {
    AskServer(state, "PUT", "/userData", R"({"screenShakeEnabled":false})");
}
BENCHMARK(ServerWrites)->MeasureProcessCPUTime();

// With an answer that is kept, in case it gets lost.
void ServerSpends(benchmark::State& state) {
    AskServer(state, "POST", "/inventory/claimBatch", R"({"inventoryItemIds":[]})");
}
BENCHMARK(ServerSpends)->MeasureProcessCPUTime();

void ServerPlaysLevel(benchmark::State& state) {
    AskServer(state, "GET", "/levels/resumeKingdomPlay", "");
}
BENCHMARK(ServerPlaysLevel)->MeasureProcessCPUTime();

} // namespace

} // namespace warren
