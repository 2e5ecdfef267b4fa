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

// What the builder must know of a component: where its object can be placed, how it turns, and what can be set. The
// defaults suit components without special rules. Rules see the object's data and the kind's template, never an entity.
class KindRule {
public:
    // -- Placing

    // Sets the properties with which a new object begins, such as its speed, or that it starts switched off.
    virtual void ApplyTileObjectDefaults(TileObject&) const {}
    // Whether the object can be placed on `cell`, which is within the grid. The object may still be on another cell.
    virtual bool IsValidPlacement(const EditedLevel&, const TileObject&, Coordinate /*cell*/) const { return true; }

    // -- Turning

    virtual bool Turns() const { return false; }
    // The direction after the next click on "rotate". Empty if no direction is possible. Only called if `Turns()`
    // returns true.
    virtual std::optional<Direction> NextPossibleRotationDirection(const EditedLevel&, const TileObject& object) const {
        return DirectionExtensions::Rotate(object.StartDirection(), true);
    }
    // The direction that the object takes when it is moved to the cell. Kinds that need space in front of
    // them turn to a free side.
    virtual Direction DirectionOn(const EditedLevel&, const TileObject& object, Coordinate /*cell*/) const {
        return object.StartDirection();
    }

    // -- Options

    // Adds this component's options. The option `Rotate` is added elsewhere if `Turns()` returns true.
    virtual void AddOptions(const EditedLevel&, const TileObject&, std::vector<TileObjectOption>&) const {}
    // Whether this start feature can be changed now. A piston, for example, needs space to start extended.
    virtual bool MayToggle(const EditedLevel&, const TileObject&, StartFeature) const { return true; }
    // Names of kinds that a container of this kind can't hold.
    virtual std::vector<std::string> ContainableEntityNamesToRemove() const { return {}; }

    // -- Links

    virtual bool Links() const { return false; }
    virtual bool CanLink(const EditedLevel&, const TileObject& /*object*/, const TileObject& /*other*/) const {
        return false;
    }
    // Links the two objects, or unlinks them if they are linked.
    virtual GroupedBuilderOperation::Operations ToggleLink(const EditedLevel&, const TileObject& /*object*/,
                                                           const TileObject& /*other*/) const {
        return {};
    }
    // Whether the level can't be played until the object is linked.
    virtual bool NeedsLink() const { return false; }

protected:
    ~KindRule() = default;
    static void BeginOff(TileObject& object) {
        object.startFeatureMask = object.StartFeatureMask() | static_cast<uint32_t>(StartFeature::OffState);
    }
};

// Combines the rules of all components of the object's kind. An unknown kind has none.
namespace KindRules {

void ApplyTileObjectDefaults(const EditedLevel& level, TileObject& object);
// Turns an object that the player holds over `cell`: to the direction `start`, or to a free side if it needs space in
// front. Call before `startCoordinate` changes to `cell`.
void HoldOver(const EditedLevel& level, TileObject& object, Coordinate cell, Direction start);
bool IsValidPlacement(const EditedLevel& level, const TileObject& object, Coordinate cell); // false outside the grid

std::vector<TileObjectOption> Options(const EditedLevel& level, const TileObject& object); // in display order
bool Turns(const EditedLevel& level, const TileObject& object);
std::optional<Direction> NextPossibleRotationDirection(const EditedLevel& level, const TileObject& object);
bool MayToggle(const EditedLevel& level, const TileObject& object, StartFeature feature);

// Names of kinds that the object can contain, in display order.
std::vector<std::string> Containables(const EditedLevel& level, const TileObject& container);

const KindRule* LinkRule(const EditedLevel& level, const TileObject& object); // null if the object can't be linked
// Whether the object needs a link and has none.
bool MissesLink(const EditedLevel& level, const TileObject& object);

} // namespace KindRules

} // namespace warren
