#pragma once

#include "builder/operations/BuilderOperation.h"
#include "level/TileObject.h"

#include <string>
#include <string_view>

namespace warren {

// Base for operations that change one object. Does nothing if the object is gone.
class ObjectOperation : public BuilderOperation {
public:
    std::string Description() const override { return _description; }
    void Apply(EditedLevel& level) final;

protected:
    ObjectOperation(std::string_view what, const TileObject& object)
        : _id(object.id), _description(std::string(what) + ": " + object.ToString()) {}

    virtual void Change(EditedLevel& level, const TileObjectPtr& object) = 0;

private:
    std::string _id;
    std::string _description;
};

} // namespace warren
