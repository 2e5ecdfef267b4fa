#pragma once

#include "engine/Component.h"
#include "simulation/entities/ComponentSlots.h"
#include "simulation/entities/Contracts.h"

namespace warren {

class LevelEntity;

// Base class of the components of a level entity. Entities are reused: a life begins with OnUnpooled() and ends with
// OnPool(). Reset all state there, because a round must not depend on earlier ones.
class EntityComponent : public Component {
public:
    // The entity that owns the component, even if the component is on a child object. Set before OnCreate().
    LevelEntity* entity = nullptr;

    // Stores the component in its slot, where other code finds it (ComponentSlots.h). A class with a slot of its own
    // overrides this, and calls the base class if that has a slot, too:
    //
    //     void TakeSlots(ComponentSlots& slots) override { Take(slots.holeComponent, this); }
    virtual void TakeSlots(ComponentSlots&) {}

    virtual int PoolPriority() const { return PoolPriority::Default; }

    // Called when the entity returns to its pool. `tileObject` and `environment` are still set.
    virtual void OnPool() {}

    // Called when the entity leaves its pool. It is active, and `tileObject` and `environment` are set, but it isn't in
    // the level yet. The base class enables the component and resets `skipUpdates`.
    virtual void OnUnpooled();

    // Called once in the lifetime of the object, after the first OnUnpooled() of all components.
    virtual void OnFirstUnpooled() {}

protected:
    // Sets the slot, unless another component of the entity already has it.
    template<class Slot, class T> static void Take(Slot*& slot, T* component) {
        if (!slot)
            slot = component;
    }
};

} // namespace warren
