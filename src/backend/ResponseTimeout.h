#pragma once

#include "backend/RequestResult.h"
#include "backend/ServerContext.h"
#include "backend/WebTransport.h"
#include "engine/Component.h"
#include "engine/Routine.h"
#include "engine/Task.h"

#include <chrono>
#include <functional>
#include <optional>
#include <type_traits>
#include <utility>

namespace warren {

// For an answer that is long in coming: none when there is nothing to do but wait.
template<class T> using Substitute = std::function<std::optional<T>()>;

template<class T> Task<bool> Forward(TaskSource<T> first, Task<T> response) {
    first.Complete(co_await std::move(response));
    co_return true;
}

template<class T> Routine LosePatience(TaskSource<T> first, Substitute<T> substitute) {
    using std::chrono::steady_clock; // whatever time the game thinks has passed
    const auto end = steady_clock::now() + WebTransport::Instance().Patience();
    while (!first.GetTask().IsDone() && steady_clock::now() < end)
        co_await NextFrame();
    if (first.GetTask().IsDone())
        co_return;
    WebTransport::Instance().isSilent = true;
    if (std::optional<T> instead = substitute())
        first.Complete(std::move(*instead));
}

// What is here takes the place of an answer that doesn't come soon: whoever has won a level wants to play the next one.
// The request itself goes on. Once one was awaited in vain, the next are hardly waited for until anything has answered.
template<class T>
Task<T> WithFallback(Component& client, Task<T> response, std::type_identity_t<Substitute<T>> substitute) {
    TaskSource<T> first;
    (void)Forward(first, std::move(response));
    const bool isElsewhere = !ServerContext::Instance().folder.empty(); // the player's own always answers
    if (isElsewhere && !first.GetTask().IsDone())
        client.StartRoutine(LosePatience(first, std::move(substitute)));
    return first.GetTask();
}

// For what is nice to know.
template<class M> Task<RequestResult<M>> WithTimeout(Component& client, Task<RequestResult<M>> response) {
    return WithFallback(client, std::move(response), [] { return RequestResult<M>{.failure = RequestFailureInfo()}; });
}

} // namespace warren
