#pragma once

#include <functional>
#include <string>
#include <utility>
#include <vector>

namespace warren {

// What a row of a settings page changes, and what it says.
struct SettingsCellData {
    enum class Type { Button, Toggle, Slider, Dropdown };

    Type type;
    std::string localizationTerm;
    std::string localizedText; // instead of a term
    std::string icon;

    virtual ~SettingsCellData() = default;

protected:
    SettingsCellData(Type kind, std::string term, std::string picture)
        : type(kind), localizationTerm(std::move(term)), icon(std::move(picture)) {}
};

struct SettingsButtonCellData final : SettingsCellData {
    std::function<void()> onClick;

    SettingsButtonCellData(std::string term, std::string picture)
        : SettingsCellData(Type::Button, std::move(term), std::move(picture)) {}
};

struct SettingsToggleCellData final : SettingsCellData {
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
    std::function<void(int)> onValueChanged;
    std::function<int()> getValue;

    SettingsDropdownCellData(std::string term, std::string picture)
        : SettingsCellData(Type::Dropdown, std::move(term), std::move(picture)) {}
};

} // namespace warren
