#pragma once

#include "app/menu/account/AccountForm.h"

#include <string_view>

namespace warren {

class Toggle;
struct RequestFailureInfo;

// Creates an account for a guest, who keeps everything achieved so far. The player can log in with it once the e-mail
// address is confirmed.
class CreateAccountPageContent final : public AccountForm {
public:
    void SetEmail(std::string_view email) { _emailInput->SetText(email); }

    void OnCreate() override;

private:
    ValidationError GetValidationError() override;
    Routine Submit() override;
    TextField& FieldAtFault(const RequestFailureInfo& failure) const;
    void OnTOSClick() const;

    TextField* _emailInput = nullptr;
    TextField* _usernameInput = nullptr;
    TextField* _passwordInput = nullptr;
    TextField* _passwordConfirmInput = nullptr;
    TextField* _ageInput = nullptr;
    Toggle* _tosToggle = nullptr;
};

} // namespace warren
