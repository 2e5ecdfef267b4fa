/*
 * Shows the cards and buttons of one option and forwards clicks to the OptionChoices in _open,
 * which is also the only sign that the popup is open. Show() reads everything from _open again
 * each frame, so the click handlers change the setting and leave the display alone.
 */
#include "workshop/editing/OptionPopup.h"

#include "engine/SceneObject.h"
#include "ui/Button.h"
#include "ui/Child.h"
#include "ui/Element.h"
#include "workshop/editing/TileObjectMenu.h"

namespace warren {

void OptionPopup::OnCreate() {
    _choices = &Child<Element>(*this, "choices").Owner().AddComponent<ChoiceBar>();
    _relatives = &Child<Element>(*this, "relatives").Owner().AddComponent<ChoiceBar>();
    _left = &Child<Button>(*this, "left");
    _right = &Child<Button>(*this, "right");
    _remove = &Child<Button>(*this, "remove");
    _features = &Child<Element>(*this, "features").Owner().AddComponent<TileObjectMenu>();
    _features->onChoose.AddForever([this](TileObjectOption option) { _open->ToggleFeature(option); });
    _choices->onChoose.AddForever([this](int index) { Choose(index); });
    _relatives->onChoose.AddForever([this](int index) {
        // A negative index becomes a huge number in the cast and is refused as well.
        if (static_cast<size_t>(index) < _open->Relatives().size())
            _open->ChooseRelative(index);
    });
    _left->onClick.AddForever([this] { _open->PageLeft(); });
    _right->onClick.AddForever([this] { _open->PageRight(); });
    _remove->onClick.AddForever([this] { _open->Remove(); });
}

void OptionPopup::Open(const OptionChoices::Context& context, TileObjectOption option) {
    // Replaces the choices of an option that was open before. The popup stays closed if Of()
    // returns null.
    _open = OptionChoices::Of(context, option);
    _option = option;
}

// Applies the clicked choice, unless the object was removed after the cards were shown.
void OptionPopup::Choose(int index) {
    // Close() destroys the choices, so it must wait until their Choose() has returned.
    if (static_cast<size_t>(index) < _open->Choices().size() && _open->Choose(index))
        Close();
}

void OptionPopup::Show(const KindPictures& pictures) {
    Owner().SetActive(IsOpen());
    if (!IsOpen())
        return;
    _choices->Show(_open->Choices());
    _relatives->Show(_open->Relatives());
    const std::vector<ObjectOption> features = _open->Features();
    _features->Owner().SetActive(!features.empty());
    _features->Show(features, pictures);
    _left->Owner().SetActive(_open->HasPages());
    _right->Owner().SetActive(_open->HasPages());
    const std::optional<bool> canRemove = _open->CanRemove();
    // Without a value the button is hidden, with false it's visible but disabled, and with true it
    // can be clicked.
    _remove->Owner().SetActive(canRemove.has_value());
    _remove->SetInteractable(canRemove.value_or(false));
}

} // namespace warren
