/*
 * Keeps a row of buttons in step with the options of an object. Show() turns the options into
 * entries and does as little as possible: nothing if they are equal to the present ones, a redraw
 * if only settings changed, and new buttons if the options themselves differ. _entries and
 * _buttons run in parallel, so an index into one is valid for the other, on which ButtonOf() and
 * PointedTerm() rely. A click leaves through onChoose with the option's type.
 */
#include "workshop/editing/TileObjectMenu.h"

#include "engine/Scene.h"
#include "ui/Button.h"
#include "ui/Canvas.h"
#include "ui/Child.h"
#include "ui/Picture.h"
#include "workshop/builder/KindPictures.h"
#include "workshop/editing/SpeedChoices.h"

#include <algorithm>
#include <iterator>
#include <string>

namespace warren {

namespace {

// An option's icon, and the term that explains it.
struct Look {
    TileObjectOption type;
    std::string_view icon;
    std::string_view term = {};
};

// The speed icons here are used only for an option without a number; with one, IconOf() builds the
// name from the number.
constexpr Look Looks[] = {
    {TileObjectOption::Rotate, "turn", "Option/TURN"},
    {TileObjectOption::RotationDirection, "restart", "Option/OTHER_WAY_ROUND"},
    {TileObjectOption::RotationSpeed, "speed_1", "Option/SPEED"},
    {TileObjectOption::Speed, "speed_1", "Option/SPEED"},
    {TileObjectOption::PositionalMovement, "way", "Option/WAY"},
    {TileObjectOption::ToggleMovement, "power", "Option/MOVES_AT_START"},
    {TileObjectOption::ToggleEngine, "repeat", "Option/SWITCHES_ITSELF"},
    {TileObjectOption::Toggle, "power", "Option/ON_AT_START"},
    {TileObjectOption::Link, "link", "Option/LINK"},
    {TileObjectOption::LinkRealm, "kingdom", "REALMS"},
    {TileObjectOption::LinkLevelPack, "flag", "Pullout/Profile/LEVELS"},
    {TileObjectOption::LinkCommunityFilter, "people", "Pullout/Play/COMMUNITY"},
    {TileObjectOption::FreezeToggle, "ice", "Option/FROZEN"},
    {TileObjectOption::FreezeGroundToggle, "ice", "Option/ICY"},
    {TileObjectOption::FreezeGroundBreakableToggle, "ice", "Option/ICY"},
    {TileObjectOption::CharmToggle, "heart", "Option/CHARMED"},
    {TileObjectOption::Container, "gift", "Option/CONTENTS"},
    {TileObjectOption::Variant, "items", "Option/KIND"},
    {TileObjectOption::Music, "music", "Option/NOTE"},
    {TileObjectOption::Delete, "trash", "Option/REMOVE"},
};

// An option without an entry gets the "help" icon.
const Look& LookOf(TileObjectOption type) {
    static constexpr Look Unknown = {TileObjectOption::Undefined, "help"};
    const Look* look = std::ranges::find(Looks, type, &Look::type);
    return look == std::end(Looks) ? Unknown : *look;
}

std::string IconOf(const ObjectOption& option) {
    // A number takes precedence over the table. It is clamped to the range of SpeedChoices(), so
    // anything above Speeds::Fastest gets the icon of the fastest speed.
    if (option.number)
        return IconOfSpeed(std::clamp(*option.number, Speeds::Slowest, Speeds::Fastest));
    return std::string(LookOf(option.type).icon);
}

} // namespace

void TileObjectMenu::Show(const std::vector<ObjectOption>& options, const KindPictures& pictures) {
    std::vector<Entry> entries;
    // An option without a card name gets a null card, and ShowOn() then displays its icon.
    for (const ObjectOption& option : options)
        entries.push_back({option, option.cardName.empty() ? nullptr : pictures.Find(option.cardName)});
    if (entries == _entries)
        return;
    const auto typeOf = [](const Entry& entry) { return entry.option.type; };
    // Compares only the types and their order. When just a setting has changed, the button objects
    // stay, and whoever holds a pointer from ButtonOf() can go on using it.
    const bool areSameButtons = std::ranges::equal(entries, _entries, {}, typeOf, typeOf);
    // Replaced only after both comparisons, but before MakeButtons(), which reads the new entries.
    _entries = std::move(entries);
    if (!areSameButtons)
        MakeButtons();
    for (size_t i = 0; i < _entries.size(); ++i)
        ShowOn(*_buttons[i], _entries[i]);
}

Button* TileObjectMenu::ButtonOf(TileObjectOption option) const {
    const auto entry = std::ranges::find(_entries, option, [](const Entry& each) { return each.option.type; });
    return entry == _entries.end() ? nullptr : _buttons[entry - _entries.begin()]->GetComponent<Button>();
}

// If one button is hovered and another selected, the first in the row wins. An option without an
// entry in the table yields an empty term.
std::string_view TileObjectMenu::PointedTerm() const {
    for (size_t i = 0; i < _buttons.size(); ++i) {
        const Button& button = *_buttons[i]->GetComponent<Button>();
        if (button.IsHovered() || button.IsSelected())
            return LookOf(_entries[i].option.type).term;
    }
    return {};
}

void TileObjectMenu::MakeButtons() {
    for (SceneObject* button : _buttons)
        GetScene().DestroyImmediately(*button);
    _buttons.clear();
    Canvas& canvas = *GetComponent<Element>()->GetCanvas();
    for (const Entry& entry : _entries) {
        // Copied for the handler, because _entries can be replaced while the button lives on.
        const TileObjectOption type = entry.option.type;
        const bool isDelete = type == TileObjectOption::Delete;
        SceneObject& button = canvas.Make(isDelete ? "option_delete" : "option_button", &Owner());
        button.GetComponent<Button>()->onClick.AddForever([this, type] { onChoose.Raise(type); });
        _buttons.push_back(&button);
    }
}

// Sets every part each time, also to its plain state, because the button may still show an earlier
// entry.
void TileObjectMenu::ShowOn(const SceneObject& button, const Entry& entry) {
    const Element& element = *button.GetComponent<Element>();
    auto& card = Child<Picture>(element, "card");
    card.Owner().SetActive(entry.card != nullptr);
    card.SetSprite(entry.card);
    auto& icon = Child<Picture>(element, "icon");
    icon.Owner().SetActive(!entry.card);
    icon.SetSprite("ui/icons/" + IconOf(entry.option));
    icon.Owner().scale.x = entry.option.isMirrored ? -1.f : 1.f;
    // An option that has no on or off state counts as off here.
    Child<Element>(element, "on").Owner().SetActive(entry.option.isOn.value_or(false));
    element.GetComponent<Button>()->SetInteractable(entry.option.isEnabled);
}

} // namespace warren
