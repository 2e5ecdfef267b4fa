#pragma once

#include "app/App.h"

#include <functional>
#include <utility>

namespace warren::OutOfPlays {

// For every request that takes a play. Whoever has none left gets new ones and asks again: plays are free where there
// are no advertisements to pay with.
//
//     auto result = co_await OutOfPlays::Ask<PlayLevelResponse>([&] { return levels.PlayKingdomLevel(id, this); });
template<class Answer> Task<RequestResult<Answer>> Ask(std::function<Task<RequestResult<Answer>>()> request) {
    RequestResult<Answer> result = co_await request();
    if (!result.failure || !result.failure->Is(RequestError::Code::OutOfPlays))
        co_return result;
    const auto redeemed = co_await App::Instance()->GetServer().inventoryManager.RedeemLevelPlaysReward(nullptr);
    if (redeemed.failure)
        co_return RequestResult<Answer>{.failure = redeemed.failure};
    co_return co_await request();
}

} // namespace warren::OutOfPlays
