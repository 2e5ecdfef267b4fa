#pragma once

#include "ui/ListCells.h"

namespace warren {

// A row that invites a guest to create an account.
class SignUpCell final : public IconTextButtonCell {
public:
    static bool ShouldDisplay();

protected:
    void OnButtonClick() override;
};

} // namespace warren
