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

// Makes entities from their templates and keeps those that are not in use. No entity is freed before the object is
// below which they stand.
class EntityPool {
public:
    // Told with an entity that is bound but still inactive, so that the caller can prepare it.
    using Activation = std::function<void(LevelEntity&)>;

    Theme theme = Theme::Forest;

    // Tells the log how long it took to make more of a kind.
    bool debugLog = false;

    Event<LevelEntity&> onEntityTemplateInstantiated; // for every new instance

    EntityPool(SceneObject& parent, const ObjectTemplates& templates);

    // An active entity for the object, which gets an id when it has none. It has no place in the level's registry yet.
    // Null for a kind without a template. Without an environment the entity is only there to be looked at.
    LevelEntity* UnpoolEntity(const TileObjectPtr& tileObject, LevelEnvironment* environment,
                              const Activation& onActivate = {});
    // For a new object of that kind, on cell (0, 0).
    LevelEntity* UnpoolEntity(std::string_view entityName, LevelEnvironment* environment,
                              const Activation& onActivate = {});

    // The entity's life ends. Returning it twice is reported and changes nothing.
    void PoolEntity(LevelEntity& entity);

    // Makes every entity that a round of the level can need, so that no tick has to.
    void PrePool(const LevelDefinition& definition);
    void EnsureIdleCount(std::string_view entityName, int count);

    // How many entities of the kind exist, and how many of them are idle.
    int GetInstantiatedComponentCount(std::string_view entityName) const;
    int GetUnpoolableComponentsCount(std::string_view entityName) const;
    std::string GetPoolSummary() const;
    void LogPoolsSummary() const;

    // What the template of a kind says, without an entity: null when it has no such component.
    template<class T> const T* GetDefaultEntityComponent(std::string_view entityName) const {
        const SceneObject* example = GetDefaultEntity(entityName);
        return example ? example->GetComponent<T>() : nullptr;
    }
    // For whoever asks about several components; null for an unknown kind.
    const SceneObject* GetDefaultEntity(std::string_view entityName) const { return _templates.Example(entityName); }

    // What an entity without ground under it falls into.
    std::string_view OffGroundEntityName() const { return theme == Theme::Hell ? "lava" : "water"; }

private:
    LevelEntity* PopIdleEntity(std::string_view entityName);
    bool Grow(const std::string& entityName, std::vector<LevelEntity*>& idle);

    const ObjectTemplates& _templates;
    SceneObject& _root;
    std::map<std::string, int, std::less<>> _instantiatedCountByName;
    std::unordered_map<std::string, std::vector<LevelEntity*>> _idle; // the last one is used next
};

} // namespace warren
