#pragma once

#include "simulation/entities/EntityComponent.h"

#include <bit>
#include <cassert>
#include <cstdint>
#include <vector>

namespace warren {

// The components of one class, in the order in which they are updated.
//
// Most components have nothing to do in most ticks. A component that is idle after its update falls asleep: it keeps
// its position but gets no updates until its Wake() is called. The round is the same as without sleeping. Builds with
// assertions check in every tick that all sleeping components are idle.
class UpdateRow {
public:
    // The component gets updates from the next Advance() on, either before all others (`isFirst`) or after them.
    void Add(EntityComponent& component, bool isFirst);
    void Remove(EntityComponent& component);

    // Sorts the components by the order of their entities, and wakes all of them.
    void Sort();

    // How many components get updates, and how many are disabled or skipped.
    struct Count {
        size_t active = 0;
        size_t inactive = 0;

        size_t All() const { return active + inactive; }
    };
    Count Counts() const;
    std::vector<EntityComponent*> Components() const;

    // Calls visit(component, updatable) for each component that is awake when its turn comes. With `letsSleep`,
    // components that are idle after the visit fall asleep.
    template<class Visit> void Advance(bool letsSleep, const Visit& visit) {
        AddNewcomers();
        assert(AreSleepersIdle());
        for (size_t place = NextAwake(0); place < _members.size(); place = NextAwake(place + 1)) {
            const Member member = _members[place];
            visit(*member.component, *member.updatable);
            if (letsSleep && _members[place].component && member.updatable->IsIdle())
                SetAwake(place, false);
        }
    }

private:
    friend class ISyncedUpdatable;

    struct Member {
        EntityComponent* component; // null if the component has been removed
        ISyncedUpdatable* updatable;
    };
    struct Newcomer {
        Member member;
        bool isFirst;
    };

    static constexpr size_t PlacesInWord = 64;

    void AddNewcomers();
    void CloseGaps();
    void NumberPlaces();
    void SetAwake(size_t place, bool isAwake);
    size_t NextAwake(size_t place) const {
        for (size_t word = place / PlacesInWord; word < _awake.size(); ++word, place = word * PlacesInWord) {
            if (const uint64_t rest = _awake[word] >> place % PlacesInWord)
                return place + static_cast<size_t>(std::countr_zero(rest));
        }
        return _members.size();
    }
    bool AreSleepersIdle() const;

    std::vector<Member> _members;
    std::vector<uint64_t> _awake; // one bit for each component, set while it is awake
    std::vector<Newcomer> _newcomers;
    size_t _gapCount = 0;
};

} // namespace warren
