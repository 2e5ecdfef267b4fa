/*
 * Keeps objects that extend into a neighbouring cell from being placed, turned or switched on
 * where that cell has no room. The base class does the checks for placement and turning, and asks
 * its subclasses whether the object reaches out at all and which way it turns. Pistons reach only
 * while they start extended, so they also need a check when they are toggled. Rotating saws always
 * reach, and differ only in the order in which directions are tried.
 */
#include "builder/kinds/CellOccupants.h"
#include "builder/kinds/ComponentRules.h"
#include "builder/kinds/KindRule.h"

#include <algorithm>
#include <span>

namespace warren {

namespace {

// Rules of objects that reach into the next cell, which must be free.
class ReachRule : public KindRule {
public:
    bool Turns() const final { return true; }

    bool IsValidPlacement(const EditedLevel& level, const TileObject& object, Coordinate cell) const final {
        // The check covers only the cell in front of the object, and an object that doesn't reach
        // out passes in any cell.
        return !Reaches(level, object) || HasRoom(level, object, cell, object.StartDirection());
    }

    std::optional<Direction> NextPossibleRotationDirection(const EditedLevel& level,
                                                           const TileObject& object) const final {
        const bool isClockwise = TurnsClockwise(object);
        // The list begins with the current direction, so the search for the next one starts at
        // index 1.
        const auto directions = DirectionHelper::Enumerator(object.StartDirection(), isClockwise);
        if (!Reaches(level, object))
            return directions[1];
        // Empty if no other direction has room, which means that the object can't be turned here.
        return FirstWithRoom(level, object, object.startCoordinate, std::span(directions).subspan(1));
    }

    Direction DirectionOn(const EditedLevel& level, const TileObject& object, Coordinate cell) const final {
        const auto directions = DirectionHelper::Enumerator(object.StartDirection());
        if (!Reaches(level, object))
            return directions[0];
        // Here the current direction is tried first, so an object turns only if it must. If
        // nothing fits, it keeps its direction, so the result alone doesn't prove that there is
        // room. `IsValidPlacement` still has to check that.
        return FirstWithRoom(level, object, cell, directions).value_or(directions[0]);
    }

protected:
    ~ReachRule() = default;

    static bool HasRoom(const EditedLevel& level, const TileObject& object, Coordinate cell, Direction direction) {
        return CellOccupants::HasRoom(level, object, cell.CoordinateInDirection(direction));
    }

private:
    // By default, objects always reach out and turn clockwise.
    virtual bool Reaches(const EditedLevel&, const TileObject&) const { return true; }
    virtual bool TurnsClockwise(const TileObject&) const { return true; }

    static std::optional<Direction> FirstWithRoom(const EditedLevel& level, const TileObject& object, Coordinate cell,
                                                  std::span<const Direction> directions) {
        // The order of the directions matters, as the first one with room wins.
        const auto found = std::ranges::find_if(
            directions, [&](Direction direction) { return HasRoom(level, object, cell, direction); });
        return found == directions.end() ? std::nullopt : std::optional(*found);
    }
};

class PistonRule final : public ReachRule {
public:
    // Lets new pistons start retracted.
    void ApplyTileObjectDefaults(TileObject& object) const override { BeginOff(object); }

    bool MayToggle(const EditedLevel& level, const TileObject& object, StartFeature feature) const override {
        // Only switching between extended and retracted is limited. An extended piston can always
        // be retracted, while a retracted one needs room in front of it, because `Reaches` is
        // still false for it and placement didn't check that cell.
        return feature != StartFeature::OffState || Reaches(level, object) ||
               HasRoom(level, object, object.startCoordinate, object.StartDirection());
    }

private:
    bool Reaches(const EditedLevel& level, const TileObject& object) const override {
        // A retracted piston can face a wall, so it can be placed and turned freely.
        return CellOccupants::StartsOn(level, object);
    }
};

class RotatingSawRule final : public ReachRule {
    bool TurnsClockwise(const TileObject& object) const override {
        // A saw without rotation data counts as clockwise.
        return !object.rotationalMovement || object.rotationalMovement->IsClockwise();
    }
};

} // namespace

const KindRule& ComponentRules::Piston() {
    static const PistonRule Rule;
    return Rule;
}

const KindRule& ComponentRules::RotatingSaw() {
    static const RotatingSawRule Rule;
    return Rule;
}

} // namespace warren
