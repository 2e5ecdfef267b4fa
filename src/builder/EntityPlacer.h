#pragma once

#include "builder/operations/BuilderOperation.h"
#include "level/Tile.h"

#include <memory>
#include <string>
#include <string_view>

// What has to make way for an object, and what goes with one.
namespace warren::EntityPlacer {

// Removes what stands where the new object shall stand, and the one of a required kind that is somewhere else. Puts
// ground below what needs it, unless the object should float.
GroupedBuilderOperation::Operations ClearingOperationsForPlace(const EditedLevel& level, const TileObject& object,
                                                               bool shouldFloat);

// For what stands on an erased ground. Another ground of the same type may take its place: then it stays.
GroupedBuilderOperation::Operations ClearingOperationsForErase(const EditedLevel& level, const TileObject& erased,
                                                               const TileObject* replacement);

// Null for a kind that may be there more than once, and when there is none yet.
std::unique_ptr<BuilderOperation> RequiredEntityRemovalOperation(const EditedLevel& level, std::string_view entityName);

// For a new object.
std::string FreeId(const EditedLevel& level);
// That of a gate says where it leads: to the first place without one.
std::string FreeIdFor(const EditedLevel& level, const TileObject& object);
// For an object that is about to be placed, when it has no id or one that is in use, and for what it holds.
void AssignFreeIds(const EditedLevel& level, TileObject& object);

// On water or lava, by the theme of the level.
bool FloatsInTheme(const EditedLevel& level, std::string_view entityName);
// Others can stand on it. What floats is ground where there is no land.
bool IsGround(const EditedLevel& level, const Tile& tile, const TileObject& object);
// The rabbit and what it collects may begin on ground that breaks; it leaves it first. All others need one that holds.
bool StandsOnAnyGround(const TileObject& object);
// It needs ground below it, or a place where it floats.
bool IsGrounded(const EditedLevel& level, std::string_view entityName);
// False for a gate on whose only side to enter there would be water all around. Whether a way leads on, nobody asks. It
// is no rule of the kind: tiles that are moved together bring their land.
bool CanBeEntered(const EditedLevel& level, const TileObject& object, Coordinate cell);
// Whoever comes out of a gate has to step on the cell south of it. There has to be land that doesn't break while he
// looks around, and only items and what doesn't stop him may stand on it.
bool HasDoorstep(const EditedLevel& level, const TileObject& gate);
bool BlocksGate(const EditedLevel& level, const TileObject& object, Coordinate cell);

} // namespace warren::EntityPlacer
