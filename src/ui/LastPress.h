#pragma once

#include "engine/SceneObject.h"
#include "engine/Vector.h"

#include <optional>

namespace warren {

// The player's last press. The second click of a double click comes before the player can see what the first one did.
// If another control has appeared there, the click must not trigger it: otherwise a double click on a price would buy
// the item.
class LastPress {
public:
    std::optional<Vector2> place; // empty if a key was pressed

    void Note(SceneObject* object, double time, std::optional<Vector2> where = {}) {
        _object = object;
        _time = time;
        place = where;
    }

    // Call this if the pressed control does something else from now on. The second click of a double click is then
    // ignored.
    void Forget() { _object = nullptr; }

    bool IsFollowedBy(const SceneObject* next, double time) const { return IsRecent(time) && _object != next; }
    bool IsRepeatedBy(const SceneObject* next, double time) const { return IsRecent(time) && _object == next; }

private:
    static constexpr double LongestPause = 0.3; // seconds between the clicks of a double click

    bool IsRecent(double time) const { return time - _time < LongestPause; }

    Ref<SceneObject> _object;
    double _time = -LongestPause;
};

} // namespace warren
