#pragma once

#include "app/menu/account/AccountForm.h"

#include <string_view>

namespace warren {

// Sends a way back in to whoever has forgotten his password.
class ForgotPasswordPageContent final : public AccountForm {
public:
    void SetEmail(std::string_view email) { _emailInput->SetText(email); }

    void OnCreate() override;
    void OnStart() override;

private:
    ValidationError GetValidationError() override;
    Routine Submit() override;

    TextField* _emailInput = nullptr;
    bool _passwordResetSent = false; // the button leads back to the login then
};

} // namespace warren
