#include "presentation/EntityView.h"

#include "engine/Record.h"
#include "engine/SceneObject.h"
#include "presentation/LevelSorting.h"
#include "presentation/LevelView.h"
#include "simulation/entities/LevelEntity.h"
#include "simulation/entities/animation/EntityAnimationExtensions.h"
#include "simulation/entities/destruction/ProjectileComponent.h"
#include "simulation/entities/ground/FlatnessComponent.h"
#include "simulation/entities/ground/GroundComponent.h"
#include "simulation/entities/ground/SinkableComponent.h"
#include "simulation/entities/ground/WallShieldComponent.h"
#include "simulation/entities/machines/RotationalMovementComponent.h"

#include <cmath>

namespace warren {

namespace {

// An entity that moves further than this in one tick has jumped, so its view doesn't glide there.
constexpr float MostTilesInTick = 0.9f;

// Draws an item as if it lay half a tile further north, so that a crate that is pushed onto the item soon covers it.
constexpr float ItemSortFudge = -0.5f;

// Whether the entity is a shield that is off, and whose "off" animation has ended. Such a shield is drawn below the
// entity that stands in it.
bool IsLoweredShield(const LevelEntity& entity) {
    if (!entity.wallShieldComponent || entity.wallShieldComponent->IsOn())
        return false;
    const auto off = EntityAnimationExtensions::CurrentTrackEntry(entity, AnimationTrack::Secondary);
    return !off || off->IsComplete();
}

float RotationOf(const LevelEntity& entity) {
    return entity.rotationalMovementComponent ? entity.rotationalMovementComponent->Rotation() : 0;
}

} // namespace

const LevelEntity& ViewComponent::Entity() const {
    return *view->entity;
}

const Record<EntityView>& EntityView::Settings() {
    static const Record<EntityView> Fields = {
        Component::Settings(),
        {"sortFudge", &EntityView::sortFudge},
        {"isTerrainDecoration", &EntityView::isTerrainDecoration},
        {"reach", &EntityView::reach},
        {"animateOffscreen", &EntityView::animateOffscreen},
        {"ignorePause", &EntityView::ignorePause},
    };
    return Fields;
}

void EntityView::OnCreate() {
    Owner().ForEachComponent<ViewComponent>(
        [this](ViewComponent& component) {
            component.view = this;
            _components.push_back(&component);
        },
        true);
}

void EntityView::Show(const LevelEntity& shown) {
    entity = &shown;
    tint = color = White;
    layer.reset();
    place.reset();
    lean = 0;
    Begin();
}

void EntityView::Begin() {
    const LevelEntity& shown = *entity;
    _formerCenter = _center = shown.WorldCenter();
    _formerRotation = _rotation = RotationOf(shown);
    for (ViewComponent* component : _components)
        component->OnShow();
}

void EntityView::Hide() {
    for (ViewComponent* component : _components)
        component->OnHide();
    entity = nullptr;
}

void EntityView::Redraw() {
    for (ViewComponent* component : _components)
        component->OnHide();
    Begin();
}

void EntityView::FollowTick() {
    _formerCenter = _center;
    _formerRotation = _rotation;
    _center = entity->WorldCenter();
    _rotation = RotationOf(*entity);
    const Vector2 way = _center - _formerCenter;
    if (std::hypot(way.x, way.y) > MostTilesInTick)
        _formerCenter = _center;
}

Vector2 EntityView::Center() const {
    if (place)
        return *place;
    if (_center == _formerCenter) // skips the interpolation for entities that stand still
        return _center + aside;
    return _formerCenter + (_center - _formerCenter) * level->TickProgress() + aside;
}

float EntityView::Rotation() const {
    return _formerRotation + std::remainder(_rotation - _formerRotation, 360.f) * level->TickProgress();
}

bool EntityView::FliesLow() const {
    return entity->projectileComponent && FlatnessComponentExtensions::IsFlat(entity);
}

SortingLayer EntityView::Layer() const {
    if (layer)
        return *layer;
    if (IsLoweredShield(*entity))
        return SortingLayer::Bottom;
    const bool isGround = GroundComponentExtensions::IsGround(entity);
    // Moves sinking ground to a lower layer. Sinking characters keep their layer, because the land behind them would
    // otherwise cover their heads.
    if (isGround && SinkableComponentExtensions::IsSinking(entity))
        return SortingLayer::Depth;
    // Draws a floating crate like ground, because other entities can stand on it.
    if (isGround && entity->floatableComponent)
        return SortingLayer::Terrain;
    return ToSortingLayer(entity->tileObject->layer);
}

DrawOrder EntityView::Order() const {
    // Draws low shots in front of the land. Only shots that fly south are drawn behind the land, which hides their
    // start.
    if (FliesLow())
        return OrderIn(SortingLayer::Terrain, entity->projectileComponent->direction == Direction::South ? -1 : 1);
    if (isTerrainDecoration && !layer)
        return OrderOf(StaticSortingOrder::TerrainDecoration);
    const float fudge = sortFudge + (entity->itemComponent ? ItemSortFudge : 0);
    return OrderIn(Layer(), SortingOrderForY(Center().y - fudge));
}

void EntityView::OnSortedRenderersDidUpdate(std::span<DrawOrder> parts) const {
    for (ViewComponent* component : _components)
        component->OnSortedRenderersDidUpdate(parts);
}

void EntityView::Animate(float seconds) {
    for (ViewComponent* component : _components)
        component->Animate(seconds);
}

void EntityView::Draw(DrawList& list) {
    for (ViewComponent* component : _components)
        component->Draw(list);
}

} // namespace warren
