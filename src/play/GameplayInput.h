#pragma once

#include "engine/input/InputDevices.h"

#include <optional>
#include <vector>

namespace warren {

class GameplayControls;

// Passes keyboard, controller, mouse and touch input to the controls of a level. Call Read() once per frame, before
// the update of the scene.
class GameplayInput {
public:
    void Read(const InputDevices& devices, GameplayControls& controls);

private:
    void UpdateFingers(const std::vector<Touch>& touches, const GameplayControls& controls);
    void ReadPointers(const InputDevices& devices, GameplayControls& controls);
    std::optional<Vector2> PlaceOfRelease(const InputDevices& devices) const;

    static constexpr int64_t NoFinger = -1; // stands for no finger, for example while the mouse is used

    int64_t _finger = NoFinger;        // the finger that the primary pointer follows
    int64_t _ignoredFinger = NoFinger; // a finger to ignore: its gesture is over, but it still touches the screen
    std::vector<Touch> _fingers;       // fingers that aren't ignored: one moves the rabbit, two or more zoom out
};

} // namespace warren
