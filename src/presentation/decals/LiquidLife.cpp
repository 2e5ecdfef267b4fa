/*
 * Fills the liquid with short-lived animals that are replaced as their animations end. Six timers
 * each try to add one every few seconds, at a free coordinate offered by the camera, as long as
 * the caller's limit isn't reached. Watch must come before the first Advance that follows
 * InitializeOffGroundDecals, because adding an animal uses the level view and the camera. Until
 * then the timers are infinite and Advance does nothing.
 */
#include "presentation/decals/LiquidLife.h"

#include "core/ListExtensions.h"
#include "core/SharedRandom.h"
#include "presentation/LevelView.h"
#include "presentation/Media.h"
#include "presentation/SortingLayer.h"
#include "presentation/camera/ZBCamera.h"
#include "presentation/decals/DecalPictures.h"
#include "presentation/sound/AudioSystem.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/entities/machines/PositionalMovementComponent.h"

#include <algorithm>
#include <cmath>

namespace warren {

namespace {

constexpr Vector2 BubbleDrift = {-0.05f, -0.2f}; // tiles per second
constexpr DrawOrder UnderWater = OrderIn(SortingLayer::Sand, 1);

} // namespace

// Keeps plain pointers, so the level view, the camera and the audio system must outlive this
// object or be replaced by another call.
void LiquidLife::Watch(const LevelView& levelView, const ZBCamera& camera, AudioSystem* audioSystem) {
    _levelView = &levelView;
    _camera = &camera;
    _audioSystem = audioSystem;
}

void LiquidLife::InitializeOffGroundDecals() {
    Clear();
    // A delay of 0 makes every timer fire in the next Advance. The random progress starts the
    // first animals at different points of their animation, so that they don't all appear and
    // vanish together.
    for (Chain& chain : _chains)
        chain = {.secondsToNext = 0, .startProgress = SharedRandom::Between(0, 1)};
}

// Whether a fish can swim here. No other fish may be near, and the counters at the top of the screen mustn't cover it.
bool LiquidLife::HasRoomAt(Coordinate coordinate) const {
    // Half the width and height that one animal needs. Two animals are too close if they are less
    // than 2.4 tiles apart horizontally and also less than 0.7 vertically.
    constexpr Vector2 Reach = {1.2f, 0.35f};
    constexpr float Counters = 1.5f; // height of the counters at the top of the screen, in tiles
    const Vector2 center = LevelEnvironment::CenterForCoordinate(coordinate);
    const View view = _camera->GetView();
    // For a view centred at y = 0 with a half height of 5, the centre must be below 5 - 1.5 - 0.35
    // = 3.15.
    return center.y + Reach.y < view.center.y + view.halfHeight - Counters &&
           std::ranges::none_of(
               _creatures,
               [center](const auto& creature) {
                   const Vector2 apart = creature->decal.position - center;
                   return std::abs(apart.x) < 2 * Reach.x && std::abs(apart.y) < 2 * Reach.y;
               });
}

void LiquidLife::ShowAnother(float startProgress) {
    std::vector<Coordinate> free = _camera->GetOffGroundCoordinates();
    std::erase_if(free, [this](Coordinate coordinate) { return !HasRoomAt(coordinate); });
    const Theme theme = _levelView->Environment().GetTheme();
    const bool isBubble = theme == Theme::Hell;
    const RigData* rig = _levelView->GetMedia().GetRig(isBubble ? "bubble" : "fish");
    // Gives up quietly if there is no room or no rig. The timer in Advance starts again all the
    // same, so the next attempt comes later.
    if (free.empty() || !rig)
        return;
    AnimatedDecal& decal = _creatures.emplace_back(new Creature{.decal = {}, .isBubble = isBubble})->decal;
    decal.position = LevelEnvironment::CenterForCoordinate(ListExtensions::RandomObject(free));
    decal.order = UnderWater;
    decal.PlayAnimationSequence(*rig, DecalPictures::LiquidSkin(theme), startProgress);
    decal.drift = isBubble ? BubbleDrift : Vector2();
    decal.isMirrored = SharedRandom::Generator().Next(2) == 0;
}

bool LiquidLife::IsTouched(Vector2 position) {
    constexpr float Size = 0.2f;
    _levelView->Environment().FindEntitiesWithinRadius(Size, position, _touching);
    // Only entities that can move count, so a bubble next to something fixed doesn't pop.
    return std::ranges::any_of(_touching, [](const LevelEntity* entity) {
        return entity->movementComponent || PositionalMovementComponentExtensions::HasPositionalMovement(entity);
    });
}

// A bubble pops when something moves through it, or when its animation ends.
void LiquidLife::AdvanceBubble(AnimatedDecal& bubble, float seconds) {
    // A bubble that is already dying leaves here, so the sound below plays only in the frame in
    // which dying begins, whether by touch or by the end of its animation.
    if (bubble.IsDying() || bubble.HasEnded()) {
        bubble.Advance(seconds);
        return;
    }
    if (IsTouched(bubble.position))
        bubble.PlayDeathAnimation();
    else
        bubble.Advance(seconds);
    if (bubble.IsDying() && _audioSystem)
        _audioSystem->PlayOneOffClip("bubble_pop", bubble.position, true, 0.5f);
}

void LiquidLife::Advance(float seconds, size_t most) {
    for (const auto& creature : _creatures) {
        if (creature->isBubble)
            AdvanceBubble(creature->decal, seconds);
        else
            creature->decal.Advance(seconds);
    }
    // Runs before the timers, so that an animal that has just ended no longer counts towards the
    // limit or takes up room.
    std::erase_if(_creatures, [](const auto& creature) { return creature->decal.HasEnded(); });
    for (Chain& chain : _chains) {
        chain.secondsToNext -= seconds;
        if (chain.secondsToNext > 0)
            continue;
        // The limit only stops new animals. If it drops below the current count, those present
        // stay until their animations end.
        if (_creatures.size() < most)
            ShowAnother(chain.startProgress);
        chain = {.secondsToNext = SharedRandom::Between(1, 3), .startProgress = 0};
    }
}

void LiquidLife::Draw(DrawList& list) const {
    for (const auto& creature : _creatures) {
        // Animals out of sight are only left undrawn; Advance still moves and ages them.
        if (_levelView->IsSeen(creature->decal.position, 2))
            creature->decal.Draw(list);
    }
}

} // namespace warren
