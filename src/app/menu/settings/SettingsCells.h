#pragma once

#include "app/menu/settings/SettingsCellData.h"
#include "ui/ListCells.h"

#include <memory>

namespace warren {

// A row of a settings page. What it shows at first is told to nobody as a change.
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

class SettingsSliderCell final : public SettingsCell {
public:
    void Configure(const SettingsCellData& data) override;
};

class SettingsDropdownCell final : public SettingsCell {
public:
    void Configure(const SettingsCellData& data) override;
};

// The rows of a settings page, in order.
class SettingsRows final : public ScrollListDelegate {
public:
    template<class Data> Data& Add(const char* term, const char* icon) {
        auto data = std::make_unique<Data>(term, icon);
        Data& added = *data;
        _rows.push_back(std::move(data));
        return added;
    }

    int GetNumberOfCells(ScrollList& list) override;
    float GetCellViewSize(ScrollList& list, int dataIndex) override;
    CellView& GetCellView(ScrollList& list, int dataIndex) override;

private:
    std::vector<std::unique_ptr<SettingsCellData>> _rows;
};

} // namespace warren
