#pragma once

#include "admin/toolkit/IconChoice.h"
#include "backend/records/Item.h"
#include "engine/Component.h"
#include "engine/EnumNames.h"
#include "level/Price.h"
#include "ui/Dropdown.h"

#include <algorithm>
#include <concepts>
#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace warren {

class Button;
class ItemSkeletonGraphic;
class Label;
class Picture;
class TextField;

// Shows a record as lines that can be edited. Changes are written into the record immediately, so the record must
// outlive the lines; sending it is up to the caller. An invalid line turns red, leaves the record unchanged, and
// prevents submitting.
//
//     form.AddText("Name", item.displayName);
//     form.AddEnum("Layer", item.layer);
//     form.AddSubmit("Save", [this] { Save(); });
class Form final : public Component {
public:
    // Returns what is wrong with a text, such as "is needed". Empty if it is valid.
    using Judge = std::function<std::string(const std::string& text)>;
    static std::string Any(const std::string&) { return {}; }
    static std::string Needed(const std::string& text) {
        return text.find_first_not_of(' ') == text.npos ? "is needed" : "";
    }
    static std::string Version(const std::string& text); // accepts "1.4", or nothing

    // The highest price, supply or weight.
    static constexpr int64_t MaxAmount = 1'000'000;

    // Where the form's buttons go. If null, they are in the form itself, below its fields.
    SceneObject* buttons = nullptr;
    // The label for the record's name; can be null.
    Label* title = nullptr;
    void ShowTitle(std::string_view text, std::optional<Rarity> rarity = {}) const;

    using Fill = std::function<void(Form&)>;

    void Clear();
    void Show(Fill fill);
    // Creates all lines again in the next update. Use this when a change decides which lines there are.
    void Rebuild();
    // Whether the user has changed anything since Show().
    bool IsChanged() const { return _isChanged; }
    // The lines as text, such as "Name: Clover".
    std::vector<std::string> Lines() const;

    void AddHeader(std::string_view text);
    Label& AddNote(std::string_view text);
    // Shows the item that the record describes.
    ItemSkeletonGraphic& AddFigure();
    Picture& AddPicture();

    TextField& AddText(std::string_view label, std::string& value, const Judge& judge = Any);
    template<std::integral Number>
    void AddNumber(
        std::string_view label, Number& value, int64_t least = 0, int64_t most = MaxAmount,
        const std::function<void()>& onChange = [] {}) {
        AddNumberRow(label, value, {least, most}, [&value, onChange](int64_t number) {
            value = static_cast<Number>(number);
            onChange();
        });
    }
    void AddToggle(std::string_view label, bool value, std::function<void(bool)> onChange);
    void AddToggle(std::string_view label, bool& value) {
        AddToggle(label, value, [&value](bool isOn) { value = isOn; });
    }
    // `chosen` is an index into `names`.
    void AddChoice(std::string_view label, std::vector<std::string> names, int chosen,
                   std::function<void(int)> onChange);
    template<class Enum>
    void AddEnum(std::string_view label, Enum& value, const std::function<void()>& onChange = [] {}) {
        Dropdown& dropdown = AddDropdown(label);
        auto& choice = dropdown.Owner().AddComponent<EnumDropdown<Enum>>();
        choice.SetValue(value);
        Watch(dropdown);
        choice.onValueChanged.AddForever([&value, onChange](Enum chosen) {
            value = chosen;
            onChange();
        });
    }
    // Adds a toggle that creates and removes the optional value.
    template<class Enum> void AddEnum(std::string_view label, std::optional<Enum>& value) {
        AddToggle(label, value.has_value(), [this, &value](bool isOn) {
            value = isOn ? std::optional<Enum>(static_cast<Enum>(NamesOf<Enum>.front().value)) : std::nullopt;
            Rebuild();
        });
        if (value)
            AddEnum("", *value);
    }
    // Lets the user choose any number of values.
    template<class Enum>
    void AddFlags(std::string_view label, std::vector<Enum>& values, const std::function<void()>& onChange = [] {}) {
        SceneObject& flags = AddFlagsRow(label);
        for (const EnumName& entry : NamesOf<Enum>) {
            const auto value = static_cast<Enum>(entry.value);
            AddFlag(flags, entry.name, std::ranges::find(values, value) != values.end(),
                    [&values, value, onChange](bool isOn) {
                        std::erase(values, value);
                        if (isOn)
                            values.push_back(value);
                        onChange();
                    });
        }
    }
    // An amount of 0 becomes "Free". `bought` is the currency that the product contains. The price can't be in that
    // currency.
    void AddPrice(std::string_view label, Price& price, std::optional<CurrencyType> bought = {});
    // A part of the year, which can be switched on and off.
    void AddSeason(std::string_view label, std::optional<DateRange>& season);

    // Adds a button above the field, which lets the user choose its text by a picture. `icons` is called when the
    // button is pressed.
    void AddIconChoice(std::string_view text, TextField& field, std::function<std::vector<IconChoice>()> icons);

    Button& AddButton(std::string_view text, std::function<void()> onClick);
    // If a line is invalid, the button shows the mistake instead of calling `onClick`.
    Button& AddSubmit(std::string_view text, std::function<void()> onClick);
    // Does the same as the first button of AddSubmit(). Returns false if a line is invalid.
    bool Submit();

private:
    struct Limits {
        int64_t least;
        int64_t most;
    };
    struct Mistake {
        std::string label;
        std::string what;
    };

    Dropdown& AddDropdown(std::string_view label);
    SceneObject& AddRow(std::string_view templateName, std::string_view label);
    // Shows what is wrong with the line. `what` is empty if the line is valid.
    void Mark(SceneObject& row, const std::string& label, std::string what);
    void AddNumberRow(std::string_view label, int64_t value, Limits limits, std::function<void(int64_t)> onChange);
    SceneObject& AddFlagsRow(std::string_view label);
    void AddFlag(SceneObject& flags, std::string_view name, bool isOn, std::function<void(bool)> onChange);
    void AddDay(std::string_view label, MonthDay& day);
    template<class Control> void Watch(Control& control) {
        control.onValueChanged.AddForever([this](const auto&) { _isChanged = true; });
    }

    Fill _fill;
    std::function<bool()> _submit;
    bool _isChanged = false;
    std::vector<Mistake> _mistakes;
};

} // namespace warren
