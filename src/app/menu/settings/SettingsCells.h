#pragma once

#include "app/menu/settings/SettingsCellData.h"
#include "ui/ListCells.h"

#include <memory>
#include <vector>

namespace warren {

// A row of a settings page. Configure() sets the initial value without raising a change event.
class SettingsCell : public IconTextCell {
public:
    virtual void Configure(const SettingsCellData& data);
};

class SettingsButtonCell final : public SettingsCell {
public:
    void Configure(const SettingsCellData& data) override;
};

class SettingsToggleCell final : public SettingsCell {
public:
    void Configure(const SettingsCellData& data) override;
};

// One of several choices. Pressing the row chooses it.
class SettingsChoiceCell final : public SettingsCell {
public:
    void Configure(const SettingsCellData& data) override;
};

class SettingsSliderCell final : public SettingsCell {
public:
    void Configure(const SettingsCellData& data) override;
};

// Lets the player choose one of several texts from a list that opens.
class SettingsDropdownCell final : public SettingsCell {
public:
    void Configure(const SettingsCellData& data) override;
};

// Shows the player's own rabbit at the end of the page.
class SettingsRabbitCell final : public SettingsCell {
public:
    void Configure(const SettingsCellData&) override {}
};

// The rows of a settings page, in order.
class SettingsRows final : public ScrollListDelegate {
public:
    // These functions return the new row, so that the caller can change more of it.
    SettingsButtonCellData& AddButton(std::string term, std::string icon, std::function<void()> onClick);
    SettingsToggleCellData& AddToggle(std::string term, std::string icon, std::function<bool()> getValue,
                                      std::function<void(bool)> onToggle);
    SettingsSliderCellData& AddSlider(std::string term, std::string icon, std::function<float()> getValue,
                                      std::function<void(float)> onValueChanged);
    SettingsDropdownCellData& AddDropdown(std::string term, std::string icon, std::vector<std::string> options,
                                          std::function<int()> getValue, std::function<void(int)> onValueChanged);
    // `text` is shown as it is, not translated.
    void AddChoice(std::string text, std::function<bool()> isChosen, std::function<void()> onChosen);
    void AddHeader(std::string term);
    void AddGiftCode();
    void AddRabbit();

    int GetNumberOfCells(ScrollList& list) override;
    float GetCellViewSize(ScrollList& list, int dataIndex) override;
    CellView& GetCellView(ScrollList& list, int dataIndex) override;

private:
    template<class Data> Data& Add(Data data);

    std::vector<std::unique_ptr<SettingsCellData>> _rows;
};

} // namespace warren
