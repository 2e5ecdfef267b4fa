#pragma once

#include "engine/RecordFwd.h"
#include "presentation/ViewComponent.h"

#include <string>

namespace warren {

struct Sprite;

// Shows one still picture, named after the entity: "bench", or "bench_snow" where each theme has its own.
class SpriteDisplayComponent : public ViewComponent {
public:
    std::string spriteAtlas; // the folder of the pictures
    bool isThemable = false;

    static const Record<SpriteDisplayComponent>& Settings();

    void OnShow() override;
    void Draw(DrawList& list) override;

protected:
    virtual std::string SpriteName() const;

private:
    const Sprite* _sprite = nullptr;
};

// The same for each direction in which the entity may begin: "arrow_n".
class RotatableSpriteComponent final : public SpriteDisplayComponent {
protected:
    std::string SpriteName() const override;
};

} // namespace warren
