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

// Returns a replacement for a late response. If it is empty, the caller has to wait for the response.
template<class T> using Substitute = std::function<std::optional<T>()>;

template<class T> Task<bool> Forward(TaskSource<T> first, Task<T> response) {
    first.Complete(co_await std::move(response));
    co_return true;
}

template<class T> Routine ReplaceLateResponse(TaskSource<T> first, Substitute<T> substitute) {
    using std::chrono::steady_clock; // real time, because the game's clock may be paused
    const auto end = steady_clock::now() + WebTransport::Instance().Patience();
    while (!first.GetTask().IsDone() && steady_clock::now() < end)
        co_await NextFrame();
    if (first.GetTask().IsDone())
        co_return;
    WebTransport::Instance().isSilent = true;
    if (std::optional<T> instead = substitute())
        first.Complete(std::move(*instead));
}

// Completes with a local replacement if the response is late, so that the player needn't wait: after winning a level,
// for example, the next one can start immediately. The request itself continues. After one late response, the next
// requests get only a short time, until the server responds again.
template<class T>
Task<T> WithFallback(Component& client, Task<T> response, std::type_identity_t<Substitute<T>> substitute) {
    TaskSource<T> first;
    (void)Forward(first, std::move(response));
    // Never replaces responses of the game's own local backend, because it always responds.
    const bool isElsewhere = !ServerContext::Instance().folder.empty();
    if (isElsewhere && !first.GetTask().IsDone())
        client.StartRoutine(ReplaceLateResponse(first, std::move(substitute)));
    return first.GetTask();
}

// Fails if the response is late. Use it for data that the game can do without.
template<class M> Task<RequestResult<M>> WithTimeout(Component& client, Task<RequestResult<M>> response) {
    return WithFallback(client, std::move(response), [] { return RequestResult<M>{.failure = RequestFailureInfo()}; });
}

} // namespace warren
