#pragma once

#include "server/Call.h"

#include <cstdint>
#include <functional>
#include <string_view>
#include <utility>

namespace warren {

// Limits how much disk space players use. A guest may use 16 MB and an account 64 MB; beyond that, the player's own
// oldest rounds, reports and logs are deleted. Administrators have no quota.
//
// When seven eighths of the space for all players are used, idle guests who have never won, built or owned anything
// are deleted, then the oldest rounds of all players. If that isn't enough, the last eighth is for small records.
class DiskQuota {
public:
    using Reporter = std::function<void(std::string_view line)>;

    // `size` is the space for the data of all players, in bytes.
    DiskQuota(int64_t size, Reporter report) : _size(size), _report(std::move(report)) {}

    // Adds what the call has stored to the caller's used disk space. Throws a refusal if there is no space for it. Must
    // run at the end of the call's transaction.
    void Enforce(const Call& call);

private:
    void ReportShortage(int64_t used);

    int64_t _size;
    Reporter _report;
    bool _isReported = false;
};

} // namespace warren
