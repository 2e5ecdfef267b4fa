#include "ui/panels/NotificationPanel.h"

#include "engine/Record.h"
#include "ui/Canvas.h"
#include "ui/Child.h"
#include "ui/ColorPalette.h"
#include "ui/Label.h"
#include "ui/Picture.h"

namespace warren {

const Record<NotificationPanel>& NotificationPanel::Settings() {
    static const Record<NotificationPanel> Fields = {
        DisplayPanel::Settings(),
        {"isMainNotificationPanel", &NotificationPanel::isMainNotificationPanel},
        {"errorColor", &NotificationPanel::_errorColor},
        {"successColor", &NotificationPanel::_successColor},
        {"infoColor", &NotificationPanel::_infoColor},
    };
    return Fields;
}

NotificationPanel* NotificationPanel::FindMainPanel(const Scene& scene) {
    for (NotificationPanel* panel : scene.FindAll<NotificationPanel>()) {
        if (panel->isMainNotificationPanel)
            return panel;
    }
    return nullptr;
}

void NotificationPanel::OnCreate() {
    DisplayPanel::OnCreate();
    _text = &Child<Label>(*this, "text");
}

void NotificationPanel::Show(Kind kind, std::string_view message, bool isTerm, Duration duration) {
    if (isTerm)
        _text->SetTerm(message);
    else
        _text->SetText(message);

    const CanvasMedia& media = GetComponent<Element>()->GetCanvas()->Media();
    const std::string& color = kind == Kind::Error ? _errorColor : kind == Kind::Success ? _successColor : _infoColor;
    Child<Picture>(*this, "card").SetColor(media.palette.Get(color));
    Display({.displayDuration = duration});
    if (media.playImpact && kind != Kind::Info)
        media.playImpact(kind == Kind::Error ? Impact::Medium : Impact::Light);
}

} // namespace warren
