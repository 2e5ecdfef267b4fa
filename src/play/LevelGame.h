#pragma once

#include "engine/Scene.h"
#include "play/GameplayControls.h"
#include "play/GameplayManager.h"
#include "simulation/entities/EntityPool.h"

#include <memory>

namespace warren {

// All that a level needs to be played. Without a window it is advanced tick by tick, as fast as it can.
class LevelGame {
public:
    LevelGame();

    // For whoever shows it: a main loop on the scene advances the game in real time.
    Scene& GetScene() { return _scene; }

    GameplayManager& Manager() { return *_manager; }
    GameplayControls& Controls() { return *_controls; }
    LevelEnvironment& Environment() const { return _manager->Environment(); }

    // The level can't be played when the result is a message.
    [[nodiscard]] std::optional<Failure> Load(std::shared_ptr<Level> level, const GameplayManager::Options& options);

    void Tick() { _manager->FixedUpdate(); }

    std::vector<const LevelEntity*> EntitiesById() const;

    // Of everything in the level: ids, names, places and states.
    int32_t StateHash() const;

    // True when the rabbit takes the move.
    bool Move(Direction direction);
    bool IsPlayerAtRest();

private:
    Scene _scene;
    EntityPool _pool;
    GameplayControls* _controls;
    GameplayManager* _manager;
};

} // namespace warren
