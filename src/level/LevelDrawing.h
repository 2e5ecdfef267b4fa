#pragma once

#include "engine/Json.h"
#include "engine/OrderedMap.h"
#include "engine/RecordFwd.h"
#include "engine/Result.h"
#include "level/Level.h"
#include "level/LevelDefinition.h"

#include <filesystem>
#include <memory>
#include <string>
#include <vector>

namespace warren {

// Makes a level from rows of characters, the northern one first:
//
//     DrawLevel({"R.c#",
//                "..pE"}, legend)
//
// '.' is bare ground, a space is nothing, 'R' the rabbit, 'E' the way out and '#' a metal wall. The legend names one or
// more objects for each other character, here "crate_wood" for 'c' and "plate_wood crate_wood" for 'p'. They stand on
// ground, unless one of them is ground itself or the text begins with '~', as in "~river".
//
// An object's id is its character, followed by A, B... for the further cells with that character (counted from the
// west, row by row from the south) and by 2, 3... for the further objects on a cell.
std::shared_ptr<LevelDefinition> DrawLevel(const std::vector<std::string>& rows,
                                           const OrderedMap<std::string>& legend = {});

// A whole level as people draw it in a file.
struct LevelDrawing {
    std::vector<std::string> rows;
    OrderedMap<std::string> legend;
    OrderedMap<JsonText> objects; // further settings of an object by its id, as in a stored level
    OrderedMap<LinkedGroundGroup> linkedGroundGroupById;
    Theme theme = Theme::Forest;

    // If the drawing is invalid, throws std::invalid_argument with a description of the fault.
    std::shared_ptr<LevelDefinition> MakeLevel() const;
};

template<> Record<LevelDrawing> Describe();

// Reads a file with a stored level or a drawing. A drawing may also have an "id" and a "name". Errors contain the name
// of the file. The catalogue must be loaded.
Result<Level> ReadLevelFile(const std::filesystem::path& file);

} // namespace warren
