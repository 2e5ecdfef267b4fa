#pragma once

#include "server/Database.h"
#include "server/Exchange.h"
#include "server/Refusal.h"

#include <functional>
#include <mutex>
#include <string>
#include <string_view>
#include <vector>

namespace warren {

class HostNames;
class Mailbox;
class Published;
class ShownPages;
struct TryLimits;

// One request while it is answered, inside the transaction that belongs to it.
class Call {
public:
    Call(Database& database, Published& publishedContent, const Mailbox& letters, const HostNames& names,
         TryLimits& tryLimits, ShownPages& pages, const IncomingRequest& incoming,
         const std::vector<std::string>& adminAddresses, const std::vector<std::string>& pathArguments)
        : data(database), published(publishedContent), mailbox(letters), hostNames(names), limits(tryLimits),
          shownPages(pages), request(incoming), admins(adminAddresses), arguments(pathArguments) {}

    Database& data;
    Published& published;
    const Mailbox& mailbox;
    const HostNames& hostNames;
    TryLimits& limits;
    ShownPages& shownPages;
    const IncomingRequest& request;
    const std::vector<std::string>& admins;

    // What stands in the path in place of each {name}, in order.
    const std::vector<std::string>& arguments;

    // Who asks; empty for a stranger, whom only public calls let in.
    std::string userId;

    // The one cookie of the answer.
    std::string newCookie;

    // A player has deleted his account, and nothing of him may stay.
    bool hasLeft = false;

    // What follows once all is stored. It may be refused until then.
    std::function<void()> afterwards = [] {};

    // Lets others in while slow work runs that needs no data: see Database::Pause.
    void Pause(const std::function<void()>& work) const { data.Pause(work); }

    // The same between two portions of long work: see Database::Rest.
    void Rest() const {
        Pause([this] { data.WaitForDisk(); });
    }

    // The same for work on a whole level, which takes much memory: for one at a time.
    void PauseWithLevel(const std::function<void()>& work) const {
        static std::mutex onlyOne;
        Pause([&] {
            const std::lock_guard alone(onlyOne);
            work();
        });
    }

    // Empty when the query has no such value.
    std::string_view Query(std::string_view name) const {
        const auto value = request.query.find(name);
        return value == request.query.end() ? std::string_view() : value->second;
    }
};

} // namespace warren
