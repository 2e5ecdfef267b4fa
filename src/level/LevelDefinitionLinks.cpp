/*
 * Links switches to what they drive, holes to their partners, and grounds into groups that share
 * one movement. Switches and holes keep the ids of their links on the objects, while groups live
 * in a map, and `_groupIndexByGroundId` gives the position of a ground's group in it. A change to
 * the members must be followed by IndexGroups before a group is looked up by ground. Linking and
 * unlinking grounds also redirect the switches, and raise `onTileObjectLinkUpdated` last, when the
 * data is consistent again.
 */
#include "core/Logger.h"
#include "core/StringExtensions.h"
#include "engine/RecordJson.h"
#include "engine/TextMap.h"
#include "level/LevelDefinition.h"

#include <algorithm>
#include <utility>

// How the objects of a level are linked: switches and what they drive, pairs of holes, and ground
// that moves as one block.
namespace warren {

namespace {

bool Has(std::span<const std::string> ids, std::string_view id) {
    return std::ranges::find(ids, id) != ids.end();
}

void AddOnce(std::vector<std::string>& ids, const std::string& id) {
    if (!Has(ids, id))
        ids.push_back(id);
}

bool IsValid(const std::optional<PositionalMovement>& movement) {
    return movement && movement->IsValid();
}

} // namespace

// Does nothing for an id without an object, so callers may pass ids of grounds that are gone.
void LevelDefinition::RaiseLinkUpdated(std::string_view objectId) {
    if (const TileObjectPtr object = TileObjectWithId(objectId, true))
        onTileObjectLinkUpdated.Raise(object);
}

// For ground "a" in a group of "a", "b" and "c", returns "b" and "c". The list is a copy, so
// erasing the object's own id doesn't touch the group.
std::vector<std::string> LevelDefinition::LinkedTileObjectIds(const TileObject& object) const {
    if (!object.IsGround())
        return object.linkedObjectIds;

    const LinkedGroundGroup* group = GetLinkedGroundGroup(object.id);
    std::vector<std::string> others = group ? group->groundObjectIds : std::vector<std::string>();
    std::erase(others, object.id);
    return others;
}

// -- Switches

TileObjectPtr LevelDefinition::GetLinkedSwitch(std::string_view linkedObjectId) const {
    return First(_index.WithLinkedId(linkedObjectId));
}

// Holes are left out because they use the same field for their partner. Objects without links get
// no entry.
OrderedMap<std::vector<std::string>> LevelDefinition::GetLinkedObjectIdsBySwitchId() const {
    OrderedMap<std::vector<std::string>> linkedIds;
    for (const FoundObject& found : TileObjects(false)) {
        if (!found.object->linkedObjectIds.empty() && !found.object->IsObstacleType(ObstacleType::Hole))
            linkedIds[found.object->id] = found.object->linkedObjectIds;
    }
    return linkedIds;
}

// -- Holes

std::vector<TileObjectPtr> LevelDefinition::GetUnlinkedHoleObjects() const {
    // The look-up by name also covers containers, so contained holes are returned too.
    std::vector<TileObjectPtr> holes;
    for (const FoundObject& found : TileObjectsWithName("hole")) {
        if (found.object->linkedObjectIds.empty())
            holes.push_back(found.object);
    }
    return holes;
}

int LevelDefinition::GetHolePairIndex(std::string_view holeObjectId) const {
    const auto pair = std::ranges::find_if(linkedHoleIdPairs, [&](const IdPair& p) { return p.Has(holeObjectId); });
    return pair == linkedHoleIdPairs.end() ? -1 : static_cast<int>(pair - linkedHoleIdPairs.begin());
}

std::vector<IdPair> LevelDefinition::GetLinkedHoleIdPairs() const {
    std::vector<IdPair> pairs;
    TextSet paired;
    for (const FoundObject& found : TileObjects(false)) {
        const TileObject& hole = *found.object;
        if (!hole.IsObstacleType(ObstacleType::Hole) || hole.linkedObjectIds.empty() || paired.contains(hole.id))
            continue;
        const std::string& partnerId = hole.linkedObjectIds.front();
        // Marks both ids, so that the partner doesn't add the pair again when its turn comes.
        // Holes "b" and "a" that link to each other give the one pair "a", "b". Putting the
        // smaller id first makes pairs equal whichever hole is met first, which
        // UpdateLinkedHoleIdPairs needs to recognise old ones.
        paired.insert({hole.id, partnerId});
        pairs.push_back({std::min(hole.id, partnerId), std::max(hole.id, partnerId)});
    }
    return pairs;
}

void LevelDefinition::UpdateLinkedHoleIdPairs() {
    std::vector<IdPair> left = GetLinkedHoleIdPairs();
    if (linkedHoleIdPairs.empty()) {
        linkedHoleIdPairs = std::move(left);
        return;
    }

    // Surviving pairs keep their place and new ones fill the gaps. If the list was A, B, C and the
    // holes now give A, C, D, then A and C stay at 0 and 2, and D takes the place of B: A, D, C.
    // An old pair beyond the new length can't keep its place: A, B, C reduced to A, C puts C at 1.
    std::vector<std::optional<IdPair>> places(left.size());
    for (size_t i = 0; i < left.size() && i < linkedHoleIdPairs.size(); ++i) {
        const auto survivor = std::ranges::find(left, linkedHoleIdPairs[i]);
        if (survivor != left.end()) {
            places[i] = std::move(*survivor);
            left.erase(survivor);
        }
    }

    // Each filled place took one pair out of `left`, so exactly as many pairs remain as there are
    // free places, and `next` can't run past the end.
    auto next = left.begin();
    linkedHoleIdPairs.clear();
    for (std::optional<IdPair>& place : places)
        linkedHoleIdPairs.push_back(place ? std::move(*place) : std::move(*next++));
}

// -- Ground groups

// An untrusted level may list a ground in several groups. The ground then belongs to the first of them.
void LevelDefinition::IndexGroups() {
    // The values are positions in the map, which can shift when a group is added or removed, so
    // the index is built anew. `try_emplace` doesn't overwrite, which leaves a ground with the
    // first group that lists it.
    _groupIndexByGroundId.clear();
    size_t index = 0;
    for (const auto& [groupId, group] : linkedGroundGroupById) {
        for (const std::string& id : group.groundObjectIds)
            _groupIndexByGroundId.try_emplace(id, index);
        ++index;
    }
}

// The pointer refers into the map, so don't use it after groups have been added or removed.
const LinkedGroundGroup* LevelDefinition::GetLinkedGroundGroup(std::string_view groundObjectId) const {
    const auto index = _groupIndexByGroundId.find(groundObjectId);
    return index == _groupIndexByGroundId.end() ? nullptr : &linkedGroundGroupById.begin()[index->second].second;
}

// Compares the addresses of the groups. The check for null keeps two grounds without a group from
// counting as linked, and a ground isn't linked to itself.
bool LevelDefinition::AreGroundsLinked(const TileObject& ground, const TileObject& other) const {
    const LinkedGroundGroup* group = GetLinkedGroundGroup(ground.id);
    return group && group == GetLinkedGroundGroup(other.id) && ground.id != other.id;
}

std::vector<std::string> LevelDefinition::LinkedGroundIdsForGroupId(std::string_view groupId) const {
    if (groupId.empty())
        LogError(*this, "Trying to get linked ground ids for null ground group id");
    const LinkedGroundGroup* group = linkedGroundGroupById.Find(groupId);
    return group ? group->groundObjectIds : std::vector<std::string>();
}

// A switch must be linked to exactly one ground of a block. With two links, the switch would toggle the block twice. If
// its only link were to a ground that has left the block, the switch would no longer toggle the block.
void LevelDefinition::RedirectLinksToBlock(std::span<const std::string> formerIds,
                                           std::span<const std::string> blockIds) {
    // Without a ground in the block there is no target for the links, and `front` below would have
    // no element to return.
    if (blockIds.empty())
        return;
    for (const auto& [switchId, linkedIds] : GetLinkedObjectIdsBySwitchId()) {
        std::vector<std::string> ids;
        bool drivesBlock = false;
        // The first link to a former ground becomes the one link to the block, and further ones
        // are dropped. With former "a", "b", "c" and block "b", "c", a switch linked to "x", "a",
        // "b" ends with "x", "b": "a" has left and is replaced by the first of the block, and the
        // second link is surplus. Other links keep their order.
        for (const std::string& id : linkedIds) {
            if (!Has(formerIds, id))
                ids.push_back(id);
            else if (!std::exchange(drivesBlock, true))
                ids.push_back(Has(blockIds, id) ? id : blockIds.front());
        }
        if (ids != linkedIds)
            SetLinkedObjectIds(TileObjectWithId(switchId, false), std::move(ids));
    }
}

std::string LevelDefinition::LinkGroundIds(std::span<const std::string> groundIds, const std::string& masterGroundId,
                                           std::optional<PositionalMovement> movement, Random& random) {
    constexpr int GroupIdLength = 8;

    // The master comes first, then its group, then the others with their groups. If "a" is the
    // master in a group with "b", and "c" and "d" are to join, where "d" is in a group with "e",
    // the members are "a", "b", "c", "d" and "e".
    std::vector<std::string> members = {masterGroundId};
    std::vector<std::string> joinedGroupIds;
    const auto addGroup = [&members](const LinkedGroundGroup& group) {
        for (const std::string& id : group.groundObjectIds)
            AddOnce(members, id);
    };

    std::string groupId;
    if (const LinkedGroundGroup* group = GetLinkedGroundGroup(masterGroundId)) {
        groupId = group->id;
        addGroup(*group);
    } else {
        groupId = StringExtensions::RandomAlphaNumericString(GroupIdLength, random);
    }

    for (const std::string& id : groundIds) {
        if (const LinkedGroundGroup* group = GetLinkedGroundGroup(id)) {
            addGroup(*group);
            joinedGroupIds.push_back(group->id);
        } else {
            AddOnce(members, id);
        }
    }
    // Removal waits until the loop is done, because it can shift the positions that
    // GetLinkedGroundGroup relies on. The list may include the master's own group, which the
    // update below creates again under the same id. From here on just copies are used, as the
    // arguments may refer to a deleted group.
    for (const std::string& id : joinedGroupIds)
        linkedGroundGroupById.Remove(id);
    UpdateLinkedGroundGroup(groupId, members, movement);
    return groupId;
}

void LevelDefinition::UpdateLinkedGroundGroup(const std::string& groupId, std::span<const std::string> groundIds,
                                              std::optional<PositionalMovement> movement) {
    std::vector<std::string> members;
    std::vector<TileObjectPtr> grounds;
    for (const std::string& id : groundIds) {
        // Drops repeated ids and ids without an object, so the number of members is that of real
        // grounds.
        const TileObjectPtr ground = Has(members, id) ? nullptr : TileObjectWithId(id, true);
        if (ground) {
            // A ground in a group takes its movement from the group. Its own is cleared, or
            // GetPositionalMovement could fall back to it later.
            ground->positionalMovement.reset();
            members.push_back(id);
            grounds.push_back(ground);
        }
    }

    // Comes before the changes to the map, because `groundIds` may refer to the list of the very
    // group that is replaced or removed below.
    RedirectLinksToBlock(groundIds, members);
    if (members.size() > 1 && IsValid(movement)) {
        linkedGroundGroupById[groupId] = {groupId, members, movement};
    } else {
        linkedGroundGroupById.Remove(groupId);
        if (grounds.size() == 1)
            grounds.front()->positionalMovement = movement;
    }
    IndexGroups();

    // Raised after indexing, so that handlers who ask for the group of a ground get the new one.
    for (const TileObjectPtr& ground : grounds)
        onTileObjectLinkUpdated.Raise(ground);
}

void LevelDefinition::UnlinkGroundIds(std::span<const std::string> groundIds) {
    // A copy, since the argument may refer to the member list of a group that changes below.
    const std::vector<std::string> leavingIds(groundIds.begin(), groundIds.end());
    // Holds whole groups, each once, because the originals change or vanish while their former
    // members and movement are still needed.
    std::vector<LinkedGroundGroup> formerGroups;
    for (const std::string& id : leavingIds) {
        const LinkedGroundGroup* group = GetLinkedGroundGroup(id);
        if (group && std::ranges::find(formerGroups, group->id, &LinkedGroundGroup::id) == formerGroups.end())
            formerGroups.push_back(*group);
    }

    for (const LinkedGroundGroup& former : formerGroups) {
        // If "b" leaves "a", "b", "c", the group goes on with "a" and "c". If "b" and "c" leave,
        // the group is removed and "a" takes over its movement.
        std::vector<std::string> left = former.groundObjectIds;
        std::erase_if(left, [&leavingIds](const std::string& id) { return Has(leavingIds, id); });
        RedirectLinksToBlock(former.groundObjectIds, left);
        if (left.size() > 1) {
            linkedGroundGroupById[former.id].groundObjectIds = std::move(left);
            continue;
        }
        if (const TileObjectPtr last = left.empty() ? nullptr : TileObjectWithId(left.front(), false))
            last->positionalMovement = former.positionalMovement;
        linkedGroundGroupById.Remove(former.id);
    }
    // The loop above finds groups by their own id and not by ground, so indexing once after it is
    // enough.
    IndexGroups();

    // Grounds that stay are told as well, because the set of grounds that they are linked to has
    // changed.
    for (const LinkedGroundGroup& former : formerGroups) {
        for (const std::string& id : former.groundObjectIds)
            RaiseLinkUpdated(id);
    }
}

void LevelDefinition::SetGroupPositionalMovement(std::string_view groupId, std::optional<PositionalMovement> movement) {
    LinkedGroundGroup* group = linkedGroundGroupById.Find(groupId);
    if (!group)
        return;
    if (IsValid(movement)) {
        // The members stay the same, so the index needs no update, unlike after the removal below.
        group->positionalMovement = movement;
        return;
    }
    linkedGroundGroupById.Remove(groupId);
    IndexGroups();
}

// -- Undo

void LevelDefinition::SetLinkContext(LinkContext context) {
    // Assigns just the groups and pairs of the content; the tiles and their objects stay as they
    // are.
    static_cast<LinkContext&>(*this) = std::move(context);
    IndexGroups();
}

void LevelDefinition::RestoreLinkContext(const LinkContext& context) {
    RestoreLinkedGroundGroupById(context.linkedGroundGroupById);
    RestoreLinkedHoleIdPairs(context.linkedHoleIdPairs);
}

void LevelDefinition::RestoreLinkedGroundGroupById(const OrderedMap<LinkedGroundGroup>& groups) {
    linkedGroundGroupById = groups;
    IndexGroups();
    // Walks over a copy, so that a handler that changes `groups` can't invalidate the loop.
    for (const auto& [groupId, group] : OrderedMap(groups)) {
        for (const std::string& id : group.groundObjectIds)
            RaiseLinkUpdated(id);
    }
}

void LevelDefinition::RestoreLinkedHoleIdPairs(const std::vector<IdPair>& pairs) {
    linkedHoleIdPairs = pairs;
    for (const IdPair& pair : std::vector(pairs)) {
        std::vector<TileObjectPtr> holes;
        for (const FoundObject& found : TileObjects(false)) {
            if (pair.Has(found.object->id))
                holes.push_back(found.object);
        }

        // A hole whose partner is gone loses its link. With both present, each is linked to the
        // other, whatever it was linked to before.
        if (holes.size() == 1) {
            SetLinkedObjectIds(holes[0], {});
            onTileObjectLinkUpdated.Raise(holes[0]);
        } else if (holes.size() == 2) {
            // Both links are set before either event is raised, so a handler never sees a pair
            // linked on one side.
            SetLinkedObjectIds(holes[0], {holes[1]->id});
            SetLinkedObjectIds(holes[1], {holes[0]->id});
            onTileObjectLinkUpdated.Raise(holes[0]);
            onTileObjectLinkUpdated.Raise(holes[1]);
        }
    }
}

} // namespace warren
