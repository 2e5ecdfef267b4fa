#pragma once

#include "engine/Color.h"
#include "engine/graphics/DrawList.h"

namespace warren {

// The sea around a level, which covers it but for a round hole. That opens around the rabbit when a level begins and
// closes around it at the end.
class Curtain {
public:
    void Open() { _isOpen = true; }
    void Close(float delay);
    void CloseAtOnce();

    bool IsOpening() const { return _isOpen && _openness < 1; }
    bool IsClosed() const { return !_isOpen && _openness <= 0; }

    // Whether it closed in this frame.
    bool Advance(float seconds);

    // In a view whose upper edge is 1 and whose middle is 0.
    void Draw(DrawList& list, Vector2 center, float aspect, Color sea, Color foam) const;

private:
    bool _isOpen = false;
    float _openness = 0; // from 0 to 1
    float _delay = 0;    // in seconds, before it closes
};

} // namespace warren
