#pragma once

#include "engine/SceneObject.h"

#include <string>
#include <string_view>

namespace warren {

class Label;

// The texts of whatever is at hand: of the first label on its object or below.
namespace LocalizeExtensions {

Label* LocalizeComponent(const Component& part); // null without one
Label* SetLocalizedTerm(const Component& part, std::string_view term);
std::string GetLocalizedTerm(const Component& part); // empty while it shows plain words
Label* SetLocalizedParam(const Component& part, std::string_view name, std::string_view value);
// Without, the label shows its words as they are.
void SetLocalizationEnabled(const Component& part, bool isEnabled);

} // namespace LocalizeExtensions

// A line that says how something went, hidden until then.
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

    std::string _errorColor = "error";
    std::string _successColor = "success";
};

} // namespace warren
