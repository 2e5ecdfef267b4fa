#include "app/menu/settings/SettingsCells.h"

#include "ui/Button.h"
#include "ui/Child.h"
#include "ui/Dropdown.h"
#include "ui/Label.h"
#include "ui/Picture.h"
#include "ui/Slider.h"
#include "ui/Toggle.h"

namespace warren {

void SettingsCell::Configure(const SettingsCellData& data) {
    if (data.localizationTerm.empty())
        text->SetText(data.localizedText);
    else
        text->SetTerm(data.localizationTerm);
    icon->SetSprite(data.icon);
}

void SettingsButtonCell::Configure(const SettingsCellData& data) {
    SettingsCell::Configure(data);
    Button& button = *GetComponent<Button>();
    button.onClick.Clear();
    button.onClick.AddForever(static_cast<const SettingsButtonCellData&>(data).onClick);
}

void SettingsToggleCell::Configure(const SettingsCellData& data) {
    SettingsCell::Configure(data);
    const auto& row = static_cast<const SettingsToggleCellData&>(data);
    auto& toggle = Child<Toggle>(*this, "toggle");
    toggle.onValueChanged.Clear();
    toggle.SetIsOnSilently(row.getValue());
    toggle.onValueChanged.AddForever(row.onToggle);
}

void SettingsSliderCell::Configure(const SettingsCellData& data) {
    SettingsCell::Configure(data);
    const auto& row = static_cast<const SettingsSliderCellData&>(data);
    auto& slider = Child<Slider>(*this, "slider");
    slider.onValueChanged.Clear();
    slider.onReleased.Clear();
    slider.SetValueSilently(row.getValue());
    slider.onValueChanged.AddForever(row.onValueChanged);
    slider.onReleased.AddForever(row.onReleased);
}

void SettingsDropdownCell::Configure(const SettingsCellData& data) {
    SettingsCell::Configure(data);
    const auto& row = static_cast<const SettingsDropdownCellData&>(data);
    auto& dropdown = Child<Dropdown>(*this, "dropdown");
    dropdown.onValueChanged.Clear();
    dropdown.SetOptions(row.options);
    dropdown.SetValueSilently(row.getValue());
    dropdown.onValueChanged.AddForever(row.onValueChanged);
}

int SettingsRows::GetNumberOfCells(ScrollList&) {
    return static_cast<int>(_rows.size());
}

float SettingsRows::GetCellViewSize(ScrollList& list, int) {
    return list.HeightOf("row");
}

CellView& SettingsRows::GetCellView(ScrollList& list, int dataIndex) {
    const SettingsCellData& data = *_rows[static_cast<size_t>(dataIndex)];
    const auto take = [&]() -> SettingsCell& {
        switch (data.type) {
        case SettingsCellData::Type::Toggle:
            return list.TakeCell<SettingsToggleCell>("toggle_row");
        case SettingsCellData::Type::Slider:
            return list.TakeCell<SettingsSliderCell>("slider_row");
        case SettingsCellData::Type::Dropdown:
            return list.TakeCell<SettingsDropdownCell>("settings_choice_row");
        default:
            return list.TakeCell<SettingsButtonCell>("button_row");
        }
    };
    SettingsCell& cell = take();
    cell.Configure(data);
    return cell;
}

} // namespace warren
