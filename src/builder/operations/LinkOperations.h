#pragma once

#include "builder/operations/ObjectOperation.h"
#include "engine/OrderedMap.h"
#include "level/LevelContent.h"

#include <string>
#include <string_view>
#include <vector>

// Switches and what they drive, and pairs of holes.
namespace warren {

class SetLinkedObjectIdsOperation final : public ObjectOperation {
public:
    SetLinkedObjectIdsOperation(const TileObject& object, std::vector<std::string> toIds)
        : ObjectOperation("Set Linked Object Ids", object), _toIds(std::move(toIds)) {}

private:
    void Change(EditedLevel& level, const TileObjectPtr& object) override;
    std::vector<std::string> _toIds;
};

// Each becomes the other's partner; former partners are free.
class LinkHolesOperation final : public BuilderOperation {
public:
    LinkHolesOperation(std::string firstId, std::string secondId)
        : _firstId(std::move(firstId)), _secondId(std::move(secondId)) {}

    std::string Description() const override { return "Link hole ids: " + _firstId + ", " + _secondId; }
    void Apply(EditedLevel& level) override;

private:
    std::string _firstId;
    std::string _secondId;
};

namespace LinkHelper {

// Nobody is linked to it any more: no switch, and no other hole.
void Unlink(EditedLevel& level, std::string_view objectId);

// Of an object that has come into the level: a copy isn't the partner of the holes that the original was linked to, and
// what it drove may have gone.
void DropLooseLinks(EditedLevel& level, const TileObjectPtr& object);

// How all objects of the level belong together.
struct Links {
    LinkContext context;
    OrderedMap<std::vector<std::string>> linkedObjectIdsBySwitchId;
};
Links AllLinks(const EditedLevel& level);
// As far as the objects are there.
void Restore(EditedLevel& level, const Links& links);

} // namespace LinkHelper

} // namespace warren
