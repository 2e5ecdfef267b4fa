#include "presentation/decals/Decal.h"

#include "presentation/EntityView.h"
#include "presentation/LevelView.h"
#include "simulation/entities/LevelEntity.h"

namespace warren {

void Decal::Draw(DrawList& list, const LevelView& levelView) const {
    const LevelEntity* entity = ground.Get();
    if (!entity || !levelView.IsSeen(entity->WorldCenter(), 1))
        return;
    const EntityView* view = levelView.FindView(*entity);
    if (!view)
        return;
    const Vector2 center = view->Center();
    if (isClipped)
        list.SetMask(Rect{center.x - 0.5f, center.y - 0.5f, 1, 1});
    Color color = view->color;
    color.a *= alpha;
    list.Add(*sprite, Transform2D::Of(center + offset, 0, scale), OrderOf(order), color);
    list.SetMask({});
}

} // namespace warren
