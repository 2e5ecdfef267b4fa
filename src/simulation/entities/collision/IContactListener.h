#pragma once

namespace warren {

class ColliderComponent;
class LevelEntity;

enum class CollisionPhase { Enter, Stay, Exit };

// A component that hears of what touches the colliders on its own object: an entity's body, or a sensor on a child
// object. It only hears of the bodies of others, never of their sensors.
//
// Contacts are found for the whole level first and acted upon afterwards, so that nobody decides upon half a step:
// every Enter, then every Stay, then every Exit.
class IContactListener {
public:
    // Asked while the contacts are found: whether to hear of this one. May only change what ignores what.
    virtual bool WantsContact(CollisionPhase phase, ColliderComponent& other) = 0;

    // Told when the turn of the contact comes, unless one of the two has left the level by then.
    virtual void OnContact(CollisionPhase phase, LevelEntity& other) = 0;

protected:
    ~IContactListener() = default;
};

} // namespace warren
