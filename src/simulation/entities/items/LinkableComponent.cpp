/*
 * Answers which entities are linked to an entity. The base class stores links one by one in a
 * list, whereas ground derives them on demand from the level's groups of ground ids. Both answer
 * through the same virtual methods, so callers needn't know which kind they have.
 */
#include "simulation/entities/items/LinkableComponent.h"

#include "level/LevelContent.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/entities/LevelEntity.h"
#include "simulation/entities/machines/ToggleComponent.h"

#include <algorithm>
#include <utility>

namespace warren {

void LinkableComponent::OnPool() {
    _linkedEntities.clear();
}

void LinkableComponent::LinkEntity(LevelEntity& other) {
    // The qualified name bypasses the override, so the check concerns the stored list even for
    // ground.
    if (LinkableComponent::IsLinked(other))
        return;
    // The link goes one way: the other entity's list is unchanged.
    _linkedEntities.push_back(&other);
    other.hasBeenLinked = true;
}

void LinkableComponent::UnlinkEntity(const LevelEntity& other) {
    std::erase(_linkedEntities, &other);
}

void LinkableComponent::UnlinkAll() {
    // Iterates over a detached list, since unlinking an entity that is linked to itself would
    // otherwise change the list during the loop.
    for (const LevelEntity* other : std::exchange(_linkedEntities, {})) {
        if (other->linkableComponent)
            other->linkableComponent->UnlinkEntity(*entity);
        // Toggles keep their own list of switches, which must forget this entity too.
        if (other->toggleComponent)
            std::erase(other->toggleComponent->linkedSwitches, entity);
    }
}

bool LinkableComponent::IsLinked(const LevelEntity& other) const {
    return std::ranges::find(_linkedEntities, &other) != _linkedEntities.end();
}

LevelEntity* LinkableComponent::NextLinkedEntity() const {
    const auto& linked = LinkedEntities();
    return linked.empty() ? nullptr : linked.front();
}

const std::vector<LevelEntity*>& GroundLinkableComponent::LinkedEntities() const {
    // The same buffer is refilled on each call. In a group of a, b and c where c isn't in the
    // level, a gets only b. Ground in no level gets an empty list.
    _groupMembers.clear();
    if (!entity->environment)
        return _groupMembers;
    if (const LinkedGroundGroup* group = entity->environment->LinkedGroundGroupForGroundId(entity->Id())) {
        for (const std::string& id : group->groundObjectIds) {
            LevelEntity* member = entity->environment->EntityWithObjectId(id);
            if (member && member != entity)
                _groupMembers.push_back(member);
        }
    }
    return _groupMembers;
}

bool GroundLinkableComponent::IsLinked(const LevelEntity& other) const {
    if (!entity->environment || &other == entity)
        return false;
    // Compares ids without refilling the buffer, so a list returned by LinkedEntities() stays
    // valid.
    const LinkedGroundGroup* group = entity->environment->LinkedGroundGroupForGroundId(entity->Id());
    return group && std::ranges::find(group->groundObjectIds, other.Id()) != group->groundObjectIds.end();
}

namespace LinkableComponentExtensions {

bool IsLinkedTo(const LevelEntity* entity, const LevelEntity* other) {
    return entity && other && entity->linkableComponent && entity->linkableComponent->IsLinked(*other);
}

bool HasLinkedEntity(const LevelEntity* entity) {
    return entity && entity->linkableComponent && entity->linkableComponent->HasLinkedEntity();
}

} // namespace LinkableComponentExtensions

} // namespace warren
