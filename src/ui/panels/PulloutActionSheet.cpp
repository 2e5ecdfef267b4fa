/*
 * Asks the player a question with up to three buttons. Configure() stores the callbacks, the
 * caller then adjusts the look, and Display() slides the sheet in. A button or the confirm key
 * leads to a callback, while the cancel key and a touch on the backdrop lead to Dismiss(). When
 * the slide out is complete, OnHidden() resets the look, raises the event and deactivates the
 * object.
 */
#include "ui/panels/PulloutActionSheet.h"

#include "core/TransformExtensions.h"
#include "ui/Button.h"
#include "ui/ButtonExtensions.h"
#include "ui/Canvas.h"
#include "ui/Child.h"
#include "ui/ColorPalette.h"
#include "ui/Label.h"
#include "ui/SelectionExtensions.h"
#include "ui/keys/FormNavigation.h"
#include "ui/keys/KeyListenerLayer.h"
#include "ui/keys/KeyListenerManager.h"
#include "ui/panels/TouchCatcher.h"

#include <utility>

namespace warren {

void PulloutActionSheet::OnCreate() {
    _text = &Child<Label>(*this, "text");
    _primary = &Child<Button>(*this, "primary");
    _secondary = &Child<Button>(*this, "secondary");
    _tertiary = &Child<Button>(*this, "tertiary");
    _spacer = &Child<Element>(*this, "spacer").Owner();
    _itemPreview = &Child<Element>(*this, "preview").Owner();
    _sheet = &Child<DisplayPanel>(*this, "sheet");
    Child<FormNavigation>(*this, "sheet").defaultSelection = _primary;
    KeyListenerExtensions::SetKeyListenerLayerRecursive(*this, KeyListenerLayer::PulloutActionSheet, 0);

    // Takes a pointer to the member, not the callback itself, because Configure() sets the
    // callbacks later. Each click reads what the member holds at that moment.
    const auto call = [this](Button& button, Callback PulloutActionSheet::* callback) {
        button.onClick.AddForever([this, callback] {
            // Ignores clicks while the sheet closes. Otherwise a double click could buy something twice.
            if (_sheet->IsHiddenOrHiding())
                return;
            // Copied, because the callback may configure the sheet for another question.
            if (const Callback called = this->*callback)
                called(*this);
        });
    };
    call(*_primary, &PulloutActionSheet::_onPrimary);
    call(*_secondary, &PulloutActionSheet::_onSecondary);
    call(*_tertiary, &PulloutActionSheet::_onTertiary);
    _sheet->backdrop = &Child<Element>(*this, "backdrop");
    Child<TouchCatcher>(*this, "backdrop").onTouch.AddForever([this] { Dismiss(); });
    ResetToDefaults();
    Owner().SetActive(false);
}

// Call this before changing texts or buttons: on a closed or closing sheet it resets the look, and
// earlier changes would be lost. An open sheet keeps its look, so a callback that asks a second
// question inherits, for example, a hidden button from the first.
void PulloutActionSheet::Configure(Callback primary, Callback secondary, Callback tertiary) {
    if (_sheet->IsHiddenOrHiding())
        ResetToDefaults();
    // Ignores the second click of a double click, because the player meant it for the previous question.
    GetComponent<Element>()->GetCanvas()->lastPress.Forget();
    _onPrimary = std::move(primary);
    _onSecondary = std::move(secondary);
    _onTertiary = std::move(tertiary);
}

void PulloutActionSheet::Display(RealSeconds slide) {
    Canvas& canvas = *GetComponent<Element>()->GetCanvas();
    // Only when the sheet opens. If it is displayed again while open, the selection may be one of
    // its own buttons, and Dismiss() would then return to that instead of the control behind the
    // sheet.
    if (_sheet->IsHiddenOrHiding())
        _selectedBefore = canvas.Selected();
    Owner().SetActive(true);
    if (KeyListenerManager* keys = KeyListenerManager::Find(GetScene()))
        keys->SetActiveKeyListenerLayer(KeyListenerLayer::PulloutActionSheet);
    // The canvas is captured by reference and therefore has to outlive the slide.
    _sheet->Display({.slide = slide, .completion = [&canvas] {
                         if (const auto& play = canvas.Media().playImpact)
                             play(Impact::Light);
                     }});
    Child<FormNavigation>(*this, "sheet").BeginSelection();
}

void PulloutActionSheet::Dismiss(RealSeconds slide) {
    if (KeyListenerManager* keys = KeyListenerManager::Find(GetScene()))
        keys->RestoreLastActiveKeyListenerLayer(KeyListenerLayer::PulloutActionSheet);
    // Emptied at once, so that a second Dismiss() during the slide doesn't move the selection
    // again. If the object is gone or inactive by now, the selection stays as it is.
    const Ref<SceneObject> selected = std::exchange(_selectedBefore, nullptr);
    if (selected && selected->IsActiveInHierarchy())
        LoggingSelector::Select(*GetComponent<Element>()->GetCanvas(), selected.Get(), "PulloutActionSheet.Dismiss");
    // A hidden panel has no slide to wait for. Otherwise the object must stay active until the
    // slide is complete, so OnHidden() runs from the completion.
    if (_sheet->GetDisplayState() == DisplayPanel::DisplayState::Hidden)
        OnHidden();
    else
        _sheet->Dismiss({.slide = slide, .completion = [this] { OnHidden(); }});
}

// Resets before raising the event, so that listeners find the default look. The callbacks aren't
// cleared; they stay until the next Configure().
void PulloutActionSheet::OnHidden() {
    ResetToDefaults();
    onDidDismiss.Raise(*this);
    Owner().SetActive(false);
}

// If the object is deactivated while the sheet is open, closes it without a slide, so that the key
// layer and the selection are still given back. The panel is null if this runs before OnCreate().
void PulloutActionSheet::OnDisable() {
    KeyListener::OnDisable();
    if (!IsDestroyed() && _sheet && _sheet->GetDisplayState() != DisplayPanel::DisplayState::Hidden)
        Dismiss(0);
}

void PulloutActionSheet::UpdateActions(PulloutActionSheetActionSet& actions) {
    KeyListener::UpdateActions(actions);
    // Cancel wins if both are released in the same frame. Confirm clicks the button, so the check
    // against clicks on a closing sheet holds for the key too.
    if (TakeRelease(actions.cancel))
        Dismiss();
    else if (TakeRelease(actions.confirm))
        _primary->Click();
}

void PulloutActionSheet::ResetToDefaults() {
    _text->StopRoutines(); // stops the text if it is flashing
    // Set after the routines have stopped, because a running flash could overwrite it.
    _text->SetColor(MediaOf(*this).palette.darkTextColor);
    SetHeaderTextActive(true);
    SetItemPreviewActive(false);
    TransformExtensions::DestroyChildren(*_itemPreview);
    SetTertiaryButtonActive(false);
    SetSecondaryButtonActive(true);
    SetPrimaryButtonActive(true);
    Child<Label>(*_secondary, "text").SetTerm("CANCEL");
    ButtonExtensions::MakeGoldButton(*_primary);
    // Includes the tertiary button, although it is hidden, so that a caller who shows it finds it
    // usable.
    for (Button* button : {_primary, _secondary, _tertiary})
        button->SetInteractable(true);
}

void PulloutActionSheet::SetHeaderTextActive(bool isActive) const {
    _text->Owner().SetActive(isActive);
}

void PulloutActionSheet::SetItemPreviewActive(bool isActive) const {
    _itemPreview->SetActive(isActive);
}

void PulloutActionSheet::SetPrimaryButtonActive(bool isActive) const {
    _primary->Owner().SetActive(isActive);
    // The spacer goes with the primary button. Deactivating the button's object directly would
    // leave the spacer in place.
    _spacer->SetActive(isActive);
}

void PulloutActionSheet::SetSecondaryButtonActive(bool isActive) const {
    _secondary->Owner().SetActive(isActive);
}

void PulloutActionSheet::SetTertiaryButtonActive(bool isActive) const {
    _tertiary->Owner().SetActive(isActive);
}

} // namespace warren
