#pragma once

#include "ui/InputListener.h"
#include "ui/Layout.h"
#include "ui/Spring.h"

namespace warren {

// Shows a part of its first child, which may be higher than the element, or wider if `isHorizontal`. The player scrolls
// by dragging, flicking or the wheel. The element needs `clips`.
class Scroll : public Layout, public InputListener {
public:
    static const Record<Scroll>& Settings();

    bool IsHorizontal() const { return _isHorizontal; }

    // How far the content is scrolled from the top or the left, in canvas units.
    float ScrollPosition() const { return _position; }
    float ScrollSize() const { return _size; } // the greatest position
    void SetScrollPosition(float position);
    // Scrolls smoothly to `position`.
    void ScrollTo(float position);

    float WishWidth(const Element& element) const override;
    float WishHeight(const Element& element, float width) const override;
    void Arrange(Element& element, Rect room) override;

    bool Wants(Gesture gesture) const override { return gesture != Gesture::Press; }
    bool Follows(Vector2 way) const override;
    void OnBeginDrag(const PointerEvent& event) override;
    void OnDrag(const PointerEvent& event) override;
    void OnEndDrag(const PointerEvent& event) override;
    void OnWheel(const PointerEvent& event) override;
    void Update() override;
    void OnDisable() override;

protected:
    // The height of the content if it is `width` wide. The width excludes the padding.
    virtual float ContentHeight(const Element& element, float width) const;
    virtual void OnMoved() {}
    Element* Content() const;

private:
    enum class Motion { None, Drag, Throw, Glide };

    void MoveTo(float position);
    bool IsBeyondEnds() const { return _position < 0 || _position > _size; }

    float Along(Vector2 way) const { return _isHorizontal ? -way.x : way.y; }

    bool _isHorizontal = false;
    float _position = 0;
    float _size = 0;
    float _moved = 0;     // how far the finger has moved since the last frame, in units
    float _speed = 0;     // in units per second
    float _restedFor = 0; // seconds since the finger last moved
    Spring _glide{.stiffness = 220, .bounce = 0};
    Motion _motion = Motion::None;
};

} // namespace warren
