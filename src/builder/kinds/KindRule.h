#pragma once

#include "builder/EditedLevel.h"
#include "builder/kinds/TileObjectOption.h"
#include "builder/operations/BuilderOperation.h"
#include "core/Direction.h"
#include "level/StartFeature.h"

#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace warren {

// What a component of an entity asks of whoever builds with it. Every question has an answer for components that don't
// care. An object is never an entity here: what the rule needs to know of its component, the kind's template says.
class KindRule {
public:
    virtual ~KindRule() = default;

    // -- Placing

    // For a new object, before it is shown.
    virtual void ApplyDefaults(const EditedLevel&, TileObject&) const {}
    // It is held over a cell, or turned there: some kinds turn to fit.
    virtual void HoldOver(const EditedLevel&, TileObject&, Coordinate /*cell*/, Direction /*start*/) const {}
    virtual bool IsValidPlacement(const EditedLevel&, const TileObject&, Coordinate /*cell*/) const { return true; }

    // -- Options

    virtual void AddOptions(const EditedLevel&, const TileObject&, std::vector<TileObjectOption>&) const {}
    // Where a click would turn it. None: it can't turn. Only for rules that `Turns`.
    virtual bool Turns() const { return false; }
    virtual std::optional<Direction> NextRotation(const EditedLevel&, const TileObject&) const { return {}; }
    virtual bool MayToggle(const EditedLevel&, const TileObject&, StartFeature) const { return true; }
    // What a container of this kind never holds.
    virtual void RemoveContainables(std::vector<std::string>& /*names*/) const {}

    // -- Links

    virtual bool Links() const { return false; }
    virtual bool CanLink(const EditedLevel&, const TileObject& /*object*/, const TileObject& /*other*/) const {
        return false;
    }
    virtual GroupedBuilderOperation::Operations ToggleLink(const EditedLevel&, const TileObject& /*object*/,
                                                           const TileObject& /*other*/) const {
        return {};
    }
    // True when the level can't be played before the object is linked.
    virtual bool MissesLink(const EditedLevel&, const TileObject&) const { return false; }
};

// Of the components of that kind, in their order. Empty for an unknown kind.
std::span<const KindRule* const> RulesFor(const EntityPool& templates, std::string_view entityName);

// All rules of the object's kind together.
namespace KindRules {

void ApplyDefaults(const EditedLevel& level, TileObject& object);
void HoldOver(const EditedLevel& level, TileObject& object, Coordinate cell, Direction start);
bool IsValidPlacement(const EditedLevel& level, const TileObject& object, Coordinate cell); // within the grid, too
std::vector<TileObjectOption> Options(const EditedLevel& level, const TileObject& object);  // sorted as they are shown
std::optional<Direction> NextRotation(const EditedLevel& level, const TileObject& object);
const KindRule* LinkRule(const EditedLevel& level, const TileObject& object); // null when it links to nothing
// The names that may lie in the object, in the order in which they are offered.
std::vector<std::string> Containables(const EditedLevel& level, const TileObject& container);

} // namespace KindRules

} // namespace warren
