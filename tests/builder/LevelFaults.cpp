/*
 * Describes inconsistencies in a level as text that a test can print. One check reads just the
 * definition and looks for links, ground groups and hole pairs that name missing objects. The
 * other turns the entities of two environments into one text per id and compares these texts. Both
 * give up at the first problem, and an empty string means that there is none.
 */
#include "LevelFaults.h"

#include "engine/RecordJson.h"
#include "level/LevelDefinition.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/entities/ground/GroundComponent.h"
#include "simulation/entities/ground/GroundedComponent.h"

#include <algorithm>
#include <map>

namespace warren {

namespace {

// Describes all properties of the entities that an edit could get wrong.
std::map<std::string, std::string> Describe(const LevelEnvironment& environment) {
    std::map<std::string, std::string> entities;
    for (const LevelEntity* entity : environment.AllEntities()) {
        std::string& text = entities[entity->Id()];
        // Appends instead of assigning, so that two entities with the same id give a longer text
        // and show up as a difference.
        text += entity->entityName + " " + entity->StateDescription() + ToJson(*entity->tileObject);
        if (const GroundedComponent* grounded = entity->groundedComponent) {
            text += grounded->groundEntityToCenterTo ? " on " + grounded->groundEntityToCenterTo->Id() : " on nothing";
            text += grounded->isStuck ? " stuck" : "";
        }
        if (const GroundComponent* ground = entity->groundComponent) {
            text += ground->isGround ? " ground" : "";
            // The ids keep the order of GroundedEntities(), so the same entities in another order
            // count as a difference.
            for (const LevelEntity* other : ground->GroundedEntities())
                text += " below " + other->Id();
        }
    }
    return entities;
}

} // namespace

std::string FindLooseLink(const LevelDefinition& definition) {
    const auto isThere = [&definition](const std::string& id) {
        return definition.TileObjectWithId(id, false) != nullptr;
    };
    for (const auto& [object, container] : definition.TileObjects(false)) {
        if (!std::ranges::all_of(object->linkedObjectIds, isThere))
            return object->ToString() + " is linked to nothing";
    }
    for (const auto& [id, group] : definition.LinkedGroundGroupById()) {
        for (const auto& [switchId, linkedIds] : definition.GetLinkedObjectIdsBySwitchId()) {
            const auto isMember = [&members = group.groundObjectIds](const std::string& linked) {
                return std::ranges::find(members, linked) != members.end();
            };
            // A switch may be linked to one member of a group. With the members a, b and c, links
            // to a and b give 2 and are reported.
            if (std::ranges::count_if(linkedIds, isMember) > 1)
                return switchId + " drives one block twice: " + group.Description();
        }
        // A group with a single member is a fault too, even if that member exists.
        if (group.groundObjectIds.size() < 2 || !std::ranges::all_of(group.groundObjectIds, isThere))
            return "a group of ground misses one: " + group.Description();
    }
    for (const IdPair& pair : definition.LinkedHoleIdPairs()) {
        if (!isThere(pair.id1) || !isThere(pair.id2))
            return "a pair misses a hole: " + ToJson(pair);
    }
    return "";
}

std::string FindDifference(const LevelEnvironment& found, const LevelEnvironment& wanted) {
    const auto actual = Describe(found);
    const auto expected = Describe(wanted);
    for (const auto& [id, text] : expected) {
        const auto entity = actual.find(id);
        if (entity == actual.end())
            return "no entity " + text;
        if (entity->second != text)
            return "an entity is\n" + entity->second + "\ninstead of\n" + text;
    }
    // The loop has found each expected id, so different sizes mean that `found` has ids which
    // `wanted` lacks.
    return actual.size() == expected.size() ? "" : "there are too many entities";
}

} // namespace warren
