/*
 * Puts a playable level into a scene as one subtree: a root object, and below it an object that
 * carries both the controls and the manager. Load turns a level into a definition and hands it to
 * the manager, which then does the work in each tick. The other methods let code drive and compare
 * games without a window: Move passes a move on if the manager accepts it, and StateHash condenses
 * the entities into one number.
 */
#include "play/LevelGame.h"

#include "engine/Console.h"
#include "level/LevelDefinition.h"
#include "level/LocalBuilderItemManager.h"
#include "simulation/entities/EntityComponentTypes.h"
#include "simulation/entities/EntityTemplates.h"
#include "simulation/entities/movement/MovementComponent.h"

#include <algorithm>
#include <cstdlib>

namespace warren {

namespace {

// Loads the shipped catalogue, unless one has already been loaded from the backend.
std::optional<Failure> EnsureCatalogue() {
    return LocalBuilderItemManager::BuilderItems().empty() ? LocalBuilderItemManager::LoadShipped() : std::nullopt;
}

// The templates are shared by all games of the process. Nothing can be played without them, so
// an error ends the program.
const ObjectTemplates& SharedTemplates() {
    // Runs once, at the first game. The templates are never deleted, so references to them stay
    // valid until the process ends.
    static const ObjectTemplates& templates = []() -> const ObjectTemplates& {
        auto failure = EnsureCatalogue();
        auto* read = new ObjectTemplates(EntityComponentTypes());
        if (!failure)
            failure = ReadEntityTemplates(*read);
        if (failure) {
            Console::Write(Console::Severity::Error, failure->message);
            std::abort();
        }
        return *read;
    }();
    return templates;
}

} // namespace

// The members are initialised in the order of their declaration, and each needs the ones before
// it: the pool needs the root, and the manager is added to the object that owns the controls.
LevelGame::LevelGame(Scene& scene)
    : _scene(scene), _root(&scene.Create("Level")), _pool(*_root, SharedTemplates()),
      _controls(&scene.Create("GameplayManager", _root.Get()).AddComponent<GameplayControls>()),
      _manager(&_controls->Owner().AddComponent<GameplayManager>()) {
    _manager->UsePool(_pool);
}

// This runs before the members are destroyed, so the pool still exists while the root is removed.
LevelGame::~LevelGame() {
    if (_root)
        _scene.DestroyImmediately(*_root);
}

// If the definition can't be read, the manager isn't touched, and keeps the level it had.
std::optional<Failure> LevelGame::Load(std::shared_ptr<Level> level, const GameplayManager::Options& options) {
    Result<std::unique_ptr<LevelDefinition>> definition = level->LoadLevelDefinition();
    if (!definition)
        return Failure{definition.Error()};
    _manager->CreateEnvironment(std::move(level), std::move(*definition), options);
    return {};
}

// Sorting makes the order independent of how the level stores its entities. Entities with equal
// ids would have no fixed order.
std::vector<const LevelEntity*> LevelGame::EntitiesById() const {
    std::vector<const LevelEntity*> entities(Environment().AllEntities().begin(), Environment().AllEntities().end());
    std::sort(entities.begin(), entities.end(),
              [](const LevelEntity* a, const LevelEntity* b) { return a->Id() < b->Id(); });
    return entities;
}

int32_t LevelGame::StateHash() const {
    SequenceHash hash;
    for (const LevelEntity* entity : EntitiesById()) {
        const Vector2 center = entity->WorldCenter();
        hash.Add(StringHash(entity->Id()));
        hash.Add(StringHash(entity->entityName));
        hash.Add(FloatHash(center.x));
        hash.Add(FloatHash(center.y));
        hash.Add(entity->StateHash());
    }
    return hash.Value();
}

bool LevelGame::Move(Direction direction) {
    if (!_manager->ShouldAcceptPlayerInput())
        return false;
    _manager->OnPlayerInput(direction);
    return true;
}

// A queued move counts as unrest even before the rabbit moves. Without a rabbit, the answer is
// true.
bool LevelGame::IsPlayerAtRest() {
    const LevelEntity* player = Environment().localPlayer;
    return !player || (!player->isMoving && !player->movementComponent->queuedMoveOperation);
}

} // namespace warren
