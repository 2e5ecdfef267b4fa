#pragma once

#include "engine/rig/Rig.h"

namespace warren {

// What a figure plays when something begins to touch it, "enter", and when that has left, "exit". One interrupts the
// other; untouched it idles.
class TriggerAnimation {
public:
    enum class State { Off, AnimatingOn, On, AnimatingOff };

    State GetState() const { return _state; }

    void SetTouched(bool isTouched);
    void Advance(float seconds, const RigData& rig);
    void Apply(Rig& rig) const;

private:
    const char* Name() const;

    State _state = State::Off;
    double _time = 0;
};

} // namespace warren
