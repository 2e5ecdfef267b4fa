#pragma once

#include "builder/BuilderManager.h"

#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace warren {

// Changes one thing about an object of the level. It keeps the id alone: the object may go at any time, and with it all
// that the editor shows.
class ObjectEditor {
public:
    ObjectEditor(BuilderManager& manager, std::string objectId) : _manager(manager), _objectId(std::move(objectId)) {}

    const std::string& ObjectId() const { return _objectId; }

protected:
    ~ObjectEditor() = default;

    BuilderManager& Manager() const { return _manager; }
    EditedLevel& Edited() const { return _manager.GetEditedLevel(); }
    LevelDefinition& Definition() const { return _manager.Definition(); }

    // Null when it has gone.
    TileObjectPtr Object() const { return Definition().TileObjectWithId(_objectId, false); }

private:
    BuilderManager& _manager;
    std::string _objectId;
};

} // namespace warren
