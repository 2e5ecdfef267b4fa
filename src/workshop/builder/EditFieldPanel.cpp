/*
 * Wires a text field, a submit button and form navigation into one input panel: confirming in any
 * of them raises onSubmit, and cancelling or going back dismisses it. Display makes the panel's
 * key layer active and adds a touch listener, and Dismiss undoes both. Submitting leaves the panel
 * open, so the handler decides whether the text is good enough to close it.
 */
#include "workshop/builder/EditFieldPanel.h"

#include "core/Ancestors.h"
#include "core/TouchListener.h"
#include "engine/Scene.h"
#include "ui/Button.h"
#include "ui/Canvas.h"
#include "ui/Child.h"
#include "ui/SelectionExtensions.h"
#include "ui/TextField.h"
#include "ui/keys/FormNavigation.h"
#include "ui/keys/KeyListenerManager.h"
#include "ui/panels/DisplayPanel.h"
#include "ui/panels/ModalDisplayer.h"

#include <algorithm>

namespace warren {

void EditFieldPanel::OnCreate() {
    _inputField = &Child<TextField>(*this, "field");
    _inputField->onConfirm.AddForever([this] { Submit(); });
    _inputField->onCancel.AddForever([this] { Dismiss(); });
    _panel = GetComponent<DisplayPanel>();
    allowableTouchObjects.emplace_back(&Owner());
    Child<Button>(*this, "submit").onClick.AddForever([this] { Submit(); });
    auto& form = *GetComponent<FormNavigation>();
    form.SetBackKey(Key::Escape);
    form.onFormSubmit.AddForever([this] { Submit(); });
    form.onBackPressed.AddForever([this] { Dismiss(); });
}

void EditFieldPanel::Display() {
    KeyListenerManager& keys = *KeyListenerManager::Find(GetScene());
    // The layer is copied at each display, not in OnCreate, because the owner sets it after adding
    // this component.
    GetComponent<FormNavigation>()->keyListenerLayer = keyListenerLayer;
    keys.SetActiveKeyListenerLayer(keyListenerLayer);
    _panel->Display();
    _inputField->Focus();
    // A second call while the panel is open keeps the listener, as another one would handle each
    // touch twice.
    if (_touchListener)
        return;
    _touchListener = &Owner().AddComponent<TouchListener>();
    _touchListener->devices = keys.Devices();
    _touchListener->onTouch.AddForever([this](Vector2 pixel) { OnTouch(pixel); });
}

// Ignores touches while a modal is open, because they are for the modal.
void EditFieldPanel::OnTouch(Vector2 pixel) {
    if (ModalDisplayer::AnyModalDisplayed(GetScene()))
        return;
    const Canvas& canvas = *GetComponent<Element>()->GetCanvas();
    const auto isAllowed = [this](const SceneObject* object) {
        // Walks up the parents, so a touch on a child of an allowed object counts too.
        for (; object; object = object->Parent()) {
            if (std::ranges::any_of(allowableTouchObjects, [&](const auto& allowed) { return allowed == object; }))
                return true;
        }
        return false;
    };
    // A touch that hits nothing closes the panel as well, since none_of is true for an empty list.
    if (std::ranges::none_of(canvas.SceneObjectHits(canvas.FromPixels(pixel)), isAllowed))
        Dismiss();
}

void EditFieldPanel::Submit() {
    onSubmit.Raise(std::string(_inputField->Text()));
}

void EditFieldPanel::Dismiss() {
    // Several paths lead here, so a repeated call must not restore the key layer again.
    if (!_panel->IsDisplayedOrDisplaying())
        return;
    KeyListenerManager::Find(GetScene())->RestoreLastActiveKeyListenerLayer(keyListenerLayer);
    if (_touchListener)
        GetScene().Destroy(*_touchListener);
    _touchListener = nullptr;
    Canvas& canvas = *GetComponent<Element>()->GetCanvas();
    if (Ancestors::Contain(canvas.Selected(), Owner())) // deselects the field, which would still receive text
        LoggingSelector::SelectAnywhere(canvas, nullptr, "EditFieldPanel.Dismiss");
    _panel->Dismiss();
}

} // namespace warren
