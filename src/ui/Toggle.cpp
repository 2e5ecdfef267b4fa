/*
 * Switches toggles, keeps those of a group exclusive and slides their knobs. Clicks and code both
 * go through SetIsOn(), which stores and shows the state before it switches the others off and
 * raises the event. Knobs aren't notified; they read the state in each update.
 */
#include "ui/Toggle.h"

#include "core/Ancestors.h"
#include "core/TransformExtensions.h"
#include "engine/Record.h"
#include "engine/Scene.h"
#include "ui/Element.h"

#include <algorithm>

namespace warren {

const Record<Toggle>& Toggle::Settings() {
    static const Record<Toggle> Fields = {Control::Settings(), {"isOn", &Toggle::_isOn}};
    return Fields;
}

void Toggle::OnCreate() {
    Control::OnCreate();
    Show();
}

void Toggle::Show() const {
    if (SceneObject* mark = TransformExtensions::FindRecursive(Owner(), "on"))
        mark->SetActive(_isOn);
}

// Doesn't raise onValueChanged, but colours and pictures are updated.
void Toggle::SetIsOnSilently(bool isOn) {
    _isOn = isOn;
    Show();
    onStateChanged.Raise(GetState());
}

void Toggle::SetIsOn(bool isOn) {
    if (isOn == _isOn)
        return;
    SetIsOnSilently(isOn);
    if (ToggleGroup* group = Group(); group && isOn) {
        // A copy, because listeners of the others' events may change the group during the loop.
        // This toggle is already on here, so those listeners see the new state.
        const std::vector<Toggle*> others = group->_toggles;
        for (Toggle* other : others) {
            if (other != this)
                other->SetIsOn(false);
        }
    }
    onValueChanged.Raise(isOn);
}

void Toggle::Click() {
    if (!IsInteractable() || !IsActiveAndEnabled())
        return;
    const ToggleGroup* group = Group();
    // Only a click is refused here; SetIsOn(false) can still leave a group with no toggle on.
    if (!_isOn || !group || group->canSwitchOff)
        SetIsOn(!_isOn);
}

void Toggle::SetGroup(ToggleGroup* group) {
    // The group holds plain pointers, so a toggle must leave its old group before it joins another
    // or is destroyed.
    if (ToggleGroup* before = Group())
        std::erase(before->_toggles, this);
    _group = group;
    if (group)
        group->_toggles.push_back(this);
}

float ToggleKnob::Target() const {
    return _toggle && _toggle->IsOn() ? 1 : 0;
}

void ToggleKnob::OnStart() {
    _toggle = Ancestors::Find<Toggle>(&Owner());
    _share.JumpTo(Target());
    Show();
}

void ToggleKnob::Update() {
    _share.target = Target();
    if (_share.IsAtRest())
        return;
    _share.Advance(GetScene().clock.unscaledDelta);
    Show();
}

void ToggleKnob::Show() const {
    Place& place = GetComponent<Element>()->EditPlace();
    place.x = AlignX::Left;
    place.anchorMin.x = place.anchorMax.x = _share.value;
    // Shifts the knob back by its share of its own width, so that it ends flush on both sides.
    // With a width of 20, the shift is 0 at the left, -10 halfway and -20 at the right.
    place.margin.left = -place.width * _share.value;
}

const Record<ToggleGroup>& ToggleGroup::Settings() {
    static const Record<ToggleGroup> Fields = {Component::Settings(), {"canSwitchOff", &ToggleGroup::canSwitchOff}};
    return Fields;
}

Toggle* ToggleGroup::Active() const {
    const auto active = std::ranges::find_if(_toggles, [](const Toggle* toggle) { return toggle->IsOn(); });
    return active == _toggles.end() ? nullptr : *active;
}

} // namespace warren
