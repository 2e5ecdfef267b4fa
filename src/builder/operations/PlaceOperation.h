#pragma once

#include "builder/operations/BuilderOperation.h"
#include "level/TileObject.h"

#include <string>

namespace warren {

// Puts an object on the cell that it names, with all that has to make way for it. It gets an id when it has none, or
// one that is already there.
class PlaceOperation final : public BuilderOperation {
public:
    // Floating, it gets no ground.
    explicit PlaceOperation(const TileObject& object, bool shouldFloat = false)
        : _object(object.Clone()), _shouldFloat(shouldFloat) {}

    std::string Description() const override { return "Place: " + _object->ToString(); }
    void Apply(EditedLevel& level) override;

private:
    TileObjectPtr _object;
    bool _shouldFloat;
};

// Takes an object out of the level, with what stands on it and all links to it.
class EraseOperation final : public BuilderOperation {
public:
    // Ground that is replaced by ground of its type keeps what stands on it.
    explicit EraseOperation(const TileObject& object, const TileObject* replacement = nullptr);

    std::string Description() const override { return "Erase: " + _object->ToString(); }
    void Apply(EditedLevel& level) override;

private:
    TileObjectPtr _object;
    TileObjectPtr _replacement;
};

// Lets an object go whose ground has gone. What floats here stays.
class DropOperation final : public BuilderOperation {
public:
    explicit DropOperation(const TileObject& object) : _object(object.Clone()) {}

    std::string Description() const override { return "Drop: " + _object->ToString(); }
    void Apply(EditedLevel& level) override;

private:
    TileObjectPtr _object;
};

} // namespace warren
