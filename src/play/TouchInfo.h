#pragma once

#include "engine/Vector.h"

#include <algorithm>
#include <array>
#include <optional>

namespace warren {

// The state of one finger or mouse button since it went down. Positions are in screen pixels,
// translations in world units.
struct TouchInfo {
    int id = 0; // different for each touch
    bool isActive = false;
    std::optional<Vector2> touchBeginPosition;
    int touchFrames = 0;
    float touchTime = 0;
    bool isLongPress = false;
    std::array<std::optional<Vector2>, 5> recentTouchPositions; // the newest first

    std::optional<Vector2> dragBeginPosition;
    std::optional<Vector2> dragFrameTranslation;
    std::optional<Vector2> dragTotalTranslation; // counted from the start of the touch, not from the start of the drag
    int dragFrames = 0;

    bool IsDragging() const { return dragBeginPosition.has_value(); }

    // Call this only for a touch that has begun.
    Vector2 CurrentTouchPosition() const { return *recentTouchPositions[0]; }

    void AddPosition(Vector2 position) {
        std::shift_right(recentTouchPositions.begin(), recentTouchPositions.end(), 1);
        recentTouchPositions[0] = position;
    }

    void Reset() {
        const int nextId = id + 1;
        *this = {};
        id = nextId;
    }
};

} // namespace warren
