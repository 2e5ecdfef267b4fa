/*
 * Drives its object's scale from a spring, whose target drops on a press and returns to 1 on
 * release.
 */
#include "ui/Squash.h"

#include "engine/Record.h"
#include "engine/Scene.h"
#include "ui/Control.h"

namespace warren {

const Record<Squash>& Squash::Settings() {
    static const Record<Squash> Fields = {Component::Settings(), {"depth", &Squash::_depth}};
    return Fields;
}

void Squash::OnCreate() {
    _size.JumpTo(1);
}

void Squash::OnDisable() {
    // Without this, an object hidden while pressed could reappear shrunk.
    _size.JumpTo(1);
    Show();
}

void Squash::OnPointerDown(const PointerEvent&) {
    const Control* control = GetComponent<Control>();
    if (!control || control->IsInteractable())
        _size.target = 1 - _depth;
}

void Squash::Pop() {
    constexpr float Speed = 40;
    // A push without a new target: at a depth of 0.06 it adds 2.4 per second, so a resting object
    // swells, then settles.
    _size.velocity += _depth * Speed;
}

void Squash::Update() {
    if (_size.IsAtRest())
        return;
    _size.Advance(GetScene().clock.unscaledDelta);
    Show();
}

// The height changes more than the width, so that the object looks squashed.
void Squash::Show() const {
    constexpr float Widening = 0.35f;
    const float change = _size.value - 1;
    // At a size of 0.94, the height is 0.94 and the width 1 - 0.06 * 0.65 = 0.961.
    Owner().scale = {1 + change * (1 - Widening), 1 + change, 1};
}

} // namespace warren
