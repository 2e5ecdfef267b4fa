#pragma once

#include "engine/EnumNames.h"
#include "ui/Control.h"

#include <algorithm>
#include <string>
#include <vector>

namespace warren {

class Element;

// Lets the player choose one of several options. A click opens a list of them (template `dropdown_list`); the child
// "text" shows the chosen one.
class Dropdown final : public Control {
public:
    Event<int> onValueChanged; // index of the new option; not raised if it is the same

    static const Record<Dropdown>& Settings();

    const std::vector<std::string>& Options() const { return _options; }
    void SetOptions(std::vector<std::string> options); // not translated; keeps the chosen index if it is still valid

    int Value() const { return _value; }
    void SetValue(int index);
    void SetValueSilently(int index);

    void Open();
    void Close();
    bool IsOpen() const { return static_cast<bool>(_list); }

    void OnCreate() override;
    void OnDisable() override;
    void OnPointerClick(const PointerEvent& event) override;
    void OnSubmit() override;

private:
    void Show() const;
    void TakeKeys();
    void PlaceList(Element& list) const;

    std::vector<std::string> _options;
    int _value = 0;
    Ref<SceneObject> _list; // the open list and the background that catches clicks beside it
};

// Offers the values of an enumeration in the dropdown on the same object or below it.
template<class T> class EnumDropdown : public Component {
public:
    Event<T> onValueChanged;

    void OnCreate() override {
        UpdateOptions();
        GetDropdown().onValueChanged.AddForever([this](int) { onValueChanged.Raise(GetValue()); });
    }

    // The names of the values, in the given order.
    static std::vector<std::string> DropdownOptions(const std::vector<T>& values) {
        std::vector<std::string> names;
        for (const T value : values)
            names.emplace_back(NameOf(value));
        return names;
    }

    void UpdateOptions() {
        _types.clear();
        for (const EnumName& name : NamesOf<T>)
            _types.push_back(static_cast<T>(name.value));
        std::ranges::stable_sort(_types);
        GetDropdown().SetOptions(DropdownOptions(_types));
    }

    T GetValue() {
        FillIfEmpty();
        return _types[static_cast<size_t>(GetDropdown().Value())];
    }

    void SetValue(T value) {
        FillIfEmpty();
        for (size_t i = 0; i < _types.size(); ++i) {
            if (_types[i] == value)
                GetDropdown().SetValue(static_cast<int>(i));
        }
    }

private:
    Dropdown& GetDropdown() const { return *this->Owner().template GetComponentsInChildren<Dropdown>(true).front(); }
    void FillIfEmpty() {
        if (_types.empty())
            UpdateOptions();
    }

    std::vector<T> _types;
};

} // namespace warren
