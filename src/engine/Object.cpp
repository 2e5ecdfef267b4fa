/*
 * Gives each object a slot in a shared table and reuses the slots of destroyed objects.
 */
#include "engine/Object.h"

#include <utility>

namespace warren {

namespace {

std::vector<uint32_t>& FreeSlots() {
    static auto& slots = *new std::vector<uint32_t>;
    return slots;
}

} // namespace

// Never freed, because objects with static storage may be destroyed after any other static.
std::vector<Object::Slot>& Object::Slots() {
    static auto& slots = *new std::vector<Slot>;
    return slots;
}

Object::Object() {
    if (FreeSlots().empty()) {
        _slot = static_cast<uint32_t>(Slots().size());
        Slots().emplace_back();
    } else {
        _slot = FreeSlots().back();
        FreeSlots().pop_back();
    }
    Slots()[_slot].object = this;
    // Living objects have odd generations: the first in a slot gets 1, its end makes that 2, the
    // next gets 3. A Ref that stored 1 stays null.
    ++Slots()[_slot].generation;
}

Object::~Object() {
    EndReferences();
}

void Object::EndReferences() {
    if (std::exchange(_isDestroyed, true))
        return;
    Slots()[_slot].object = nullptr;
    ++Slots()[_slot].generation;
    FreeSlots().push_back(_slot);
}

} // namespace warren
