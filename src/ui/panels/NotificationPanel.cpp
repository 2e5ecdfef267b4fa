#include "ui/panels/NotificationPanel.h"

#include "engine/Record.h"
#include "ui/Canvas.h"
#include "ui/Child.h"
#include "ui/Label.h"
#include "ui/Picture.h"

namespace warren {

const Record<NotificationPanel>& NotificationPanel::Settings() {
    static const Record<NotificationPanel> Fields = {
        DisplayPanel::Settings(),
        {"isMainNotificationPanel", &NotificationPanel::isMainNotificationPanel},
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

std::string_view NotificationPanel::CardOf(Kind kind) {
    switch (kind) {
    case Kind::Error:
        return "ui/frames/toast_error";
    case Kind::Success:
        return "ui/frames/toast_success";
    default:
        return "ui/frames/toast_info";
    }
}

void NotificationPanel::Show(Kind kind, std::string_view message, bool isTerm, Duration duration) {
    if (isTerm)
        _text->SetTerm(message);
    else
        _text->SetText(message);

    Child<Picture>(*this, "card").SetSprite(CardOf(kind));
    if (isMainNotificationPanel) // also over a menu that was made later
        Owner().SetSiblingIndex(GetComponent<Element>()->GetCanvas()->Owner().Children().size());
    Display({.displayDuration = duration});
    const auto& play = MediaOf(*this).playImpact;
    if (play && kind != Kind::Info)
        play(kind == Kind::Error ? Impact::Medium : Impact::Light);
}

} // namespace warren
