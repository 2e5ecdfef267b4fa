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

// What the menu of a selected object shows for one of its options.
struct ObjectOption {
    TileObjectOption type = TileObjectOption::Undefined;
    bool isEnabled = true;
    std::optional<bool> isOn = {};      // of one that switches something
    std::optional<int32_t> number = {}; // a speed
    std::string cardName = {};          // the entity whose card it shows; empty: its own picture
    bool isMirrored = false;            // for what turns counter-clockwise

    friend bool operator==(const ObjectOption&, const ObjectOption&) = default;
};

// Where the choice is made when a click alone doesn't say enough.
enum class OptionEditor { None, Speed, Path, Links, Contents, Family, Notes, Realms, LevelPacks, CommunityFilters };

namespace ObjectOptions {

// In their order. Everything can be deleted.
std::vector<ObjectOption> Of(const EditedLevel& level, const TileObject& object);

OptionEditor EditorOf(TileObjectOption type);

// What a click does to the object. Null for what opens an editor.
std::unique_ptr<BuilderOperation> Choose(const EditedLevel& level, const TileObject& object, TileObjectOption type);

} // namespace ObjectOptions

} // namespace warren
