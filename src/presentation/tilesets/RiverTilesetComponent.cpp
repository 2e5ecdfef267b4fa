#include "presentation/tilesets/RiverTilesetComponent.h"

#include "engine/Scene.h"
#include "engine/graphics/DrawList.h"
#include "presentation/EntityView.h"
#include "presentation/LevelView.h"
#include "presentation/background/EnvironmentBackground.h"
#include "presentation/tilesets/TileJoints.h"
#include "simulation/entities/LevelEntity.h"
#include "simulation/entities/ground/RiverComponent.h"

#include <algorithm>
#include <cmath>

namespace warren {

namespace {

constexpr double TimeScaledTicksPerSecond = 62.5;
constexpr float StreakLength = 0.18f; // of the way through the tile
constexpr float StreakWidth = 0.045f;

// Which lines of foam drift along, from the left to the right bank: how far aside, and how far ahead.
constexpr Vector2 Streaks[] = {{-0.36f, 0.1f}, {-0.22f, 0.6f}, {-0.05f, 0.3f},
                               {0.12f, 0.85f}, {0.24f, 0.45f}, {0.37f, 0.f}};

// From an intake to the north side. Whoever drifts aside keeps his distance from the bank.
Vector2 PointOnWay(Vector2 intake, float aside, float progress) {
    const float rest = 1 - progress;
    const Vector2 start = intake.x == 0 ? Vector2{aside, intake.y} : Vector2{intake.x, intake.x < 0 ? -aside : aside};
    const Vector2 bend = intake.x == 0 ? Vector2{aside, 0} : Vector2{aside, start.y};
    return start * (rest * rest) + bend * (2 * rest * progress) + Vector2{aside, 0.5f} * (progress * progress);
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
    intakes.southY = hasSide ? -0.3f : -0.5f;
    return intakes;
}

TileJoints RiverTilesetComponent::FindJoints(const IEntityTracker*) const {
    return {};
}

std::string RiverTilesetComponent::FindDirectionsString(const IEntityTracker* tracker, const TileJoints&) const {
    return TileJointRules::IntakeDirectionsString(*Entity().tileObject, tracker);
}

void RiverTilesetComponent::ShowTileset(Theme theme) {
    _foamColor = EnvironmentBackground::FoamColor(theme);
}

void RiverTilesetComponent::OnShow() {
    TilesetComponent::OnShow();
    _river = Entity().Owner().GetComponent<RiverComponent>();
}

void RiverTilesetComponent::Draw(DrawList& list) {
    const float startRotation = Entity().tileObject->StartRotation();
    const Intakes intakes = IntakesFor(directionsString, startRotation);
    const Transform2D place = Transform2D::Of(view->Center(), -startRotation);
    const int duration = _river ? _river->moveDurationInTimeScaledTicks : 0;
    const double tiles = duration ? view->level->Time() * TimeScaledTicksPerSecond / duration : 0;

    const auto drawStream = [&](Vector2 intake) {
        for (const Vector2& streak : Streaks) {
            const auto progress = static_cast<float>(std::fmod(tiles + streak.y, 1));
            // At a spring the water rises; from another river it just goes on.
            const float alpha = directionsString == "c" ? 0.55f * std::min(1.f, 3 * progress) : 0.55f;
            const Color color{_foamColor.r, _foamColor.g, _foamColor.b, alpha * view->color.a};
            const float end = std::min(1.f, progress + StreakLength);
            list.AddLine(place(PointOnWay(intake, streak.x, progress)), place(PointOnWay(intake, streak.x, end)),
                         StreakWidth, view->Order(), color);
        }
    };
    if (intakes.west)
        drawStream({-0.5f, 0});
    if (intakes.east)
        drawStream({0.5f, 0});
    if (intakes.south)
        drawStream({0, intakes.southY});
}

} // namespace warren
