/*
 * Links a collider to the overlap world for the time that its entity is in the level. OnCreate()
 * and OnFirstUnpooled() work out what stays the same for all lives, and AddTo() hands it over with
 * the current shape, position and enabled state. From then on the world has its own copy of the
 * position, so moves must be passed on with UpdatePosition().
 */
#include "simulation/entities/ColliderComponent.h"

#include "engine/Record.h"
#include "simulation/entities/LevelEntity.h"
#include "simulation/entities/collision/ColliderKind.h"
#include "simulation/entities/collision/IContactListener.h"

namespace warren {

const Record<ColliderComponent>& ColliderComponent::Settings() {
    static const Record<ColliderComponent> Fields = {
        Component::Settings(),
        {"center", &ColliderComponent::center},
        {"size", &ColliderComponent::size},
        {"radius", &ColliderComponent::radius},
    };
    return Fields;
}

void ColliderComponent::OnCreate() {
    // A collider on a child object has another owner than its entity, which makes it a sensor.
    _isSensor = &Owner() != &entity->Owner();
    for (const auto& component : Owner().Components()) {
        if (auto* listener = ComponentCast<IContactListener>(*component))
            contactListeners.push_back({listener, ComponentCast<EntityComponent>(*component)});
    }
}

void ColliderComponent::OnFirstUnpooled() {
    _kinds = KindsOf(*this);
}

void ColliderComponent::OnEnable() {
    // Without a world there is nothing to switch, because AddTo() passes the enabled state itself.
    if (_world)
        _world->SetEnabled(_id, true);
}

void ColliderComponent::OnDisable() {
    if (_world)
        _world->SetEnabled(_id, false);
}

Shape ColliderComponent::GetShape() const {
    return size == Vector2() ? Shape::Circle(center, radius) : Shape::Box(center, size);
}

void ColliderComponent::AddTo(OverlapWorld& world, uint32_t rank) {
    _world = &world;
    _id = world.Add({
        .shape = GetShape(),
        .position = Position(),
        .rank = rank,
        .layer = IsSensor() ? ColliderLayer::Sensor : ColliderLayer::Body,
        .kinds = _kinds,
        .isEnabled = IsActiveAndEnabled(),
        .owner = this,
    });
}

void ColliderComponent::RemoveFromWorld() {
    // The pointer is cleared in the same step, so a second call does nothing.
    if (_world)
        std::exchange(_world, nullptr)->Remove(_id);
}

void ColliderComponent::UpdatePosition() {
    if (_world)
        _world->SetPosition(_id, Position());
}

Vector2 ColliderComponent::Position() const {
    const Vector3 position = Owner().Position();
    return {position.x, position.y};
}

} // namespace warren
