/*
 * Reads and changes the speed of an object, for movement and for rotation. Set() compares the new
 * speed with what Of() reports and returns an operation for the caller to carry out, so nothing
 * here changes the level.
 */
#include "builder/options/Speeds.h"

#include "builder/kinds/KindRule.h"
#include "builder/operations/PropertyOperations.h"

namespace warren::Speeds {

int32_t Of(const EditedLevel& level, const TileObject& object, TileObjectOption type) {
    if (type == TileObjectOption::RotationSpeed)
        return RotationOf(object).Speed();
    if (object.speed)
        return *object.speed;
    // Works on a copy, because applying the defaults writes into the object.
    TileObject usual = object;
    KindRules::ApplyTileObjectDefaults(level, usual);
    return usual.Speed();
}

std::unique_ptr<BuilderOperation> Set(const EditedLevel& level, const TileObject& object, TileObjectOption type,
                                      int32_t speed) {
    if (speed == Of(level, object, type))
        return nullptr;
    if (type != TileObjectOption::RotationSpeed)
        return std::make_unique<SetSpeedOperation>(object, speed);
    // Starts from the current rotation, so that a new speed keeps the direction.
    RotationalMovement movement = RotationOf(object);
    movement.speed = speed;
    return std::make_unique<SetRotationalMovementOperation>(object, movement);
}

// Without a setting, the entity rotates clockwise at the slowest speed.
RotationalMovement RotationOf(const TileObject& object) {
    return object.rotationalMovement.value_or(RotationalMovement{{Slowest}, true});
}

} // namespace warren::Speeds
