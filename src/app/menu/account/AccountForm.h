#pragma once

#include "engine/Routine.h"
#include "ui/TextField.h"
#include "ui/ValidationError.h"
#include "ui/pullout/PulloutPageContent.h"

#include <string_view>
#include <vector>

namespace warren {

struct FormNavigationActionSet;

// A page with a few fields and a button "submit". What is wrong with them is said at once, and nothing is sent. The
// return key goes on to the next empty field; once there is none, it sends.
class AccountForm : public PulloutPageContent {
public:
    // Whoever overrides these calls them first.
    void OnCreate() override;
    void OnStart() override;

    void ValidateAndSubmit();

protected:
    virtual ValidationError GetValidationError() = 0;
    virtual Routine Submit() = 0;

    // In the order of the page.
    TextField& Field(std::string_view name);

    // Where it is easily written at once; on a phone the keyboard would cover the page.
    void FocusFirstEmptyField();

private:
    void OnUpdateActions(const FormNavigationActionSet& actions);
    TextField* FirstEmptyField() const;

    std::vector<TextField*> _fields;
};

} // namespace warren
