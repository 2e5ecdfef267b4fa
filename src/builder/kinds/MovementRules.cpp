/*
 * Offers the settings of objects that follow a path or rotate. The options of a path depend on the
 * level, as some make sense only once the object has one, while those of a rotation are fixed.
 */
#include "builder/kinds/ComponentRules.h"
#include "builder/kinds/KindRule.h"

namespace warren {

namespace {

class PositionalMovementRule final : public KindRule {
public:
    void AddOptions(const EditedLevel& level, const TileObject& object,
                    std::vector<TileObjectOption>& options) const override {
        options.push_back(TileObjectOption::PositionalMovement);
        // Without a path there is nothing to start, stop or share, so only the option to set one
        // is offered.
        if (!level.definition.HasPositionalMovement(object))
            return;
        options.push_back(TileObjectOption::ToggleMovement);
        if (object.IsGround())
            options.push_back(TileObjectOption::Link);
    }
};

class RotationalMovementRule final : public KindRule {
public:
    bool Turns() const override { return true; }

    std::optional<Direction> NextPossibleRotationDirection(const EditedLevel&,
                                                           const TileObject& object) const override {
        // Turning follows the direction of the rotation, and an object without rotation data turns
        // clockwise. Unlike in `ReachRule`, free room is not checked, so there is always a result.
        return DirectionExtensions::Rotate(object.StartDirection(),
                                           !object.rotationalMovement || object.rotationalMovement->IsClockwise());
    }

    void AddOptions(const EditedLevel&, const TileObject&, std::vector<TileObjectOption>& options) const override {
        options.push_back(TileObjectOption::RotationDirection);
        options.push_back(TileObjectOption::RotationSpeed);
    }
};

} // namespace

const KindRule& ComponentRules::PositionalMovement() {
    static const PositionalMovementRule Rule;
    return Rule;
}

const KindRule& ComponentRules::RotationalMovement() {
    static const RotationalMovementRule Rule;
    return Rule;
}

} // namespace warren
