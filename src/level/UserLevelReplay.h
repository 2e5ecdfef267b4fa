#pragma once

#include "engine/RecordFwd.h"
#include "engine/Result.h"
#include "level/Replay.h"

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace warren {

// A replay as the server stores it.
struct UserLevelReplay {
    std::string id; // assigned by the server
    std::string jsonReplay;
    EndResult endResult = EndResult::None;
    int32_t tickDuration = 0; // tick of the last input
    int32_t stepCount = 0;    // number of inputs
    int32_t goldFoundCount = 0;
    std::vector<std::string> groundIds; // ground that the rabbit has stepped on; empty unless the round was won

    UserLevelReplay() = default;
    UserLevelReplay(const Replay& replay, EndResult result, int32_t goldFound);

    // Parses the JSON on first use. Null, with an error in the log, if it can't be read.
    const Replay* GetReplay() const;
    // Parses the JSON without logging, because it may be untrusted. Returns an error if it can't be read.
    std::optional<Failure> Read() const;
    bool IsEmpty() const;

    std::string ToString() const;

private:
    mutable std::shared_ptr<const Replay> _replay;
};

template<> Record<UserLevelReplay> Describe();

} // namespace warren
