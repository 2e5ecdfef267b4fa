/*
 * Lights the squares that matter for stepping on or off moving ground. Draw goes through the
 * unpaused ferries near the rabbit: for the one it stands on it lights the land where it can get
 * off; for another it asks TakesOnBoard and lights the ferry, plus the place of a crate pushed off
 * it. Getting on is tested both for a jump that starts now and for where the ferry will be 16
 * ticks later. Nothing is kept between frames.
 */
#include "presentation/signs/FerrySquare.h"

#include "presentation/LevelSorting.h"
#include "presentation/LevelView.h"
#include "presentation/Media.h"
#include "presentation/SortingLayer.h"
#include "presentation/signs/Foothold.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/MoveLandingProjector.h"
#include "simulation/entities/LevelEntity.h"
#include "simulation/entities/ground/GroundComponent.h"
#include "simulation/entities/ground/GroundedComponent.h"
#include "simulation/entities/items/LinkableComponent.h"
#include "simulation/entities/machines/PositionalMovementComponent.h"

#include <algorithm>
#include <cmath>
#include <optional>

namespace warren {

using PositionalMovementComponentExtensions::HasActivePositionalMovement;

namespace {

// Whoever presses as a light goes out still gets there.
constexpr float TicksToReact = 16;

Vector2 PlaceInAMoment(const LevelEntity& ferry) {
    return ferry.environment->moveLandingProjector->FutureGroundPosition(ferry, TicksToReact);
}

bool IsReached(const LevelEntity& ferry, Vector2 place, const LevelEntity& jumper) {
    constexpr float Near = 0.6f;
    // Measured per axis: an offset of (0.5, 0.5) is near, (0.7, 0) is not. The jump that starts
    // now must also end on this very ferry.
    const Vector2 away = PlaceInAMoment(ferry) - place;
    return std::max(std::abs(away.x), std::abs(away.y)) <= Near && Foothold::At(place, jumper) == &ferry;
}

bool GivesWay(const LevelEntity& obstacle, Vector2 behind, const LevelEntity& rabbit) {
    // Only a crate can be pushed, and only if nothing blocks the place behind it, so a second
    // blocking crate there holds the first.
    return obstacle.GetObstacleType() == ObstacleType::Crate && !Foothold::ObstacleAt(behind, rabbit, &obstacle);
}

// The rabbit, or the crate that it pushes ahead. One that is on board makes room for it.
bool TakesOnBoard(const LevelEntity& ferry, const LevelEntity& rabbit) {
    const Vector2 step = DirectionExtensions::ToVector2(rabbit.DirectionTowards(ferry));
    const Vector2 beside = rabbit.WorldCenter() + step;
    const Vector2 behind = beside + step;
    const LevelEntity* obstacle = Foothold::ObstacleAt(beside, rabbit);
    if (!obstacle)
        return IsReached(ferry, beside, rabbit);
    if (!GivesWay(*obstacle, behind, rabbit))
        return false;
    const bool isOnBoard = GroundedComponentExtensions::GroundEntityToCenterTo(obstacle, false) == &ferry;
    // A crate on the ferry makes way, so the rabbit must land one step ahead. A crate that is not
    // on it yet gets pushed aboard, so it is the crate that must land, two steps ahead.
    return isOnBoard ? IsReached(ferry, beside, rabbit) : IsReached(ferry, behind, *obstacle);
}

// Beside the ferry as it will lie then. None without a crate on board.
std::optional<Vector2> PlaceOfPushedCrate(const LevelEntity& ferry, const LevelEntity& rabbit) {
    const Vector2 step = DirectionExtensions::ToVector2(rabbit.DirectionTowards(ferry));
    const LevelEntity* crate = Foothold::ObstacleAt(rabbit.WorldCenter() + step, rabbit);
    if (!crate || GroundedComponentExtensions::GroundEntityToCenterTo(crate, false) != &ferry)
        return {};
    const Vector2 place = PlaceInAMoment(ferry) + step;
    const LevelEntity* land = Foothold::At(place, *crate);
    // Land there gives its own centre, which may differ from the projected place. Without land,
    // the place is rounded to the centre of its cell.
    return land ? land->WorldCenter() : LevelEnvironment::CenterForCoordinate(LevelEnvironment::CoordinateAt(place));
}

} // namespace

void FerrySquare::Draw(DrawList& list) {
    constexpr float SeenFrom = 2.6f; // tiles: a crate fits in between
    const LevelEntity* rabbit = _view->Environment().localPlayer;
    if (!rabbit)
        return;
    const LevelEntity* ground = GroundedComponentExtensions::GroundEntityToCenterTo(rabbit, false);
    for (const LevelEntity* entity : _view->Environment().EntitiesWithinRadius(SeenFrom, rabbit->WorldCenter())) {
        const LevelEntity& ferry = *entity;
        const PositionalMovementComponent* movement = ferry.positionalMovementComponent;
        if (!movement || movement->IsPaused() || !GroundComponentExtensions::IsGround(&ferry) ||
            rabbit->DistanceTo(ferry) > SeenFrom)
            continue;
        // Ground linked to what the rabbit stands on is not offered as a way on.
        if (&ferry == ground)
            LightWaysOff(list, ferry, *rabbit);
        else if (!LinkableComponentExtensions::IsLinkedTo(ground, &ferry) && TakesOnBoard(ferry, *rabbit))
            LightWayOn(list, ferry, *rabbit);
    }
}

void FerrySquare::LightWayOn(DrawList& list, const LevelEntity& ferry, const LevelEntity& rabbit) const {
    Light(list, ferry.WorldCenter());
    // TakesOnBoard has already made sure that a crate in the way can move.
    if (const auto place = PlaceOfPushedCrate(ferry, rabbit))
        Light(list, *place);
}

void FerrySquare::LightWaysOff(DrawList& list, const LevelEntity& ferry, const LevelEntity& rabbit) const {
    const MoveLandingProjector& projector = *_view->Environment().moveLandingProjector;
    for (const Direction direction : DirectionHelper::Enumerator()) {
        const Vector2 step = DirectionExtensions::ToVector2(direction);
        const LevelEntity* land = projector.GroundEntityAtPosition(ferry.WorldCenter() + step, &ferry);
        // There must be land beside the ferry now that does not move itself, and some ground there
        // in a moment too, though not necessarily the same.
        if (!land || HasActivePositionalMovement(land) ||
            !projector.GroundEntityAtPosition(PlaceInAMoment(ferry) + step, &ferry))
            continue;
        // Tested at the centre of the land, since the ferry may lie between two tiles.
        const LevelEntity* obstacle = Foothold::ObstacleAt(land->WorldCenter(), rabbit);
        if (!obstacle || GivesWay(*obstacle, land->WorldCenter() + step, rabbit))
            Light(list, land->WorldCenter());
    }
}

// Over a crate, which would hide it, and under whoever stands further south.
void FerrySquare::Light(DrawList& list, Vector2 center) const {
    // Half the separation puts the square between its own row and the next.
    constexpr int32_t InFrontOfItsRow = SortingOrderSeparation / 2;
    if (const Sprite* square = _view->GetMedia().Sprites().Find("signs", "step"))
        list.Add(*square, Transform2D::Of(center),
                 OrderIn(SortingLayer::Middle, SortingOrderForY(center.y) + InFrontOfItsRow));
}

} // namespace warren
