#include "admin/toolkit/Form.h"

#include "ui/Button.h"
#include "ui/Canvas.h"
#include "ui/Child.h"
#include "ui/Dropdown.h"
#include "ui/Label.h"
#include "ui/TextField.h"
#include "ui/Toggle.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <utility>

namespace warren {

namespace {

// What the game itself can take.
constexpr std::array Currencies = {std::pair{"Free", CurrencyType::Free}, std::pair{"Gold", CurrencyType::Gold},
                                   std::pair{"Gems", CurrencyType::Gems}};

} // namespace

void Form::Clear() {
    for (const auto& row : Owner().Children())
        GetScene().Destroy(*row);
}

SceneObject& Form::AddRow(std::string_view templateName, std::string_view label) {
    SceneObject& row = GetComponent<Element>()->GetCanvas()->Make(templateName, &Owner());
    Child<Label>(*row.GetComponent<Element>(), "Text").SetText(label);
    return row;
}

void Form::AddHeader(std::string_view text) {
    AddRow("header_row", text);
}

void Form::AddText(std::string_view label, std::string& value) {
    auto& field = Child<TextField>(*AddRow("admin_field", label).GetComponent<Element>(), "field");
    field.SetText(value);
    field.onValueChanged.AddForever([&value](const std::string& text) { value = text; });
}

void Form::AddNumberRow(std::string_view label, int64_t value, int64_t least, std::function<void(int64_t)> onChange) {
    auto& field = Child<TextField>(*AddRow("admin_field", label).GetComponent<Element>(), "field");
    field.SetText(std::to_string(value));
    field.onValueChanged.AddForever([least, onChange = std::move(onChange)](const std::string& text) {
        int64_t number = 0;
        const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
        if (error == std::errc() && end == text.data() + text.size() && number >= least && number <= INT32_MAX)
            onChange(number);
    });
}

void Form::AddToggle(std::string_view label, bool value, std::function<void(bool)> onChange) {
    auto& toggle = Child<Toggle>(*AddRow("admin_toggle", label).GetComponent<Element>(), "toggle");
    toggle.SetIsOnSilently(value);
    toggle.onValueChanged.AddForever(std::move(onChange));
}

void Form::AddChoiceRow(std::string_view label, std::vector<std::string> names, int chosen,
                        std::function<void(int)> onChange) {
    auto& dropdown = Child<Dropdown>(*AddRow("admin_choice", label).GetComponent<Element>(), "dropdown");
    dropdown.SetOptions(std::move(names));
    dropdown.SetValueSilently(std::max(chosen, 0));
    dropdown.onValueChanged.AddForever(std::move(onChange));
}

void Form::AddChoice(std::string_view label, std::vector<std::string> options, std::string& value) {
    if (std::ranges::find(options, value) == options.end())
        options.insert(options.begin(), value);
    const auto chosen = static_cast<int>(std::ranges::find(options, value) - options.begin());
    AddChoiceRow(label, options, chosen, [&value, options](int index) { value = options[static_cast<size_t>(index)]; });
}

void Form::AddPrice(std::string_view label, Price& price) {
    std::vector<std::string> names;
    int chosen = 0;
    for (const auto& [name, currency] : Currencies) {
        if (currency == price.currencyType)
            chosen = static_cast<int>(names.size());
        names.emplace_back(name);
    }
    AddChoiceRow(label, std::move(names), chosen, [this, &price](int index) {
        price.currencyType = Currencies[static_cast<size_t>(index)].second;
        if (price.currencyType == CurrencyType::Free)
            price.amount = 0;
        onRebuild();
    });
    if (price.currencyType != CurrencyType::Free)
        AddNumber("", price.amount);
}

Button& Form::AddButton(std::string_view text, std::function<void()> onClick) {
    SceneObject& row = GetComponent<Element>()->GetCanvas()->Make("admin_button", &Owner());
    Child<Label>(*row.GetComponent<Element>(), "text").SetText(text);
    Button& button = *row.GetComponent<Button>();
    button.onClick.AddForever(std::move(onClick));
    return button;
}

} // namespace warren
