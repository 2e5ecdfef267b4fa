#pragma once

#include "engine/Component.h"
#include "presentation/ViewComponent.h"

namespace warren {

class LevelEntity;
class LevelView;

// How far a guard reaches: while the rabbit is near, an eye lies on each tile of the land on which he hunts it, with a
// dashed line around them, and the ground that he is about to strike glows.
class GuardReach final : public Component, public LevelDrawable {
public:
    // Whether the rabbit is so near that the eyes lie there.
    static bool IsShownTo(const LevelEntity& rabbit, const LevelEntity& guard);

    void Watch(const LevelView& levelView) { _view = &levelView; }
    void Draw(DrawList& list) override;

private:
    void DrawSight(DrawList& list, const LevelEntity& guard, const LevelEntity& rabbit) const;
    void DrawStrike(DrawList& list, const LevelEntity& guard) const;

    const LevelView* _view = nullptr;
};

} // namespace warren
