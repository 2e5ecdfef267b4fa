#pragma once

#include "engine/Component.h"
#include "ui/InputListener.h"
#include "ui/Spring.h"

namespace warren {

// Shrinks its object while it is pressed, then lets it spring back.
class Squash final : public Component, public InputListener {
public:
    static const Record<Squash>& Settings();

    // Plays a short bounce, to draw attention.
    void Pop();

    void OnCreate() override;
    void OnDisable() override;
    void Update() override;
    void OnPointerDown(const PointerEvent&) override;
    void OnPointerUp(const PointerEvent&) override { _size.target = 1; }
    void OnPointerExit(const PointerEvent&) override { _size.target = 1; }
    void OnSubmit() override { Pop(); }

private:
    void Show() const;

    float _depth = 0.06f; // how much it shrinks, as a fraction of its size
    Spring _size;
};

} // namespace warren
