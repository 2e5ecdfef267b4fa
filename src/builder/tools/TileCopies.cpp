/*
 * Clones tiles in two passes and returns the result without placing it. The first pass gives each
 * copied object a new id and notes it under the id of the original. The second redirects links
 * with these notes; it has to wait for the first, because a link can lead to an object on a tile
 * that is copied later. The groups of linked ground are then rebuilt from the same notes.
 */
#include "builder/tools/TileCopies.h"

#include "builder/BuilderManager.h"
#include "builder/EntityPlacer.h"

#include <algorithm>
#include <iterator>
#include <map>

namespace warren {

namespace {

using IdsOfCopies = std::map<std::string, std::string, std::less<>>; // the id of each copy, by the id of its original

class Copier {
public:
    explicit Copier(BuilderManager& manager) : _manager(manager) {}

    Tile Copy(const Tile& original) {
        Tile copy{original.coordinate, {}};
        for (const TileObjectPtr& object : original.objects) {
            if (!MayRepeat(object->name))
                continue;
            copy.objects.push_back(object->Clone());
            TileObject& copied = *copy.objects.back();
            copied.id = _ids[object->id] = EntityPlacer::FreeId(_manager.GetEditedLevel());
            if (!copied.containedObject)
                continue;
            // Contents count against the limit of their own kind. If that is used up, the
            // container is still copied, but empty.
            if (MayRepeat(copied.containedObject->name))
                copied.containedObject->id = EntityPlacer::FreeId(_manager.GetEditedLevel());
            else
                copied.containedObject.reset();
        }
        return copy;
    }

    // Links among the originals become links among the copies. Links to other objects stay.
    void LinkCopies(const Tile& copy) const {
        for (const TileObjectPtr& object : copy.objects) {
            for (std::string& id : object->linkedObjectIds)
                id = CopyOf(id);
        }
    }

    std::vector<LinkedGroundGroup> CopyGroups() const {
        std::vector<LinkedGroundGroup> copies;
        for (const auto& [id, group] : _manager.Definition().LinkedGroundGroupById()) {
            LinkedGroundGroup copy{EntityPlacer::FreeId(_manager.GetEditedLevel()), {}, group.positionalMovement};
            for (const std::string& groundId : group.groundObjectIds) {
                // Grounds that weren't copied are left out. If just one of three grounds in a
                // group was copied, the new group has that one member; if none was, the group is
                // dropped.
                if (const auto ground = _ids.find(groundId); ground != _ids.end())
                    copy.groundObjectIds.push_back(ground->second);
            }
            if (!copy.groundObjectIds.empty())
                copies.push_back(std::move(copy));
        }
        return copies;
    }

private:
    // Returns the id of the object's copy. For a ground of a moving block, that can be the copy of any ground of the
    // block.
    std::string CopyOf(const std::string& id) const {
        // The object's own copy comes first, then those of its block. If a link leads to ground a
        // of the block {a, b} and only b was copied, it now leads to the copy of b. Without a
        // candidate the id stays as it is.
        const LinkedGroundGroup* block = _manager.Definition().GetLinkedGroundGroup(id);
        std::vector<std::string> candidates = {id};
        if (block)
            std::ranges::copy(block->groundObjectIds, std::back_inserter(candidates));
        const auto copied = std::ranges::find_if(candidates, [this](const auto& each) { return _ids.contains(each); });
        return copied == candidates.end() ? id : _ids.find(*copied)->second;
    }

    // Each call for a kind that isn't required counts as one use, so call it once per object. The
    // count covers all tiles of this Copier: with 2 placements left, the checks are 2 > 0, 2 > 1
    // and 2 > 2, so the third copy is refused.
    bool MayRepeat(std::string_view name) {
        return !_manager.GetEditedLevel().Requires(name) &&
               _manager.PlacementsLeft(name) > _countByName[std::string(name)]++;
    }

    BuilderManager& _manager;
    IdsOfCopies _ids;
    std::map<std::string, int> _countByName;
};

} // namespace

TileCopies TileCopies::Of(const std::vector<Tile>& originals, BuilderManager& manager) {
    Copier copier(manager);
    TileCopies copies;
    for (const Tile& tile : originals)
        copies.tiles.push_back(copier.Copy(tile));
    for (const Tile& copy : copies.tiles)
        copier.LinkCopies(copy);
    copies.groups = copier.CopyGroups();
    return copies;
}

} // namespace warren
