/*
 * Estimates the number of entities per kind by following what each object can bring into play.
 * CountNeededEntities() passes the object counts of the level to Counting, which looks at the
 * default components of each kind. Add() also follows what the added kind brings along, while
 * AddAlone() just raises one count. Both add to the same map and keep each count within
 * MaxPerKind.
 */
#include "simulation/entities/NeededEntities.h"

#include "level/LevelDefinition.h"
#include "level/LocalBuilderItemManager.h"
#include "simulation/entities/EntityPool.h"
#include "simulation/entities/destruction/BurnableComponent.h"
#include "simulation/entities/destruction/ExplosionComponent.h"
#include "simulation/entities/destruction/FreezableComponent.h"
#include "simulation/entities/destruction/PoisonableComponent.h"
#include "simulation/entities/destruction/ProjectileShooterComponent.h"
#include "simulation/entities/enemies/RotatingSawComponent.h"
#include "simulation/entities/items/CrownComponent.h"
#include "simulation/entities/machines/PistonComponent.h"
#include "simulation/entities/movement/MovementComponent.h"

#include <algorithm>
#include <utility>

namespace warren {

namespace {

// Maximum for each kind, because a level may contain thousands of objects. Further entities are created when needed.
constexpr int MaxPerKind = 500;

constexpr int ProjectilesPerTurret = 10;
constexpr int ExplosionsPerEntity = 5;

class Counting {
public:
    explicit Counting(const EntityPool& pool) : _pool(pool) {}

    // Calls itself for projectiles, saws and paddles, so these must not lead back to a kind that
    // is still being added.
    void Add(std::string_view name, int count) {
        // Limits the count before it is multiplied below. 600 turrets count as 500 and ask for
        // 5000 projectiles, which the nested Add() cuts to 500.
        count = std::min(count, MaxPerKind);
        counts[name] = std::min(counts[name] + count, MaxPerKind);

        // From here on, `count` is the share of this call, not the total, so a second call for the
        // same kind doesn't add the earlier share again.
        if (Has<ProjectileShooterComponent>(name))
            AddProjectiles(name, count * ProjectilesPerTurret);
        if (Has<ExplosionComponent>(name))
            AddAlone("explosion", count * ExplosionsPerEntity);
        // This must be AddAlone(), because Add() with the same name would never end.
        if (Has<ItemComponent>(name))
            AddAlone(name, count); // counts each item twice, because picking it up creates a new one
        if (Has<CrownComponent>(name))
            AddAlone("crown_normal", count);
        if (name == "potion_land")
            AddAlone("ground_potion", count);
        if (Has<BurnableComponent>(name))
            AddAlone("fire", count);
        if (Has<FreezableComponent>(name))
            AddAlone("ice", count);
        if (Has<PoisonableComponent>(name))
            AddAlone("poison", count);
        if (Has<MovementComponent>(name))
            AddAlone(_pool.OffGroundEntityName(), count);
        if (const auto* saw = _pool.GetDefaultEntityComponent<RotatingSawComponent>(name))
            Add(saw->sawTemplate, count);
        if (const auto* piston = _pool.GetDefaultEntityComponent<PistonComponent>(name))
            Add(piston->paddleName, count);
    }

    OrderedMap<int> counts;

private:
    template<class T> bool Has(std::string_view name) const {
        return _pool.GetDefaultEntityComponent<T>(name) != nullptr;
    }

    void AddAlone(std::string_view name, int count) { counts[name] = std::min(counts[name] + count, MaxPerKind); }

    // The projectile is chosen by the shooter's element. If the kind or a matching projectile
    // isn't found, nothing is added.
    void AddProjectiles(std::string_view shooter, int count) {
        const auto kind = LocalBuilderItemManager::FindKind(shooter);
        const auto projectile =
            kind ? LocalBuilderItemManager::GetObstacleObject(ObstacleType::Projectile, kind->elementalType) : nullptr;
        if (projectile)
            Add(projectile->name, count);
    }

    const EntityPool& _pool;
};

} // namespace

OrderedMap<int> CountNeededEntities(const LevelDefinition& definition, const EntityPool& pool) {
    Counting counting(pool);
    for (const auto& [name, count] : definition.ObjectCountByName())
        counting.Add(name, count);
    // A member of a local variable isn't moved automatically on return, so without std::move the
    // map would be copied.
    return std::move(counting.counts);
}

} // namespace warren
