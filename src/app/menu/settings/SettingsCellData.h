#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace warren {

// Describes a row of a settings page.
struct SettingsCellData {
    enum class Type { Button, Toggle, Slider, Dropdown, Header, GiftCode, Rabbit };

    Type type;
    std::string localizationTerm;
    std::string localizedText; // shown as it is if there is no term
    std::string icon;
    std::string_view iconColor; // a name in the palette

    explicit SettingsCellData(Type kind, std::string term = {}, std::string picture = {})
        : type(kind), localizationTerm(std::move(term)), icon(std::move(picture)) {}
    virtual ~SettingsCellData() = default;
};

struct SettingsButtonCellData final : SettingsCellData {
    std::function<void()> onClick;
    std::function<std::string()> getValue; // returns the name of the key that the row shows; empty if it shows none

    SettingsButtonCellData(std::string term, std::string picture)
        : SettingsCellData(Type::Button, std::move(term), std::move(picture)) {}
};

struct SettingsToggleCellData final : SettingsCellData {
    bool allowDeselect = true; // if false, the player can't switch the row off, only choose another one
    std::function<void(bool)> onToggle;
    std::function<bool()> getValue;

    SettingsToggleCellData(std::string term, std::string picture)
        : SettingsCellData(Type::Toggle, std::move(term), std::move(picture)) {}
};

struct SettingsSliderCellData final : SettingsCellData {
    std::function<void(float)> onValueChanged;
    std::function<void()> onReleased;
    std::function<float()> getValue;

    SettingsSliderCellData(std::string term, std::string picture)
        : SettingsCellData(Type::Slider, std::move(term), std::move(picture)) {}
};

struct SettingsDropdownCellData final : SettingsCellData {
    std::vector<std::string> options;
    std::function<void(int)> onValueChanged; // gets the index of the option
    std::function<int()> getValue;

    SettingsDropdownCellData(std::string term, std::string picture)
        : SettingsCellData(Type::Dropdown, std::move(term), std::move(picture)) {}
};

} // namespace warren
