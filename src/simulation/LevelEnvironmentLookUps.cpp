/*
 * Finds entities by object id, name, start coordinate, position or area. Ids and start coordinates
 * are looked up in maps, names by going through _entities, and places by asking overlapWorld for
 * body colliders, which GetEntity turns into entities. The searches by place share the buffers
 * _foundColliders and _foundHits, so a search that starts inside another one overwrites its
 * results. Area searches sort what they find by entity id, so their order doesn't depend on the
 * order in which overlapWorld reports colliders.
 */
#include "level/LevelDefinition.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/entities/ColliderComponent.h"
#include "simulation/entities/ground/GroundComponent.h"
#include "simulation/entities/ground/GroundedComponent.h"

#include <algorithm>
#include <cmath>

namespace warren {

LevelEntity* LevelEnvironment::EntityWithObjectId(std::string_view id) const {
    const auto entity = _entityByObjectId.find(id);
    return entity == _entityByObjectId.end() ? nullptr : entity->second;
}

// With duplicate names, returns the first in the current order of _entities, so the result can
// change once BeginRound has sorted that list.
LevelEntity* LevelEnvironment::EntityWithName(std::string_view entityName) const {
    const auto entity = std::ranges::find(_entities, entityName, &LevelEntity::entityName);
    return entity == _entities.end() ? nullptr : *entity;
}

LevelEnvironment::Entities LevelEnvironment::EntitiesWithName(std::string_view entityName) const {
    Entities found;
    std::ranges::copy_if(_entities, std::back_inserter(found),
                         [entityName](const LevelEntity* entity) { return entity->entityName == entityName; });
    return found;
}

// Returns a reference into the map, or to one shared empty list, so that nothing is copied. The
// caller must not keep it beyond the life of the map's entry.
const LevelEnvironment::Entities& LevelEnvironment::EntitiesWithStartCoordinate(Coordinate coordinate) const {
    static const Entities None;
    const auto cell = _entitiesByStartCoordinate.find(coordinate);
    return cell == _entitiesByStartCoordinate.end() ? None : cell->second;
}

// Goes by where an entity started, not by where it is now; GroundEntityAtPosition answers the
// latter. If several ground entities share the cell, the first in the list wins, and BeginRound
// sorts that list by order.
LevelEntity* LevelEnvironment::GroundEntityAtStartCoordinate(Coordinate coordinate) const {
    for (LevelEntity* entity : EntitiesWithStartCoordinate(coordinate)) {
        if (entity->tileObject->IsGround() && entity->groundComponent)
            return entity;
    }
    return nullptr;
}

const LinkedGroundGroup* LevelEnvironment::LinkedGroundGroupForGroundId(std::string_view groundId) const {
    const auto group = _linkedGroundGroupByGroundId.find(groundId);
    return group == _linkedGroundGroupByGroundId.end() ? nullptr : group->second.get();
}

const PositionalMovement* LevelEnvironment::GetPositionalMovement(const TileObject& tileObject) const {
    const LinkedGroundGroup* group = LinkedGroundGroupForGroundId(tileObject.id);
    // The movement of a linked group takes precedence over the tile's own. A group without a
    // movement, or with an invalid one, falls through to the level definition.
    if (group && group->positionalMovement && group->positionalMovement->IsValid())
        return &*group->positionalMovement;
    return Definition().GetPositionalMovement(tileObject);
}

LevelEnvironment::Entities LevelEnvironment::EntitiesAtPosition(Vector2 position, const EntityTest& test) const {
    overlapWorld.FindAt(position, _foundColliders, ColliderLayer::BodyMask);
    return EntitiesFromColliders(_foundColliders, test);
}

LevelEnvironment::Entities LevelEnvironment::EntitiesWithinRadius(float radius, Vector2 position,
                                                                  const EntityTest& test) const {
    overlapWorld.FindOverlapping(Shape::Circle(position, radius), _foundColliders, ColliderLayer::BodyMask);
    return EntitiesFromColliders(_foundColliders, test);
}

// Fills a list of the caller, so that one who searches often can reuse its memory. Earlier
// contents are lost.
void LevelEnvironment::FindEntitiesWithinRadius(float radius, Vector2 position, Entities& found) const {
    overlapWorld.FindOverlapping(Shape::Circle(position, radius), _foundColliders, ColliderLayer::BodyMask);
    FindEntitiesOf(_foundColliders, found);
}

LevelEnvironment::Entities LevelEnvironment::EntitiesWithinRect(const Rect& rect, const EntityTest& test) const {
    overlapWorld.FindOverlapping(Shape::Box(rect), _foundColliders, ColliderLayer::BodyMask);
    return EntitiesFromColliders(_foundColliders, test);
}

// Runs the test only after _foundColliders is no longer needed, because the test may itself search for entities.
LevelEnvironment::Entities LevelEnvironment::EntitiesFromColliders(std::span<const ColliderId> colliders,
                                                                   const EntityTest& test) const {
    Entities found;
    FindEntitiesOf(colliders, found);
    // An empty test lets all entities pass.
    if (test)
        std::erase_if(found, [&test](const LevelEntity* entity) { return !test(*entity); });
    return found;
}

void LevelEnvironment::FindEntitiesOf(std::span<const ColliderId> colliders, Entities& found) const {
    // Adds one entry per collider and doesn't look for duplicates.
    found.clear();
    for (const ColliderId id : colliders)
        found.push_back(GetEntity(id));
    std::ranges::sort(found, {}, &LevelEntity::Id);
}

// Keeps the order in which FindAlong reports the hits, unlike the area searches, which sort by id.
LevelEnvironment::Entities LevelEnvironment::EntitiesWithinSegment(Vector2 from, Vector2 to) const {
    Entities found;
    overlapWorld.FindAlong(from, to, _foundHits, ColliderLayer::BodyMask);
    for (const SegmentHit& hit : _foundHits)
        found.push_back(GetEntity(hit.collider));
    return found;
}

// The collider must still exist in overlapWorld and its owner must be a ColliderComponent, because
// neither is checked here.
LevelEntity* LevelEnvironment::GetEntity(ColliderId collider) const {
    return static_cast<ColliderComponent*>(overlapWorld.Find(collider)->owner)->entity;
}

// If several entities pass the test, returns the one with the lowest id.
template<class Test> LevelEntity* LevelEnvironment::FirstEntityAtPosition(Vector2 position, const Test& test) const {
    overlapWorld.FindAt(position, _foundColliders, ColliderLayer::BodyMask);
    LevelEntity* first = nullptr;
    // The test runs while _foundColliders is being read, so this test must not search for entities
    // itself.
    for (const ColliderId collider : _foundColliders) {
        LevelEntity* entity = GetEntity(collider);
        // Keeps the lowest id without sorting. If ids 7, 3 and 5 are found and 3 fails the test,
        // first becomes 7, then 5.
        if (test(*entity) && (!first || entity->Id() < first->Id()))
            first = entity;
    }
    return first;
}

LevelEntity* LevelEnvironment::GroundEntityAtPosition(Vector2 position) const {
    return FirstEntityAtPosition(
        position, [](const LevelEntity& entity) { return GroundComponentExtensions::IsGround(&entity); });
}

// Static means that the entity has no movementComponent. Looks at what covers the centre of the
// cell now, whatever its start coordinate.
LevelEntity* LevelEnvironment::GroundedStaticEntityAtCoordinate(Coordinate coordinate) const {
    return FirstEntityAtPosition(CenterForCoordinate(coordinate), [](const LevelEntity& entity) {
        return !entity.movementComponent && GroundedComponentExtensions::IsGrounded(&entity);
    });
}

Coordinate LevelGrid::CoordinateAt(Vector2 position) {
    // Floor is needed for negative positions: -0.5 belongs to cell -1, but a cast alone would cut
    // it to 0 and merge two cells.
    return {static_cast<int32_t>(std::floor(position.x)), static_cast<int32_t>(std::floor(position.y))};
}

// Empty for a null entity and for one that isn't in the environment.
std::optional<Coordinate> NearestCoordinate(const LevelEntity* entity) {
    if (!entity || !entity->IsInEnvironment())
        return {};
    return LevelEnvironment::CoordinateAt(entity->WorldCenter());
}

} // namespace warren
