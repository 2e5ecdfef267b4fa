#pragma once

#include "engine/Rect.h"
#include "engine/graphics/DrawList.h"

#include <vector>

namespace warren {

class SpriteCache;

// How much of a level's gold is found: a row of coins on the left, near the screen's upper edge. Each coin flies there
// as soon as the rabbit has held it up.
class GoldFoundHUD {
public:
    explicit GoldFoundHUD(const SpriteCache& sprites);

    // So many are there, and so many of them were found before.
    void Reset(size_t count, size_t foundCount);

    // The next one is found.
    void Fill();
    // Where the rabbit holds up what it finds, in the row's view: the middle of the screen is 0, its upper edge 1.
    void HoldAt(Vector2 place);
    // The rabbit has gone.
    void LetGo();
    // What stood above it on an upright screen has gone.
    void Rise() { _rises = true; }
    size_t FilledCount() const { return _filled.size(); }

    void Advance(float seconds);
    // The room is what nothing covers of the screen, and a unit that of the buttons, in the row's view.
    void Draw(DrawList& list, Rect room, float unit) const;

private:
    struct Coin {
        Vector2 from;
        float seconds = 0; // since it left the rabbit
    };

    float TopIn(Rect room) const;

    const Sprite* _coin;
    const Sprite* _slot; // what waits for one
    const Sprite* _tray; // on which they lie
    size_t _count = 0;
    bool _rises = false;
    float _risen = 0; // to 1
    std::vector<Coin> _filled;
};

} // namespace warren
