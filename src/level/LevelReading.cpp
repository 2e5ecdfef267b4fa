/*
 * Turns the JSON of a stored level into a definition hash and a count of its objects by name. The
 * content is parsed within limits, checked, mended, and stripped of its saved look; then the
 * objects get their kinds from the caller's findKind and each tile is thinned out. The hash is
 * taken last, so it describes the cleaned level and not the raw JSON.
 */
#include "level/LevelReading.h"

#include "engine/RecordJson.h"
#include "level/LevelDefinition.h"
#include "level/SavedLook.h"

#include <set>
#include <utility>

namespace warren {

Result<LevelReading> LevelReading::Read(std::string_view json, Coordinate gridSize, const FindKind& findKind) {
    Result<LevelContent> content = FromJson<LevelContent>(json, LevelLimits);
    if (!content)
        return Failure{content.Error()};
    // The content's own grid size may be missing, but not invalid. It isn't used: the level record's grid size replaces
    // it.
    if (const Coordinate inner = content->gridSize; inner != Coordinate()) {
        if (std::optional<Failure> failure = CheckGridSize(inner))
            return std::move(*failure);
    }
    content->gridSize = gridSize;
    if (LevelMending mending = MendLevel(*content, findKind); mending.failure)
        return std::move(*mending.failure);

    LevelReading reading;
    LevelDefinition level(std::move(*content));
    ForgetSavedLook(level);
    const auto count = [&](const std::string& name) { // unknown names are left out, or a record could list thousands
        const auto kind = findKind(name);
        if (kind)
            ++reading.objectCountByName[name];
        return kind;
    };
    // Counting comes before the thinning, so surplus objects are in the counts although the hash
    // no longer covers them.
    for (const auto& tile : level.Tiles()) {
        for (const TileObjectPtr& object : tile->objects) {
            if (const auto kind = count(object->name))
                object->SetKind(*kind);
            if (const ContainedTileObject* contained = object->GetContainedObject())
                count(contained->name);
        }
        KeepOneInEachLayer(*tile);
    }
    reading.definitionHash = level.GetHashCode();
    return reading;
}

void KeepOneInEachLayer(Tile& tile, const std::function<void(const TileObject& object)>& onRemove) {
    std::set<TileLayer> taken;
    std::erase_if(tile.objects, [&](const TileObjectPtr& object) {
        // An item takes its layer too: of an item followed by a wall in the same layer, only the
        // item stays.
        const bool isFree = taken.insert(object->layer).second;
        if (isFree || object->IsItem())
            return false;
        if (onRemove)
            onRemove(*object);
        return true;
    });
}

} // namespace warren
