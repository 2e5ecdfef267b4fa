/*
 * Rejects a cell if the object would be blocked there by a solid one, would drop into a hole or
 * ground portal, or would bring the rabbit together with an ice pit that starts switched on. The
 * last case can also arise without a move, so `MayToggle` guards against it when a pit is switched
 * on. The tests skip the object itself, which may still be on its old cell.
 */
#include "builder/kinds/CellOccupants.h"
#include "builder/kinds/ComponentRules.h"
#include "builder/kinds/KindRule.h"
#include "level/LocalBuilderItemManager.h"
#include "simulation/entities/EntityPool.h"
#include "simulation/entities/collision/CollisionComponent.h"
#include "simulation/entities/ground/GroundedComponent.h"

#include <algorithm>

namespace warren {

namespace {

// Rules for all objects in a level, of whatever kind.
class EntityRule final : public KindRule {
public:
    bool IsValidPlacement(const EditedLevel& level, const TileObject& object, Coordinate cell) const override {
        return !IsBlocked(level, object, cell) && !FallsIn(level, object, cell) && !HoldsPlayer(level, object, cell);
    }

    bool MayToggle(const EditedLevel& level, const TileObject& object, StartFeature feature) const override {
        // Only one change is refused: switching on an ice pit that is off while the rabbit is on
        // it. If the pit is on already, the toggle switches it off.
        return feature != StartFeature::OffState || CellOccupants::StartsOn(level, object) || !IsIcePit(object) ||
               !StandsWith(level, object, object.startCoordinate, IsRabbit);
    }

    void AddOptions(const EditedLevel&, const TileObject& object,
                    std::vector<TileObjectOption>& options) const override {
        if (LocalBuilderItemManager::GetFamilyBuilderGroup(object.name))
            options.push_back(TileObjectOption::Variant);
    }

private:
    // Whether the cell has a solid object that blocks this one, and wouldn't be replaced by it.
    static bool IsBlocked(const EditedLevel& level, const TileObject& object, Coordinate cell) {
        const auto* collision = level.templates.GetDefaultEntityComponent<CollisionComponent>(object.name);
        if (!collision || !collision->isSolid)
            return false;
        const TileLayer startLayer = CellOccupants::StartLayer(level, object);
        return std::ranges::any_of(CellOccupants::Others(level, object, cell), [&](const auto& other) {
            // The object is compared on its own layer and on the one where it starts, since raised
            // spikes can take up both.
            const bool meet = other.layer == object.layer || other.layer == startLayer;
            // An object with the same own layer would be replaced, so it doesn't block; a
            // neighbour's paddle or blade can't be replaced, so it does. If solid spikes belong to
            // `Bottom` but start raised, a solid crate on `Middle` blocks them, because the start
            // layers meet and the own layers differ.
            return meet && other.isSolid && (other.isPart || other.ownLayer != object.layer);
        });
    }

    static bool IsRabbit(const TileObject& object) { return object.IsSpecialType(SpecialType::Rabbit); }
    static bool IsIcePit(const TileObject& object) {
        return object.IsObstacleType(ObstacleType::ElementPit) && object.elementalType == ElementalType::Ice;
    }

    template<class Test>
    static bool StandsWith(const EditedLevel& level, const TileObject& object, Coordinate cell, const Test& test) {
        const auto& tile = level.definition.TileAtCoordinate(cell);
        return tile && std::ranges::any_of(tile->objects, [&](const TileObjectPtr& other) {
                   return other->id != object.id && test(*other);
               });
    }

    // Whether the rabbit would start on ice, where it would be frozen and couldn't move.
    static bool HoldsPlayer(const EditedLevel& level, const TileObject& object, Coordinate cell) {
        const auto freezes = [&level](const TileObject& pit) {
            return IsIcePit(pit) && CellOccupants::StartsOn(level, pit);
        };
        // Tested both ways, because either the rabbit or the pit may be the one being placed.
        return (IsRabbit(object) && StandsWith(level, object, cell, freezes)) ||
               (freezes(object) && StandsWith(level, object, cell, IsRabbit));
    }

    static bool FallsIn(const EditedLevel& level, const TileObject& object, Coordinate cell) {
        // Only grounded objects that belong to neither the bottom nor the top layer can fall.
        if (object.layer == TileLayer::Bottom || object.layer == TileLayer::Top ||
            !level.templates.GetDefaultEntityComponent<GroundedComponent>(object.name))
            return false;
        const auto& tile = level.definition.TileAtCoordinate(cell);
        const TileObjectPtr below = tile ? tile->ObjectInLayer(TileLayer::Bottom) : nullptr;
        return below &&
               (below->IsObstacleType(ObstacleType::Hole) || below->IsObstacleType(ObstacleType::PortalGround));
    }
};

} // namespace

const KindRule& ComponentRules::Entity() {
    static const EntityRule Rule;
    return Rule;
}

} // namespace warren
