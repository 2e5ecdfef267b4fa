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

// To which of its eight neighbours an object is joined.
class TileJoints {
public:
    bool operator[](Direction8 direction) const { return _isJoined[static_cast<size_t>(direction)]; }
    void Set(Direction8 direction, bool isJoined) { _isJoined[static_cast<size_t>(direction)] = isJoined; }

    // The letters of the open sides in the order n, e, s, w; "c" when there is none.
    std::string DirectionsString() const;

    // The diagonals where two joined sides meet over a gap.
    std::vector<Direction8> CornerDirections() const;

private:
    std::array<bool, 9> _isJoined{};
};

// What joins what. The neighbours come from a stored or a running level; of a running one it also counts who burns or
// has thawed. Without a tracker nothing is joined.
namespace TileJointRules {

using Rule = TileJoints(const TileObject& object, const IEntityTracker* tracker);

// Solid ground that stands still, or moves as one piece.
Rule OfGround;

// Walls that are alike, on ground that does the same.
Rule OfWall;

// Objects of the same name, on ground that does the same.
Rule OfSameKind;

// The same, as long as it is frozen.
Rule OfGroundIce;

// The letters of the sides from which rivers flow in; "c" when there is none.
std::string IntakeDirectionsString(const TileObject& river, const IEntityTracker* tracker);

} // namespace TileJointRules

} // namespace warren
