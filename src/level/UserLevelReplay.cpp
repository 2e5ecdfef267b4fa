/*
 * Keeps a replay as JSON next to a few figures about it, and decodes the JSON only on demand. Read
 * does the decoding and keeps the result in `_replay`; GetReplay and IsEmpty rely on it.
 */
#include "level/UserLevelReplay.h"

#include "core/Logger.h"
#include "engine/RecordJson.h"

namespace warren {

namespace {

// Limits for the JSON of a replay, which has four values per hop: enough for more than 20,000 hops.
constexpr JsonLimits RoundLimits = {.bytes = 8 << 20, .values = 100'000, .comparisons = 1'000'000};

} // namespace

UserLevelReplay::UserLevelReplay(const Replay& replay, EndResult result, int32_t goldFound)
    : jsonReplay(ToJson(replay)), endResult(result), tickDuration(replay.LastInputTick()),
      stepCount(static_cast<int32_t>(replay.inputs.size())), goldFoundCount(goldFound) {}

std::optional<Failure> UserLevelReplay::Read() const {
    // Once decoded, the replay is kept, so a later change to `jsonReplay` has no effect on it. A
    // failure is not kept: the next call parses the text again.
    if (_replay)
        return {};
    Result<Replay> replay = FromJson<Replay>(jsonReplay, RoundLimits);
    if (!replay)
        return Failure{replay.Error()};
    _replay = std::make_shared<Replay>(std::move(*replay));
    return {};
}

const Replay* UserLevelReplay::GetReplay() const {
    // After a failure `_replay` is still unset, so the caller gets null.
    if (const auto failure = Read())
        LogError(*this, "The replay cannot be read: " + failure->message);
    return _replay.get();
}

bool UserLevelReplay::IsEmpty() const {
    // Checks for empty text first, so that a missing replay logs no error. Unreadable text also
    // counts as empty, but is logged.
    const Replay* replay = jsonReplay.empty() ? nullptr : GetReplay();
    return !replay || replay->IsEmpty();
}

std::string UserLevelReplay::ToString() const {
    return "[tickDuration: " + std::to_string(tickDuration) + ", stepCount: " + std::to_string(stepCount) +
           ", endResult: " + std::string(NameOf(endResult)) + ", goldFoundCount: " + std::to_string(goldFoundCount) +
           "]";
}

template<> Record<UserLevelReplay> Describe() {
    return {
        {"id", &UserLevelReplay::id},
        {"jsonReplay", &UserLevelReplay::jsonReplay, Field::UpTo(1024)},
        {"endResult", &UserLevelReplay::endResult},
        {"tickDuration", &UserLevelReplay::tickDuration},
        {"stepCount", &UserLevelReplay::stepCount},
        {"goldFoundCount", &UserLevelReplay::goldFoundCount},
        {"groundIds", &UserLevelReplay::groundIds, Field::OmitEmpty},
    };
}

} // namespace warren
