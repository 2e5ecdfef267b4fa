/*
 * Works out once per tick which tiles each guard overlooks and draws them in each frame.
 * FixedUpdate refills _guards from the views and stores finished signs, so Draw only has to add
 * them with the current strength. A guard gets an entry even while the rabbit is far away, because
 * the glow before a strike doesn't depend on the rabbit. IsShownTo and DrawSight share SightOf and
 * SeenFrom, so the eyes are still invisible at the distance at which they are first computed.
 */
#include "presentation/signs/GuardReach.h"

#include "core/VectorExtensions.h"
#include "engine/Wrapped.h"
#include "presentation/EntityView.h"
#include "presentation/LevelSorting.h"
#include "presentation/LevelView.h"
#include "presentation/Media.h"
#include "presentation/signs/SignOrder.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/entities/ColliderComponent.h"
#include "simulation/entities/LevelEntity.h"
#include "simulation/entities/animation/SkeletonAnimationComponent.h"
#include "simulation/entities/destruction/CharmableComponent.h"
#include "simulation/entities/destruction/DestroyComponent.h"
#include "simulation/entities/destruction/FreezableComponent.h"
#include "simulation/entities/enemies/AttackComponent.h"
#include "simulation/entities/enemies/AttackSensor.h"
#include "simulation/entities/enemies/FollowComponent.h"
#include "simulation/entities/enemies/FollowSensor.h"
#include "simulation/entities/ground/GroundComponent.h"
#include "simulation/entities/movement/MovementComponent.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <numbers>
#include <optional>
#include <vector>

