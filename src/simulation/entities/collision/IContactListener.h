#pragma once

namespace warren {

class ColliderComponent;
class LevelEntity;

enum class CollisionPhase { Enter, Stay, Exit };

// A component that is notified of contacts of the colliders on its own object: an entity's body, or a sensor on a child
// object. Only contacts with the bodies of other entities count, not with their sensors.
//
// All contacts of the level are collected before any is handled, so that all decisions are based on the same positions.
// Every Enter is handled first, then every Stay, then every Exit.
class IContactListener {
public:
    // Whether the component wants to be notified of this contact. Called while contacts are being collected, so
    // implementations must change nothing, except which colliders ignore each other.
    virtual bool WantsContact(CollisionPhase phase, ColliderComponent& other) = 0;

    // Called when the contact is handled. Not called if one of the two entities has left the level before.
    virtual void OnContact(CollisionPhase phase, LevelEntity& other) = 0;

protected:
    ~IContactListener() = default;
};

} // namespace warren
