#pragma once

#include "app/menu/account/AccountForm.h"
#include "backend/RequestResult.h"
#include "backend/records/Login.h"
#include "engine/Event.h"
#include "engine/Task.h"

#include <functional>
#include <string_view>

namespace warren {

// Logs the player in to an existing account.
class LoginPageContent final : public AccountForm {
public:
    // Raised after each login. The game then continues where that player was last.
    static Event<const ZBPLoginResponse&>& OnLoginComplete();

    void SetEmail(std::string_view email) {
        _emailInput->SetText(email);
        _passwordInput->SetText("");
    }

    void OnCreate() override;

private:
    ValidationError GetValidationError() override;
    Routine Submit() override;
    using Answer = RequestResult<ZBPLoginResponse>;
    Task<bool> LogIn(std::function<Task<Answer>()> send);
    void HandleFailure(const RequestFailureInfo& failure);
    void DisplayConfirmEmail();
    void OnForgotPasswordClick();
    void OnCreateAccountLinkClick();

    TextField* _emailInput = nullptr;
    TextField* _passwordInput = nullptr;
};

} // namespace warren
