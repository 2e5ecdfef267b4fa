#pragma once

#include "engine/EnumNames.h"
#include "level/BuilderItem.h"

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

namespace warren {

class Form;

// A form for a new kind of entity: what it does, and how it is drawn. It writes two files for further editing. The game
// uses them once they have been moved to `content/entities` and `content/displays`.
class EntityTemplateForm {
public:
    enum class DisplayType : int32_t { Sprite, Skeleton, DirectionalSkeleton };

    // Starts with settings that are usual for the item's material and layer.
    explicit EntityTemplateForm(const BuilderItem& item);

    // This object must outlive the form's lines.
    void Fill(Form& form);

    // The content of the file for `content/entities`.
    std::string Json() const;
    // The content of the file for `content/displays`.
    std::string DisplayJson() const;
    // Whether there already is an entity or a file with this name.
    bool IsThere() const;
    const std::string& Name() const { return _name; }
    // Writes both files, and returns the path of the entity's template. Empty if the template is invalid, or can't be
    // written.
    std::optional<std::string> Write() const;

private:
    static DisplayType DisplayTypeOf(const std::string& entityName);

    std::string _name;
    std::string _base = "solid"; // the template on which the new one is based
    std::vector<std::string> _bases;
    bool _isVariant = false; // whether the new entity only looks different from `_base`
    DisplayType _displayType = DisplayType::Sprite;
    bool _isThemable = false;
    bool _hasAtlasSkin = false;
    bool _isSolid;
    bool _isFlat;
    bool _canBeDestroyed;
    bool _holdsSomething;
    bool _burns;
};

inline constexpr EnumName DisplayTypeNames[] = {{"Sprite", 0}, {"Skeleton", 1}, {"Directional skeleton", 2}};
template<> inline constexpr std::span<const EnumName> NamesOf<EntityTemplateForm::DisplayType> = DisplayTypeNames;

} // namespace warren
