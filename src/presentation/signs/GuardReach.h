#pragma once

#include "engine/Component.h"
#include "engine/graphics/DrawList.h"
#include "presentation/ViewComponent.h"

#include <span>
#include <vector>

namespace warren {

class EntityView;
class LevelEntity;
class LevelView;
struct Sprite;

// How far a guard reaches: while the rabbit is near, an eye lies on each tile of the land on which he hunts it, with a
// dashed line around them, and the ground that he is about to strike glows.
class GuardReach final : public Component, public LevelDrawable {
public:
    // Whether the rabbit is so near that the eyes lie there.
    static bool IsShownTo(const LevelEntity& rabbit, const LevelEntity& guard);

    void Watch(const LevelView& levelView) { _view = &levelView; }
    void FixedUpdate() override;
    void Draw(DrawList& list) override;

private:
    struct Sign {
        const Sprite* sprite;
        Transform2D place;
        DrawOrder order;
    };
    struct Guard {
        const EntityView* view;
        const LevelEntity* entity; // no longer there once the view shows another
        std::vector<Sign> sight;   // empty while the rabbit is far away
    };

    std::vector<Sign> SightOfGuard(const LevelEntity& guard, const LevelEntity& rabbit,
                                   std::span<const Vector2> items) const;
    void DrawSight(DrawList& list, const Guard& guard, const LevelEntity& rabbit) const;
    void DrawStrike(DrawList& list, const LevelEntity& guard) const;

    const LevelView* _view = nullptr;
    std::vector<Guard> _guards; // in this tick
};

} // namespace warren
