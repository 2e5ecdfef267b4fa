#pragma once

#include "builder/operations/ObjectOperation.h"

#include <string>

namespace warren {

// Changes an object to another kind of its family. It keeps its id, links and paths.
//
// The ground's family also has ice and holes, which are separate objects on top of plain ground. Changing to one of
// them places it there, and changing back removes it.
class ChangeKindOperation final : public ObjectOperation {
public:
    ChangeKindOperation(const TileObject& object, std::string toName)
        : ObjectOperation("Change Kind", object), _toName(std::move(toName)) {}

private:
    void Change(EditedLevel& level, const TileObjectPtr& object) override;
    std::string _toName;
};

} // namespace warren
