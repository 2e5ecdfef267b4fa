#pragma once

#include "engine/Scene.h"
#include "play/GameplayControls.h"
#include "play/GameplayManager.h"
#include "simulation/entities/EntityPool.h"

#include <memory>

namespace warren {

// Everything that is needed to play a level. It is part of a scene, which may contain other things, too, and advances
// with that scene. Without a window, it can be advanced tick by tick instead, as fast as possible.
class LevelGame {
public:
    explicit LevelGame(Scene& scene);
    LevelGame(const LevelGame&) = delete;
    LevelGame& operator=(const LevelGame&) = delete;
    // Removes the game from its scene. The scene must still exist, even if the main loop already runs another one.
    ~LevelGame();

    // The object that contains everything else of the game.
    SceneObject& Root() const { return *_root; }
    Scene& GetScene() const { return _root->GetScene(); }

    GameplayManager& Manager() { return *_manager; }
    GameplayControls& Controls() { return *_controls; }
    LevelEnvironment& Environment() const { return _manager->Environment(); }

    // Returns an error if the level can't be played.
    [[nodiscard]] std::optional<Failure> Load(std::shared_ptr<Level> level, const GameplayManager::Options& options);

    void Tick() { _manager->FixedUpdate(); }

    std::vector<const LevelEntity*> EntitiesById() const;

    // Hash of all entities in the level: their ids, names, positions and states.
    int32_t StateHash() const;

    // Returns true if the rabbit takes the move.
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
