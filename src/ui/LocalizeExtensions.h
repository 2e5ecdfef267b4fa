#pragma once

#include "engine/SceneObject.h"

#include <string>
#include <string_view>

namespace warren {

class Label;

// These functions work on the first label on the component's object or below it.
namespace LocalizeExtensions {

Label* LocalizeComponent(const Component& part); // null if there is no label
Label* SetLocalizedTerm(const Component& part, std::string_view term);
std::string GetLocalizedTerm(const Component& part); // empty if the label shows a plain text
Label* SetLocalizedParam(const Component& part, std::string_view name, std::string_view value);
// If disabled, shows the name of the term itself instead of its translation.
void SetLocalizationEnabled(const Component& part, bool isEnabled);

} // namespace LocalizeExtensions

} // namespace warren
