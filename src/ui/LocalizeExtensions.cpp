/*
 * Each function looks the label up again through LocalizeComponent(), so nothing is remembered
 * between calls. Without a label, the setters change nothing and those with a result return null,
 * while GetLocalizedTerm() returns an empty string.
 */
#include "ui/LocalizeExtensions.h"

#include "ui/Label.h"

namespace warren {

namespace LocalizeExtensions {

Label* LocalizeComponent(const Component& part) {
    const std::vector<Label*> labels = part.Owner().GetComponentsInChildren<Label>(true);
    return labels.empty() ? nullptr : labels.front();
}

Label* SetLocalizedTerm(const Component& part, std::string_view term) {
    Label* label = LocalizeComponent(part);
    if (label)
        label->SetTerm(term);
    return label;
}

std::string GetLocalizedTerm(const Component& part) {
    const Label* label = LocalizeComponent(part);
    return label && label->IsTerm() ? label->Source() : std::string();
}

Label* SetLocalizedParam(const Component& part, std::string_view name, std::string_view value) {
    Label* label = LocalizeComponent(part);
    if (label)
        label->SetParam(name, value);
    return label;
}

void SetLocalizationEnabled(const Component& part, bool isEnabled) {
    Label* label = LocalizeComponent(part);
    if (!label || label->IsTerm() == isEnabled)
        return;
    // The string itself stays the same; only its reading as a term or as plain text changes. It is
    // held in a variable of its own while the label changes.
    const std::string source = label->Source();
    if (isEnabled)
        label->SetTerm(source);
    else
        label->SetText(source);
}

} // namespace LocalizeExtensions

} // namespace warren
