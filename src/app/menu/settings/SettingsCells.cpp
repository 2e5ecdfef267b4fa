/*
 * Keeps the rows of a settings page as data and turns them into cells when the scroll list asks
 * for them. The Add functions append a description with its callbacks to `_rows`, and the list
 * then asks for the count, the height and the cell at an index. TemplateOf names the layout of a
 * row, which decides both its height and the class of its cell. Configure then fills the cell,
 * replacing the handlers it had and reading the value anew.
 */
#include "app/menu/settings/SettingsCells.h"

#include "app/menu/settings/RedeemGiftCell.h"
#include "ui/Button.h"
#include "ui/Child.h"
#include "ui/ColorPalette.h"
#include "ui/Dropdown.h"
#include "ui/Label.h"
#include "ui/Picture.h"
#include "ui/Slider.h"
#include "ui/Toggle.h"

namespace warren {

namespace {

constexpr std::string_view IconColors[] = {"charmed", "gems", "success", "burned", "gold"};

const char* TemplateOf(const SettingsCellData& data) {
    switch (data.type) {
    case SettingsCellData::Type::Header:
        return "header_row";
    case SettingsCellData::Type::Slider:
        return "slider_row";
    case SettingsCellData::Type::Toggle:
        // A choice is a toggle in the data too; only `allowDeselect` tells the two apart.
        return static_cast<const SettingsToggleCellData&>(data).allowDeselect ? "toggle_row" : "chosen_row";
    case SettingsCellData::Type::Dropdown:
        return "choice_row";
    case SettingsCellData::Type::GiftCode:
        return "gift_code_row";
    case SettingsCellData::Type::Rabbit:
        return "rabbit_row";
    // Only Button gets here, which is what makes the cast valid. A new type needs its own case, or
    // it would be cast to a struct that it isn't.
    default:
        return static_cast<const SettingsButtonCellData&>(data).getValue ? "key_row" : "button_row";
    }
}

} // namespace

void SettingsCell::Configure(const SettingsCellData& data) {
    // Rows from AddChoice have no term, so a text such as "1920x1080" is shown untranslated.
    if (data.localizationTerm.empty())
        text->SetText(data.localizedText);
    else
        text->SetTerm(data.localizationTerm);
    // The layout of a row may have no icon, and the calls below need one.
    if (!icon)
        return;
    icon->SetSprite(data.icon);
    icon->SetColor(MediaOf(*this).palette.Get(data.iconColor));
}

void SettingsButtonCell::Configure(const SettingsCellData& data) {
    SettingsCell::Configure(data);
    Button& button = *GetComponent<Button>();
    // Drops the handler from an earlier Configure, or one press would run both.
    button.onClick.Clear();
    const auto& row = static_cast<const SettingsButtonCellData&>(data);
    button.onClick.AddForever(row.onClick);
    // TemplateOf gives "key_row" to just these rows, so the "value" label is looked up only for
    // that layout.
    if (row.getValue)
        Child<Label>(*this, "value").SetText(row.getValue());
}

void SettingsToggleCell::Configure(const SettingsCellData& data) {
    SettingsCell::Configure(data);
    const auto& row = static_cast<const SettingsToggleCellData&>(data);
    auto& toggle = Child<Toggle>(*this, "toggle");
    // The order matters: the old handler is removed, the value is set silently, and only then is
    // the new handler added. Showing a row is thus not mistaken for a change by the player.
    toggle.onValueChanged.Clear();
    toggle.SetIsOnSilently(row.getValue());
    toggle.onValueChanged.AddForever(row.onToggle);
}

void SettingsChoiceCell::Configure(const SettingsCellData& data) {
    SettingsCell::Configure(data);
    const auto& row = static_cast<const SettingsToggleCellData&>(data);
    // The mark shows the value at this moment. A press doesn't move it; the page has to configure
    // its rows again, as it does through ShowAnew after a new resolution.
    Child<Picture>(*this, "mark").Owner().SetActive(row.getValue());
    Button& button = *GetComponent<Button>();
    button.onClick.Clear();
    // Refers to the data in `_rows`, not to a copy, so that data must exist for as long as the row
    // can be pressed. A press on the row already chosen does nothing, which is why a choice can't
    // be switched off.
    button.onClick.AddForever([&row] {
        if (!row.getValue())
            row.onToggle(true);
    });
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
    // Cleared before the options are replaced, so that no change on the way can reach the old
    // handler. The options come before the value, because the value is an index into them.
    dropdown.onValueChanged.Clear();
    dropdown.SetOptions(row.options);
    dropdown.SetValueSilently(row.getValue());
    dropdown.onValueChanged.AddForever(row.onValueChanged);
}

template<class Data> Data& SettingsRows::Add(Data data) {
    // The size before the row is appended is the index it will get, and the colors repeat after
    // five: rows 0 and 5 are both "charmed". A header uses up a color too.
    data.iconColor = IconColors[_rows.size() % std::size(IconColors)];
    // Each row has its own allocation, so the reference returned here and those held by cells stay
    // valid when the vector grows.
    auto row = std::make_unique<Data>(std::move(data));
    Data& added = *row;
    _rows.push_back(std::move(row));
    return added;
}

SettingsButtonCellData& SettingsRows::AddButton(std::string term, std::string icon, std::function<void()> onClick) {
    SettingsButtonCellData row(std::move(term), std::move(icon));
    row.onClick = std::move(onClick);
    return Add(std::move(row));
}

SettingsToggleCellData& SettingsRows::AddToggle(std::string term, std::string icon, std::function<bool()> getValue,
                                                std::function<void(bool)> onToggle) {
    SettingsToggleCellData row(std::move(term), std::move(icon));
    row.getValue = std::move(getValue);
    row.onToggle = std::move(onToggle);
    return Add(std::move(row));
}

SettingsSliderCellData& SettingsRows::AddSlider(std::string term, std::string icon, std::function<float()> getValue,
                                                std::function<void(float)> onValueChanged) {
    SettingsSliderCellData row(std::move(term), std::move(icon));
    row.getValue = std::move(getValue);
    row.onValueChanged = std::move(onValueChanged);
    return Add(std::move(row));
}

SettingsDropdownCellData& SettingsRows::AddDropdown(std::string term, std::string icon,
                                                    std::vector<std::string> options, std::function<int()> getValue,
                                                    std::function<void(int)> onValueChanged) {
    SettingsDropdownCellData row(std::move(term), std::move(icon));
    row.options = std::move(options);
    row.getValue = std::move(getValue);
    row.onValueChanged = std::move(onValueChanged);
    return Add(std::move(row));
}

void SettingsRows::AddChoice(std::string text, std::function<bool()> isChosen, std::function<void()> onChosen) {
    // The handler ignores its bool, because SettingsChoiceCell calls it with true only. Clearing
    // `allowDeselect` below is what selects that cell instead of an ordinary toggle.
    SettingsToggleCellData& row =
        AddToggle("", "", std::move(isChosen), [onChosen = std::move(onChosen)](bool) { onChosen(); });
    row.localizedText = std::move(text);
    row.allowDeselect = false;
}

void SettingsRows::AddHeader(std::string term) {
    Add(SettingsCellData(SettingsCellData::Type::Header, std::move(term)));
}

void SettingsRows::AddGiftCode() {
    Add(SettingsCellData(SettingsCellData::Type::GiftCode));
}

void SettingsRows::AddRabbit() {
    Add(SettingsCellData(SettingsCellData::Type::Rabbit));
}

int SettingsRows::GetNumberOfCells(ScrollList&) {
    return static_cast<int>(_rows.size());
}

float SettingsRows::GetCellViewSize(ScrollList& list, int dataIndex) {
    // Uses the same template name as GetCellView, so the height belongs to the layout that will be
    // shown.
    return list.HeightOf(TemplateOf(*_rows[static_cast<size_t>(dataIndex)]));
}

CellView& SettingsRows::GetCellView(ScrollList& list, int dataIndex) {
    const SettingsCellData& data = *_rows[static_cast<size_t>(dataIndex)];
    const std::string_view name = TemplateOf(data);
    // Pairs each layout with its class, and has to agree with TemplateOf, because Configure casts
    // the data to the struct that the class expects. Both "key_row" and "button_row" reach the
    // last return, since SettingsButtonCell serves the two. A new layout needs a branch here, or
    // it would be taken as a button.
    const auto take = [&]() -> SettingsCell& {
        if (name == "header_row")
            return list.TakeCell<SettingsCell>(name);
        if (name == "toggle_row")
            return list.TakeCell<SettingsToggleCell>(name);
        if (name == "chosen_row")
            return list.TakeCell<SettingsChoiceCell>(name);
        if (name == "slider_row")
            return list.TakeCell<SettingsSliderCell>(name);
        if (name == "choice_row")
            return list.TakeCell<SettingsDropdownCell>(name);
        if (name == "gift_code_row")
            return list.TakeCell<RedeemGiftCell>(name);
        if (name == "rabbit_row")
            return list.TakeCell<SettingsRabbitCell>(name);
        return list.TakeCell<SettingsButtonCell>(name);
    };
    SettingsCell& cell = take();
    cell.Configure(data);
    return cell;
}

} // namespace warren
