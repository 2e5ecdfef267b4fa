#pragma once

#include "engine/Event.h"
#include "play/LevelGame.h"
#include "simulation/entities/LivingEntity.h"

#include <map>
#include <string>
#include <utility>

namespace warren {

// Detects errors that must never happen in a round, whatever the level and the input. Create it before the round.
class RoundFaults {
public:
    explicit RoundFaults(LevelGame& game);

    // Checks the current state. Call it after each tick.
    void Look();

    // Describes the first fault. Empty if there is none.
    const std::string& First() const { return _fault; }

private:
    using Pair = std::pair<std::string, std::string>;

    // An entity that is thrown back again and again without coming to rest.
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
    // The second part of the key is the entity's `life`, because entities are reused.
    std::map<std::pair<const LevelEntity*, uint32_t>, int> _tickOfDeath;
    std::map<Pair, int> _sharedSince;
    std::map<std::string, Throws> _throws;
    std::map<std::string, int> _sleepingSince;
    Subscription _deaths;
    Subscription _steps;
};

} // namespace warren
