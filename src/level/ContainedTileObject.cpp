/*
 * Hashes and compares contained objects by id, name and feature mask, where a missing mask counts
 * as 0.
 */
#include "level/ContainedTileObject.h"

#include "engine/Record.h"
#include "engine/Reproducible.h"

namespace warren {

int32_t ContainedTileObject::GetHashCode() const {
    SequenceHash hash;
    hash.Add(id.empty() ? 0 : StringHash(id));
    hash.Add(name.empty() ? 0 : StringHash(name));
    hash.Add(static_cast<int32_t>(StartFeatureMask()));
    return hash.Value();
}

// Only `other` can hold wildcards, so the sides aren't interchangeable: id "a" matches an `other`
// with an empty id, but not the other way round.
bool ContainedTileObject::operator==(const ContainedTileObject& other) const {
    return (other.id.empty() || id == other.id) && (other.name.empty() || name == other.name) &&
           StartFeatureMask() == other.StartFeatureMask();
}

template<> Record<ContainedTileObject> Describe() {
    return {
        {"id", &ContainedTileObject::id},
        {"name", &ContainedTileObject::name},
        {"startFeatureMask", &ContainedTileObject::startFeatureMask},
    };
}

} // namespace warren
