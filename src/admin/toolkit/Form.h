#pragma once

#include "engine/Component.h"
#include "engine/EnumNames.h"
#include "level/Price.h"

#include <concepts>
#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace warren {

class Button;

// A record line by line. What is changed on the screen goes into the record at once, which must live as long as its
// lines do; whether it is sent is up to whoever shows it.
//
//     form.AddText("Name", item.displayName);
//     form.AddEnum("Layer", item.layer);
class Form final : public Component {
public:
    void Clear();

    void AddHeader(std::string_view text);
    void AddText(std::string_view label, std::string& value);
    // Not below the least. What is no number leaves the record as it was.
    template<std::integral Number> void AddNumber(std::string_view label, Number& value, int64_t least = 0) {
        AddNumberRow(label, value, least, [&value](int64_t number) { value = static_cast<Number>(number); });
    }
    void AddToggle(std::string_view label, bool value, std::function<void(bool)> onChange);
    void AddToggle(std::string_view label, bool& value) {
        AddToggle(label, value, [&value](bool isOn) { value = isOn; });
    }
    // One of these words, or none of them.
    void AddChoice(std::string_view label, std::vector<std::string> options, std::string& value);
    template<class Enum> void AddEnum(std::string_view label, Enum& value) {
        std::vector<std::string> names;
        int chosen = -1;
        for (const EnumName& entry : NamesOf<Enum>) {
            if (entry.value == static_cast<int>(value))
                chosen = static_cast<int>(names.size());
            names.emplace_back(entry.name);
        }
        AddChoiceRow(label, std::move(names), chosen, [&value](int index) {
            value = static_cast<Enum>(NamesOf<Enum>[static_cast<size_t>(index)].value);
        });
    }
    // Optional values that no record holds are made when something is chosen.
    template<class Enum> void AddEnum(std::string_view label, std::optional<Enum>& value) {
        AddToggle(label, value.has_value(), [this, label = std::string(label), &value](bool isOn) {
            value = isOn ? std::optional<Enum>(static_cast<Enum>(NamesOf<Enum>.front().value)) : std::nullopt;
            onRebuild();
        });
        if (value)
            AddEnum("", *value);
    }
    // Free when it costs nothing.
    void AddPrice(std::string_view label, Price& price);
    Button& AddButton(std::string_view text, std::function<void()> onClick);

    // Shows the record anew, for a line that decides about others.
    std::function<void()> onRebuild = [] {};

private:
    SceneObject& AddRow(std::string_view templateName, std::string_view label);
    void AddNumberRow(std::string_view label, int64_t value, int64_t least, std::function<void(int64_t)> onChange);
    void AddChoiceRow(std::string_view label, std::vector<std::string> names, int chosen,
                      std::function<void(int)> onChange);
};

} // namespace warren
