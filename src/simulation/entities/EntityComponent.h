#pragma once

#include "engine/Component.h"
#include "simulation/entities/ComponentSlots.h"
#include "simulation/entities/Contracts.h"

namespace warren {

class LevelEntity;

// One ability of a level entity. Entities are used again and again, so a life begins with OnUnpooled and ends with
// OnPool, and whatever belongs to one life is reset there: a round must not depend on what was played before.
class EntityComponent : public Component {
public:
    // The entity that it belongs to, also for components on child objects. Set before OnCreate.
    LevelEntity* entity = nullptr;

    // Puts the component into the slot that others reach it by. A class with a slot of its own says so here, and calls
    // its base if that has another:
    //
    //     void TakeSlots(ComponentSlots& slots) override { Take(slots.holeComponent, this); }
    virtual void TakeSlots(ComponentSlots&) {}

    virtual int PoolPriority() const { return PoolPriority::Default; }

    // The tile object and the environment are still bound.
    virtual void OnPool() {}

    // The entity is active and knows its tile object and environment, but has no place in the level yet. The base
    // enables the component and ends the skipping of updates.
    virtual void OnUnpooled();

    // Once, at the end of the first unpooling.
    virtual void OnFirstUnpooled() {}

protected:
    // The first component of an entity that asks for a slot has it.
    template<class Slot, class T> static void Take(Slot*& slot, T* component) {
        if (!slot)
            slot = component;
    }
};

} // namespace warren
