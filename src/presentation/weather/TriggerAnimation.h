#pragma once

#include "engine/rig/Rig.h"

#include <string>

namespace warren {

// What a figure plays when something begins to touch it, "enter", and when that has left, "exit". One interrupts the
// other; untouched it idles.
class TriggerAnimation {
public:
    enum class State { Off, AnimatingOn, On, AnimatingOff };

    std::string enterName = "enter";
    std::string exitName = "exit";
    std::string idleName = "idle";

    State GetState() const { return _state; }

    void SetTouched(bool isTouched);
    void Advance(float seconds, const RigData& rig);
    void Apply(Rig& rig) const;

private:
    const std::string& Name() const;

    State _state = State::Off;
    double _time = 0;
};

} // namespace warren
