#pragma once

#include "engine/Rect.h"
#include "engine/graphics/DrawList.h"

#include <vector>

namespace warren {

class SpriteCache;

// Shows how much of a level's gold has been found: a row of coins in the upper left corner. Each coin flies there after
// the rabbit has held it up.
class GoldFoundHUD {
public:
    explicit GoldFoundHUD(const SpriteCache& sprites);

    // Starts with `count` coins, of which `foundCount` were found in earlier rounds.
    void Reset(size_t count, size_t foundCount);

    // Adds the next coin that was found.
    void Fill();
    // Sets where the rabbit holds up a coin. The middle of the screen is 0, its upper edge 1.
    void HoldAt(Vector2 place);
    // Call this when the rabbit is gone: the coins that it still holds up fly to the row immediately.
    void LetGo();
    // Moves the row up on an upright screen, because the buttons above it have disappeared.
    void Rise() { _rises = true; }
    size_t FilledCount() const { return _filled.size(); }

    void Advance(float seconds);
    // `room` is the part of the screen that nothing covers, and `unit` the size of a canvas unit. For both, half of the
    // screen's height is 1.
    void Draw(DrawList& list, Rect room, float unit) const;

private:
    struct Coin {
        Vector2 from;
        float seconds = 0; // since the coin left the rabbit; negative while the rabbit still holds it
    };

    float TopIn(Rect room) const;

    const Sprite* _coin;
    const Sprite* _slot; // the place of a coin that isn't found yet
    const Sprite* _tray; // the background of the row of coins
    size_t _count = 0;
    bool _rises = false;
    float _risen = 0; // how far the row has moved up, from 0 to 1
    std::vector<Coin> _filled;
};

} // namespace warren
