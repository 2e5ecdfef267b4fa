/*
 * Controls how objects that can be on or off are set up in the builder. The general rule and the
 * engine rule only add an option to the list, while the rule for spikes sets the initial state and
 * refuses changes that the level has no room for.
 */
#include "builder/kinds/CellOccupants.h"
#include "builder/kinds/ComponentRules.h"
#include "builder/kinds/KindRule.h"
#include "simulation/entities/EntityPool.h"
#include "simulation/entities/machines/EngineToggleComponent.h"
#include "simulation/entities/machines/PositionalMovementComponent.h"

namespace warren {

namespace {

class ToggleRule final : public KindRule {
public:
    // Lets the player choose whether an object starts on. Moving objects have `ToggleMovement` instead, and engines
    // always start off.
    void AddOptions(const EditedLevel& level, const TileObject& object,
                    std::vector<TileObjectOption>& options) const override {
        // Both checks use the template of the object's kind, so a moving kind gets no `Toggle`
        // even if this object has no path yet.
        if (!level.templates.GetDefaultEntityComponent<PositionalMovementComponent>(object.name) &&
            !level.templates.GetDefaultEntityComponent<EngineToggleComponent>(object.name))
            options.push_back(TileObjectOption::Toggle);
    }
};

class SpikesToggleRule final : public KindRule {
public:
    // Lets new spikes start retracted.
    void ApplyTileObjectDefaults(TileObject& object) const override { BeginOff(object); }

    // Spikes can't start raised below a solid object.
    bool MayToggle(const EditedLevel& level, const TileObject& object, StartFeature feature) const override {
        // Raised spikes can always be retracted, and features other than `OffState` are not
        // limited. Retracted spikes need room in their own cell, whereas a piston needs it in the
        // next one.
        return feature != StartFeature::OffState || CellOccupants::StartsOn(level, object) ||
               CellOccupants::HasRoom(level, object, object.startCoordinate);
    }
};

class ToggleEngineRule final : public KindRule {
public:
    void AddOptions(const EditedLevel&, const TileObject&, std::vector<TileObjectOption>& options) const override {
        options.push_back(TileObjectOption::ToggleEngine);
    }
};

} // namespace

const KindRule& ComponentRules::Toggle() {
    static const ToggleRule Rule;
    return Rule;
}

const KindRule& ComponentRules::SpikesToggle() {
    static const SpikesToggleRule Rule;
    return Rule;
}

const KindRule& ComponentRules::ToggleEngine() {
    static const ToggleEngineRule Rule;
    return Rule;
}

} // namespace warren
