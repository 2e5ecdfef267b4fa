#pragma once

#include "builder/tools/BuilderMarks.h"
#include "ui/Graphic.h"

#include <span>

namespace warren {

class BuilderStage;
class KindPictures;
class MouseListener;
struct Sprite;

// What the player holds, while it hangs over the interface instead of the level: as large as it will be there. In the
// level it takes the place of the mouse.
class HeldPicture final : public Graphic {
public:
    void Show(std::span<const BuilderMarks::Held> held, const BuilderStage& stage, const KindPictures& pictures);
    void Clear() { _sprite = nullptr; } // before the pictures go

    void OnCreate() override;
    void OnDestroy() override;
    void Draw(const Painter& painter) override;

private:
    Ref<MouseListener> _mouse;
    const Sprite* _sprite = nullptr;
    Vector2 _place; // on the canvas
    float _unitsPerTile = 1;
};

} // namespace warren
