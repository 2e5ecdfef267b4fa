#pragma once

#include "builder/BuilderManager.h"

#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace warren {

// Changes one property of an object. It keeps only the object's id, because the object can be removed at any time; then
// the editor has nothing to show.
class ObjectEditor {
public:
    ObjectEditor(BuilderManager& manager, std::string objectId) : _manager(manager), _objectId(std::move(objectId)) {}

    const std::string& ObjectId() const { return _objectId; }

protected:
    ~ObjectEditor() = default;

    BuilderManager& Manager() const { return _manager; }
    EditedLevel& Edited() const { return _manager.GetEditedLevel(); }
    LevelDefinition& Definition() const { return _manager.Definition(); }

    // Null if the object has been removed.
    TileObjectPtr Object() const { return Definition().TileObjectWithId(_objectId, false); }

private:
    BuilderManager& _manager;
    std::string _objectId;
};

} // namespace warren
