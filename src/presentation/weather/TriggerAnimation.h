#pragma once

#include "engine/rig/Rig.h"

#include <string>

namespace warren {

// Plays "enter" when something begins to touch a figure, and "exit" when the contact ends. Each interrupts the other.
// Otherwise the figure plays "idle".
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
