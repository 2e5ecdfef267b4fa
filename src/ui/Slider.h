#pragma once

#include "ui/Control.h"

#include <string>

namespace warren {

class Element;

// A number between two ends, dragged or clicked. In its template a child "fill" reaches as far as the number, and one
// named "knob" stands there; both lie in a child "track", or in the slider itself.
class Slider final : public Control {
public:
    Event<float> onValueChanged; // on real changes only, also when code makes them
    Event<> onReleased;          // the player has let go, after a change, or has left with it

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
    float _pushed = 0; // by keys, not yet enough for the next whole number
    float _min = 0;
    float _max = 1;
    bool _isWhole = false;
    bool _hasChanged = false; // since it was let go
    Element* _track = nullptr;
    Element* _fill = nullptr;
    Element* _knob = nullptr;
};

} // namespace warren
