#pragma once

#include "engine/RecordFwd.h"
#include "presentation/ViewComponent.h"

#include <string>

namespace warren {

struct Sprite;

// Shows one still picture, named after the entity: "tree_snow" where each theme has its own, "arrow_n" where each
// direction has.
class SpriteDisplayComponent final : public ViewComponent {
public:
    std::string spriteAtlas; // the folder of the pictures
    bool isThemable = false;
    bool isRotatable = false;

    static const Record<SpriteDisplayComponent>& Settings();

    void OnShow() override;
    void Draw(DrawList& list) override;

private:
    const Sprite* _sprite = nullptr;
};

} // namespace warren
