#pragma once

#include "builder/operations/ObjectOperation.h"

#include <string>

namespace warren {

// Makes another member of its family of an object, which keeps its id, its links and its ways.
//
// The family of the ground is that of a cell: ice and holes come on top of the ground that is there, and go for it.
class ChangeKindOperation final : public ObjectOperation {
public:
    ChangeKindOperation(const TileObject& object, std::string toName)
        : ObjectOperation("Change Kind", object), _toName(std::move(toName)) {}

private:
    void Change(EditedLevel& level, const TileObjectPtr& object) override;
    std::string _toName;
};

} // namespace warren
