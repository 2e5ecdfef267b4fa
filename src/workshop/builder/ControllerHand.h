#pragma once

#include "engine/Vector.h"
#include "ui/keys/KeyListener.h"

#include <array>
#include <cstdint>

namespace warren {

class BuilderControls;

struct ControllerHandActionSet {
    PlayerAction press{"Press", {ControllerControl::Action1}};
    PlayerAction change{"Change", {ControllerControl::Action2}};
    std::array<PlayerAction*, 2> All() { return {&press, &change}; }
};

// A mouse pointer for controllers: the left stick moves it, and two buttons act as mouse buttons. Made from the
// template "controller_hand".
class ControllerHand final : public KeyListener<ControllerHandActionSet> {
public:
    void Guide(BuilderControls& controls) { _controls = &controls; }

    void OnCreate() override;
    void LateUpdate() override;

private:
    void UpdateActions(ControllerHandActionSet& actions) override;
    bool IsInUse() const;
    void Press(uint8_t button);
    void LetGo();
    void LeaveSelection() const;
    void Tell(uint32_t type) const;

    BuilderControls* _controls = nullptr;
    Vector2 _place;       // position of the fingertip, on the canvas
    uint8_t _pressed = 0; // the simulated mouse button; 0 for none
};

} // namespace warren
