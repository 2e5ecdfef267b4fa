#pragma once

#include "builder/operations/ObjectOperation.h"

#include <cstdint>
#include <optional>
#include <string>

// Each operation sets one property of an object.
namespace warren {

class RotateOperation final : public ObjectOperation {
public:
    // `toRotation` is in degrees, clockwise from north.
    RotateOperation(const TileObject& object, float toRotation)
        : ObjectOperation("Rotate", object), _toRotation(toRotation) {}

private:
    void Change(EditedLevel& level, const TileObjectPtr& object) override;
    float _toRotation;
};

class SetSpeedOperation final : public ObjectOperation {
public:
    SetSpeedOperation(const TileObject& object, int32_t toSpeed)
        : ObjectOperation("Set Speed", object), _toSpeed(toSpeed) {}

private:
    void Change(EditedLevel& level, const TileObjectPtr& object) override;
    int32_t _toSpeed;
};

class SetStartFeatureMaskOperation final : public ObjectOperation {
public:
    SetStartFeatureMaskOperation(const TileObject& object, uint32_t toMask)
        : ObjectOperation("Set Start Feature Mask", object), _toMask(toMask) {}

private:
    void Change(EditedLevel& level, const TileObjectPtr& object) override;
    uint32_t _toMask;
};

class SetMusicNoteOperation final : public ObjectOperation {
public:
    // `toNote` is the index of the note; empty for none.
    SetMusicNoteOperation(const TileObject& object, std::optional<int32_t> toNote)
        : ObjectOperation("Set Music Note", object), _toNote(toNote) {}

private:
    void Change(EditedLevel& level, const TileObjectPtr& object) override;
    std::optional<int32_t> _toNote;
};

class SetRotationalMovementOperation final : public ObjectOperation {
public:
    SetRotationalMovementOperation(const TileObject& object, std::optional<RotationalMovement> toMovement)
        : ObjectOperation("Set Rotational Movement", object), _toMovement(toMovement) {}

private:
    void Change(EditedLevel& level, const TileObjectPtr& object) override;
    std::optional<RotationalMovement> _toMovement;
};

// Changes an object's id, which for a gate says where it leads. Does nothing if the id is in use.
class SetIdOperation final : public ObjectOperation {
public:
    SetIdOperation(const TileObject& object, std::string toId)
        : ObjectOperation("Set Id to " + toId, object), _toId(std::move(toId)) {}

private:
    void Change(EditedLevel& level, const TileObjectPtr& object) override;
    std::string _toId;
};

// Sets which object a container holds. If the level can have only one object of that kind, the existing object is
// removed.
class SetContainedObjectOperation final : public ObjectOperation {
public:
    SetContainedObjectOperation(const TileObject& container, std::optional<ContainedTileObject> toObject)
        : ObjectOperation("Set Contained Object for object", container), _toObject(std::move(toObject)) {}

private:
    void Change(EditedLevel& level, const TileObjectPtr& container) override;
    std::optional<ContainedTileObject> _toObject;
};

} // namespace warren
