#pragma once

#include "engine/Color.h"
#include "engine/graphics/DrawList.h"

namespace warren {

// Covers the screen with the sea, except for a round hole. The hole opens around the rabbit when a level begins, and
// closes around it at the end.
class Curtain {
public:
    void Open() { _isOpen = true; }
    void Close(float delay);
    void CloseAtOnce();

    bool IsOpening() const { return _isOpen && _openness < 1; }
    bool IsClosed() const { return !_isOpen && _openness <= 0; }

    // Returns true if the curtain has closed in this frame.
    bool Advance(float seconds);

    // `center` is the middle of the hole. The middle of the screen is 0, and its upper edge is 1.
    void Draw(DrawList& list, Vector2 center, float aspect, Color sea, Color foam) const;

private:
    bool _isOpen = false;
    float _openness = 0; // from 0 (closed) to 1 (open)
    float _delay = 0;    // seconds before the curtain closes
};

} // namespace warren
