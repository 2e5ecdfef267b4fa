#include "presentation/signs/FerrySquare.h"

#include "presentation/EntityView.h"
#include "presentation/LevelView.h"
#include "presentation/Media.h"
#include "presentation/signs/Foothold.h"
#include "presentation/signs/SignOrder.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/MoveLandingProjector.h"
#include "simulation/entities/LevelEntity.h"
#include "simulation/entities/ground/GroundComponent.h"
#include "simulation/entities/ground/GroundedComponent.h"
#include "simulation/entities/items/LinkableComponent.h"
#include "simulation/entities/machines/PositionalMovementComponent.h"

namespace warren {

using PositionalMovementComponentExtensions::HasActivePositionalMovement;

namespace {

bool TakesOnBoard(const LevelEntity& ferry, const LevelEntity& rabbit) {
    const Vector2 step = DirectionExtensions::ToVector2(rabbit.DirectionTowards(ferry));
    const Vector2 beside = rabbit.WorldCenter() + step;
    const auto crates = rabbit.environment->EntitiesAtPosition(beside, [](const LevelEntity& other) {
        return other.GetObstacleType() == ObstacleType::Crate && !GroundComponentExtensions::IsGround(&other);
    });
    const LevelEntity* ground =
        crates.empty() ? Foothold::At(beside, rabbit) : Foothold::At(beside + step, *crates.front());
    return ground == &ferry;
}

} // namespace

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
            LightWaysOff(list, ferry, *rabbit);
        else if (!LinkableComponentExtensions::IsLinkedTo(ground, &ferry) && TakesOnBoard(ferry, *rabbit))
            Light(list, ferry.WorldCenter());
    }
}

void FerrySquare::LightWaysOff(DrawList& list, const LevelEntity& ferry, const LevelEntity& rabbit) const {
    const MoveLandingProjector& projector = *_view->Environment().moveLandingProjector;
    for (const Direction direction : DirectionHelper::Enumerator()) {
        const Vector2 beside = ferry.WorldCenter() + DirectionExtensions::ToVector2(direction);
        const LevelEntity* land = projector.GroundEntityAtPosition(beside, &ferry);
        if (land && !HasActivePositionalMovement(land) && !Foothold::IsBarred(*land, rabbit))
            Light(list, land->WorldCenter());
    }
}

void FerrySquare::Light(DrawList& list, Vector2 center) const {
    if (const Sprite* square = _view->GetMedia().Sprites().Find("signs", "step"))
        list.Add(*square, Transform2D::Of(center), SignOrder);
}

} // namespace warren
