// Measures requests over HTTP, in CPU time of the client and the server together.

#include "backend/records/PlayLevel.h"
#include "client/TestClient.h"
#include "engine/TemporaryFolder.h"
#include "server/LocalBackend.h"

#include <benchmark/benchmark.h>
#include <filesystem>
#include <functional>

namespace warren {

namespace {

// Starts a backend with an empty folder, logs in a guest and repeats one request until the
// benchmark has enough iterations. Any status but 200 ends the measurement with an error.
void MeasureRequests(benchmark::State& state, const std::string& verb, const std::string& path, const std::string& json,
                     const std::function<void(const std::filesystem::path& folder)>& prepare = {}) {
    // Declared first and therefore deleted last, when the client and the backend are gone.
    const TemporaryFolder folder;
    LocalBackend::Settings settings;
    settings.data.folder = folder.Path();
    const LocalBackend backend(settings);
    TestClient client(backend.Port());
    client.LogInAsGuest();
    // Runs when the backend has started and the guest exists, because Fill copies and changes rows
    // that are already there.
    if (prepare)
        prepare(folder.Path());
    int request = 0;
    for (auto _ : state) {
        // Each request has a new id, so that the server can't take it for a retry and answer with
        // a stored response.
        if (client.Send(verb, path, json, {{"Request-Id", std::to_string(++request)}}).status != 200) {
            state.SkipWithError("refused");
            break;
        }
    }
    state.SetItemsProcessed(state.iterations());
}

void ServerReads(benchmark::State& state) {
    MeasureRequests(state, "GET", "/users", "");
}
// The server works on other threads, whose time wouldn't be counted by default.
BENCHMARK(ServerReads)->MeasureProcessCPUTime();

void ServerWrites(benchmark::State& state) {
    MeasureRequests(state, "PUT", "/userData", R"({"screenShakeEnabled":false})");
}
BENCHMARK(ServerWrites)->MeasureProcessCPUTime();

// Measures a request whose response the server also stores, in case the client has to retry.
void ServerSpends(benchmark::State& state) {
    MeasureRequests(state, "POST", "/inventory/claimBatch", R"({"inventoryItemIds":[]})");
}
BENCHMARK(ServerSpends)->MeasureProcessCPUTime();

void ServerPlaysLevel(benchmark::State& state) {
    MeasureRequests(state, "GET", "/levels/resumeKingdomPlay", "");
}
BENCHMARK(ServerPlaysLevel)->MeasureProcessCPUTime();

// Fills the database with 20,000 players who have built levels, and visited those of others.
void Fill(const std::filesystem::path& folder) {
    Database data(folder / "backend.sqlite");
    data.Transaction([&data] {
        constexpr int64_t Players = 20'000;
        // Counts from 1 until the LIMIT ends the recursion, and copies one existing user for each
        // number. The id is replaced both in its column and in the JSON.
        data.Run("WITH numbers(n) AS (SELECT 1 UNION ALL SELECT n + 1 FROM numbers LIMIT ?) "
                 "INSERT INTO users (id, user, data, appData, memory) "
                 "SELECT 'player' || n, json_set(user, '$.id', 'player' || n), data, appData, memory "
                 "FROM numbers, (SELECT * FROM users WHERE deviceToken IS NULL LIMIT 1)",
                 Players);
        // One player in ten, those whose id ends in 0, gets a level: 2000 in total.
        data.Run("INSERT INTO levels (id, owner, json, published) "
                 "SELECT 'level' || users.id, users.id, '{}', json_set(published, '$.id', 'level' || users.id) "
                 "FROM users, (SELECT published FROM levels WHERE owner IS NOT NULL LIMIT 1) WHERE users.id LIKE "
                 "'player%0'");
        // The `_` stands for exactly one character, so the level of player10 was visited by
        // player100 to player109. The rating is -1, 0 or 1: "levelplayer10" has 13 characters, and
        // 13 % 3 - 1 = 0.
        data.Run("INSERT INTO userLevelData (id, user, level, json) SELECT users.id || levels.id, users.id, levels.id, "
                 "json_object('id', users.id || levels.id, 'wonAt', '2026-01-02', 'rating', length(levels.id) % 3 - 1) "
                 "FROM levels JOIN users ON users.id LIKE levels.owner || '_' WHERE levels.id LIKE 'level%'");
        // Gives the logged-in guest enough plays for today, so that the measured requests don't
        // use them up.
        data.Run("UPDATE users SET memory = json_set(memory, '$.playsDay', date(), '$.playsLeft', 1000000) "
                 "WHERE deviceToken IS NOT NULL");
    });
}

// Measures the request for which players wait longest.
void FilledServerChoosesCommunityLevel(benchmark::State& state) {
    MeasureRequests(state, "GET", "/levels/communityPlay", "", Fill);
}
// With a fixed number, the benchmark isn't restarted to find a suitable one, which would fill a
// new database each time.
BENCHMARK(FilledServerChoosesCommunityLevel)->Iterations(500)->MeasureProcessCPUTime();

} // namespace

} // namespace warren
