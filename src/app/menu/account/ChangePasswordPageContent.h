#pragma once

#include "app/menu/account/AccountForm.h"

namespace warren {

// Other devices are logged out by it.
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
