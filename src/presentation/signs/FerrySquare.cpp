#include "presentation/signs/FerrySquare.h"

#include "presentation/EntityView.h"
#include "presentation/LevelView.h"
#include "presentation/Media.h"
#include "presentation/signs/SignOrder.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/MoveLandingProjector.h"
#include "simulation/entities/LevelEntity.h"
#include "simulation/entities/ground/GroundComponent.h"
#include "simulation/entities/ground/GroundedComponent.h"
#include "simulation/entities/machines/PositionalMovementComponent.h"
#include "simulation/entities/movement/MovementComponent.h"

namespace warren {

using PositionalMovementComponentExtensions::HasActivePositionalMovement;

void FerrySquare::Draw(DrawList& list) {
    constexpr float SeenFrom = 2.6f; // tiles: a crate fits in between
    const LevelEntity* rabbit = _view->Environment().localPlayer;
    if (!rabbit)
        return;
    const LevelEntity* ground = GroundedComponentExtensions::GroundEntityToCenterTo(rabbit, false);
    for (const EntityView* view : _view->Views()) {
        const LevelEntity& ferry = *view->entity;
        const PositionalMovementComponent* movement = ferry.positionalMovementComponent;
        if (!movement || movement->IsPaused() || !GroundComponentExtensions::IsGround(&ferry) ||
            rabbit->DistanceTo(ferry) > SeenFrom)
            continue;
        if (&ferry == ground)
            LightWaysOff(list, ferry);
        else
            LightWayOn(list, ferry, *rabbit);
    }
}

void FerrySquare::LightWayOn(DrawList& list, const LevelEntity& ferry, const LevelEntity& rabbit) const {
    const MoveLandingProjector& projector = *_view->Environment().moveLandingProjector;
    const auto ticks = static_cast<float>(rabbit.movementComponent->MoveDurationInTimeScaledTicks());
    const Coordinate tile = LevelEnvironment::CoordinateAt(projector.FutureGroundPosition(ferry, ticks));
    const Vector2 center = LevelEnvironment::CenterForCoordinate(tile);
    if (projector.MoveLandingForEntity(rabbit, center, ticks).Ground() == &ferry)
        Light(list, center);
}

void FerrySquare::LightWaysOff(DrawList& list, const LevelEntity& ferry) const {
    const MoveLandingProjector& projector = *_view->Environment().moveLandingProjector;
    for (const Direction direction : DirectionHelper::Enumerator()) {
        const Vector2 beside = ferry.WorldCenter() + DirectionExtensions::ToVector2(direction);
        const LevelEntity* land = projector.GroundEntityAtPosition(beside, &ferry);
        if (land && !HasActivePositionalMovement(land))
            Light(list, land->WorldCenter());
    }
}

void FerrySquare::Light(DrawList& list, Vector2 center) const {
    constexpr Color Warm = {1, 0.9f, 0.5f, 1};
    if (const Sprite* square = _view->GetMedia().Sprites().Find("signs", "landing"))
        list.Add(*square, Transform2D::Of(center), SignOrder, Warm);
}

} // namespace warren
