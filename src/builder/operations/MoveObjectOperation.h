#pragma once

#include "builder/operations/BuilderOperation.h"
#include "level/TileObject.h"

#include <string>

namespace warren {

// Moves an object to another cell, and possibly turns it. It keeps all its links.
class MoveObjectOperation final : public BuilderOperation {
public:
    MoveObjectOperation(const TileObject& from, const TileObject& to) : _from(from.Clone()), _to(to.Clone()) {}

    std::string Description() const override { return "Move: " + _to->ToString(); }
    void Apply(EditedLevel& level) override;

private:
    TileObjectPtr _from;
    TileObjectPtr _to;
};

} // namespace warren
