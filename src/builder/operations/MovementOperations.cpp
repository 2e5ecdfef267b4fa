/*
 * Sets, shares and shortens the paths of moving objects. A path belongs either to a single object
 * or to a group of grounds, and `SetMovement` picks the right case when it is applied, so callers
 * needn't know. Whenever a path is removed, the links to its objects are removed too, because a
 * switch can't toggle a moving object without a path. Changes that can push a path out of the grid
 * are followed by `KeepWithinGrid` or `KeepGroupWithinGrid`.
 */
#include "builder/operations/MovementOperations.h"

#include "builder/EditedLevel.h"
#include "builder/operations/LinkOperations.h"

#include <algorithm>

namespace warren {

namespace {

// A path that is set but not valid counts as no path.
bool Moves(const std::optional<PositionalMovement>& movement) {
    return movement && movement->IsValid();
}

class SetMovementOperation final : public ObjectOperation {
public:
    SetMovementOperation(const TileObject& object, std::optional<PositionalMovement> toMovement)
        : ObjectOperation("Set movement", object), _toMovement(toMovement) {}

private:
    void Change(EditedLevel& level, const TileObjectPtr& object) override {
        // The group is looked up when the operation is applied, since earlier operations may have
        // changed it. For a ground in a group, the path changes for all its members.
        if (const LinkedGroundGroup* group = level.definition.GetLinkedGroundGroup(object->id))
            SetGroupPositionalMovementOperation(group->id, _toMovement).Apply(level);
        else
            SetPositionalMovementOperation(*object, _toMovement).Apply(level);
    }

    std::optional<PositionalMovement> _toMovement;
};

} // namespace

void SetPositionalMovementOperation::Change(EditedLevel& level, const TileObjectPtr& object) {
    // An invalid path is stored as none, so later code finds either a valid path or nothing.
    object->positionalMovement = Moves(_toMovement) ? _toMovement : std::nullopt;
    if (!object->positionalMovement)
        LinkHelper::Unlink(level, object->id);
}

void SetGroupPositionalMovementOperation::Apply(EditedLevel& level) {
    const LinkedGroundGroup* group = level.definition.LinkedGroundGroupById().Find(_groupId);
    if (!group)
        return;
    // Copied because changing the path can change the group, and the ids are still needed to
    // unlink the grounds.
    const std::vector<std::string> groundIds = group->groundObjectIds;
    level.definition.SetGroupPositionalMovement(_groupId, _toMovement);
    if (Moves(_toMovement))
        return;
    for (const std::string& id : groundIds)
        LinkHelper::Unlink(level, id);
}

void ToggleLinkedGroundIdsOperation::Apply(EditedLevel& level) {
    LevelDefinition& definition = level.definition;
    const TileObjectPtr ground = definition.TileObjectWithId(_groundId, false);
    const TileObjectPtr master = definition.TileObjectWithId(_masterGroundId, false);
    if (!ground || !master || !ground->IsGround() || !master->IsGround() || ground == master)
        return;

    const LinkedGroundGroup* group = definition.GetLinkedGroundGroup(_masterGroundId);
    // Toggling a ground that is already in the master's group takes it out. If the master has no
    // group, or the ground is in another one, it is linked to the master.
    if (group && std::ranges::find(group->groundObjectIds, _groundId) != group->groundObjectIds.end()) {
        definition.UnlinkGroundIds({&_groundId, 1});
        return;
    }
    definition.LinkGroundIds({&_groundId, 1}, _masterGroundId, _movement, level.random);
    // The shared path may fit the master but not the new ground, so it is checked for every
    // member. The ground is in the group by now, so its id finds the group.
    MovementOperations::KeepGroupWithinGrid(level, _groundId);
}

std::unique_ptr<BuilderOperation> MovementOperations::SetMovement(const TileObject& object,
                                                                  std::optional<PositionalMovement> toMovement) {
    return std::make_unique<SetMovementOperation>(object, toMovement);
}

void MovementOperations::KeepWithinGrid(EditedLevel& level, const TileObject& object) {
    // An empty result means that the path can stay as it is. Otherwise the new path goes through
    // `SetMovement`, so it reaches the whole group and drops switch links if no valid path is
    // left.
    if (const auto change = level.definition.AdjustPositionalMovement(object))
        SetMovement(object, change->to)->Apply(level);
}

void MovementOperations::KeepGroupWithinGrid(EditedLevel& level, std::string_view groundId) {
    const LinkedGroundGroup* group = level.definition.GetLinkedGroundGroup(groundId);
    // The ids are copied because each call in the loop can change the group. Without a group the
    // list is empty, and nothing happens.
    const std::vector<std::string> groundIds = group ? group->groundObjectIds : std::vector<std::string>();
    for (const std::string& id : groundIds) {
        if (const TileObjectPtr ground = level.definition.TileObjectWithId(id, false))
            KeepWithinGrid(level, *ground);
    }
}

} // namespace warren
