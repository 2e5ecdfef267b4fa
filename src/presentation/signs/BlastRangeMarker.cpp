/*
 * Puts the strike sign on ground next to triggered bombs that are not destroyed yet. Nothing is
 * remembered between frames, so the signs go once a bomb no longer qualifies. Watch must come
 * before Draw, which uses the view unchecked.
 */
#include "presentation/signs/BlastRangeMarker.h"

#include "core/Direction.h"
#include "presentation/EntityView.h"
#include "presentation/LevelView.h"
#include "presentation/Media.h"
#include "presentation/signs/SignOrder.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/entities/LevelEntity.h"
#include "simulation/entities/destruction/DestroyComponent.h"
#include "simulation/entities/machines/TriggerComponent.h"

namespace warren {

namespace {

bool IsLitBomb(const LevelEntity& entity) {
    return entity.explosionComponent && entity.triggerComponent && entity.triggerComponent->isTriggered &&
           !DestroyComponentExtensions::IsDestroyed(&entity);
}

} // namespace

void BlastRangeMarker::Draw(DrawList& list) {
    const Sprite* strike = _view->GetMedia().Sprites().Find("signs", "strike");
    if (!strike)
        return;
    for (const EntityView* view : _view->Views()) {
        if (!IsLitBomb(*view->entity))
            continue;
        for (const Direction direction : DirectionHelper::Enumerator()) {
            const Vector2 place = view->Center() + DirectionExtensions::ToVector2(direction);
            // Places without ground get no sign. Where two lit bombs share a neighbour, the sign
            // is drawn there once for each of them.
            if (_view->Environment().GroundEntityAtPosition(place))
                list.Add(*strike, Transform2D::Of(place), SignOrder);
        }
    }
}

} // namespace warren
