#pragma once

#include "engine/Event.h"
#include "engine/Object.h"

#include <utility>

namespace warren {

// How something in a scene listens to what outlives it: from the moment it is destroyed it hears nothing more. The
// subscription alone lasts until its memory goes at the end of the frame, when all that it would look for has gone.
template<class T, class... Args, class Listener>
[[nodiscard]] Subscription ListenWhileAlive(T& self, Event<Args...>& event, Listener listener) {
    return event.Add([alive = Ref<T>(&self), listener = std::move(listener)](Args... args) {
        if (alive)
            listener(args...);
    });
}

} // namespace warren
