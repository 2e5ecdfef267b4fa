#pragma once

#include "app/menu/account/AccountForm.h"

namespace warren {

// Changes the password, which logs out the player's other devices.
class ChangePasswordPageContent final : public AccountForm {
public:
    void OnCreate() override;

private:
    ValidationError GetValidationError() override;
    Routine Submit() override;

    TextField* _passwordInput = nullptr;
    TextField* _newPasswordInput = nullptr;
    TextField* _newPasswordConfirmInput = nullptr;
};

} // namespace warren
