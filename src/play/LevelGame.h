#pragma once

#include "engine/Scene.h"
#include "play/GameplayControls.h"
#include "play/GameplayManager.h"
#include "simulation/entities/EntityPool.h"

#include <memory>

namespace warren {

// All that a level needs to be played. It is a guest in a scene, in which others may stand beside it: whoever advances
// the scene advances the game. Without a window it is advanced tick by tick, as fast as it can.
class LevelGame {
public:
    explicit LevelGame(Scene& scene);
    LevelGame(const LevelGame&) = delete;
    LevelGame& operator=(const LevelGame&) = delete;
    // The scene must still be there. It may have been replaced.
    ~LevelGame();

    // Everything of the game stands below it.
    SceneObject& Root() const { return *_root; }
    Scene& GetScene() const { return _root->GetScene(); }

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
    Scene& _scene;
    Ref<SceneObject> _root;
    EntityPool _pool;
    GameplayControls* _controls;
    GameplayManager* _manager;
};

} // namespace warren
