#pragma once

#include "engine/input/InputDevices.h"

#include <optional>
#include <vector>

namespace warren {

class GameplayControls;

// Hands what the player presses and touches to the controls of a level. Once a frame, before the scene's update.
class GameplayInput {
public:
    void Read(const InputDevices& devices, GameplayControls& controls);

private:
    void FindFingers(const std::vector<Touch>& touches, const GameplayControls& controls);
    void ReadPointers(const InputDevices& devices, GameplayControls& controls);
    std::optional<Vector2> PlaceOfRelease(const InputDevices& devices) const;

    static constexpr int64_t NoFinger = -1; // the mouse, or nothing

    int64_t _finger = NoFinger;      // that the pointer follows
    int64_t _spentFinger = NoFinger; // it has asked for something, and still lies on the screen
    std::vector<Touch> _fingers;     // the others: one hops, more look from afar
};

} // namespace warren
