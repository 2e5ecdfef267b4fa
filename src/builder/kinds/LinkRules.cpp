/*
 * Decides which objects in the builder can be linked and turns a toggled link into operations. The
 * rules only read the level: `CanLink` filters the candidates, and `ToggleLink` returns a group of
 * operations that change the level once they are applied. Holes form exclusive pairs, switches
 * keep a list of ids, and grounds join or leave a group that shares a path. The rules hold no
 * state, so one shared instance of each is enough.
 */
#include "builder/kinds/CellOccupants.h"
#include "builder/kinds/ComponentRules.h"
#include "builder/kinds/KindRule.h"
#include "builder/operations/LinkOperations.h"
#include "builder/operations/MovementOperations.h"
#include "simulation/entities/EntityPool.h"
#include "simulation/entities/machines/PositionalMovementComponent.h"
#include "simulation/entities/machines/ToggleComponent.h"

#include <algorithm>

namespace warren {

namespace {

class HoleRule final : public KindRule {
public:
    bool IsValidPlacement(const EditedLevel& level, const TileObject& object, Coordinate cell) const override {
        return CellOccupants::IsFreeToEnter(level, object, cell);
    }

    void AddOptions(const EditedLevel&, const TileObject&, std::vector<TileObjectOption>& options) const override {
        options.push_back(TileObjectOption::Link);
    }

    bool Links() const override { return true; }
    bool NeedsLink() const override { return true; }

    bool CanLink(const EditedLevel&, const TileObject&, const TileObject& other) const override {
        return other.IsObstacleType(ObstacleType::Hole);
    }

    // Links two holes. If both had partners, the former partners become a pair.
    GroupedBuilderOperation::Operations ToggleLink(const EditedLevel&, const TileObject& object,
                                                   const TileObject& other) const override {
        GroupedBuilderOperation::Operations operations;
        // Both partners are read before any operation exists, because linking the two holes cuts
        // them off from these partners.
        const std::string partner = PartnerOf(object);
        const std::string otherPartner = PartnerOf(other);
        // Choosing the current partner again doesn't unlink the pair. The result is an empty
        // group, which changes nothing when applied.
        if (partner == other.id)
            return operations;
        // With pairs A-B and C-D, toggling A with C gives B-D and then A-C. If C had no partner,
        // only A-C is made and B ends up alone, as `LinkHolesOperation` clears the old links
        // itself.
        if (!partner.empty() && !otherPartner.empty())
            operations.push_back(std::make_unique<LinkHolesOperation>(partner, otherPartner));
        operations.push_back(std::make_unique<LinkHolesOperation>(object.id, other.id));
        return operations;
    }

private:
    static std::string PartnerOf(const TileObject& hole) {
        return hole.linkedObjectIds.empty() ? "" : hole.linkedObjectIds.front();
    }
};

class SwitchRule final : public KindRule {
public:
    void AddOptions(const EditedLevel&, const TileObject&, std::vector<TileObjectOption>& options) const override {
        options.push_back(TileObjectOption::Link);
    }

    bool Links() const override { return true; }
    bool NeedsLink() const override { return true; }

    // A switch can only toggle an object that moves, such as a saw, if the object has a path.
    bool CanLink(const EditedLevel& level, const TileObject&, const TileObject& other) const override {
        // The components are looked up by name in the templates, so they are the same for all
        // objects of a kind. The path is looked up for this one object in the level.
        return level.templates.GetDefaultEntityComponent<ToggleComponent>(other.name) &&
               (!level.templates.GetDefaultEntityComponent<PositionalMovementComponent>(other.name) ||
                level.definition.HasPositionalMovement(other));
    }

    // Links the object to the switch, or unlinks it together with all grounds that move with it.
    GroupedBuilderOperation::Operations ToggleLink(const EditedLevel& level, const TileObject& object,
                                                   const TileObject& other) const override {
        // The object counts as linked if the switch lists any id of its group, not just its own.
        std::vector<std::string> driven = level.definition.LinkedTileObjectIds(other);
        driven.push_back(other.id);

        std::vector<std::string> ids = object.linkedObjectIds;
        // The number of erased ids decides the direction. With ids {g1, saw} and g2 toggled, where
        // g2 moves with g1, g1 is erased and g2 is not added, so {saw} remains. If nothing was
        // erased, only the toggled id is added, not its whole group.
        const auto removed = std::erase_if(
            ids, [&driven](const std::string& id) { return std::ranges::find(driven, id) != driven.end(); });
        if (removed == 0)
            ids.push_back(other.id);

        GroupedBuilderOperation::Operations operations;
        // The operation replaces the whole list, so the ids that stay linked must be in it too.
        operations.push_back(std::make_unique<SetLinkedObjectIdsOperation>(object, std::move(ids)));
        return operations;
    }
};

class GroundLinkableRule final : public KindRule {
public:
    bool Links() const override { return true; }

    bool CanLink(const EditedLevel&, const TileObject&, const TileObject& other) const override {
        return other.IsGround();
    }

    GroupedBuilderOperation::Operations ToggleLink(const EditedLevel& level, const TileObject& object,
                                                   const TileObject& other) const override {
        // The toggled ground joins or leaves the group of `object`, and the operation decides
        // which when it is applied. The path of `object` is passed by value, so the operation
        // doesn't depend on this pointer later. Without a path, it gets an empty optional.
        const PositionalMovement* movement = level.definition.GetPositionalMovement(object);
        GroupedBuilderOperation::Operations operations;
        operations.push_back(std::make_unique<ToggleLinkedGroundIdsOperation>(
            other, object.id, movement ? std::optional(*movement) : std::nullopt));
        return operations;
    }
};

} // namespace

const KindRule& ComponentRules::Hole() {
    // Created on the first call and kept until the program ends, so callers can hold on to the
    // reference.
    static const HoleRule Rule;
    return Rule;
}

const KindRule& ComponentRules::Switch() {
    static const SwitchRule Rule;
    return Rule;
}

const KindRule& ComponentRules::GroundLinkable() {
    static const GroundLinkableRule Rule;
    return Rule;
}

} // namespace warren
