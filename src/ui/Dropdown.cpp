/*
 * Keeps a list of options with a chosen index, and builds a list from a template while the
 * dropdown is open. Choosing a row closes the list, stores the index and raises the event if it
 * changed. While the list is open, keys go to its own listener layer, which closing takes back.
 * `_list` also serves as the mark of being open.
 */
#include "ui/Dropdown.h"

#include "engine/Record.h"
#include "engine/Scene.h"
#include "ui/Button.h"
#include "ui/Child.h"
#include "ui/Label.h"
#include "ui/ScrollList.h"
#include "ui/SelectionExtensions.h"
#include "ui/keys/FormNavigation.h"
#include "ui/keys/KeyListenerLayer.h"
#include "ui/keys/KeyListenerManager.h"

#include <algorithm>

namespace warren {

namespace {

class OptionRow final : public CellView {
public:
    // Set by Open() for each row. The click handler reads it when clicked, so assigning another
    // action needs no new subscription.
    std::function<void()> choose;
    Label* text = nullptr;

    void OnCreate() override {
        text = &Child<Label>(*this, "text");
        GetComponent<Button>()->onClick.AddForever([this] { choose(); });
    }
};

} // namespace

const Record<Dropdown>& Dropdown::Settings() {
    static const Record<Dropdown> Fields = {
        Control::Settings(), {"options", &Dropdown::_options}, {"value", &Dropdown::_value}};
    return Fields;
}

void Dropdown::OnCreate() {
    Control::OnCreate();
    Show();
}

// The list is made through the canvas, so it is closed here explicitly.
void Dropdown::OnDisable() {
    Close();
    Control::OnDisable();
}

void Dropdown::SetOptions(std::vector<std::string> options) {
    _options = std::move(options);
    SetValueSilently(_value);
}

void Dropdown::SetValueSilently(int index) {
    // With three options, 7 becomes 2 and -1 becomes 0. The inner max keeps the upper bound from
    // being -1 when there are no options.
    _value = std::clamp(index, 0, std::max(static_cast<int>(_options.size()) - 1, 0));
    Show();
}

// Compares after clamping: asking for 9 while the last of three options is chosen raises nothing.
void Dropdown::SetValue(int index) {
    const int before = _value;
    SetValueSilently(index);
    if (_value != before)
        onValueChanged.Raise(_value);
}

void Dropdown::Show() const {
    if (_options.empty())
        return;
    Child<Label>(*this, "text").SetText(_options[static_cast<size_t>(_value)]);
}

void Dropdown::OnPointerClick(const PointerEvent& event) {
    if (event.button == MouseButton::Left)
        OnSubmit();
}

void Dropdown::OnSubmit() {
    if (IsOpen())
        Close();
    else if (IsInteractable())
        Open();
}

void Dropdown::Open() {
    Canvas& canvas = *GetComponent<Element>()->GetCanvas();
    auto& catcher = canvas.Make<Button>("dropdown_list");
    _list = &catcher.Owner();
    catcher.onClick.AddForever([this] { Close(); });
    PlaceList(Child<Element>(catcher, "frame"));
    Child<ScrollList>(catcher, "list")
        .Show<OptionRow>("dropdown_row", _options.size(), [this](OptionRow& row, int index) {
            row.text->SetText(_options[static_cast<size_t>(index)]);
            // Closing first lets listeners of the new value find the dropdown closed.
            row.choose = [this, index] {
                Close();
                SetValue(index);
            };
        });
    TakeKeys();
}

// Lets keys and controllers move among the options instead of the controls.
void Dropdown::TakeKeys() {
    KeyListenerManager* keys = KeyListenerManager::Find(GetScene());
    auto& form = Child<FormNavigation>(*_list->GetComponent<Element>(), "frame");
    form.keyListenerLayer = KeyListenerLayer::Dropdown;
    form.SetBackKey(Key::Escape);
    form.onBackPressed.AddForever([this] { Close(); });
    if (!keys)
        return;
    keys->SetActiveKeyListenerLayer(KeyListenerLayer::Dropdown);
    const auto& list = Child<ScrollList>(form, "list");
    GetComponent<Element>()->GetCanvas()->UpdateLayout();
    // If the chosen option has no cell, the form keeps its own default. The default has to be set
    // before the selection begins.
    if (const CellView* chosen = list.CellAt(_value))
        form.defaultSelection = chosen->GetComponent<Control>();
    form.BeginSelection();
}

// May be called when nothing is open, as OnDisable() does.
void Dropdown::Close() {
    if (!_list)
        return;
    GetScene().Destroy(*_list);
    _list = nullptr;
    KeyListenerManager* keys = KeyListenerManager::Find(GetScene());
    if (!keys)
        return;
    keys->RestoreLastActiveKeyListenerLayer(KeyListenerLayer::Dropdown);
    // Returns the selection to the dropdown only for players who are using keys.
    if (keys->AreKeysInUse())
        SceneObjectExtensions::Select(Owner(), "Dropdown.Close");
}

// Places the list below the control, or above it if there is more space.
void Dropdown::PlaceList(Element& list) const {
    constexpr float RowHeight = 40;
    constexpr float Gap = 4;
    const Element& element = *GetComponent<Element>();
    const Vector2 canvas = element.GetCanvas()->Root().Size();
    const Rect rect = element.RectOnCanvas();
    const float wish = RowHeight * static_cast<float>(_options.size()) + list.GetPlace().padding.Height();
    // One gap separates the list from the control, the other keeps it off the canvas edge. Suppose
    // the list wants 210 on a canvas 600 high, and the control spans 150 to 190. Below there is
    // 142 and above 402, so the list goes above, with its bottom at 194 and its full height. Where
    // neither side suffices, the larger one is used and the height is cut to fit.
    const float below = rect.y - 2 * Gap;
    const float above = canvas.y - rect.YMax() - 2 * Gap;
    const bool isBelow = below >= wish || below >= above;

    Place& place = list.EditPlace();
    place.x = AlignX::Left;
    place.y = AlignY::Bottom;
    place.width = rect.width;
    place.height = std::min(wish, isBelow ? below : above);
    place.margin.left = rect.x;
    place.margin.bottom = isBelow ? rect.y - Gap - place.height : rect.YMax() + Gap;
}

} // namespace warren
