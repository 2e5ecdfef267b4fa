#include "workshop/editing/TileObjectMenu.h"

#include "engine/Scene.h"
#include "ui/Button.h"
#include "ui/Canvas.h"
#include "ui/Child.h"
#include "ui/Picture.h"
#include "workshop/builder/KindPictures.h"
#include "workshop/editing/SpeedChoices.h"

#include <algorithm>
#include <string>

namespace warren {

namespace {

std::string IconOf(const ObjectOption& option) {
    switch (option.type) {
    case TileObjectOption::Rotate:
        return "turn";
    case TileObjectOption::RotationDirection:
        return "restart";
    case TileObjectOption::RotationSpeed:
    case TileObjectOption::Speed:
        return IconOfSpeed(std::clamp(option.number.value_or(Speeds::Slowest), Speeds::Slowest, Speeds::Fastest));
    case TileObjectOption::PositionalMovement:
        return "way";
    case TileObjectOption::ToggleEngine:
        return "clock"; // it switches itself, again and again
    case TileObjectOption::Link:
        return "link";
    case TileObjectOption::LinkRealm:
        return "kingdom";
    case TileObjectOption::LinkLevelPack:
        return "flag";
    case TileObjectOption::LinkCommunityFilter:
        return "people";
    case TileObjectOption::FreezeToggle:
    case TileObjectOption::FreezeGroundToggle:
    case TileObjectOption::FreezeGroundBreakableToggle:
        return "ice";
    case TileObjectOption::CharmToggle:
        return "heart";
    case TileObjectOption::Container:
        return "gift";
    case TileObjectOption::Music:
        return "music";
    case TileObjectOption::Delete:
        return "trash";
    default:
        return "power";
    }
}

} // namespace

void TileObjectMenu::Show(const std::vector<ObjectOption>& options, const KindPictures& pictures) {
    std::vector<Entry> entries;
    for (const ObjectOption& option : options)
        entries.push_back({option, option.cardName.empty() ? nullptr : pictures.Find(option.cardName)});
    if (entries == _entries)
        return;
    const auto typeOf = [](const Entry& entry) { return entry.option.type; };
    const bool areSameButtons = std::ranges::equal(entries, _entries, {}, typeOf, typeOf);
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

void TileObjectMenu::MakeButtons() {
    for (SceneObject* button : _buttons)
        GetScene().DestroyImmediately(*button);
    _buttons.clear();
    Canvas& canvas = *GetComponent<Element>()->GetCanvas();
    for (const Entry& entry : _entries) {
        const TileObjectOption type = entry.option.type;
        const bool isDelete = type == TileObjectOption::Delete;
        SceneObject& button = canvas.Make(isDelete ? "option_delete" : "option_button", &Owner());
        button.GetComponent<Button>()->onClick.AddForever([this, type] { onChoose.Raise(type); });
        _buttons.push_back(&button);
    }
}

void TileObjectMenu::ShowOn(const SceneObject& button, const Entry& entry) {
    const Element& element = *button.GetComponent<Element>();
    auto& card = Child<Picture>(element, "card");
    card.Owner().SetActive(entry.card != nullptr);
    card.SetSprite(entry.card);
    auto& icon = Child<Picture>(element, "icon");
    icon.Owner().SetActive(!entry.card);
    icon.SetSprite("ui/icons/" + IconOf(entry.option));
    icon.Owner().scale.x = entry.option.isMirrored ? -1.f : 1.f;
    Child<Element>(element, "on").Owner().SetActive(entry.option.isOn.value_or(false));
    element.GetComponent<Button>()->SetInteractable(entry.option.isEnabled);
}

} // namespace warren
