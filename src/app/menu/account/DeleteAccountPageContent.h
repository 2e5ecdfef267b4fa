#pragma once

#include "app/menu/account/AccountForm.h"

namespace warren {

// Asks for the password, because a deleted account can't be restored.
class DeleteAccountPageContent final : public AccountForm {
public:
    void OnCreate() override;

private:
    ValidationError GetValidationError() override;
    Routine Submit() override;

    TextField* _passwordInput = nullptr;
};

} // namespace warren