namespace warren {

namespace {

// Holes, plates and spikes keep their looks: the eyes lie on the land under them, or on the ice, which bears none.
constexpr DrawOrder OnLand = OrderIn(SortingLayer::Terrain, std::numeric_limits<int32_t>::max());
// The lowest order of the middle layer, so the eyes lie above the ice but below whatever stands on
// it.
constexpr DrawOrder OnIce = SignOrder;

// He has begun to attack, and the blow is still to come.
bool IsAboutToStrike(const LevelEntity& guard) {
    // Of an attack that lasts one second, the first 0.58 seconds count as the time before the
    // blow.
    constexpr float Struck = 0.58f; // of the animation
    const auto& tracks = guard.skeletonAnimationComponent->State().Tracks();
    const TrackEntry* attack = guard.isMoving || tracks.empty() ? nullptr : tracks.front().get();
    return attack && attack->Name() == "attack" && attack->Time() < Struck * attack->Duration();
}

// Callers must check this before they use SightOf, which reads followComponent without a test for
// null.
bool StandsGuard(const LevelEntity& entity) {
    return entity.followComponent && entity.IsInEnvironment() && !DestroyComponentExtensions::IsDestroyed(&entity) &&
           !FreezableComponentExtensions::IsAnimationFrozen(&entity);
}

constexpr float SeenFrom = 2; // tiles before the edge

// The distance between the centers at which the circles of sensor and rabbit just touch. A sensor
// of radius 3 and a rabbit of radius 0.4 give 3.4 tiles.
float SightOf(const LevelEntity& guard, const LevelEntity& rabbit) {
    return guard.followComponent->followSensor->mainCollider->radius + rabbit.mainCollider->radius;
}

// Compares squares to spare the root. The edge counts as inside: a way of (3, 4) is within a reach
// of 5, since 9 + 16 <= 25.
bool IsWithin(Vector2 way, float reach) {
    return way.x * way.x + way.y * way.y <= reach * reach;
}

struct SeenTile {
    Vector2 middle;
    bool isIce;
};

std::vector<Vector2> PlacesOfItems(const LevelView& level) {
    std::vector<Vector2> places;
    for (const EntityView* view : level.Views()) {
        if (view->entity->kind.IsItem())
            places.push_back(view->entity->WorldCenter());
    }
    return places;
}

// Neither water nor walls are in his way.
std::vector<SeenTile> LandInSight(const LevelEnvironment& environment, Vector2 eye, float reach) {
    std::vector<SeenTile> land;
    const Coordinate first = LevelEnvironment::CoordinateAt(eye - Vector2{reach, reach});
    const Coordinate last = LevelEnvironment::CoordinateAt(eye + Vector2{reach, reach});
    for (int x = first.x; x <= last.x; ++x) {
        for (int y = first.y; y <= last.y; ++y) {
            const Vector2 tile = LevelEnvironment::CenterForCoordinate({x, y});
            const LevelEntity* ground =
                IsWithin(tile - eye, reach) ? environment.GroundEntityAtPosition(tile) : nullptr;
            if (ground)
                land.push_back({tile, ground->groundComponent->isSlippery});
        }
    }
    return land;
}

} // namespace

bool GuardReach::IsShownTo(const LevelEntity& rabbit, const LevelEntity& guard) {
    return StandsGuard(guard) && guard.charmableComponent->IsEnemy(&rabbit) &&
           IsWithin(rabbit.WorldCenter() - guard.WorldCenter(), SightOf(guard, rabbit) + SeenFrom);
}

// What he overlooks only changes with the ticks.
void GuardReach::FixedUpdate() {
    const LevelEntity* rabbit = _view->Environment().localPlayer;
    // Filled at most once per tick, by the first guard near the rabbit, and then shared by the
    // others.
    std::optional<std::vector<Vector2>> items; // only looked for when somebody is on guard
    _guards.clear();
    for (const EntityView* view : _view->Views()) {
        if (!StandsGuard(*view->entity))
            continue;
        // The reference is only good until the next emplace_back, which may move the elements, so
        // it is not kept beyond this pass.
        Guard& guard = _guards.emplace_back(Guard{view, view->entity, {}});
        if (!rabbit || !IsShownTo(*rabbit, *view->entity))
            continue;
        if (!items)
            items = PlacesOfItems(*_view);
        guard.sight = SightOfGuard(*view->entity, *rabbit, *items);
    }
}

void GuardReach::Draw(DrawList& list) {
    const LevelEntity* rabbit = _view->Environment().localPlayer;
    for (const Guard& each : _guards) {
        // Compares the pointers without following the stored one, since that entity may be gone by
        // the time of this frame. This has to stay ahead of each use of each.entity.
        if (each.view->entity != each.entity)
            continue;
        if (rabbit && !each.sight.empty())
            DrawSight(list, each, *rabbit);
        // Asked again here, because the guard may have been frozen or destroyed since the signs
        // were gathered.
        if (StandsGuard(*each.entity) && IsAboutToStrike(*each.entity))
            DrawStrike(list, *each.entity);
    }
}

// The land that he overlooks from where he is now, with a line along the tiles where one may step out of it.
std::vector<GuardReach::Sign> GuardReach::SightOfGuard(const LevelEntity& guard, const LevelEntity& rabbit,
                                                       std::span<const Vector2> items) const {
    constexpr Vector2 BeforeItem{0, -0.36f};
    constexpr float SizeBeforeItem = 0.8f;
    SpriteCache& sprites = _view->GetMedia().Sprites();
    const Sprite* look = sprites.Find("signs", guard.followComponent->isFollowing ? "charge" : "sight");
    const Sprite* dashes = sprites.Find("signs", "edge");
    // Without one of the sprites there are no signs at all, and Draw treats the guard as if the
    // rabbit were far away.
    if (!look || !dashes)
        return {};
    const float reach = SightOf(guard, rabbit);
    const Vector2 eye = guard.WorldCenter();
    // Narrows the items down once per guard, before the loop over the tiles. An item can cover a
    // tile from up to half a tile away, so those slightly beyond the reach have to be kept too.
    std::vector<Vector2> guarded;
    std::ranges::copy_if(items, std::back_inserter(guarded),
                         [&](Vector2 item) { return IsWithin(item - eye, reach + 1); });
    std::vector<Sign> signs;
    for (const auto& [tile, isIce] : LandInSight(_view->Environment(), eye, reach)) {
        const bool isCovered = std::ranges::any_of(
            guarded, [tile](Vector2 item) { return VectorExtensions::DistanceTo(item, tile) < 0.5f; });
        // The eye on a tile with an item is smaller, moved down by 0.36 and sorted by that lower
        // place among the standing things. Flat on the ground it would be hidden by the item.
        if (isCovered) // he who wants it sees what it costs
            signs.push_back({look, Transform2D::Of(tile + BeforeItem, 0, {SizeBeforeItem, SizeBeforeItem}),
                             OrderIn(SortingLayer::Middle, SortingOrderForY(tile.y + BeforeItem.y))});
        else
            signs.push_back({look, Transform2D::Of(tile), isIce ? OnIce : OnLand});
        for (const Direction direction : DirectionHelper::Enumerator()) {
            const Vector2 out = DirectionExtensions::ToVector2(direction);
            // Only a neighbor that is out of reach and has ground gets a dash. Towards water there
            // is none, as nobody can step out there.
            if (!IsWithin(tile + out - eye, reach) && _view->Environment().GroundEntityAtPosition(tile + out))
                signs.push_back({dashes, Transform2D{{out.y, -out.x}, out, tile + out * 0.5f}, SignOrder});
        }
    }
    return signs;
}

void GuardReach::DrawSight(DrawList& list, const Guard& guard, const LevelEntity& rabbit) const {
    constexpr float FadeLength = 0.5f;
    // Measured between the views, not the entities, so that the strength follows what is seen on
    // the screen. It is negative once the rabbit is in reach.
    const float toEdge = VectorExtensions::DistanceTo(guard.view->Center(), _view->FindView(rabbit)->Center()) -
                         SightOf(*guard.entity, rabbit);
    // Two tiles before the edge the strength is 0, at 1.75 tiles it is (2 - 1.75) / 0.5 = 0.5, and
    // from 1.5 tiles inwards it is 1.
    const float strength = std::clamp((SeenFrom - toEdge) / FadeLength, 0.f, 1.f);
    for (const Sign& sign : guard.sight)
        list.Add(*sign.sprite, sign.place, sign.order, {1, 1, 1, strength});
}

void GuardReach::DrawStrike(DrawList& list, const LevelEntity& guard) const {
    constexpr double PulsesPerSecond = 2.5;
    const Sprite* strike = _view->GetMedia().Sprites().Find("signs", "strike");
    if (!strike)
        return;
    // One pulse takes 0.4 seconds, and the sine moves the opacity below between 0.5 and 1.
    const float pulse = std::sin(Wrapped(_view->Time() * PulsesPerSecond, 1) * 2 * std::numbers::pi_v<float>);
    const Vector2 ahead = DirectionExtensions::ToVector2(guard.movementComponent->FacingDirection());
    // The radius is cut to whole tiles, but at least the tile ahead glows: 2.7 gives 2 tiles, and
    // 0.4 gives 1.
    const int tiles = std::max(static_cast<int>(guard.attackComponent->attackSensor->mainCollider->radius), 1);
    for (int i = 1; i <= tiles; ++i) {
        const Vector2 place = guard.WorldCenter() + ahead * static_cast<float>(i);
        // Ends at the first gap in the ground, so land beyond it doesn't glow even if the radius
        // extends that far.
        if (!_view->Environment().GroundEntityAtPosition(place))
            return;
        list.Add(*strike, Transform2D::Of(place), SignOrder, {1, 1, 1, 0.75f + 0.25f * pulse});
    }
}

} // namespace warren
