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

struct TileSide {
    Vector2 tile;
    Vector2 out;
};

// Over which one leaves the tiles whose middles are that near.
std::vector<TileSide> SidesWithin(float reach) {
    std::vector<TileSide> sides;
    const auto farthest = static_cast<int>(reach);
    for (int x = -farthest; x <= farthest; ++x) {
        for (int y = -farthest; y <= farthest; ++y) {
            const Vector2 tile = {static_cast<float>(x), static_cast<float>(y)};
            for (const Direction direction : DirectionHelper::Enumerator()) {
                const Vector2 out = DirectionExtensions::ToVector2(direction);
                if (std::hypot(tile.x, tile.y) <= reach && std::hypot(tile.x + out.x, tile.y + out.y) > reach)
                    sides.push_back({tile, out});
            }
        }
    }
    return sides;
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
            DrawEdgeOfSight(list, guard, *rabbit);
    }
}

// Along the tiles, since that is how one steps.
void GuardReach::DrawEdgeOfSight(DrawList& list, const LevelEntity& guard, const LevelEntity& rabbit) const {
    constexpr float SeenFrom = 2; // tiles before the edge
    constexpr float FadeLength = 0.5f;
    constexpr float AlphaOffLand = 0.35f; // nobody steps over it there
    const Sprite* dot = _view->GetMedia().Sprites().Find("signs", "edge");
    const float reach = guard.followComponent->followSensor->mainCollider->radius + rabbit.mainCollider->radius;
    const EntityView& view = *_view->FindView(guard);
    const float toEdge = VectorExtensions::DistanceTo(view.Center(), _view->FindView(rabbit)->Center()) - reach;
    if (!dot || toEdge <= 0 || toEdge >= SeenFrom) // none once he is noticed
        return;
    const float strength = std::min({toEdge / 0.2f, (SeenFrom - toEdge) / FadeLength, 1.f});
    const auto isGround = [&](Vector2 tile) {
        return _view->Environment().GroundEntityAtPosition(guard.WorldCenter() + tile) != nullptr;
    };
    for (const TileSide& side : SidesWithin(reach)) {
        const bool isOnLand = isGround(side.tile) || isGround(side.tile + side.out);
        const Vector2 middle = view.Center() + side.tile + side.out * 0.5f;
        for (const float along : {-0.375f, -0.125f, 0.125f, 0.375f})
            list.Add(*dot, Transform2D::Of(middle + Vector2{side.out.y, side.out.x} * along), SignOrder,
                     {1, 1, 1, isOnLand ? strength : strength * AlphaOffLand});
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
