#pragma once

#include "ui/Control.h"

#include <string>

namespace warren {

class Element;

// Lets the player choose a number by dragging or clicking. In its template, the child "fill" extends as far as the
// number, and "knob" is at that point. Both are in a child "track", or in the slider itself.
class Slider final : public Control {
public:
    Event<float> onValueChanged; // raised when the value changes, by the player or by code
    Event<> onReleased;          // raised after a change, when the player lets go of the slider or leaves the page

    static const Record<Slider>& Settings();

    float Value() const { return _value; }
    void SetValue(float value);
    void SetValueSilently(float value);
    float Max() const { return _max; }
    void SetRange(float min, float max);

    bool ChangesSideways() const override { return true; }
    void ChangeSideways(float amount) override;
    void EndChangeSideways() override { LetGo(); }

    void OnCreate() override;
    void OnDisable() override;
    bool Wants(Gesture gesture) const override { return gesture != Gesture::Wheel; }
    bool Follows(Vector2 way) const override;
    void OnPointerDown(const PointerEvent& event) override;
    void OnPointerUp(const PointerEvent& event) override;
    void OnPointerClick(const PointerEvent& event) override;
    void OnDrag(const PointerEvent& event) override { Follow(event); }

private:
    void Follow(const PointerEvent& event);
    void LetGo();
    void Show() const;

    float _value = 0;
    float _pushed = 0; // changes by keys, added up until they are enough for the next whole number
    float _min = 0;
    float _max = 1;
    bool _isWhole = false;
    bool _hasChanged = false; // whether the value has changed since the slider was last released
    Element* _track = nullptr;
    Element* _fill = nullptr;
    Element* _knob = nullptr;
};

} // namespace warren
