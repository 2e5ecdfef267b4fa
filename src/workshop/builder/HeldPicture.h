#pragma once

#include "ui/Graphic.h"

namespace warren {

struct Sprite;

// What the player holds, while it hangs over the interface instead of the level: as large as it will be there.
class HeldPicture final : public Graphic {
public:
    // The place and the unit are those of the canvas; null shows nothing.
    void Show(const Sprite* sprite, Vector2 place = {}, float unitsPerTile = 1);

    void Draw(const Painter& painter) override;

private:
    const Sprite* _sprite = nullptr;
    Vector2 _place;
    float _unitsPerTile = 1;
};

} // namespace warren
