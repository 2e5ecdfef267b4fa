#pragma once

#include <functional>
#include <utility>

namespace warren {

// What the backend still has to answer, one request often leading to the next; and what is to follow once all of it has
// gone well, such as leaving a record that was saved.
class AwaitedRequests {
public:
    void Begin() { ++_count; }
    void End() {
        if (--_count == 0 && _then)
            std::exchange(_then, {})();
    }

    void Then(std::function<void()> then) { _then = std::move(then); }
    // Something has failed, or was not to be.
    void Break() { _then = {}; }

private:
    int _count = 0;
    std::function<void()> _then;
};

} // namespace warren
