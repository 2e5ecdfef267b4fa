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

// A record line by line. What is changed on the screen goes into the record at once, which must live as long as its
// lines do; whether it is sent is up to whoever shows it. A line that can't be taken leaves the record as it was, turns
// red, and keeps the form from being submitted.
//
//     form.AddText("Name", item.displayName);
//     form.AddEnum("Layer", item.layer);
//     form.AddSubmit("Save", [this] { Save(); });
class Form final : public Component {
public:
    // Says what is wrong with a text: "is needed". Nothing when it is right.
    using Judge = std::function<std::string(const std::string& text)>;
    static std::string Any(const std::string&) { return {}; }
    static std::string Needed(const std::string& text) {
        return text.find_first_not_of(' ') == text.npos ? "is needed" : "";
    }
    static std::string Version(const std::string& text); // "1.4", or nothing

    // What no price, supply or weight exceeds.
    static constexpr int64_t MaxAmount = 1'000'000;

    // Where the buttons go; below the lines without it.
    SceneObject* buttons = nullptr;
    // Names the record, if anything does.
    Label* title = nullptr;
    void ShowTitle(std::string_view text, std::optional<Rarity> rarity = {}) const;

    using Fill = std::function<void(Form&)>;

    void Clear();
    void Show(Fill fill);
    // Asks for all lines again, for one that decides about others: in the next frame, when that one may go.
    void Rebuild();
    // Since it was shown.
    bool IsChanged() const { return _isChanged; }
    // As they can be read: "Name: Clover".
    std::vector<std::string> Lines() const;

    void AddHeader(std::string_view text);
    Label& AddNote(std::string_view text);
    // How the item looks that is described here.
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
    // By the place among the names; none is chosen below 0.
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
    // Optional values that no record holds are made when something is chosen.
    template<class Enum> void AddEnum(std::string_view label, std::optional<Enum>& value) {
        AddToggle(label, value.has_value(), [this, &value](bool isOn) {
            value = isOn ? std::optional<Enum>(static_cast<Enum>(NamesOf<Enum>.front().value)) : std::nullopt;
            Rebuild();
        });
        if (value)
            AddEnum("", *value);
    }
    // Any number of them.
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
    // Free when it costs nothing. Nobody pays in what he buys.
    void AddPrice(std::string_view label, Price& price, std::optional<CurrencyType> bought = {});
    // A part of every year, or all of it.
    void AddSeason(std::string_view label, std::optional<DateRange>& season);

    // Above the field, whose name can also be chosen by its picture. The icons are asked for when it is pressed.
    void AddIconChoice(std::string_view text, TextField& field, std::function<std::vector<IconChoice>()> icons);

    Button& AddButton(std::string_view text, std::function<void()> onClick);
    // Does nothing but say so while a line is wrong.
    Button& AddSubmit(std::string_view text, std::function<void()> onClick);
    // As by the first button that does; false while a line is wrong.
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
    // `what` is empty when nothing is wrong.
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
