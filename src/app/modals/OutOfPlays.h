#pragma once

#include "backend/RequestResult.h"
#include "engine/Task.h"

#include <functional>
#include <optional>
#include <utility>

namespace warren {
class App;
}

namespace warren::OutOfPlays {

// Gives new plays to a player who has none left. The player watches an ad for them, or gets them for free if there is
// no ad.
Task<std::optional<RequestFailureInfo>> BeginAdFlow(App& app);

// Use this for every request that takes a play. If the player has none left, gets new ones and repeats the request.
//
//     auto result = co_await OutOfPlays::Ask<PlayLevelResponse>(
//         app, [&] { return levels.PlayKingdomLevel(id, this); });
template<class Answer> Task<RequestResult<Answer>> Ask(App& app, std::function<Task<RequestResult<Answer>>()> request) {
    RequestResult<Answer> result = co_await request();
    if (!result.failure || !result.failure->Is(RequestError::Code::OutOfPlays))
        co_return result;
    if (const auto failure = co_await BeginAdFlow(app))
        co_return RequestResult<Answer>{.failure = failure};
    co_return co_await request();
}

} // namespace warren::OutOfPlays
