/*
 * Runs two particle systems for one entity: notes for musical ground, and foam on the side that a
 * moving entity leaves behind. OnShow() resets both and decides whether the entity needs any work
 * at all. Animate() then compares the centre with that of the previous frame, and FollowWay()
 * turns the difference into a side and an emission rate. Draw() puts the foam on the water and the
 * notes on top.
 */
#include "presentation/GroundParticlesComponent.h"

#include "core/FloatExtensions.h"
#include "core/SharedRandom.h"
#include "engine/Record.h"
#include "engine/SceneObject.h"
#include "presentation/EntityView.h"
#include "presentation/LevelSorting.h"
#include "presentation/LevelView.h"
#include "presentation/Media.h"
#include "presentation/SortingLayer.h"
#include "presentation/background/EnvironmentBackground.h"
#include "presentation/tilesets/TilesetComponent.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/entities/LevelEntity.h"
#include "simulation/entities/ground/GroundComponent.h"
#include "simulation/entities/machines/PositionalMovementComponent.h"

#include <cmath>
#include <string_view>

namespace warren {

namespace {

constexpr float WakeFromCenter = 0.5f;
constexpr float FoamPerTile = 26; // particles for each tile that the ground moves
constexpr float Waterline = 0.2f; // tiles below the surface of the land

} // namespace

const Record<GroundParticlesComponent>& GroundParticlesComponent::Settings() {
    static const Record<GroundParticlesComponent> Fields = {
        Component::Settings(),
        {"movingFoamWidth", &GroundParticlesComponent::movingFoamWidth},
    };
    return Fields;
}

void GroundParticlesComponent::OnCreate() {
    _tileset = GetComponent<TilesetComponent>();
}

void GroundParticlesComponent::OnShow() {
    _notes.Clear();
    _foam.Clear();
    _wake = Direction::None;
    // Starts from the present centre, so that the first frame doesn't take an old position for
    // movement.
    _formerCenter = view->Center();
    const bool isMusical = GroundComponentExtensions::IsMusicTile(&Entity());
    // Animate() and Draw() return at once for such ground, so this must be decided anew whenever
    // the view is shown.
    _isSilentAndStill = !isMusical && !Entity().floatableComponent &&
                        !PositionalMovementComponentExtensions::HasPositionalMovement(&Entity());
    const ParticleTemplate* notes = view->level->GetMedia().Particles().Find("MusicParticles");
    if (isMusical && notes)
        _notes.Play(*notes, SharedRandom::Generator());
}

void GroundParticlesComponent::Animate(float seconds) {
    if (_isSilentAndStill)
        return;
    const Vector2 center = view->Center();
    const bool isAshore = !GroundComponentExtensions::IsGround(&Entity());
    // FollowWay() divides by the seconds, so a frame in which no time passes is left out. An
    // entity that doesn't count as ground passes a way of zero, which ends its foam even while it
    // moves.
    if (seconds > 0)
        FollowWay(isAshore ? Vector2() : center - _formerCenter, seconds);
    _formerCenter = center;
    _notes.position = center;
    _notes.SetColor(view->color);
    _notes.Advance(seconds);
    // An entity centred at (3, 2) that moves east has its wake in the west, so its foam is centred
    // at (2.5, 1.8).
    _foam.position = center - Vector2{0, Waterline} + DirectionExtensions::ToVector2(_wake) * WakeFromCenter;
    _foam.SetColor(view->color * EnvironmentBackground::FoamColor(view->level->Environment().GetTheme()));
    _foam.Advance(seconds);
}

// The wake is opposite to the movement. Horizontal movement is tested first and wins over
// vertical, and anything up to `Still` counts as standing.
void GroundParticlesComponent::FollowWay(Vector2 way, float seconds) {
    constexpr float Still = 0.0005f;
    Direction wake = Direction::None;
    if (std::abs(way.x) > Still)
        wake = way.x > 0 ? Direction::West : Direction::East;
    else if (std::abs(way.y) > Still)
        wake = way.y > 0 ? Direction::South : Direction::North;
    if (!IsOpenTo(wake))
        wake = Direction::None; // no foam, because the ground behind this one moves along
    // Only a change of side begins a new wake. Otherwise the foam would be started again in every
    // frame.
    if (wake != _wake)
        BeginWake(wake);
    // Makes the rate grow with the speed, so that the foam is equally dense at any speed. Moving
    // 0.05 tiles in 0.02 seconds gives 26 * 0.05 / 0.02 = 65 particles per second.
    _foam.SetEmissionRateOverTime(FloatExtensions::RoundToInt(FoamPerTile * std::hypot(way.x, way.y) / seconds));
}

void GroundParticlesComponent::BeginWake(Direction wake) {
    _wake = wake;
    const ParticleTemplate* foam = view->level->GetMedia().Particles().Find("MovingFoamParticle");
    // A missing template is treated like standing still. The side has been stored already, so this
    // isn't repeated until it changes.
    if (wake == Direction::None || !foam) {
        _foam.Stop();
        return;
    }
    const bool isUpright = wake == Direction::East || wake == Direction::West;
    _foam.Play(*foam, SharedRandom::Generator());
    constexpr float Foreshortening = 0.7f; // vertical sides of land look shorter
    const float length = 2 * movingFoamWidth;
    // With the default width of 0.4, the strip measures 0.1 by 0.56 tiles behind eastward or
    // westward movement, and 0.8 by 0.1 otherwise.
    _foam.SetShapeSize(isUpright ? Vector2{0.1f, length * Foreshortening} : Vector2{length, 0.1f});
}

bool GroundParticlesComponent::IsOpenTo(Direction side) const {
    if (side == Direction::None)
        return false;
    const std::string_view openSides = _tileset ? _tileset->directionsString : std::string_view();
    // If no sides are listed, the ground isn't tiled yet, and counts as open on all sides.
    return openSides.empty() || openSides.find(DirectionExtensions::ToChar(side)) != std::string_view::npos;
}

void GroundParticlesComponent::Draw(DrawList& list) {
    if (_isSilentAndStill)
        return;
    _foam.Draw(list, OrderIn(SortingLayer::WaterSurface, 0));
    _notes.Draw(list, OrderIn(SortingLayer::Top, SortingOrderForY(view->Center().y)));
}

} // namespace warren
