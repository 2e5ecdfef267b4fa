#pragma once

#include "builder/kinds/TileObjectOption.h"

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace warren {

class BuilderOperation;
struct EditedLevel;
struct TileObject;

// What a button in the menu of the selected object shows.
struct ObjectOption {
    TileObjectOption type = TileObjectOption::Undefined;
    bool isEnabled = true;
    std::optional<bool> isOn = {};      // whether the option is on; empty if it can't be switched on and off
    std::optional<int32_t> number = {}; // the speed that the button shows
    std::string cardName = {};          // kind whose sprite the button shows; if empty, it shows the option's icon
    bool isMirrored = false;            // mirrors the icon, because the object rotates counter-clockwise

    friend bool operator==(const ObjectOption&, const ObjectOption&) = default;
};

// What opens when the option is clicked. `None` if the click changes the object directly.
enum class OptionEditor { None, Speed, Path, Links, Contents, Family, Notes, Realms, LevelPacks, CommunityFilters };

namespace ObjectOptions {

// The object's options in display order, ending with "delete".
std::vector<ObjectOption> Of(const EditedLevel& level, const TileObject& object);

OptionEditor EditorOf(TileObjectOption type);

// Returns the operation that a click on the option carries out. Null if the click opens an editor, or if the option
// can't be changed now.
std::unique_ptr<BuilderOperation> Choose(const EditedLevel& level, const TileObject& object, TileObjectOption type);

} // namespace ObjectOptions

} // namespace warren
