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

// New plays for a player who has none left. He pays with an advertisement, and nothing where there is none to show.
Task<std::optional<RequestFailureInfo>> BeginAdFlow(App& app);

// For every request that takes a play. Whoever has none left gets new ones and asks again.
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
