#include "ui/LocalizedStatusText.h"

#include "engine/Record.h"
#include "ui/Canvas.h"
#include "ui/Child.h"
#include "ui/ColorPalette.h"
#include "ui/Label.h"
#include "ui/LocalizeExtensions.h"

namespace warren {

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
