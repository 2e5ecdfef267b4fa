/*
 * Hands out entities and takes them back, so that a round rarely has to build one. UnpoolEntity()
 * takes an idle entity, or has Grow() make one from its template, then sets its data, activates it
 * and starts its life. PoolEntity() ends that life and puts the entity back in the idle list of
 * its name. An entity is in use exactly while its tile object is set.
 */
#include "simulation/entities/EntityPool.h"

#include "core/Benchmark.h"
#include "core/FloatExtensions.h"
#include "core/ListExtensions.h"
#include "core/Logger.h"
#include "engine/Scene.h"
#include "level/LocalBuilderItemManager.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/entities/NeededEntities.h"

#include <algorithm>

namespace warren {

EntityPool::EntityPool(SceneObject& parent, const ObjectTemplates& templates)
    : _templates(templates), _root(parent.GetScene().Create("EntityPool", &parent)) {
    // Entities in the pool are children of this inactive object.
    _root.SetActive(false);
}

LevelEntity* EntityPool::UnpoolEntity(std::string_view entityName, LevelEnvironment* environment,
                                      const Activation& onActivate) {
    const auto tileObject = std::make_shared<TileObject>(entityName, "");
    if (const auto kind = LocalBuilderItemManager::FindKind(entityName))
        static_cast<TileObjectKind&>(*tileObject) = *kind;
    return UnpoolEntity(tileObject, environment, onActivate);
}

LevelEntity* EntityPool::UnpoolEntity(const TileObjectPtr& tileObject, LevelEnvironment* environment,
                                      const Activation& onActivate) {
    // The id is assigned before the look-up of an entity, so the tile object keeps it even if null
    // is returned.
    if (environment && tileObject->id.empty()) {
        tileObject->AssignRandomId(environment->random,
                                   [environment](std::string_view id) { return environment->EntityWithObjectId(id); });
    }

    LevelEntity* entity = PopIdleEntity(tileObject->name);
    if (!entity)
        return nullptr;

    ++entity->life;
    entity->tileObject = tileObject;
    entity->environment = environment;

    SceneObject& object = entity->Owner();
    // Without a level, the entity goes beside the pool's root, not under it, because the root is
    // inactive.
    object.SetParent(environment ? &environment->Owner() : _root.Parent());
    const Vector2 position =
        environment ? LevelEnvironment::CenterForCoordinate(tileObject->startCoordinate) : Vector2{-1, -1};
    object.SetLocalPosition({position.x, position.y, 0});
    if (onActivate)
        onActivate(*entity);

    // The steps above must come first: components that run code on activation can already rely on
    // the tile object, the environment and the position.
    object.SetActive(true);
    for (EntityComponent* component : entity->poolableComponents)
        component->OnUnpooled();
    // A second loop, so that all components have been reset before the first OnFirstUnpooled()
    // runs. ColliderComponent, for example, determines its kinds there.
    if (entity->life == 1) {
        for (EntityComponent* component : entity->poolableComponents)
            component->OnFirstUnpooled();
    }
    return entity;
}

void EntityPool::PoolEntity(LevelEntity& entity) {
    // Without this check, an entity returned twice would be in the idle list twice, and two
    // callers could get the same one.
    if (!entity.tileObject) {
        LogWarning(*this, "Cannot pool an entity that is not in use: " + entity.entityName);
        return;
    }

    entity.isPooling = true;
    // Runs before the fields below are cleared, because components may still need them to clean
    // up.
    for (EntityComponent* component : entity.poolableComponents)
        component->OnPool();
    entity.isPooling = false;

    entity.Owner().SetActive(false);
    entity.Owner().SetParent(&_root);
    entity.tileObject = nullptr;
    entity.environment = nullptr;
    _idle[entity.entityName].push_back(&entity);
}

void EntityPool::PrePool(const LevelDefinition& definition) {
    Benchmark::Time("Pooled entities", [&] {
        for (const auto& [name, count] : CountNeededEntities(definition, *this))
            EnsureIdleCount(name, count);
    });
}

// Counts idle entities only, not those in use. With 2 idle and a count of 5, three are created;
// with 6 idle, none. The loop also ends when Grow() fails, or it would never stop for a name
// without a template.
void EntityPool::EnsureIdleCount(std::string_view entityName, int count) {
    const std::string name(entityName);
    auto& idle = _idle[name];
    const int missing = count - static_cast<int>(idle.size());
    const Benchmark benchmark;
    while (static_cast<int>(idle.size()) < count && Grow(name, idle)) {
    }
    if (debugLog && missing > 0)
        benchmark.Stop("Pooled " + std::to_string(missing) + " " + name + " components", 1);
}

LevelEntity* EntityPool::PopIdleEntity(std::string_view entityName) {
    const std::string name(entityName);
    auto& idle = _idle[name];
    if (idle.empty() && !Grow(name, idle))
        return nullptr;
    return ListExtensions::Pop(idle);
}

// Adds one inactive entity to `idle`, or returns false and leaves the list as it was.
bool EntityPool::Grow(const std::string& entityName, std::vector<LevelEntity*>& idle) {
    std::unique_ptr<SceneObject> object = _templates.Make(entityName);
    if (!object)
        return false;
    auto* entity = object->GetComponent<LevelEntity>();
    if (!entity) {
        LogError(*this, "The template has no LevelEntity: " + entityName);
        return false;
    }

    entity->entityName = entityName;
    object->SetActive(false);
    // The root now owns the object. `entity` stays valid, because only the ownership moves, not
    // the object.
    _root.AddChild(std::move(object));
    idle.push_back(entity);
    ++_instantiatedCountByName[entityName];
    onEntityTemplateInstantiated.Raise(*entity);
    return true;
}

int EntityPool::GetInstantiatedComponentCount(std::string_view entityName) const {
    const auto count = _instantiatedCountByName.find(entityName);
    return count == _instantiatedCountByName.end() ? 0 : count->second;
}

int EntityPool::GetUnpoolableComponentsCount(std::string_view entityName) const {
    // A look-up with find() adds no empty list for an unknown name, as [] would.
    const auto idle = _idle.find(std::string(entityName));
    return idle == _idle.end() ? 0 : static_cast<int>(idle->second.size());
}

std::string EntityPool::GetPoolSummary() const {
    std::string instantiated;
    std::string pooled;
    int instantiatedCount = 0;
    int pooledCount = 0;
    for (const auto& [name, count] : _instantiatedCountByName) {
        const int idleCount = GetUnpoolableComponentsCount(name);
        instantiated += "[" + name + "] " + std::to_string(count) + "\n";
        pooled += "[" + name + "] " + std::to_string(idleCount) + "\n";
        instantiatedCount += count;
        pooledCount += idleCount;
    }
    // The share of entities in use: with 8 created and 6 idle, (8 - 6) * 100 / 8 gives 25%. The
    // minimum of 1 avoids a division by zero while none exist.
    const float used = static_cast<float>(instantiatedCount - pooledCount) * 100;
    const int utilized = FloatExtensions::RoundToInt(used / static_cast<float>(std::max(instantiatedCount, 1)));
    return "Instantiated LevelEntity summary:\n" + instantiated +
           "Total instantiated: " + std::to_string(instantiatedCount) + "\n\nPooled summary:\n" + pooled +
           "Total pooled: " + std::to_string(pooledCount) + " (" + std::to_string(utilized) + "% utilized)";
}

void EntityPool::LogPoolsSummary() const {
    LogInfo(*this, "***ENTITIES***\n" + GetPoolSummary());
    LogInfo(*this, std::to_string(_root.Children().size()) + " total children in the pool");
}

} // namespace warren
