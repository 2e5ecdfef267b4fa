#pragma once

#include "engine/Routine.h"
#include "ui/TextField.h"
#include "ui/ValidationError.h"
#include "ui/pullout/PulloutPageContent.h"

#include <string_view>
#include <vector>

namespace warren {

struct FormNavigationActionSet;

// A page with text fields and a button "submit". If a field is wrong, says so and sends nothing. The return key selects
// the next empty field, or submits the form if there is none.
class AccountForm : public PulloutPageContent {
public:
    // Overrides must call these first.
    void OnCreate() override;
    void OnStart() override;

    void ValidateAndSubmit();

protected:
    virtual ValidationError GetValidationError() = 0;
    virtual Routine Submit() = 0;

    // Finds a text field of the template. Call this in the order in which the fields appear on the page.
    TextField& Field(std::string_view name);

    // Selects the first empty field, so that the player can type immediately. Does nothing on a phone, where the
    // keyboard would cover the page.
    void FocusFirstEmptyField();

private:
    void OnUpdateActions(const FormNavigationActionSet& actions);
    TextField* FirstEmptyField() const;

    std::vector<TextField*> _fields;
};

} // namespace warren
