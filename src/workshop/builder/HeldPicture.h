#pragma once

#include "builder/tools/BuilderMarks.h"
#include "ui/Graphic.h"

#include <span>

namespace warren {

class BuilderStage;
class KindPictures;
class MouseListener;
struct Sprite;

// Draws the held object while the pointer is over the interface, as large as in the level. Over the level, the held
// object replaces the mouse cursor.
class HeldPicture final : public Graphic {
public:
    void Show(std::span<const BuilderMarks::Held> held, const BuilderStage& stage, const KindPictures& pictures);
    void Clear() { _sprite = nullptr; } // call before the sprites are destroyed

    void OnCreate() override;
    void OnDestroy() override;
    void Draw(const Painter& painter) override;

private:
    Ref<MouseListener> _mouse;
    const Sprite* _sprite = nullptr;
    Vector2 _place; // position on the canvas
    float _unitsPerTile = 1;
};

} // namespace warren
