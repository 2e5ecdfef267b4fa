#pragma once

#include "backend/records/Login.h"
#include "engine/Routine.h"
#include "ui/pullout/PulloutPageContent.h"

namespace warren {

class Button;
class PulloutMenu;

// Tells a new player to open the link in the confirmation e-mail. The player can have it sent again.
class ConfirmEmailPageContent final : public PulloutPageContent {
public:
    static void Display(PulloutMenu& menu, const EmailPasswordRequest& request);

    void OnCreate() override;

private:
    void Configure(const EmailPasswordRequest& request);
    Routine ResendEmailButtonClicked();
    void LoadLoginPage();

    Button* _resendEmailButton = nullptr;
    EmailPasswordRequest _emailPasswordRequest; // the password is cleared after the e-mail has been sent again
};

} // namespace warren
