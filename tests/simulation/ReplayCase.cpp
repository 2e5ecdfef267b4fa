/*
 * Describes the JSON form of a replay case, and turns its drawing into a level definition that can
 * be played. MakeLevel draws the rows, lays the settings of single objects over what was drawn,
 * and then brings the data that depends on them up to date.
 */
#include "ReplayCase.h"

#include "LevelDrawing.h"

#include "engine/RecordJson.h"

#include <nlohmann/json.hpp>
#include <stdexcept>
#include <utility>

namespace warren {

// Only the description and the rows are required, so a case written by hand can leave out the
// results until they are recorded.
template<> Record<ReplayCase> Describe() {
    return {
        {"about", &ReplayCase::about, Field::Required},
        {"rows", &ReplayCase::rows, Field::Required},
        {"legend", &ReplayCase::legend, Field::OmitEmpty},
        {"objects", &ReplayCase::objects, Field::OmitEmpty},
        {"linkedGroundGroupById", &ReplayCase::linkedGroundGroupById, Field::OmitEmpty},
        {"theme", &ReplayCase::theme},
        {"moves", &ReplayCase::moves},
        {"ticks", &ReplayCase::ticks, Field::OmitEmpty},
        {"endResult", &ReplayCase::endResult},
        {"stateHash", &ReplayCase::stateHash},
        {"replay", &ReplayCase::replay},
    };
}

// Throws std::invalid_argument if the settings name an id that the drawing doesn't contain, or if
// they can't be read into its object.
std::shared_ptr<LevelDefinition> ReplayCase::MakeLevel() const {
    const auto level = DrawLevel(rows, legend);
    for (const auto& [id, settings] : objects) {
        const TileObjectPtr object = level->TileObjectWithId(id, false);
        if (!object)
            throw std::invalid_argument("no object has the id " + id);
        if (const auto failure = ReadOver(*ParseJson(settings.text), *object))
            throw std::invalid_argument(id + ": " + failure->message);
        // The level looks objects up by these two, so it must set them itself.
        auto linkedObjectIds = std::exchange(object->linkedObjectIds, {});
        // Exchanging empties the fields, so the two setters below start from an object without
        // links and content.
        auto containedObject = std::exchange(object->containedObject, {});
        level->SetLinkedObjectIds(object, std::move(linkedObjectIds));
        level->SetContainedObject(object, std::move(containedObject));
    }
    // Follows the loop because the settings of any object may still change what these calls work
    // from.
    level->RestoreLinkedGroundGroupById(linkedGroundGroupById);
    level->UpdateLinkedHoleIdPairs();
    level->PopulateReferenceData();
    level->UpdateCachedData();
    level->theme = theme;
    return level;
}

} // namespace warren
