#pragma once

#include "engine/Event.h"
#include "engine/SceneObject.h"
#include "ui/ButtonToggleListener.h"

#include <string>
#include <vector>

namespace warren {

// Moves the content of a button down while the button is pressed.
class ContentShifter : public ButtonToggleListener {
public:
    Vector2 relativeShift{0, 2};
    std::vector<std::string> staticChildren; // names of children that don't move
    std::vector<Ref<SceneObject>> otherShiftingObjects;

    static const Record<ContentShifter>& Settings();

protected:
    void DoApplyOn() override { Shift(relativeShift * -1); }
    void DoApplyOff() override { Shift(relativeShift); }

private:
    void Shift(Vector2 way) const;
};

// Moves a label between two positions, one for each state of the toggle that it belongs to.
class LabelShifter final : public Component {
public:
    bool startOn = false;
    Vector2 relativeShift{0, 3};

    static const Record<LabelShifter>& Settings();

    void OnStart() override;
    void ShiftOn() { Owner().SetLocalPosition(_onPosition); }
    void ShiftOff() { Owner().SetLocalPosition(_offPosition); }
    void ShiftToggle(const Toggle& toggle);

private:
    Vector3 _offPosition;
    Vector3 _onPosition;
    Subscription _toggle;
};

} // namespace warren
