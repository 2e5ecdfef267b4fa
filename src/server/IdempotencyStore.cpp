#include "server/IdempotencyStore.h"

#include "engine/RecordJson.h"
#include "server/Players.h"
#include "server/Secrets.h"

#include <condition_variable>
#include <ctime>
#include <mutex>
#include <nlohmann/json.hpp>
#include <optional>
#include <set>

namespace warren::IdempotencyStore {

namespace {

constexpr int64_t SecondsKept = 2 * 24 * 60 * 60; // two days, because clients retry for a day

// Longer responses contain a level to play. They are counted separately, so that short ones can't replace them. Without
// the stored response, a retry would cost the player another of the day's plays.
constexpr size_t Long = 4 << 10;
constexpr size_t Longest = 64 << 10; // longer responses aren't kept
constexpr int64_t MostLong = 3;      // long responses kept for each player
constexpr int64_t MostShort = 100;
constexpr int64_t MaxAnonymous = 1000; // responses kept for all requests without a login

constexpr auto Cancelled = R"("given up")"; // stored instead of the response if a request was cancelled

// The key of a request. Only the same device can retry it.
std::string KeyOf(const Call& call, const std::string& requestId) {
    return Secrets::Hash(call.request.deviceToken + requestId);
}

// Identifies the call by its verb and path. The body doesn't matter: a retry may send another one.
std::string NameOf(const Call& call) {
    return Secrets::Hash(call.request.verb + " " + call.request.path);
}

struct Known {
    std::string response;
    bool isOfThisCall = false;
};

// Finds the response to an earlier request of the caller. If that request has deleted the caller's account, finds the
// response without a login.
std::optional<Known> Find(const Call& call, const std::string& key) {
    Rows known = call.data.Select("SELECT json, ifnull(call = ?, 1) FROM answers "
                                  "WHERE id = ? AND (user IS NULL OR user = ?)",
                                  NameOf(call), key, call.userId);
    return known.Next() ? std::optional(Known{known.Text(0), known.Integer(1) != 0}) : std::nullopt;
}

// Updates the inventory in a stored response, because the player may have won or spent something after the first
// request.
std::string WithCurrentInventory(const Call& call, const std::string& response) {
    auto json = nlohmann::ordered_json::parse(response, nullptr, false);
    if (call.userId.empty() || !json.is_object())
        return response;
    const Player player = Players::LoadCaller(call);
    const auto replace = [&json](const char* name, auto value) {
        if (json.contains(name))
            json[name] = std::move(value);
    };
    replace("inventory", nlohmann::ordered_json::parse(ToJson(player.data.inventory)));
    replace("itemsCount", player.data.itemsCount);
    return json.dump();
}

// Whether the player still needs the new level in a stored response. If the player has built in the level, played or
// deleted it on another device, the retry gets another level.
bool IsStillNew(const Call& call, const std::string& response) {
    const auto json = nlohmann::ordered_json::parse(response, nullptr, false);
    if (!json.is_object())
        return true;
    if (json.contains("jsonDefinition"))
        return call.data
            .Select("SELECT 1 FROM levels WHERE id = ? AND json ->> 'definitionHash' = ? AND json ->> 'name' = ?",
                    json.value("id", ""), json.value("definitionHash", int64_t{}), json.value("name", ""))
            .Next();
    if (json.contains("userLevelData")) {
        const auto& plays = json["userLevelData"];
        return call.data
            .Select("SELECT 1 FROM userLevelData WHERE id = ? AND json ->> 'plays' = ?", plays.value("id", ""),
                    plays.value("plays", int64_t{}))
            .Next();
    }
    return true;
}

void Keep(const Call& call, const std::string& key, const std::string& response) {
    // Doesn't store responses with a session cookie, because the database may only have the hashes of cookies.
    if (!call.newCookie.empty() || response.size() > Longest)
        return;
    // Stores no user if the call has deleted the player's account.
    call.data.Run("INSERT OR REPLACE INTO answers (id, user, answeredAt, json, call) "
                  "VALUES (?, (SELECT id FROM users WHERE id = ?), ?, ?, ?)",
                  key, call.userId, static_cast<int64_t>(std::time(nullptr)), response,
                  response == Cancelled ? std::string() : NameOf(call));
    const bool isLong = response.size() > Long;
    const int64_t most = call.userId.empty() ? MaxAnonymous : isLong ? MostLong : MostShort;
    call.data.Run("DELETE FROM answers WHERE user IS ?1 AND (length(json) > ?2) = ?3 AND number <= "
                  "(SELECT number FROM answers WHERE user IS ?1 AND (length(json) > ?2) = ?3 "
                  "ORDER BY number DESC LIMIT 1 OFFSET ?4)",
                  call.userId, static_cast<int64_t>(Long), static_cast<int64_t>(isLong), most);
}

// While this object exists, retries of the same request wait. A retry can arrive while the first request is still
// running, because calls can pause.
class RequestLock {
public:
    RequestLock(const Call& call, std::string key) : _key(std::move(key)) {
        while (!Take())
            call.Pause([this] { Await(); });
    }
    RequestLock(const RequestLock&) = delete;
    ~RequestLock() {
        const std::lock_guard lock(mutex);
        underWay.erase(_key);
        hasEnded.notify_all();
    }

private:
    bool Take() {
        const std::lock_guard lock(mutex);
        return underWay.insert(_key).second;
    }
    void Await() {
        std::unique_lock lock(mutex);
        hasEnded.wait(lock, [this] { return !underWay.contains(_key); });
    }

    static inline std::mutex mutex;
    static inline std::condition_variable hasEnded;
    static inline std::set<std::string> underWay;

    std::string _key;
};

} // namespace

bool IsRepeated(const Call& call) {
    if (call.request.id.empty())
        return false;
    const std::optional<Known> known = Find(call, KeyOf(call, call.request.id));
    return known && known->isOfThisCall;
}

std::string Once(Call& call, const std::function<std::string()>& work) {
    if (call.request.id.empty())
        return work();
    const std::string key = KeyOf(call, call.request.id);
    const RequestLock lock(call, key);
    const std::optional<Known> known = Find(call, key);
    if (known && known->response == Cancelled)
        throw Refusal{409, "Errors/SERVER_FAULT"};
    if (known && !known->isOfThisCall)
        throw Refusal{400, "Errors/BAD_REQUEST"};
    if (known && IsStillNew(call, known->response))
        return WithCurrentInventory(call, known->response);
    std::string response = work();
    Keep(call, key, response);
    return response;
}

bool ResolveOrCancel(const Call& call, const std::string& requestId) {
    const std::string key = KeyOf(call, requestId);
    const RequestLock lock(call, key);
    if (const std::optional<Known> known = Find(call, key))
        return known->response != Cancelled;
    Keep(call, key, Cancelled);
    return false;
}

void ForgetOld(Database& data) {
    while (data.Run("DELETE FROM answers WHERE answeredAt < ? AND number < (SELECT min(number) + 1000 FROM answers)",
                    std::time(nullptr) - SecondsKept) > 0)
        data.Yield(); // lets other requests run between batches
}

} // namespace warren::IdempotencyStore
