#pragma once

#include "engine/SceneObject.h"
#include "engine/Vector.h"

#include <optional>

namespace warren {

// What the player has pressed last. The second half of a double click comes before he can have seen what the first one
// did, so it isn't meant for whatever has taken that place: otherwise he buys by double-clicking a price.
class LastPress {
public:
    std::optional<Vector2> place; // none of a key

    void Note(SceneObject* object, double time, std::optional<Vector2> where = {}) {
        _object = object;
        _time = time;
        place = where;
    }

    // It does something else from now on.
    void Forget() { _object = nullptr; }

    bool IsFollowedBy(const SceneObject* next, double time) const { return IsRecent(time) && _object != next; }
    bool IsRepeatedBy(const SceneObject* next, double time) const { return IsRecent(time) && _object == next; }

private:
    static constexpr double LongestPause = 0.3; // seconds, of a double click

    bool IsRecent(double time) const { return time - _time < LongestPause; }

    Ref<SceneObject> _object;
    double _time = -LongestPause;
};

} // namespace warren
