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

} // namespace warren
