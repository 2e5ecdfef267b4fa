/*
 * Tracks which animation a touched figure should show and how far it has got. A caller reports
 * contact with SetTouched, moves time on with Advance and poses the rig with Apply, in this order
 * in each frame. The state decides the name, and the name decides which animation's duration ends
 * the state.
 */
#include "presentation/weather/TriggerAnimation.h"

#include "engine/Wrapped.h"

namespace warren {

void TriggerAnimation::SetTouched(bool isTouched) {
    // The running enter animation counts as on, so repeated reports of the same contact don't
    // restart it.
    const bool isOn = _state == State::AnimatingOn || _state == State::On;
    if (isTouched == isOn)
        return;
    _state = isTouched ? State::AnimatingOn : State::AnimatingOff;
    _time = 0;
}

const std::string& TriggerAnimation::Name() const {
    switch (_state) {
    case State::AnimatingOn:
    case State::On:
        return enterName;
    case State::AnimatingOff:
        return exitName;
    default:
        return idleName;
    }
}

void TriggerAnimation::Advance(float seconds, const RigData& rig) {
    _time += seconds;
    const RigAnimation* animation = rig.FindAnimation(Name());
    // An animation that the rig lacks counts as finished, so the state moves on at once and
    // doesn't get stuck.
    if (animation && _time < animation->duration)
        return;
    if (_state == State::AnimatingOn) {
        // The time isn't reset here, unlike below: it stays past the end of the enter animation,
        // whereas "idle" has to begin at 0.
        _state = State::On;
    } else if (_state == State::AnimatingOff) {
        _state = State::Off;
        _time = 0;
    }
}

// While the figure is touched, it keeps the last pose of the enter animation.
void TriggerAnimation::Apply(Rig& rig) const {
    if (const RigAnimation* animation = rig.Data().FindAnimation(Name()))
        rig.Apply(*animation, _state == State::Off ? Wrapped(_time, animation->duration) : static_cast<float>(_time));
}

} // namespace warren
