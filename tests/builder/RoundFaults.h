#pragma once

#include "engine/Event.h"
#include "play/LevelGame.h"
#include "simulation/entities/LivingEntity.h"

#include <map>
#include <string>
#include <utility>

namespace warren {

// What must never happen in a round, whatever the level and the keys. Beside the game while it is played.
class RoundFaults {
public:
    explicit RoundFaults(LevelGame& game);

    // Looks at the level as it is now; to be called after each tick.
    void Look();

    // The first fault, in words; empty as long as there is none.
    const std::string& First() const { return _fault; }

private:
    using Pair = std::pair<std::string, std::string>;

    // Of somebody who is thrown back again and again, and finds no rest between.
    struct Throws {
        int firstTick = 0;
        int lastTick = 0;
    };

    void Report(const std::string& fault);
    bool WasDead(const LevelEntity& entity) const;
    void LookForTheLeftBehind();
    void LookForSharedTiles();
    void LookForTheThrown();
    void LookForSleepers();

    LevelGame& _game;
    std::string _fault;
    std::map<std::pair<const LevelEntity*, uint32_t>, int> _tickOfDeath; // by their life
    std::map<Pair, int> _sharedSince;
    std::map<std::string, Throws> _throws;
    std::map<std::string, int> _sleepingSince;
    Subscription _deaths;
    Subscription _steps;
};

} // namespace warren
