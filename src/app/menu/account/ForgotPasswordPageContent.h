#pragma once

#include "app/menu/account/AccountForm.h"

#include <string_view>

namespace warren {

// Has an e-mail sent to the player, with a link for a new password.
class ForgotPasswordPageContent final : public AccountForm {
public:
    void SetEmail(std::string_view email) { _emailInput->SetText(email); }

    void OnCreate() override;
    void OnStart() override;

private:
    ValidationError GetValidationError() override;
    Routine Submit() override;

    TextField* _emailInput = nullptr;
    bool _passwordResetSent = false; // if true, the submit button leads back to the login
};

} // namespace warren
