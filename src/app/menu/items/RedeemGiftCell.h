#pragma once

#include "ui/ScrollList.h"

#include <functional>
#include <string>
#include <string_view>

namespace warren {

class TextField;

// A row for a gift code. Made from the template "field_row".
class RedeemGiftCell final : public CellView {
public:
    static constexpr size_t CodeLength = 16;

    std::function<void(RedeemGiftCell&, const std::string& token)> onGiftCodeEntered;
    // With a term that says what is wrong. Such a code never reaches the backend.
    std::function<void(RedeemGiftCell&, std::string_view term)> onGiftCodeInvalid;

    TextField& Entry() const { return *_entry; }

    void OnCreate() override;

private:
    void OnActionButtonPressed();

    TextField* _entry = nullptr;
};

} // namespace warren
