/*
 * Supplies the hashes, the description text and the stored fields of level content: tiles, ground
 * groups, hole pairs and sand sprites. The hashes build on each other's parts in a fixed order, so
 * reordering the ids gives a different sequence to hash.
 */
#include "level/LevelContent.h"

#include "core/ListExtensions.h"
#include "core/StringExtensions.h"
#include "engine/Record.h"

namespace warren {

// The separator is added only once there is text before it, so the ids "a" and "b" become "a, b".
std::string LinkedGroundGroup::Description() const {
    std::string ids;
    for (const std::string& groundId : groundObjectIds)
        ids += (ids.empty() ? "" : ", ") + groundId;
    return StringExtensions::Bracketed("<b>group id:</b> " + id) +
           StringExtensions::Bracketed(positionalMovement ? positionalMovement->ToString() : "") +
           StringExtensions::Bracketed(ids);
}

// Leaves out the id, as operator== does, so that equal groups get equal hashes. A group without
// movement adds 0.
int32_t LinkedGroundGroup::GetHashCode() const {
    SequenceHash hash;
    hash.Add(ListExtensions::GetSequenceHashCode(groundObjectIds, StringHash));
    hash.Add(positionalMovement ? positionalMovement->GetHashCode() : 0);
    return hash.Value();
}

// Depends on the lower id coming first; swapped ids would make the same two holes a different
// pair.
int32_t IdPair::GetHashCode() const {
    return ListExtensions::GetSequenceHashCode(ToArray(), StringHash);
}

template<> Record<LinkedGroundGroup> Describe() {
    return {
        {"id", &LinkedGroundGroup::id},
        {"groundObjectIds", &LinkedGroundGroup::groundObjectIds},
        {"positionalMovement", &LinkedGroundGroup::positionalMovement},
    };
}

template<> Record<IdPair> Describe() {
    return {
        {"id1", &IdPair::id1},
        {"id2", &IdPair::id2},
    };
}

template<> Record<SpriteNameCoordinate> Describe() {
    return {
        {"spriteName", &SpriteNameCoordinate::spriteName},
        {"coordinate", &SpriteNameCoordinate::coordinate},
    };
}

// The links inherited from LinkContext are listed beside the level's own fields, not as a nested
// record.
template<> Record<LevelContent> Describe() {
    return {
        {"version", &LevelContent::version},
        {"theme", &LevelContent::theme},
        {"gridSize", &LevelContent::gridSize},
        {"tiles", &LevelContent::tiles},
        {"linkedGroundGroupById", &LevelContent::linkedGroundGroupById},
        {"linkedHoleIdPairs", &LevelContent::linkedHoleIdPairs},
        {"sandSpriteNameCoordinates", &LevelContent::sandSpriteNameCoordinates, Field::OmitEmpty},
    };
}

} // namespace warren
