#pragma once

#include "engine/EnumNames.h"
#include "level/BuilderItem.h"

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

namespace warren {

class Form;

// A thing that the game doesn't have yet, described by what it does and how it is drawn. Two files are written, from
// which it is to be developed further: the game only knows what lies in `content/entities` and `content/displays`.
class EntityTemplateForm {
public:
    enum class DisplayType : int32_t { Sprite, Skeleton, DirectionalSkeleton };

    // Begins as things of the item's material and layer usually are.
    explicit EntityTemplateForm(const BuilderItem& item);

    // It must live as long as the lines do.
    void Fill(Form& form);

    // As `content/entities` has it.
    std::string Json() const;
    // As `content/displays` has it.
    std::string DisplayJson() const;
    // Whether the game has a thing of that name, or there is a file of it.
    bool IsThere() const;
    const std::string& Name() const { return _name; }
    // The path of the first file. None when the template makes no sense, or can't be written.
    std::optional<std::string> Write() const;

private:
    static DisplayType DisplayTypeOf(const std::string& entityName);

    std::string _name;
    std::string _base = "solid"; // of which it is a kind
    std::vector<std::string> _bases;
    bool _isVariant = false; // which only looks different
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
