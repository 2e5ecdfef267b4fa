/*
 * Builds a level from rows of characters. DrawLevel translates each character into object names
 * and inserts the objects cell by cell; LevelDrawing::MakeLevel then lays the individual settings,
 * links, contents and ground groups over the result. Faults found on the way are thrown as
 * std::invalid_argument, which ReadLevelFile turns into a Failure with the name of the file.
 */
#include "level/LevelDrawing.h"

#include "engine/RecordFile.h"
#include "level/LocalBuilderItemManager.h"

#include <algorithm>
#include <map>
#include <nlohmann/json.hpp>
#include <sstream>
#include <stdexcept>
#include <utility>

namespace warren {

namespace {

std::string NamesOn(char symbol, const OrderedMap<std::string>& legend) {
    // The legend is asked first, so it can give the built-in characters such as '#' another
    // meaning.
    if (const std::string* names = legend.Find(std::string(1, symbol)))
        return *names;
    switch (symbol) {
    case '.':
        return "";
    case 'R':
        return "rabbit";
    case 'E':
        return "portal_ground";
    case '#':
        return "wall_metal";
    default:
        throw std::invalid_argument(std::string("nothing says what this is: ") + symbol);
    }
}

TileObjectPtr MakeObject(const std::string& name, const std::string& id, Coordinate cell) {
    const TileObjectPtr object = LocalBuilderItemManager::GetTileObject(name);
    if (!object)
        throw std::invalid_argument("no object is named " + name);
    object->id = id;
    object->startCoordinate = cell;
    return object;
}

void DrawCell(LevelDefinition& level, const std::string& names, const std::string& id, Coordinate cell) {
    // The '~' is cut off before the text is split at white space, so it doesn't become part of the
    // first name.
    const bool isBare = names.starts_with('~');
    std::istringstream list(isBare ? names.substr(1) : names);
    std::vector<TileObjectPtr> objects;
    // The first object gets the id of the cell as it is, and later ones append their position:
    // with the id "p", "plate_wood crate_wood" gives "p" and "p2".
    for (std::string name; list >> name;)
        objects.push_back(MakeObject(name, objects.empty() ? id : id + std::to_string(objects.size() + 1), cell));

    const bool hasGround = std::ranges::any_of(objects, [](const TileObjectPtr& object) { return object->IsGround(); });
    // The implied ground goes in ahead of the listed objects. Its id comes from the cell instead
    // of the character, so the numbering of the listed objects doesn't depend on it.
    if (!isBare && !hasGround)
        level.Insert(MakeObject("ground", "ground" + cell.Description(), cell));
    for (const TileObjectPtr& object : objects)
        level.Insert(object);
}

} // namespace

std::shared_ptr<LevelDefinition> DrawLevel(const std::vector<std::string>& rows,
                                           const OrderedMap<std::string>& legend) {
    const auto isAsLong = [&rows](const std::string& row) { return row.size() == rows.front().size(); };
    // The lambda reads rows.front(), so the test for emptiness has to stay on the left of the ||.
    if (rows.empty() || !std::ranges::all_of(rows, isAsLong))
        throw std::invalid_argument("the rows must all be as long as the first");
    const Coordinate size(static_cast<int32_t>(rows.at(0).size()), static_cast<int32_t>(rows.size()));
    auto level = std::make_shared<LevelDefinition>(size);
    std::map<char, int> counts;
    for (int32_t y = 0; y < size.y; ++y) {
        for (int32_t x = 0; x < size.x; ++x) {
            // y counts from the south but the rows start in the north: with two rows, y = 0 reads
            // rows[1]. This walk also fixes the order in which ids are given out, so changing it
            // would rename objects that settings refer to.
            const char symbol = rows.at(static_cast<size_t>(size.y - 1 - y)).at(static_cast<size_t>(x));
            if (symbol == ' ')
                continue;
            std::string id(1, symbol);
            // The count before the increment is 0 for the first cell, which keeps the bare
            // character. The second cell has count 1 and appends 'A', the third appends 'B', so
            // three cells with 'c' become "c", "cA" and "cB".
            if (const int count = counts[symbol]++)
                id += static_cast<char>('A' + count - 1);
            DrawCell(*level, NamesOn(symbol, legend), id, {x, y});
        }
    }
    level->PopulateReferenceData();
    level->UpdateCachedData();
    return level;
}

std::shared_ptr<LevelDefinition> LevelDrawing::MakeLevel() const {
    const auto level = DrawLevel(rows, legend);
    for (const auto& [id, settings] : objects) {
        const TileObjectPtr object = level->TileObjectWithId(id, false);
        if (!object)
            throw std::invalid_argument("no object has the id " + id);
        // The settings are read into the object that already stands in the level, so writing its
        // links and contents directly goes past the index.
        if (const auto failure = ReadOver(*ParseJson(settings.text), *object))
            throw std::invalid_argument(id + ": " + failure->message);
        // Sets the links and the contents through LevelDefinition, which has an index of both.
        auto linkedObjectIds = std::exchange(object->linkedObjectIds, {});
        // Both fields are emptied before the first setter runs, so that the setters don't meet
        // links or contents which were never added to the index.
        auto containedObject = std::exchange(object->containedObject, {});
        level->SetLinkedObjectIds(object, std::move(linkedObjectIds));
        level->SetContainedObject(object, std::move(containedObject));
    }
    level->RestoreLinkedGroundGroupById(linkedGroundGroupById);
    level->UpdateLinkedHoleIdPairs();
    // DrawLevel has already done this and the next step, but settings, links and groups have
    // changed since then.
    level->PopulateReferenceData();
    level->UpdateCachedData();
    level->theme = theme;
    return level;
}

Result<Level> ReadLevelFile(const std::filesystem::path& file) {
    Result<Level> level = ReadRecord<Level>(file);
    // A file that can't be read as a Level, or that has a stored definition, is returned at this
    // point. Otherwise the same file is read again as a drawing, and the Level from the first
    // reading receives the definition, keeping its other fields.
    if (!level || !level->jsonDefinition.empty())
        return level;
    const Result<LevelDrawing> drawing = ReadRecord<LevelDrawing>(file);
    if (!drawing)
        return Failure{drawing.Error()};
    try {
        // Only std::invalid_argument becomes a Failure; other exceptions go on to the caller.
        level->StoreLevelDefinition(*drawing->MakeLevel());
    } catch (const std::invalid_argument& error) {
        return Failure{file.string() + ": " + error.what()};
    }
    return level;
}

template<> Record<LevelDrawing> Describe() {
    return {
        {"rows", &LevelDrawing::rows, Field::Required},
        {"legend", &LevelDrawing::legend, Field::OmitEmpty},
        {"objects", &LevelDrawing::objects, Field::OmitEmpty},
        {"linkedGroundGroupById", &LevelDrawing::linkedGroundGroupById, Field::OmitEmpty},
        {"theme", &LevelDrawing::theme},
    };
}

} // namespace warren
