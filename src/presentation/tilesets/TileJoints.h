#pragma once

#include "core/Direction.h"

#include <array>
#include <string>
#include <string_view>
#include <vector>

namespace warren {

class IEntityTracker;
class LevelEntity;
struct TileObject;

// Tells to which of its eight neighbours an object is joined.
class TileJoints {
public:
    bool operator[](Direction8 direction) const { return _isJoined[static_cast<size_t>(direction)]; }
    void Set(Direction8 direction, bool isJoined) { _isJoined[static_cast<size_t>(direction)] = isJoined; }

    // Lists the open sides, which have no joint, in the order n, e, s, w; "c" if there are none.
    std::string DirectionsString() const;

    // Lists the inner corners: diagonal directions without a joined neighbour, between two sides that are joined.
    std::vector<Direction8> CornerDirections() const;

private:
    std::array<bool, 9> _isJoined{};
};

// Decides which objects join each other. The neighbours come from a stored or a running level. In a running level, it
// also matters whether the objects burn or have thawed. Without a tracker, nothing is joined.
namespace TileJointRules {

using Rule = TileJoints(const TileObject& object, const IEntityTracker* tracker);

// Joins solid ground that doesn't move, or that moves in the same group.
Rule OfGround;

// Joins walls of the same kind, unless their grounds move independently. Burning walls aren't joined.
Rule OfWall;

// Joins objects with the same name, unless their grounds move independently.
Rule OfSameKind;

// Joins ice like OfSameKind, but only to ice that is still frozen.
Rule OfGroundIce;

// Lists the sides from which rivers flow in; "c" if there are none.
std::string IntakeDirectionsString(const TileObject& river, const IEntityTracker* tracker);

} // namespace TileJointRules

} // namespace warren
