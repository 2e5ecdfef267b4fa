#include "ui/LocalizeExtensions.h"

#include "engine/Record.h"
#include "ui/Canvas.h"
#include "ui/Child.h"
#include "ui/ColorPalette.h"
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
    const std::string source = label->Source();
    if (isEnabled)
        label->SetTerm(source);
    else
        label->SetText(source);
}

} // namespace LocalizeExtensions

const Record<LocalizedStatusText>& LocalizedStatusText::Settings() {
    static const Record<LocalizedStatusText> Fields = {Component::Settings(),
                                                       {"errorColor", &LocalizedStatusText::_errorColor},
                                                       {"successColor", &LocalizedStatusText::_successColor}};
    return Fields;
}

Label& LocalizedStatusText::Shown(const std::string& color) const {
    Label* label = LocalizeExtensions::LocalizeComponent(*this);
    if (!label)
        label = &Child<Label>(*this, "text");
    label->Owner().SetActive(true);
    label->SetColor(MediaOf(*this).palette.Get(color));
    return *label;
}

void LocalizedStatusText::DisplayErrorMessage(std::string_view message) {
    Shown(_errorColor).SetText(message);
}
void LocalizedStatusText::DisplaySuccessMessage(std::string_view message) {
    Shown(_successColor).SetText(message);
}
void LocalizedStatusText::DisplayErrorMessageKey(std::string_view term) {
    Shown(_errorColor).SetTerm(term);
}
void LocalizedStatusText::DisplaySuccessMessageKey(std::string_view term) {
    Shown(_successColor).SetTerm(term);
}

void LocalizedStatusText::Hide() {
    if (const Label* label = LocalizeExtensions::LocalizeComponent(*this))
        label->Owner().SetActive(false);
}

} // namespace warren
