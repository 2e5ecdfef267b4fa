#include "presentation/tilesets/RiverTilesetComponent.h"

#include "engine/Scene.h"
#include "engine/Wrapped.h"
#include "engine/graphics/DrawList.h"
#include "presentation/EntityView.h"
#include "presentation/LevelView.h"
#include "presentation/Media.h"
#include "presentation/SortingLayer.h"
#include "presentation/background/EnvironmentBackground.h"
#include "presentation/tilesets/TileJoints.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/entities/LevelEntity.h"
#include "simulation/entities/ground/RiverComponent.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace warren {

namespace {

constexpr double TimeScaledTicksPerSecond = 62.5;

// Rivers are drawn below the sides of the land, which stand in the water.
constexpr DrawOrder OnLiquid = OrderIn(SortingLayer::Sand, 2);

// The river bed consists of three overlapping strips, so that it is darkest in the middle. The pale waves are
// visible on it in any light.
constexpr float HalfWidths[] = {0.45f, 0.41f, 0.37f};
constexpr float BedAlpha = 0.35f;
constexpr Color BedShade = {0.6f, 0.7f, 0.8f, 1};
constexpr int Slices = 12; // parts per tile, to draw bends

// Positions of the waves on their way through a tile, from 0 to 1.
constexpr float Waves[] = {0.25f, 0.75f};

// A point on the way from an intake to the northern edge of the tile. `aside` is its distance from the middle of the
// river. Rivers that flow in other directions are rotated afterwards.
Vector2 PointOnWay(Vector2 intake, float aside, float progress) {
    const float rest = 1 - progress;
    const Vector2 start = intake.x == 0 ? Vector2{aside, intake.y} : Vector2{intake.x, intake.x < 0 ? -aside : aside};
    const Vector2 bend = intake.x == 0 ? Vector2{aside, 0} : Vector2{aside, start.y};
    return start * (rest * rest) + bend * (2 * rest * progress) + Vector2{aside, 0.5f} * (progress * progress);
}

// The direction of the water, in degrees, counter-clockwise from north.
float HeadingOnWay(Vector2 intake, float progress) {
    constexpr float Step = 0.05f;
    const Vector2 way = PointOnWay(intake, 0, progress + Step) - PointOnWay(intake, 0, progress - Step);
    return std::atan2(-way.x, way.y) * (180 / std::numbers::pi_v<float>);
}

} // namespace

RiverTilesetComponent::Intakes RiverTilesetComponent::IntakesFor(std::string_view directionsString,
                                                                 float startRotation) {
    const auto flowsInFrom = [&](Direction local) {
        const float rotation = DirectionExtensions::ToDegrees(local) + startRotation;
        const Direction side = DirectionHelper::DirectionFromRotation(DirectionExtensions::ClampRotation(rotation));
        return directionsString.find(DirectionExtensions::ToChar(side)) != std::string_view::npos;
    };
    Intakes intakes{flowsInFrom(Direction::West), flowsInFrom(Direction::East)};
    const bool hasSide = intakes.west || intakes.east;
    intakes.south = !hasSide || flowsInFrom(Direction::South);
    return intakes;
}

TileJoints RiverTilesetComponent::FindJoints(const IEntityTracker*) const {
    return {};
}

std::string RiverTilesetComponent::FindDirectionsString(const IEntityTracker* tracker, const TileJoints&) const {
    return TileJointRules::IntakeDirectionsString(*Entity().tileObject, tracker);
}

void RiverTilesetComponent::ShowTileset(Theme theme) {
    _bedColor = EnvironmentBackground::GetLiquidColor(theme) * BedShade;
    _foamColor = EnvironmentBackground::FoamColor(theme);
    _wave = view->level->GetMedia().Sprites().Find("SpriteAtlases/River", "wave");
    const TileObject& river = *Entity().tileObject;
    const Coordinate next = river.startCoordinate.CoordinateInDirection(river.StartDirection());
    _leadsOn = std::ranges::any_of(
        view->level->Environment().EntitiesWithStartCoordinate(next),
        [](const LevelEntity* entity) { return entity->tileObject->IsObstacleType(ObstacleType::River); });
}

void RiverTilesetComponent::OnShow() {
    TilesetComponent::OnShow();
    _river = Entity().Owner().GetComponent<RiverComponent>();
}

// The river fades in at its spring, and fades out if no other river follows.
float RiverTilesetComponent::StrengthAt(float progress) const {
    const float risen = IsSpring() ? std::min(1.f, 2 * progress) : 1;
    return _leadsOn ? risen : risen * std::min(1.f, 2 * (1 - progress));
}

void RiverTilesetComponent::DrawBed(DrawList& list, Vector2 intake, const Transform2D& place) const {
    const bool isEven = intake.x == 0 && !IsSpring() && _leadsOn;
    const int slices = isEven ? 1 : Slices;
    const auto roundness = [this](float progress) {
        const float missing = 1 - StrengthAt(progress);
        return std::sqrt(1 - missing * missing);
    };
    for (int i = 0; i < slices; ++i) {
        const float begin = static_cast<float>(i) / static_cast<float>(slices);
        const float end = static_cast<float>(i + 1) / static_cast<float>(slices);
        const Color bed = _bedColor * view->color * Color{1, 1, 1, BedAlpha * StrengthAt((begin + end) / 2)};
        for (const float side : HalfWidths) {
            const float first = side * roundness(begin);
            const float last = side * roundness(end);
            const Vector2 corners[] = {place(PointOnWay(intake, -first, begin)),
                                       place(PointOnWay(intake, first, begin)), place(PointOnWay(intake, last, end)),
                                       place(PointOnWay(intake, -last, end))};
            list.AddShape(corners, Order(), bed);
        }
    }
}

void RiverTilesetComponent::DrawWaves(DrawList& list, Vector2 intake, const Transform2D& place) const {
    const int duration = _river ? _river->moveDurationInTimeScaledTicks : 0;
    const double tiles = duration ? view->level->Time() * TimeScaledTicksPerSecond / duration : 0;
    const auto [layer, order] = Order();
    const DrawOrder overAllBeds = {layer, order + 1}; // the bed of a neighbouring river must not cover the waves
    for (const float ahead : Waves) {
        const float progress = Wrapped(tiles + ahead, 1);
        const Transform2D onWay = Transform2D::Of(PointOnWay(intake, 0, progress), HeadingOnWay(intake, progress));
        list.Add(*_wave, place * onWay, overAllBeds, _foamColor * view->color * Color{1, 1, 1, StrengthAt(progress)});
    }
}

void RiverTilesetComponent::Draw(DrawList& list) {
    const float startRotation = Entity().tileObject->StartRotation();
    const Intakes intakes = IntakesFor(directionsString, startRotation);
    const Transform2D place = Transform2D::Of(view->Center(), -startRotation);
    const auto drawStream = [&](Vector2 intake) {
        DrawBed(list, intake, place);
        if (_wave)
            DrawWaves(list, intake, place);
    };
    if (intakes.west)
        drawStream({-0.5f, 0});
    if (intakes.east)
        drawStream({0.5f, 0});
    if (intakes.south)
        drawStream({0, -0.5f});
}

// Draws the river above everything else while the player drags it in the builder.
DrawOrder RiverTilesetComponent::Order() const {
    return view->layer ? view->Order() : OnLiquid;
}

} // namespace warren
