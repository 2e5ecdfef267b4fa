/*
 * Carries the shared behaviour of account forms: moving between fields, validating and submitting.
 * A subclass registers its inputs through Field and supplies GetValidationError and Submit. The
 * submit button and the select key both end in ValidateAndSubmit, which either starts the request
 * or shows the error and takes the player to its cause.
 */
#include "app/menu/account/AccountForm.h"

#include "core/BehaviourExtensions.h"
#include "core/Device.h"
#include "core/PlayerActionExtensions.h"
#include "shell/App.h"
#include "shell/Program.h"
#include "shell/Toast.h"
#include "shell/menu/ZBPageData.h"
#include "ui/Button.h"
#include "ui/Child.h"
#include "ui/SelectionExtensions.h"
#include "ui/keys/FormNavigation.h"
#include "ui/pullout/PulloutPage.h"

#include <algorithm>

namespace warren {

void AccountForm::OnCreate() {
    PulloutPageContent::OnCreate();
    Child<Button>(*this, "submit").onClick.AddForever([this] { ValidateAndSubmit(); });
    GetFormNavigation()->onUpdateActions.AddForever(
        [this](const FormNavigationActionSet& actions) { OnUpdateActions(actions); });
}

// Adds a back button, unless the page already has one.
void AccountForm::OnStart() {
    PulloutPageContent::OnStart();
    PulloutPage& page = *GetPulloutPage();
    if (!page.BackButton().IsActiveAndEnabled())
        page.DisplayBackButton(*ZBPageData::AccountPageData());
    FocusFirstEmptyField();
}

// The order of these calls is the order in which empty fields are visited. Call it once for each
// field, as every call adds an entry.
TextField& AccountForm::Field(std::string_view name) {
    TextField& field = Child<TextField>(*this, name);
    _fields.push_back(&field);
    return field;
}

TextField* AccountForm::FirstEmptyField() const {
    const auto empty = std::ranges::find_if(_fields, [](const TextField* field) { return field->Text().empty(); });
    return empty == _fields.end() ? nullptr : *empty;
}

// Waits until the menu has made its default selection on the new page. If all fields are filled, selects the last one,
// which the player may want to correct.
void AccountForm::FocusFirstEmptyField() {
    if (!Device::IsDesktop() || _fields.empty())
        return;
    // An empty field is looked for only after the wait, so text filled in meanwhile is taken into
    // account.
    BehaviourExtensions::InUpdates(*this, 2, [this] {
        TextField* empty = FirstEmptyField();
        (empty ? empty : _fields.back())->Focus();
    });
}

void AccountForm::OnUpdateActions(const FormNavigationActionSet& actions) {
    const bool isWriting = std::ranges::any_of(_fields, [](const TextField* field) { return field->IsSelected(); });
    // The key counts only while a field is selected, so pressing it on a button does not also
    // submit the form. With the first of two fields filled, it moves to the second, and once both
    // are filled it submits.
    if (!isWriting || !PlayerActionExtensions::WasKeyPressed(actions.select, AppOf(*this).GetProgram().Devices()))
        return;
    if (TextField* field = FirstEmptyField())
        field->Focus();
    else
        ValidateAndSubmit();
}

void AccountForm::ValidateAndSubmit() {
    const ValidationError error = GetValidationError();
    if (!error) {
        // Removes the message of an earlier attempt before the new one starts.
        Toast::Dismiss();
        StartRoutine(Submit());
        return;
    }
    Toast::DisplayError(error.errorKey);
    // An error that belongs to no component only shows its message and leaves the selection alone.
    if (!error.errorComponent)
        return;
    // Text fields get the focus so that the player can type at once, and other components are only
    // selected.
    if (TextField* field = error.errorComponent->GetComponent<TextField>())
        field->Focus();
    else
        SceneObjectExtensions::Select(error.errorComponent->Owner(), "AccountForm.ValidateAndSubmit");
}

} // namespace warren
