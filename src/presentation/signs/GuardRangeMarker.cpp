/*
 * Draws a dashed ring around enemies on guard once the rabbit comes near. The ring is where the
 * rabbit's centre would be when its collider first touches the enemy's follow sensor. Draw filters
 * the enemies and works out the radius, and DrawRing lays the dashes. The ring is centred on the
 * view, while nearness is measured between the entities.
 */
#include "presentation/signs/GuardRangeMarker.h"

#include "core/VectorExtensions.h"
#include "presentation/EntityView.h"
#include "presentation/LevelView.h"
#include "presentation/Media.h"
#include "presentation/signs/SignOrder.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/entities/ColliderComponent.h"
#include "simulation/entities/LevelEntity.h"
#include "simulation/entities/destruction/CharmableComponent.h"
#include "simulation/entities/destruction/DestroyComponent.h"
#include "simulation/entities/destruction/FreezableComponent.h"
#include "simulation/entities/enemies/FollowComponent.h"
#include "simulation/entities/enemies/FollowSensor.h"

#include <cmath>
#include <numbers>

namespace warren {

namespace {

bool IsOnGuard(const LevelEntity& entity, const LevelEntity& rabbit) {
    return entity.followComponent && entity.charmableComponent->IsEnemy(&rabbit) &&
           !DestroyComponentExtensions::IsDestroyed(&entity) &&
           !FreezableComponentExtensions::IsAnimationFrozen(&entity);
}

// Draws a ring of dashes. The sprite is one tile long, and is stretched to fill the ring evenly.
void DrawRing(DrawList& list, const Sprite& dashes, Vector2 center, float radius) {
    const float length = 2 * std::numbers::pi_v<float> * radius;
    // A radius of 3 gives a length of 18.85, so 19 dashes of 0.99 tiles each. Below a length of
    // 0.5 the count is 0, and the loop is never entered to divide by it.
    const float count = std::round(length);
    for (float i = 0; i < count; ++i) {
        const float angle = 2 * std::numbers::pi_v<float> * i / count;
        const Vector2 out = {std::cos(angle), std::sin(angle)};
        // The first axis runs along the ring and carries the stretch, the second points outwards.
        list.Add(dashes, Transform2D{Vector2{out.y, -out.x} * (length / count), out, center + out * radius}, SignOrder);
    }
}

} // namespace

void GuardRangeMarker::Draw(DrawList& list) {
    constexpr float SeenFrom = 2; // how near the rabbit must be to the ring, in tiles
    const LevelEntity* rabbit = _view->Environment().localPlayer;
    const Sprite* dashes = _view->GetMedia().Sprites().Find("signs", "edge");
    if (!rabbit || !dashes)
        return;
    for (const EntityView* view : _view->Views()) {
        if (!IsOnGuard(*view->entity, *rabbit))
            continue;
        const float radius =
            view->entity->followComponent->followSensor->mainCollider->radius + rabbit->mainCollider->radius;
        // With a radius of 3 the ring shows from less than 5 tiles away, also when the rabbit is
        // inside it.
        if (rabbit->DistanceTo(*view->entity) < radius + SeenFrom)
            DrawRing(list, *dashes, view->Center(), radius);
    }
}

} // namespace warren
