#pragma once

#include "core/Direction.h"
#include "engine/Component.h"
#include "engine/graphics/DrawList.h"
#include "presentation/ViewComponent.h"

#include <array>
#include <string>

namespace warren {

class LevelEntity;
class LevelView;

// Who stands beside a burrow sees where it leads: lights in its colour run to the other end, and an arrow there shows
// to which side he would come out, or a red cross where he would fall into the liquid.
class BurrowWay final : public Component, public LevelDrawable {
public:
    void Watch(const LevelView& levelView) { _view = &levelView; }

    void LateUpdate() override;
    void Draw(DrawList& list) override;

private:
    struct Way {
        std::string holeId; // of the last one there
        float strength = 0; // from 0 to 1
    };

    const LevelEntity* HoleBesideRabbit(Direction direction) const;
    void DrawWay(DrawList& list, Direction direction, const Way& way) const;
    void DrawExit(DrawList& list, const Sprite& arrow, Vector2 exit, Direction direction, Color color) const;

    const LevelView* _view = nullptr;
    std::array<Way, 4> _ways; // for each direction in which one may enter
};

} // namespace warren
