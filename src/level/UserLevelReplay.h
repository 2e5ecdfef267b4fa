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

// A replay as the server keeps it.
struct UserLevelReplay {
    std::string id; // given by the server
    std::string jsonReplay;
    EndResult endResult = EndResult::None;
    int32_t tickDuration = 0; // the tick of the last input
    int32_t stepCount = 0;    // how many inputs there are
    int32_t goldFoundCount = 0;
    std::vector<std::string> groundIds; // of a won round: where the rabbit has been

    UserLevelReplay() = default;
    UserLevelReplay(const Replay& replay, EndResult result, int32_t goldFound);

    // Read from the JSON on first use and kept; null, with an error in the log, when it can't be read.
    const Replay* GetReplay() const;
    // Reads it without a word in the log, for what somebody has sent; tells why it can't be read.
    std::optional<Failure> Read() const;
    bool IsEmpty() const;

    std::string ToString() const;

private:
    mutable std::shared_ptr<const Replay> _replay;
};

template<> Record<UserLevelReplay> Describe();

} // namespace warren
