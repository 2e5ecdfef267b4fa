#pragma once

#include "builder/operations/ObjectOperation.h"

#include <memory>
#include <optional>
#include <string>
#include <string_view>

// Operations for objects that move back and forth along a path, alone or as a group of grounds.
namespace warren {

// Sets the path of a single object. Without a path, the object is also unlinked from switches.
class SetPositionalMovementOperation final : public ObjectOperation {
public:
    SetPositionalMovementOperation(const TileObject& object, std::optional<PositionalMovement> toMovement)
        : ObjectOperation("Set Positional Movement", object), _toMovement(toMovement) {}

private:
    void Change(EditedLevel& level, const TileObjectPtr& object) override;
    std::optional<PositionalMovement> _toMovement;
};

// Sets the path of a group of grounds. Without a path, the group is dissolved.
class SetGroupPositionalMovementOperation final : public BuilderOperation {
public:
    SetGroupPositionalMovementOperation(std::string groupId, std::optional<PositionalMovement> toMovement)
        : _groupId(std::move(groupId)), _toMovement(toMovement) {}

    std::string Description() const override { return "Group positional movement " + _groupId; }
    void Apply(EditedLevel& level) override;

private:
    std::string _groupId;
    std::optional<PositionalMovement> _toMovement;
};

// Adds a ground and its group to the group of another ground, the master. If the ground is already in that group, takes
// it out of the group.
class ToggleLinkedGroundIdsOperation final : public BuilderOperation {
public:
    ToggleLinkedGroundIdsOperation(const TileObject& ground, std::string masterGroundId,
                                   std::optional<PositionalMovement> movement)
        : _groundId(ground.id), _masterGroundId(std::move(masterGroundId)), _movement(movement) {}

    std::string Description() const override { return "Link " + _groundId + " to " + _masterGroundId; }
    void Apply(EditedLevel& level) override;

private:
    std::string _groundId;
    std::string _masterGroundId;
    std::optional<PositionalMovement> _movement;
};

namespace MovementOperations {

// Sets the path of the object, or of its whole group if it belongs to one when the operation is applied.
std::unique_ptr<BuilderOperation> SetMovement(const TileObject& object, std::optional<PositionalMovement> toMovement);

// Shortens the object's path if it leaves the grid.
void KeepWithinGrid(EditedLevel& level, const TileObject& object);
// Shortens the path of the ground's group if one of its grounds would leave the grid. Call after a ground has joined a
// group.
void KeepGroupWithinGrid(EditedLevel& level, std::string_view groundId);

} // namespace MovementOperations

} // namespace warren
