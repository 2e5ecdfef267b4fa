/*
 * Shows which ground explosions would hit, chain reactions included. Draw fills _waiting with the
 * explosives that count, then runs two passes over it: first the lit ones with the strike sign,
 * then those near the rabbit or about to be squeezed with the blast sign. A pass moves explosives
 * from _waiting to _exploding as it finds what sets them off, so none is drawn twice. Both passes
 * share _marked, so ground that a lit one hits keeps the strike sign.
 */
#include "presentation/signs/BlastReach.h"

#include "core/Direction.h"
#include "engine/Wrapped.h"
#include "presentation/EntityView.h"
#include "presentation/LevelSorting.h"
#include "presentation/LevelView.h"
#include "presentation/Media.h"
#include "presentation/signs/SignOrder.h"
#include "presentation/signs/Squeeze.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/entities/LevelEntity.h"
#include "simulation/entities/destruction/BurnableComponent.h"
#include "simulation/entities/destruction/DestroyComponent.h"
#include "simulation/entities/destruction/ExplosionComponent.h"
#include "simulation/entities/ground/WallShieldComponent.h"
#include "simulation/entities/machines/TriggerComponent.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>

namespace warren {

namespace {

// IsInEnvironment has to come before environment is read. Since _waiting takes only what passes
// here, later steps may use explosionComponent without a check.
bool ReachesNeighbours(const LevelEntity& entity) {
    const ExplosionComponent* explosion = entity.explosionComponent;
    return explosion && explosion->explodesOnDestroy && !explosion->smallExplosion && entity.IsInEnvironment() &&
           &entity != entity.environment->localPlayer && !DestroyComponentExtensions::IsDestroyed(&entity) &&
           !ShieldComponentExtensions::IsShielded(&entity);
}

bool IsLit(const LevelEntity& explosive) {
    return BurnableComponentExtensions::IsBurning(&explosive) ||
           (explosive.triggerComponent && explosive.triggerComponent->isTriggered);
}

// So near that a step more or less decides.
bool IsNear(const LevelEntity* rabbit, const LevelEntity& explosive) {
    // Two tiles straight ahead (2.0) are near, two along and one across (2.24) are not.
    constexpr float Tiles = 2.1f;
    return rabbit && rabbit->DistanceTo(explosive) < Tiles;
}

bool IsHitBy(const LevelEntity& explosive, const LevelEntity& other) {
    // Direct neighbours at a distance of 1 are hit, diagonal ones at 1.41 are not.
    constexpr float Neighbour = 1.1f;
    return explosive.DistanceTo(other) < Neighbour && explosive.explosionComponent->isHurtByExplosions;
}

} // namespace

void BlastReach::Draw(DrawList& list) {
    _waiting.clear();
    for (const EntityView* view : _view->Views()) {
        if (ReachesNeighbours(*view->entity))
            _waiting.push_back(view->entity);
    }
    if (_waiting.empty())
        return;
    _squeezed.clear();
    for (const EntityView* view : _view->Views()) {
        if (const LevelEntity* victim = Squeeze::VictimOf(*view->entity))
            _squeezed.push_back(victim);
    }
    _marked.clear();
    const LevelEntity* rabbit = _view->Environment().localPlayer;
    DrawBlasts(list, "strike", IsLit);
    DrawBlasts(list, "blast", [this, rabbit](const LevelEntity& explosive) {
        return IsNear(rabbit, explosive) || std::ranges::find(_squeezed, &explosive) != _squeezed.end();
    });
}

// Those that go off by themselves, and then all that they set off. What has a fuse only begins to burn then.
void BlastReach::DrawBlasts(DrawList& list, std::string_view sign, const Test& begins) {
    const Sprite* sprite = _view->GetMedia().Sprites().Find("signs", sign);
    if (!sprite)
        return;
    _exploding.clear();
    TakeExploding(begins);
    // The list grows while it is walked, hence the index: an insertion could invalidate an
    // iterator. With A next to B and B next to C, A takes B, and B's turn takes C. The loop ends
    // because an explosive leaves _waiting when it is taken.
    for (size_t i = 0; i < _exploding.size(); ++i) {
        const LevelEntity& explosive = *_exploding[i];
        DrawBlast(list, *sprite, explosive);
        TakeExploding(
            [&explosive](const LevelEntity& other) { return !other.triggerComponent && IsHitBy(other, explosive); });
    }
}

void BlastReach::TakeExploding(const Test& explodes) {
    // The test is negated so that what stays comes first and what is taken forms the tail, which
    // can be cut off with one erase.
    const auto taken = std::ranges::stable_partition(
        _waiting, [&explodes](const LevelEntity* explosive) { return !explodes(*explosive); });
    _exploding.insert(_exploding.end(), taken.begin(), taken.end());
    _waiting.erase(taken.begin(), taken.end());
}

// What stands there and would go, too.
const EntityView* BlastReach::FindVictim(Vector2 place, const LevelEntity& explosive) const {
    constexpr float Radius = 0.3f;
    for (const LevelEntity* other : _view->Environment().EntitiesWithinRadius(Radius, place)) {
        // The explosive itself is left out, or it might count as its own victim and lift the sign
        // off its tile.
        if (other != &explosive && other->kind.IsObstacle() && other->destroyComponent &&
            other->destroyComponent->ShouldDestroyByKind("explosion"))
            return _view->FindView(*other);
    }
    return nullptr;
}

// On the ground, or on top of what hides it.
void BlastReach::DrawBlast(DrawList& list, const Sprite& sign, const LevelEntity& explosive) {
    constexpr double PulsesPerSecond = 2.5;
    constexpr Vector2 Top{0, 0.16f};
    constexpr std::array Reached = {Direction::None, Direction::North, Direction::East, Direction::South,
                                    Direction::West};
    // One pulse lasts 0.4 seconds, in which the opacity of the sign swings between 0.5 and 1.
    const float pulse = std::sin(Wrapped(_view->Time() * PulsesPerSecond, 1) * 2 * std::numbers::pi_v<float>);
    // There is a view for it, because _waiting was filled from the views.
    const Vector2 center = _view->FindView(explosive)->Center();
    for (const Direction direction : Reached) {
        Vector2 place = center + DirectionExtensions::ToVector2(direction);
        // The set is touched only where there is ground. A place already in it is skipped, so
        // overlapping blasts do not stack their translucent signs.
        if (!_view->Environment().GroundEntityAtPosition(place) ||
            !_marked.insert(LevelEnvironment::CoordinateAt(place)).second)
            continue;
        DrawOrder order = SignOrder;
        if (const EntityView* victim = FindVictim(place, explosive)) {
            order = victim->Order();
            order.order += SortingOrderSeparation / 2; // before all its parts
            place = place + Top;
        }
        list.Add(sign, Transform2D::Of(place), order, {1, 1, 1, 0.75f + 0.25f * pulse});
    }
}

} // namespace warren
