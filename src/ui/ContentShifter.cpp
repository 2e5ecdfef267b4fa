/*
 * Moves objects by changing their local positions when a button or toggle changes state.
 * ContentShifter adds an offset to the current positions, so its on and off calls have to
 * alternate or the content drifts. LabelShifter computes two fixed positions at the start and
 * jumps between them, so repeating a call changes nothing.
 */
#include "ui/ContentShifter.h"

#include "core/Ancestors.h"
#include "engine/Record.h"
#include "ui/Toggle.h"

#include <algorithm>

namespace warren {

const Record<ContentShifter>& ContentShifter::Settings() {
    static const Record<ContentShifter> Fields = {Component::Settings(),
                                                  {"relativeShift", &ContentShifter::relativeShift},
                                                  {"staticChildren", &ContentShifter::staticChildren}};
    return Fields;
}

void ContentShifter::Shift(Vector2 way) const {
    const Vector3 shift = {way.x, way.y, 0};
    for (const auto& child : Owner().Children()) {
        if (std::ranges::find(staticChildren, child->name) == staticChildren.end())
            child->SetLocalPosition(child->LocalPosition() + shift);
    }
    for (const Ref<SceneObject>& other : otherShiftingObjects) {
        if (other)
            other->SetLocalPosition(other->LocalPosition() + shift);
    }
}

const Record<LabelShifter>& LabelShifter::Settings() {
    static const Record<LabelShifter> Fields = {
        Component::Settings(), {"startOn", &LabelShifter::startOn}, {"relativeShift", &LabelShifter::relativeShift}};
    return Fields;
}

void LabelShifter::OnStart() {
    const Vector3 shift = {relativeShift.x, relativeShift.y, 0};
    const Vector3 position = Owner().LocalPosition();
    // `startOn` tells which state the template's position stands for. With y = 10 and a shift of
    // 3, false gives off 10 and on 7, and true gives on 10 and off 13.
    _onPosition = startOn ? position : position - shift;
    _offPosition = startOn ? position + shift : position;
    if (Toggle* toggle = Ancestors::Find<Toggle>(&Owner())) {
        _toggle = toggle->onValueChanged.Add([this, toggle](bool) { ShiftToggle(*toggle); });
        // Applies the current state at once, as the event reports only later changes.
        ShiftToggle(*toggle);
    }
}

void LabelShifter::ShiftToggle(const Toggle& toggle) {
    if (toggle.IsOn())
        ShiftOn();
    else
        ShiftOff();
}

} // namespace warren
