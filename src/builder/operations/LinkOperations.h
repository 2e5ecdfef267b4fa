#pragma once

#include "builder/operations/ObjectOperation.h"
#include "engine/OrderedMap.h"
#include "level/LevelContent.h"

#include <string>
#include <string_view>
#include <vector>

// Links between switches and what they toggle, and between two holes.
namespace warren {

class SetLinkedObjectIdsOperation final : public ObjectOperation {
public:
    SetLinkedObjectIdsOperation(const TileObject& object, std::vector<std::string> toIds)
        : ObjectOperation("Set Linked Object Ids", object), _toIds(std::move(toIds)) {}

private:
    void Change(EditedLevel& level, const TileObjectPtr& object) override;
    std::vector<std::string> _toIds;
};

// Makes two holes partners. Their former partners are left without one.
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

// Removes all links to the object, from switches and from its partner if it is a hole.
void Unlink(EditedLevel& level, std::string_view objectId);

// Removes invalid links of a newly placed object: links to objects that no longer exist, and the link of a copied hole
// to the partner of the original.
void DropLooseLinks(EditedLevel& level, const TileObjectPtr& object);

// All links of a level.
struct Links {
    LinkContext context;
    OrderedMap<std::vector<std::string>> linkedObjectIdsBySwitchId;
};
Links AllLinks(const EditedLevel& level);
// Restores the links between objects that still exist.
void Restore(EditedLevel& level, const Links& links);

} // namespace LinkHelper

} // namespace warren
