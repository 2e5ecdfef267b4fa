#pragma once

#include "app/menu/settings/SettingsCells.h"

#include <string>

namespace warren {

class TextField;

// A row in which the player can enter a gift code. Codes of a wrong length aren't sent to the backend.
class RedeemGiftCell final : public SettingsCell {
public:
    static constexpr size_t CodeLength = 16;

    void Configure(const SettingsCellData& data) override;

    void OnCreate() override;

private:
    void OnActionButtonPressed();
    Routine Redeem(std::string token);

    TextField* _entry = nullptr;
};

} // namespace warren
