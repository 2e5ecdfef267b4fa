#pragma once

#include "app/menu/account/AccountForm.h"

#include <string>

namespace warren {

class ChangeEmailPageContent final : public AccountForm {
public:
    void OnCreate() override;

private:
    ValidationError GetValidationError() override;
    Routine Submit() override;

    TextField* _emailInput = nullptr;
    TextField* _passwordInput = nullptr;
};

// Tells the player how to confirm the new e-mail address.
class ConfirmEmailChangePageContent final : public PulloutPageContent {
public:
    static void Display(PulloutMenu& menu, const std::string& email);

    void OnCreate() override;
    void OnStart() override;
};

} // namespace warren
