#pragma once

#include "builder/EditedLevel.h"
#include "builder/kinds/TileObjectOption.h"
#include "builder/operations/BuilderOperation.h"
#include "core/Direction.h"
#include "level/StartFeature.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace warren {

// What a component of an entity asks of whoever builds with it. Every question has an answer for components that don't
// care. An object is never an entity here: what the rule needs to know of its component, the kind's template says.
class KindRule {
public:
    // -- Placing

    // For a new object, before it is shown.
    virtual void ApplyTileObjectDefaults(TileObject&) const {}
    // The cell lies within the grid. It need not be the one on which the object stands.
    virtual bool IsValidPlacement(const EditedLevel&, const TileObject&, Coordinate /*cell*/) const { return true; }

    // -- Turning

    virtual bool Turns() const { return false; }
    // Where a click would turn it; none when there is no way that it could face. Only for rules that `Turns`.
    virtual std::optional<Direction> NextPossibleRotationDirection(const EditedLevel&, const TileObject& object) const {
        return DirectionExtensions::Rotate(object.StartDirection(), true);
    }
    // Where it faces when it comes to the cell: kinds that need room in front of them turn to where there is some.
    virtual Direction DirectionOn(const EditedLevel&, const TileObject& object, Coordinate /*cell*/) const {
        return object.StartDirection();
    }

    // -- Options

    // All but `Rotate`, which whatever `Turns` has.
    virtual void AddOptions(const EditedLevel&, const TileObject&, std::vector<TileObjectOption>&) const {}
    // Whether its start feature may change, which can need room, too.
    virtual bool MayToggle(const EditedLevel&, const TileObject&, StartFeature) const { return true; }
    // Names of what a container of this kind never holds.
    virtual std::vector<std::string> ContainableEntityNamesToRemove() const { return {}; }

    // -- Links

    virtual bool Links() const { return false; }
    virtual bool CanLink(const EditedLevel&, const TileObject& /*object*/, const TileObject& /*other*/) const {
        return false;
    }
    // Links the two, or parts them when they are linked.
    virtual GroupedBuilderOperation::Operations ToggleLink(const EditedLevel&, const TileObject& /*object*/,
                                                           const TileObject& /*other*/) const {
        return {};
    }
    // The level can't be played before the object is linked.
    virtual bool NeedsLink() const { return false; }

protected:
    ~KindRule() = default;
    static void BeginOff(TileObject& object) {
        object.startFeatureMask = object.StartFeatureMask() | static_cast<uint32_t>(StartFeature::OffState);
    }
};

// All rules of the object's kind together. An unknown kind has none.
namespace KindRules {

void ApplyTileObjectDefaults(const EditedLevel& level, TileObject& object);
// It is held over the cell, or turned there, and turns to fit. Its own cell is still the one before.
void HoldOver(const EditedLevel& level, TileObject& object, Coordinate cell, Direction start);
bool IsValidPlacement(const EditedLevel& level, const TileObject& object, Coordinate cell); // within the grid, too

std::vector<TileObjectOption> Options(const EditedLevel& level, const TileObject& object); // as they are shown
bool Turns(const EditedLevel& level, const TileObject& object);
std::optional<Direction> NextPossibleRotationDirection(const EditedLevel& level, const TileObject& object);
bool MayToggle(const EditedLevel& level, const TileObject& object, StartFeature feature);

// The names that may lie in the object, in the order in which they are offered.
std::vector<std::string> Containables(const EditedLevel& level, const TileObject& container);

const KindRule* LinkRule(const EditedLevel& level, const TileObject& object); // null when it links to nothing
// It needs a link and has none.
bool MissesLink(const EditedLevel& level, const TileObject& object);

} // namespace KindRules

} // namespace warren
