#pragma once

#include "server/Database.h"
#include "server/HttpMessages.h"
#include "server/Refusal.h"
#include "server/WorkLimits.h"

#include <functional>
#include <mutex>
#include <string>
#include <string_view>
#include <vector>

namespace warren {

class HostNames;
class Outbox;
class Published;
class FormResultCache;
class Translations;
struct RateLimits;

// A request that is being handled, and what its call may use. Lives as long as the database transaction.
class Call {
public:
    Database& data;
    Published& published;
    const Translations& translations;
    const Outbox& outbox;
    const HostNames& hostNames;
    RateLimits& limits;
    WorkLimits& workLimits;
    FormResultCache& formResults;
    const IncomingRequest& request;
    const std::vector<std::string>& admins;

    // The values for the {names} in the route's path, in order: "forest_1" for /levels/{id}.
    const std::vector<std::string>& arguments;

    // The id of the player who sent the request. Empty without a login, which only public calls allow.
    std::string userId = {};

    // The session cookie to send with the response. Empty if it doesn't change.
    std::string newCookie = {};

    // Whether this call has deleted the caller's account. The database backup is then replaced, since it still has the
    // account.
    bool hasLeft = false;

    // Runs after the transaction has been written to disk.
    std::function<void()> afterwards = [] {};

    // Runs slow work that needs no data, while other requests use the database: see Database::Pause.
    void Pause(const std::function<void()>& slowWork) const { data.Pause(slowWork); }

    // Pause() for work that only a few requests may do at a time.
    void Pause(FairSemaphore& limit, const std::function<void()>& slowWork) const {
        Pause([&] {
            const std::lock_guard turn(limit);
            slowWork();
        });
    }

    // Lets other requests use the database between two batches of long work.
    void Yield() const { data.Yield(); }

    // Returns a parameter of the URL's query; empty if it is missing.
    std::string_view Query(std::string_view name) const {
        const auto value = request.query.find(name);
        return value == request.query.end() ? std::string_view() : value->second;
    }
};

} // namespace warren
