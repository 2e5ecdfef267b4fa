#include "presentation/signs/GuardReach.h"

#include "core/VectorExtensions.h"
#include "engine/Wrapped.h"
#include "presentation/EntityView.h"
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
#include "simulation/entities/movement/MovementComponent.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <vector>

namespace warren {

namespace {

// He has begun to attack, and the blow is still to come.
bool IsAboutToStrike(const LevelEntity& guard) {
    constexpr float Struck = 0.58f; // of the animation
    const auto& tracks = guard.skeletonAnimationComponent->State().Tracks();
    const TrackEntry* attack = guard.isMoving || tracks.empty() ? nullptr : tracks.front().get();
    return attack && attack->Name() == "attack" && attack->Time() < Struck * attack->Duration();
}

bool IsAwake(const LevelEntity& guard) {
    return !DestroyComponentExtensions::IsDestroyed(&guard) && !FreezableComponentExtensions::IsAnimationFrozen(&guard);
}

bool IsWithin(Vector2 tile, float reach) {
    return tile.x * tile.x + tile.y * tile.y <= reach * reach;
}

// Whose middles are that near.
std::vector<Vector2> TilesWithin(float reach) {
    std::vector<Vector2> tiles;
    const auto farthest = static_cast<int>(reach);
    for (int x = -farthest; x <= farthest; ++x) {
        for (int y = -farthest; y <= farthest; ++y) {
            const Vector2 tile = {static_cast<float>(x), static_cast<float>(y)};
            if (IsWithin(tile, reach))
                tiles.push_back(tile);
        }
    }
    return tiles;
}

} // namespace

void GuardReach::Draw(DrawList& list) {
    const LevelEntity* rabbit = _view->Environment().localPlayer;
    for (const EntityView* view : _view->Views()) {
        const LevelEntity& guard = *view->entity;
        if (!guard.followComponent || !guard.IsInEnvironment() || !IsAwake(guard))
            continue;
        if (IsAboutToStrike(guard))
            DrawStrike(list, guard);
        else if (rabbit && guard.charmableComponent->IsEnemy(rabbit))
            DrawSight(list, guard, *rabbit);
    }
}

// The land that he overlooks, with a line along the tiles, since that is how one steps.
void GuardReach::DrawSight(DrawList& list, const LevelEntity& guard, const LevelEntity& rabbit) const {
    constexpr float SeenFrom = 2; // tiles before the edge
    constexpr float FadeLength = 0.5f;
    constexpr float GlowAtGuard = 0.7f;
    constexpr float GlowAtEdge = 0.45f;
    SpriteCache& sprites = _view->GetMedia().Sprites();
    const Sprite* glow = sprites.Find("signs", "sight");
    const Sprite* dots = sprites.Find("signs", "edge");
    const float reach = guard.followComponent->followSensor->mainCollider->radius + rabbit.mainCollider->radius;
    const EntityView& view = *_view->FindView(guard);
    const float toEdge = VectorExtensions::DistanceTo(view.Center(), _view->FindView(rabbit)->Center()) - reach;
    const bool hasJustCome = !rabbit.movementComponent->lastMoveOperation;     // and may be within already
    if (!glow || !dots || (toEdge <= 0 && !hasJustCome) || toEdge >= SeenFrom) // none once he is noticed
        return;
    const float strength = hasJustCome ? 1 : std::min({toEdge / 0.2f, (SeenFrom - toEdge) / FadeLength, 1.f});
    for (const Vector2 tile : TilesWithin(reach)) {
        if (!_view->Environment().GroundEntityAtPosition(guard.WorldCenter() + tile))
            continue;
        const Vector2 center = view.Center() + tile;
        const float distance = std::hypot(tile.x, tile.y) / reach;
        list.Add(*glow, Transform2D::Of(center), SignOrder,
                 {1, 1, 1, strength * std::lerp(GlowAtGuard, GlowAtEdge, distance)});
        for (const Direction direction : DirectionHelper::Enumerator()) {
            const Vector2 out = DirectionExtensions::ToVector2(direction);
            if (!IsWithin(tile + out, reach))
                list.Add(*dots, Transform2D{{out.y, -out.x}, out, center + out * 0.5f}, SignOrder, {1, 1, 1, strength});
        }
    }
}

void GuardReach::DrawStrike(DrawList& list, const LevelEntity& guard) const {
    constexpr double PulsesPerSecond = 2.5;
    const Sprite* strike = _view->GetMedia().Sprites().Find("signs", "strike");
    if (!strike)
        return;
    const float pulse = std::sin(Wrapped(_view->Time() * PulsesPerSecond, 1) * 2 * std::numbers::pi_v<float>);
    const Vector2 ahead = DirectionExtensions::ToVector2(guard.movementComponent->FacingDirection());
    const int tiles = std::max(static_cast<int>(guard.attackComponent->attackSensor->mainCollider->radius), 1);
    for (int i = 1; i <= tiles; ++i) {
        const Vector2 place = guard.WorldCenter() + ahead * static_cast<float>(i);
        if (!_view->Environment().GroundEntityAtPosition(place))
            return;
        list.Add(*strike, Transform2D::Of(place), SignOrder, {1, 1, 1, 0.75f + 0.25f * pulse});
    }
}

} // namespace warren
