/*
 * Connects the buttons and keys of a dialog to its two events. OnCreate() looks up the parts by
 * name and must run before the other methods, which use them without a null check. The close
 * button and the back key both end in Close(), and submitting the form clicks the action button.
 * The modal doesn't remove itself: the displayer sets `_displayer` when it displays the modal, and
 * later animates and destroys it.
 */
#include "ui/panels/Modal.h"

#include "core/SceneObjectExtensions.h"
#include "core/TransformExtensions.h"
#include "engine/Record.h"
#include "ui/Button.h"
#include "ui/Canvas.h"
#include "ui/Child.h"
#include "ui/Label.h"
#include "ui/keys/FormNavigation.h"
#include "ui/panels/ModalDisplayer.h"

namespace warren {

const Record<Modal>& Modal::Settings() {
    static const Record<Modal> Fields = {Component::Settings(),
                                         {"forceAllowDimmerDismiss", &Modal::forceAllowDimmerDismiss}};
    return Fields;
}

void Modal::OnCreate() {
    _headerText = &Child<Label>(*this, "header");
    _descriptionText = &Child<Label>(*this, "description");
    _closeButton = &Child<Button>(*this, "close");
    _actionButton = &Child<Button>(*this, "action");
    _form = &SceneObjectExtensions::AddComponentIfMissing<FormNavigation>(Owner());

    _closeButton->onClick.AddForever([this] { Close(); });
    _actionButton->onClick.AddForever([this] { onActionButtonPressed.Raise(); });
    _form->onFormSubmit.AddForever([this] { _actionButton->Click(); });
    _form->onBackPressed.AddForever([this] { Close(); });
}

void Modal::OnStart() {
    // Looks redundant, but gives the form its back key: Escape if the close button is active at
    // this point, otherwise none.
    SetCloseButtonEnabled(IsCloseButtonEnabled());
    if (!_form->defaultSelection)
        _form->defaultSelection = _actionButton;
    _form->BeginSelection();
}

bool Modal::IsCloseButtonEnabled() const {
    return _closeButton->Owner().IsActive();
}

void Modal::SetCloseButtonEnabled(bool isEnabled) {
    _closeButton->Owner().SetActive(isEnabled);
    _form->SetBackKey(isEnabled ? Key::Escape : Key::None);
}

SceneObject& Modal::LoadContent(std::string_view templateName, std::string_view headerTerm,
                                std::string_view actionButtonTerm) {
    SceneObject& area = Child<Element>(*this, "content").Owner();
    TransformExtensions::DestroyChildren(area);
    if (!headerTerm.empty())
        _headerText->SetTerm(headerTerm);
    if (!actionButtonTerm.empty())
        Child<Label>(*_actionButton, "text").SetTerm(actionButtonTerm);
    return GetComponent<Element>()->GetCanvas()->Make(templateName, &area);
}

// Raises `onCloseButtonPressed`, then closes the modal. A modal without a close button stays open, even if the
// player presses the back button of a controller.
void Modal::Close() {
    const Ref<Modal> self = this;
    onCloseButtonPressed.Raise();
    // Checks the close button after the event, so a listener can still keep the modal open by
    // disabling it. `self` is null here if a listener destroyed the modal.
    if (self && IsCloseButtonEnabled() && _displayer)
        _displayer->Dismiss(*this);
}

} // namespace warren
