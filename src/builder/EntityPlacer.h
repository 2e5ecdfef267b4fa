#pragma once

#include "builder/operations/BuilderOperation.h"
#include "level/Tile.h"

#include <memory>
#include <string>
#include <string_view>

// Works out what else must change when an object is placed or erased.
namespace warren::EntityPlacer {

// Returns the operations needed before the object can be placed. They erase what is in its way, and the old object if a
// level can have only one of the kind. They also add ground, unless the object should float.
GroupedBuilderOperation::Operations ClearingOperationsForPlace(const EditedLevel& level, const TileObject& object,
                                                               bool shouldFloat);

// Returns operations that erase the objects on erased ground. Returns none if ground of the same type replaces it.
GroupedBuilderOperation::Operations ClearingOperationsForErase(const EditedLevel& level, const TileObject& erased,
                                                               const TileObject* replacement);

// Returns an operation that erases the existing object of a kind that a level has exactly once, such as the rabbit.
// Null for other kinds, or if the level has no such object.
std::unique_ptr<BuilderOperation> RequiredEntityRemovalOperation(const EditedLevel& level, std::string_view entityName);

// An unused id for a new object.
std::string FreeId(const EditedLevel& level);
// An unused id for the object. The id of a gate says where it leads, so a gate gets the first unused one of
// `EditedLevel::gateIds`.
std::string FreeIdFor(const EditedLevel& level, const TileObject& object);
// Gives the object and what it contains new ids if theirs are missing or in use.
void AssignFreeIds(const EditedLevel& level, TileObject& object);

// Whether objects of this kind float on the liquid of the level's theme.
bool FloatsInTheme(const EditedLevel& level, std::string_view entityName);
// Whether other objects can stand on this one. Floating objects count as ground where there is no land.
bool IsGround(const EditedLevel& level, const Tile& tile, const TileObject& object);
// Rabbits and items can start on breakable ground; everything else needs solid ground.
bool StandsOnAnyGround(const TileObject& object);
// Whether objects of this kind need ground below, or a liquid on which they float.
bool IsGrounded(const EditedLevel& level, std::string_view entityName);
// Whether players could reach a gate on this cell. They enter it from the cell to the south, which needs ground beside
// it. Not checked when several tiles are moved together, because they bring their ground along.
bool CanBeEntered(const EditedLevel& level, const TileObject& object, Coordinate cell);
// Whether there is solid ground in front of the gate. Players enter and leave a gate over the cell to the south.
bool HasDoorstep(const EditedLevel& level, const TileObject& gate);
// Whether the cell is in front of a gate, and the object would stop players there.
bool BlocksGate(const EditedLevel& level, const TileObject& object, Coordinate cell);

} // namespace warren::EntityPlacer
