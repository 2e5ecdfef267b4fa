#include "presentation/signs/SeenThrough.h"

#include "engine/SceneObject.h"
#include "presentation/ContainerItemDisplay.h"
#include "presentation/EntityView.h"
#include "presentation/LevelSorting.h"
#include "presentation/LevelView.h"
#include "presentation/SortingLayer.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/entities/LevelEntity.h"
#include "simulation/entities/items/ContainerComponent.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <tuple>

namespace warren {

namespace {

bool IsWall(const LevelEntity& entity) {
    constexpr std::array Walls = {ObstacleType::WallMetal, ObstacleType::WallWood, ObstacleType::WallBrick};
    return std::ranges::find(Walls, entity.GetObstacleType()) != Walls.end();
}

bool IsTall(const LevelEntity& entity, const LevelView::Outfit& outfit) {
    constexpr std::array Tall = {ObstacleType::Tree, ObstacleType::Crate, ObstacleType::PortalWall};
    const bool hasHat = entity.GetSpecialType() == SpecialType::Rabbit && !outfit.rabbit.empty();
    return hasHat || std::ranges::find(Tall, entity.GetObstacleType()) != Tall.end();
}

// The greater part of all else looks over a wall, and what shone through would seem to stand on it.
bool HidesBehindWalls(const LevelEntity& entity) {
    return entity.itemComponent || entity.holeComponent || entity.containerComponent;
}

bool MustBeSeen(const LevelEntity& entity) {
    return entity.itemComponent || entity.switchComponent || entity.holeComponent || entity.portalComponent ||
           entity.attackComponent || entity.GetSpecialType() == SpecialType::Rabbit ||
           (entity.containerComponent && !entity.containerComponent->SeenContents().empty());
}

} // namespace

void SeenThrough::Draw(DrawList& list) {
    constexpr float Softness = 0.5f;
    _covers.clear();
    for (const EntityView* view : _view->Views()) {
        const bool isWall = IsWall(*view->entity);
        if (isWall || IsTall(*view->entity, _view->outfit))
            _covers.push_back({view->Center(), isWall});
    }
    for (EntityView* view : _view->Views()) {
        if (view->layer || !MustBeSeen(*view->entity) || !IsCovered(*view) || IsStoodOn(*view))
            continue;
        const Color color = view->color;
        view->color.a *= Softness;
        if (auto* contents = view->Owner().GetComponent<ContainerItemDisplay>())
            contents->DrawItem(_figure);
        else
            view->Draw(_figure);
        view->color = color;
        list.Add(_figure, OrderIn(SortingLayer::Middle, SortingOrderForY(view->Center().y - 1) + 1));
        _figure.Clear();
    }
}

bool SeenThrough::IsCovered(const EntityView& view) const {
    const Vector2 center = view.Center();
    const bool hidesBehindWalls = HidesBehindWalls(*view.entity);
    return std::ranges::any_of(_covers, [&](const Cover& cover) {
        return (hidesBehindWalls || !cover.isWall) && std::abs(cover.place.x - center.x) < 0.7f &&
               cover.place.y < center.y - 0.3f && cover.place.y > center.y - 1.2f;
    });
}

bool SeenThrough::IsStoodOn(const EntityView& ground) const {
    constexpr float Reach = 0.9f; // tiles; who covers it stands further away
    const DrawOrder order = ground.Order();
    return std::ranges::any_of(_view->Views(), [&](const EntityView* other) {
        const Vector2 way = other->Center() - ground.Center();
        const DrawOrder above = other->Order();
        return std::abs(way.x) < Reach && std::abs(way.y) < Reach &&
               std::tie(above.layer, above.order) > std::tie(order.layer, order.order);
    });
}

} // namespace warren
