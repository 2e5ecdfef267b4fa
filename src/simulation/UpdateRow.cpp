/*
 * Keeps the components of a row in a vector of places, with one bit per place that tells whether
 * the component there is awake. New components wait in a separate list until AddNewcomers gives
 * them a place, and a removed component leaves a gap, so that the others keep theirs. Each
 * updatable remembers its row and its place, which lets Wake and Remove reach it without a search.
 * Whatever shifts the places has to end with NumberPlaces, or these indices and the bits would
 * point to the wrong members.
 */
#include "simulation/UpdateRow.h"

#include "simulation/entities/LevelEntity.h"

#include <algorithm>

namespace warren {

void ISyncedUpdatable::Wake() {
    // A newcomer has no place and so no bit yet. It needs none, because it is awake as soon as it
    // gets its place.
    if (_row && _index != NoIndex)
        _row->SetAwake(_index, true);
}

void UpdateRow::Add(EntityComponent& component, bool isFirst) {
    auto* updatable = ComponentCast<ISyncedUpdatable>(component);
    updatable->_row = this;
    // NoIndex marks the component as a newcomer, which tells Remove to look for it in that list.
    updatable->_index = ISyncedUpdatable::NoIndex;
    _newcomers.push_back({{&component, updatable}, isFirst});
}

void UpdateRow::Remove(EntityComponent& component) {
    auto* updatable = ComponentCast<ISyncedUpdatable>(component);
    // Removing a component twice, or from a row it isn't in, does nothing.
    if (updatable->_row != this)
        return;
    if (updatable->_index == ISyncedUpdatable::NoIndex) {
        std::erase_if(_newcomers,
                      [&component](const Newcomer& newcomer) { return newcomer.member.component == &component; });
    } else {
        SetAwake(updatable->_index, false);
        // Empties the place instead of erasing it, because erasing would shift all later members
        // away from their indices.
        _members[updatable->_index] = {};
        ++_gapCount;
    }
    updatable->_row = nullptr;
}

// The order of the steps matters: the sort reads the entity of each member, so the gaps must be
// gone before it, and the places are only final after it. Everyone is awake afterwards.
void UpdateRow::Sort() {
    AddNewcomers();
    CloseGaps();
    std::ranges::sort(_members, {}, [](const Member& member) { return member.component->entity->order; });
    NumberPlaces();
}

UpdateRow::Count UpdateRow::Counts() const {
    Count count;
    const auto add = [&count](const Member& member) {
        if (member.component)
            ++(member.component->IsActiveAndEnabled() && !member.updatable->skipUpdates ? count.active
                                                                                        : count.inactive);
    };
    std::ranges::for_each(_members, add);
    std::ranges::for_each(_newcomers, add, &Newcomer::member);
    return count;
}

std::vector<EntityComponent*> UpdateRow::Components() const {
    std::vector<EntityComponent*> components;
    for (const Member& member : _members) {
        if (member.component)
            components.push_back(member.component);
    }
    for (const Newcomer& newcomer : _newcomers)
        components.push_back(newcomer.member.component);
    return components;
}

void UpdateRow::AddNewcomers() {
    if (_newcomers.empty())
        return;
    // Appending leaves existing places alone, but inserting at the front or closing gaps doesn't.
    // Gaps are closed once they fill more than half of the row: with 10 places, from the sixth gap
    // on.
    const bool changesPlaces =
        _gapCount > _members.size() / 2 ||
        std::ranges::any_of(_newcomers, [](const Newcomer& newcomer) { return newcomer.isFirst; });
    if (changesPlaces)
        CloseGaps();
    for (const Newcomer& newcomer : _newcomers) {
        // Several newcomers with isFirst end up in reverse order: if A and then B are added, B
        // stands before A.
        _members.insert(newcomer.isFirst ? _members.begin() : _members.end(), newcomer.member);
        if (!changesPlaces) {
            newcomer.member.updatable->_index = static_cast<uint32_t>(_members.size() - 1);
            SetAwake(_members.size() - 1, true);
        }
    }
    _newcomers.clear();
    if (changesPlaces)
        NumberPlaces();
}

void UpdateRow::CloseGaps() {
    std::erase_if(_members, [](const Member& member) { return !member.component; });
    _gapCount = 0;
}

void UpdateRow::NumberPlaces() {
    // The old bits belong to the old places, so they are dropped and all members start awake.
    _awake.clear();
    for (size_t place = 0; place < _members.size(); ++place) {
        _members[place].updatable->_index = static_cast<uint32_t>(place);
        SetAwake(place, true);
    }
}

// Finds the word by division and the bit by remainder: with 64 places in a word, place 70 is bit 6
// of word 1. Words added by the resize are zero, so their places begin asleep.
void UpdateRow::SetAwake(size_t place, bool isAwake) {
    if (place / PlacesInWord >= _awake.size())
        _awake.resize(place / PlacesInWord + 1);
    const uint64_t bit = uint64_t{1} << place % PlacesInWord;
    uint64_t& word = _awake[place / PlacesInWord];
    word = isAwake ? word | bit : word & ~bit;
}

// Checks that no sleeping member has work to do. A member whose own index comes back from
// NextAwake is awake and isn't asked, and gaps are passed over.
bool UpdateRow::AreSleepersIdle() const {
    return std::ranges::all_of(_members, [this](const Member& member) {
        return !member.component || NextAwake(member.updatable->_index) == member.updatable->_index ||
               member.updatable->IsIdle();
    });
}

} // namespace warren
