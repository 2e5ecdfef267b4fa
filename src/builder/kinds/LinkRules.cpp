#include "builder/kinds/CellOccupants.h"
#include "builder/kinds/ComponentRules.h"
#include "builder/kinds/KindRule.h"
#include "simulation/entities/EntityPool.h"
#include "simulation/entities/machines/PositionalMovementComponent.h"
#include "simulation/entities/machines/ToggleComponent.h"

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
};

class SwitchRule final : public KindRule {
public:
    void AddOptions(const EditedLevel&, const TileObject&, std::vector<TileObjectOption>& options) const override {
        options.push_back(TileObjectOption::Link);
    }

    bool Links() const override { return true; }
    bool NeedsLink() const override { return true; }

    // What could move is switched only when it has a way.
    bool CanLink(const EditedLevel& level, const TileObject&, const TileObject& other) const override {
        return level.templates.GetDefaultEntityComponent<ToggleComponent>(other.name) &&
               (!level.templates.GetDefaultEntityComponent<PositionalMovementComponent>(other.name) ||
                level.definition.HasPositionalMovement(other));
    }
};

class GroundLinkableRule final : public KindRule {
public:
    bool Links() const override { return true; }

    bool CanLink(const EditedLevel&, const TileObject&, const TileObject& other) const override {
        return other.IsGround();
    }
};

} // namespace

const KindRule& ComponentRules::Hole() {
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
