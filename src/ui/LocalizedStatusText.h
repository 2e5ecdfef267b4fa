#pragma once

#include "engine/Component.h"
#include "engine/Routine.h"

#include <string>
#include <string_view>

namespace warren {

class Label;

// Shows whether an action has succeeded or failed. Hidden until there is a message.
class LocalizedStatusText final : public Component {
public:
    static const Record<LocalizedStatusText>& Settings();

    void DisplayErrorMessage(std::string_view message);
    void DisplaySuccessMessage(std::string_view message);
    void DisplayErrorMessageKey(std::string_view term);
    void DisplaySuccessMessageKey(std::string_view term);
    void Hide();

private:
    Label& Shown(const std::string& color) const;
    void Blink(Label& label);

    std::string _errorColor = "error";
    std::string _successColor = "success";
    RoutineHandle _blinking;
};

} // namespace warren
