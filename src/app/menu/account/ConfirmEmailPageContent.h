#pragma once

#include "backend/records/Login.h"
#include "engine/Routine.h"
#include "ui/pullout/PulloutPageContent.h"

namespace warren {

class Button;
class PulloutMenu;

// Tells a new player to open the link in his letter, and has the letter sent again if he asks for it.
class ConfirmEmailPageContent final : public PulloutPageContent {
public:
    static void Display(PulloutMenu& menu, const EmailPasswordRequest& request);

    void OnCreate() override;

private:
    void Configure(const EmailPasswordRequest& request);
    Routine ResendEmailButtonClicked();
    void LoadLoginPage();

    Button* _resendEmailButton = nullptr;
    EmailPasswordRequest _emailPasswordRequest; // its password only until it was of use
};

} // namespace warren
