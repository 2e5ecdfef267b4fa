#pragma once

#include "app/menu/account/AccountForm.h"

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

// Says that the new address counts.
class ConfirmEmailChangePageContent final : public PulloutPageContent {
public:
    void OnCreate() override;
    void OnStart() override;
};

} // namespace warren
