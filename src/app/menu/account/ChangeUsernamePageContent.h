/*
 * A form with a single field, which OnCreate fills in and Submit reads.
 */
#pragma once

#include "app/menu/account/AccountForm.h"

namespace warren {

class ChangeUsernamePageContent final : public AccountForm {
public:
    void OnCreate() override;

private:
    ValidationError GetValidationError() override;
    Routine Submit() override;

    TextField* _usernameInput = nullptr;
};

} // namespace warren
