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

// One request while it is answered, inside the transaction that belongs to it.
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

    // The parts of the path that stand for the route's {names}, in order.
    const std::vector<std::string>& arguments;

    // The player who sent the request. Empty if nobody is logged in, which only public calls allow.
    std::string userId = {};

    // Sent with the response, if it isn't empty.
    std::string newCookie = {};

    // The player has deleted his account, so copies that still hold it must be replaced.
    bool hasLeft = false;

    // Runs once the transaction is on the disk.
    std::function<void()> afterwards = [] {};

    // Runs slow work that needs no data, while other requests go on: see Database::Pause.
    void Pause(const std::function<void()>& slowWork) const { data.Pause(slowWork); }

    // The same, for work that only a few requests can do at a time.
    void Pause(FairSemaphore& limit, const std::function<void()>& slowWork) const {
        Pause([&] {
            const std::lock_guard turn(limit);
            slowWork();
        });
    }

    // Lets other requests go on between two portions of long work.
    void Yield() const { data.Yield(); }

    // Empty if the query has no such value.
    std::string_view Query(std::string_view name) const {
        const auto value = request.query.find(name);
        return value == request.query.end() ? std::string_view() : value->second;
    }
};

} // namespace warren
