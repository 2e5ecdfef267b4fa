#pragma once

#include "core/Coordinate.h"
#include "engine/Event.h"
#include "engine/ObjectTemplates.h"
#include "level/Theme.h"
#include "simulation/entities/LevelEntity.h"

#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

namespace warren {

class LevelDefinition;

// Creates entities from their templates, and keeps unused ones for reuse. Entities live as long as the parent
// object that the constructor is given.
class EntityPool {
public:
    // Called with an entity that has its tile object but is still inactive, so that the caller can prepare it.
    using Activation = std::function<void(LevelEntity&)>;

    Theme theme = Theme::Forest;

    // Whether to log how long it takes to create new entities.
    bool debugLog = false;

    Event<LevelEntity&> onEntityTemplateInstantiated; // raised for each newly created entity

    EntityPool(SceneObject& parent, const ObjectTemplates& templates);

    // Returns an active entity for the object. An object without an id gets one. The caller must add the entity to the
    // environment. Returns null if the kind has no template. Without an environment, the entity belongs to no level.
    LevelEntity* UnpoolEntity(const TileObjectPtr& tileObject, LevelEnvironment* environment,
                              const Activation& onActivate = {});
    // Returns an active entity for a new tile object of that kind, at cell (0, 0).
    LevelEntity* UnpoolEntity(std::string_view entityName, LevelEnvironment* environment,
                              const Activation& onActivate = {});

    // Returns the entity to the pool. Returning it twice logs a warning and changes nothing.
    void PoolEntity(LevelEntity& entity);

    // Creates all entities that a round of the level can need, so that none has to be created during a tick.
    void PrePool(const LevelDefinition& definition);
    void EnsureIdleCount(std::string_view entityName, int count);

    // The first function counts all entities with this name, the second one only the unused ones in the pool.
    int GetInstantiatedComponentCount(std::string_view entityName) const;
    int GetUnpoolableComponentsCount(std::string_view entityName) const;
    std::string GetPoolSummary() const;
    void LogPoolsSummary() const;

    // Returns a component of the template with this name, so that no entity has to be created. Null if the template has
    // no such component.
    template<class T> const T* GetDefaultEntityComponent(std::string_view entityName) const {
        const SceneObject* example = GetDefaultEntity(entityName);
        return example ? example->GetComponent<T>() : nullptr;
    }
    // The whole template, for callers that need several of its components. Null if there is no template with this name.
    const SceneObject* GetDefaultEntity(std::string_view entityName) const { return _templates.Example(entityName); }

    // The kind of entity that is created where something falls off the ground.
    std::string_view OffGroundEntityName() const { return theme == Theme::Hell ? "lava" : "water"; }

private:
    LevelEntity* PopIdleEntity(std::string_view entityName);
    bool Grow(const std::string& entityName, std::vector<LevelEntity*>& idle);

    const ObjectTemplates& _templates;
    SceneObject& _root;
    std::map<std::string, int, std::less<>> _instantiatedCountByName;
    // Unused entities by name. The entity that was returned last is reused first.
    std::unordered_map<std::string, std::vector<LevelEntity*>> _idle;
};

} // namespace warren
