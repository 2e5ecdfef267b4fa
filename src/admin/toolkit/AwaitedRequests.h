#pragma once

#include <functional>
#include <utility>

namespace warren {

// Counts pending requests, because one often leads to another. Runs an action once all of them have succeeded: for
// example, closes a record's page after saving.
class AwaitedRequests {
public:
    void Begin() { ++_count; }
    void End() {
        if (--_count == 0 && _then)
            std::exchange(_then, {})();
    }

    void Then(std::function<void()> then) { _then = std::move(then); }
    // Cancels the action. Call this if a request has failed or the user has cancelled.
    void Break() { _then = {}; }

private:
    int _count = 0;
    std::function<void()> _then;
};

} // namespace warren
