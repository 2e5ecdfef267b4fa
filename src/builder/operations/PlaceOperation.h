#pragma once

#include "builder/operations/BuilderOperation.h"
#include "level/TileObject.h"

#include <string>

namespace warren {

// Places an object on the cell given by its `startCoordinate`, and erases what is in the way. The object gets a new id
// if its own is missing or in use.
class PlaceOperation final : public BuilderOperation {
public:
    // If `shouldFloat` is set, no ground is added below the object.
    explicit PlaceOperation(const TileObject& object, bool shouldFloat = false)
        : _object(object.Clone()), _shouldFloat(shouldFloat) {}

    std::string Description() const override { return "Place: " + _object->ToString(); }
    void Apply(EditedLevel& level) override;

private:
    TileObjectPtr _object;
    bool _shouldFloat;
};

// Erases an object, what stands on it, and all links to it.
class EraseOperation final : public BuilderOperation {
public:
    // If the replacement is ground of the same type, the objects on the erased ground stay.
    explicit EraseOperation(const TileObject& object, const TileObject* replacement = nullptr);

    std::string Description() const override { return "Erase: " + _object->ToString(); }
    void Apply(EditedLevel& level) override;

private:
    TileObjectPtr _object;
    TileObjectPtr _replacement;
};

// Erases an object that has lost its ground, unless it can float.
class DropOperation final : public BuilderOperation {
public:
    explicit DropOperation(const TileObject& object) : _object(object.Clone()) {}

    std::string Description() const override { return "Drop: " + _object->ToString(); }
    void Apply(EditedLevel& level) override;

private:
    TileObjectPtr _object;
};

} // namespace warren
