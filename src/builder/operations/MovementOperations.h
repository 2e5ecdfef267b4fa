#pragma once

#include "builder/operations/ObjectOperation.h"

#include <memory>
#include <optional>
#include <string>
#include <string_view>

// What moves to and fro, alone or as a block of ground.
namespace warren {

// Of the object alone. What no longer moves can't be switched either.
class SetPositionalMovementOperation final : public ObjectOperation {
public:
    SetPositionalMovementOperation(const TileObject& object, std::optional<PositionalMovement> toMovement)
        : ObjectOperation("Set Positional Movement", object), _toMovement(toMovement) {}

private:
    void Change(EditedLevel& level, const TileObjectPtr& object) override;
    std::optional<PositionalMovement> _toMovement;
};

// Without a movement the group dissolves.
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

// Joins a ground, and the group it is in, with the master ground and its group; or takes it out of that group.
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

// Of the object, or of the group of grounds that it belongs to by then.
std::unique_ptr<BuilderOperation> SetMovement(const TileObject& object, std::optional<PositionalMovement> toMovement);

// A way that leaves the grid is pulled back. Nothing for one that doesn't.
void KeepWithinGrid(EditedLevel& level, const TileObject& object);
// Of ground that has new company: nobody in its group leaves the grid.
void KeepGroupWithinGrid(EditedLevel& level, std::string_view groundId);

} // namespace MovementOperations

} // namespace warren
