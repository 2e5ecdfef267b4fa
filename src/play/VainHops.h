#pragma once

#include "engine/Event.h"

#include <cstddef>
#include <unordered_set>

namespace warren {

class GameplayManager;
struct MoveOperation;

// Counts the hops that lead the player nowhere: he has stood there before, and everything that he can change was as it
// is now. Many of them in a row mostly mean that the level can't be won any more, and that he hasn't noticed.
class VainHops {
public:
    // Once there is a level; the manager must live as long.
    void Watch(GameplayManager& manager);

    bool AreMany() const;

private:
    void BeginAnew();
    void OnHop(const MoveOperation& hop);

    std::unordered_set<size_t> _known; // as hashes
    int _count = 0;
    Subscription _hopped;
    Subscription _begun;
};

} // namespace warren
