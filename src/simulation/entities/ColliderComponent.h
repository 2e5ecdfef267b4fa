#pragma once

#include "engine/OverlapWorld.h"
#include "simulation/entities/EntityComponent.h"

#include <vector>

namespace warren {

class IContactListener;

// A circle or a box that can touch other colliders while its entity is in the level. The colliders on an entity's own
// object form its body. Those on child objects are sensors: queries by position don't find them.
class ColliderComponent : public EntityComponent {
public:
    // The shape is a box if `size` isn't zero, otherwise a circle.
    Vector2 center;
    Vector2 size;
    float radius = 0.3f;

    // A component on the same object that is notified of the collider's contacts.
    struct ContactListener {
        IContactListener* listener;
        EntityComponent* component;
    };
    std::vector<ContactListener> contactListeners;

    static const Record<ColliderComponent>& Settings();

    void TakeSlots(ComponentSlots& slots) override { Take(slots.mainCollider, this); }
    void OnCreate() override;
    void OnFirstUnpooled() override;
    void OnEnable() override;
    void OnDisable() override;

    bool IsSensor() const { return _isSensor; }
    Shape GetShape() const;
    ColliderId Id() const { return _id; }
    bool IsInWorld() const { return _world != nullptr; }

    void AddTo(OverlapWorld& world, uint32_t rank);
    void RemoveFromWorld();

    // Copies the object's position to the overlap world. Call this after moving the object.
    void UpdatePosition();

private:
    Vector2 Position() const;

    bool _isSensor = false;
    ColliderKinds _kinds;
    OverlapWorld* _world = nullptr;
    ColliderId _id;
};

// Layers of the overlap world.
namespace ColliderLayer {

enum : uint32_t { Body = 0, Sensor = 1 };
inline constexpr uint32_t BodyMask = 1u << Body;

} // namespace ColliderLayer

} // namespace warren
