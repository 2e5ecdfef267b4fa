#pragma once

#include "engine/Event.h"
#include "engine/Object.h"

#include <utility>

namespace warren {

// Adds a listener that isn't called any more once `self` is destroyed. A Subscription alone isn't enough: it ends only
// when the memory is freed at the end of the frame.
template<class T, class... Args, class Listener>
[[nodiscard]] Subscription ListenWhileAlive(T& self, Event<Args...>& event, Listener listener) {
    return event.Add([alive = Ref<T>(&self), listener = std::move(listener)](Args... args) {
        if (alive)
            listener(args...);
    });
}

} // namespace warren
