/*
 * Displays a message on a label in the error or success colour, and makes errors blink. Each
 * Display method gets the label from Shown(), then gives it a plain text or a term; the error
 * methods finish with Blink(). Only the handle of the blinking is kept from one message to the
 * next.
 */
#include "ui/LocalizedStatusText.h"

#include "engine/Record.h"
#include "ui/Canvas.h"
#include "ui/Child.h"
#include "ui/ColorPalette.h"
#include "ui/GraphicExtensions.h"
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
    // Hide() deactivates the label's object, so each message has to activate it again.
    label->Owner().SetActive(true);
    label->SetColor(MediaOf(*this).palette.Get(color));
    return *label;
}

// Blinks even if the message is the same as before, so that the player notices the new attempt.
void LocalizedStatusText::Blink(Label& label) {
    constexpr int Times = 2;
    _blinking.Stop();
    // The earlier blinking may be stopped while the label has the other colour. The error colour
    // is therefore restored after the stop and before a new routine starts.
    label.SetColor(MediaOf(*this).palette.Get(_errorColor));
    // While the component is inactive, the message just stays in the error colour.
    if (IsActiveAndEnabled())
        _blinking = StartRoutine(GraphicExtensions::BlinkColor(&label, MediaOf(*this).palette.darkTextColor, Times));
}

void LocalizedStatusText::DisplayErrorMessage(std::string_view message) {
    Label& label = Shown(_errorColor);
    label.SetText(message);
    Blink(label);
}
void LocalizedStatusText::DisplaySuccessMessage(std::string_view message) {
    Shown(_successColor).SetText(message);
}
void LocalizedStatusText::DisplayErrorMessageKey(std::string_view term) {
    Label& label = Shown(_errorColor);
    label.SetTerm(term);
    Blink(label);
}
void LocalizedStatusText::DisplaySuccessMessageKey(std::string_view term) {
    Shown(_successColor).SetTerm(term);
}

void LocalizedStatusText::Hide() {
    if (const Label* label = LocalizeExtensions::LocalizeComponent(*this))
        label->Owner().SetActive(false);
}

} // namespace warren
