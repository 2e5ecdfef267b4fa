#pragma once

#include "engine/RecordFwd.h"
#include "presentation/ViewComponent.h"

#include <string>

namespace warren {

struct Sprite;

// Draws a single sprite that is named after the entity: "bench", or "bench_snow" if each theme has its own.
class SpriteDisplayComponent : public ViewComponent {
public:
    std::string spriteAtlas; // the folder of the sprite
    bool isThemable = false;

    static const Record<SpriteDisplayComponent>& Settings();

    void OnShow() override;
    void Draw(DrawList& list) override;

protected:
    virtual std::string SpriteName() const;

private:
    const Sprite* _sprite = nullptr;
};

// Draws the sprite for the entity's start direction, such as "arrow_n".
class RotatableSpriteComponent final : public SpriteDisplayComponent {
protected:
    std::string SpriteName() const override;
};

} // namespace warren
