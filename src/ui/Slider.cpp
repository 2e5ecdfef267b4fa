/*
 * Turns pointer positions and key presses into a number within a range, and draws it by moving
 * anchors. Follow and ChangeSideways both go through SetValue, which rounds, clamps, redraws and
 * raises onValueChanged if the number is a new one. They also note the change in _hasChanged, so
 * that LetGo raises onReleased after an adjustment, but not after a press that changed nothing.
 */
#include "ui/Slider.h"

#include "core/TransformExtensions.h"
#include "engine/Record.h"
#include "ui/Child.h"
#include "ui/Element.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace warren {

const Record<Slider>& Slider::Settings() {
    static const Record<Slider> Fields = {Control::Settings(),
                                          {"value", &Slider::_value},
                                          {"min", &Slider::_min},
                                          {"max", &Slider::_max},
                                          {"isWhole", &Slider::_isWhole}};
    return Fields;
}

void Slider::OnCreate() {
    Control::OnCreate();
    const SceneObject* track = TransformExtensions::FindRecursive(Owner(), "track");
    _track = track ? track->GetComponent<Element>() : GetComponent<Element>();
    _fill = &Child<Element>(*this, "fill");
    _knob = &Child<Element>(*this, "knob");
    Show();
}

void Slider::OnDisable() {
    Control::OnDisable();
    LetGo();
}

void Slider::SetRange(float min, float max) {
    _min = min;
    _max = max;
    // A value outside the new range is moved into it, and listeners hear of it: 8 becomes 5 in a
    // range of 0 to 5.
    SetValue(_value);
    Show();
}

void Slider::SetValueSilently(float value) {
    if (std::isnan(value))
        return;
    // std::clamp needs an upper bound that isn't below the lower one. If _max is less than _min,
    // the value becomes _min.
    _value = std::clamp(_isWhole ? std::round(value) : value, _min, std::max(_min, _max));
    Show();
}

void Slider::SetValue(float value) {
    const float before = _value;
    SetValueSilently(value);
    if (_value != before)
        onValueChanged.Raise(_value);
}

void Slider::ChangeSideways(float amount) {
    const float before = _value;
    // Whole sliders collect small steps until rounding moves the value: from 3, pushes of 0.2 give
    // 3.2, 3.4 and then 3.6, which becomes 4 and empties _pushed.
    _pushed += amount;
    SetValue(_value + _pushed);
    if (_value != before || !_isWhole)
        _pushed = 0;
    _hasChanged |= _value != before;
}

void Slider::Show() const {
    if (!_fill)
        return;
    const float share = _max > _min ? (_value - _min) / (_max - _min) : 0;
    _fill->EditPlace().anchorMax.x = share;
    Place& knob = _knob->EditPlace();
    knob.anchorMin.x = knob.anchorMax.x = share;
}

// Leaves vertical drags to the page, which scrolls.
bool Slider::Follows(Vector2 way) const {
    return std::abs(way.x) > std::abs(way.y);
}

void Slider::Follow(const PointerEvent& event) {
    const Rect track = _track->RectOnCanvas();
    const float before = _value;
    // With a track from 100 to 300 and a range of 0 to 10, a pointer at 150 gives 2.5.
    if (IsInteractable() && track.width > 0)
        SetValue(_min + (event.position.x - track.x) / track.width * (_max - _min));
    _hasChanged |= _value != before;
}

void Slider::LetGo() {
    // Cleared before raising, so that a release and a click that both end here report a change
    // once.
    if (std::exchange(_hasChanged, false))
        onReleased.Raise();
}

// A finger may be about to scroll, so a touch changes the value only when it drags or is released.
void Slider::OnPointerDown(const PointerEvent& event) {
    Control::OnPointerDown(event);
    if (!event.IsTouch())
        Follow(event);
}

void Slider::OnPointerUp(const PointerEvent& event) {
    Control::OnPointerUp(event);
    LetGo();
}

void Slider::OnPointerClick(const PointerEvent& event) {
    Follow(event);
    LetGo();
}

} // namespace warren
