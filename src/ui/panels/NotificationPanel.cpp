#include "ui/panels/NotificationPanel.h"

#include "core/ReadingTime.h"
#include "engine/Record.h"
#include "ui/Canvas.h"
#include "ui/Child.h"
#include "ui/Label.h"
#include "ui/Picture.h"
#include "ui/SelectionExtensions.h"
#include "ui/panels/ModalDisplayer.h"

#include <algorithm>

namespace warren {

namespace {

constexpr float RoomOfButtons = 54;
constexpr float RoomBelowThem = 22; // space below the buttons, where levels show the player's progress

bool IsInMenu(const Element& panel) {
    return panel.Parent() != &panel.GetCanvas()->Root();
}

// Whether the screen is too narrow for the message between the buttons at the left and right, as on an upright phone.
bool AreButtonsInTheWay(const Element& panel, float width) {
    return !IsInMenu(panel) && panel.GetCanvas()->Root().Size().x < width + 2 * RoomOfButtons;
}

// Moves the message below the selected text field, so that the player can see what must be corrected.
void KeepClearOfField(Element& panel) {
    constexpr float Gap = 18; // space for the frame of the field
    const SceneObject* selected = panel.GetCanvas()->Selected();
    if (!SceneObjectExtensions::IsInputField(selected))
        return;
    const Rect field = selected->GetComponent<Element>()->RectOnCanvas();
    const Rect own = panel.RectOnCanvas();
    const bool isBeside = field.x + field.width < own.x || own.x + own.width < field.x;
    const bool isBelow = field.y + field.height < own.y || own.y + own.height < field.y;
    if (!isBeside && !isBelow)
        panel.EditPlace().margin.top = panel.GetCanvas()->Root().Size().y - field.y + Gap;
}

// The free height between the buttons of a modal and the lower edge of its card. Checks only the right half of the
// card, because that is where the buttons are on a low screen.
float RoomBelowButtons(const Modal& modal) {
    const Element& element = *modal.GetComponent<Element>();
    const Rect card = element.RectOnCanvas();
    float lowest = card.YMax();
    element.ForEachChild([&](const Element& child) {
        const Rect place = child.RectOnCanvas();
        if (place.XMax() > card.x + card.width / 2)
            lowest = std::min(lowest, place.y);
    });
    return lowest - card.y;
}

} // namespace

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
    usualPlace = GetComponent<Element>()->GetPlace();
}

void NotificationPanel::LateUpdate() {
    if (isMainNotificationPanel && !IsInMenu(*GetComponent<Element>()) && IsDisplayedOrDisplaying()) {
        for (const ModalDisplayer* displayer : GetScene().FindAll<ModalDisplayer>()) {
            if (const Modal* modal = displayer->DisplayedModal())
                KeepClearOf(*modal);
        }
        KeepClearOfField(*GetComponent<Element>());
    }
    DisplayPanel::LateUpdate();
}

// On a phone held sideways, the message would cover the title and the close button of a modal. So it moves beside the
// card, or below the card's buttons.
void NotificationPanel::KeepClearOf(const Modal& modal) const {
    constexpr float Gap = 24; // space for the close button, which sticks out of the card
    constexpr float MinWidth = 160;
    Element& element = *GetComponent<Element>();
    const Rect card = modal.GetComponent<Element>()->RectOnCanvas();
    const Vector2 screen = element.GetCanvas()->Root().Size();
    const float height = element.Size().y;
    const float above = (screen.y - card.height) / 2;
    const float notch = element.GetPlace().anchorMin.x * screen.x;
    const float beside = (screen.x - card.width) / 2 - notch - 2 * Gap;
    if (above > height + usualPlace.margin.Height())
        return;
    Place& place = element.EditPlace();
    if (beside >= MinWidth) {
        place.x = AlignX::Left;
        place.margin.left = Gap;
        place.width = std::min(usualPlace.width, beside);
    } else if (RoomBelowButtons(modal) > height + 2 * Gap) {
        place.x = AlignX::Left;
        place.margin.left = card.x + (card.width + Gap) / 2 - notch;
        place.margin.top = screen.y - card.y - height - Gap;
        place.width = std::min(usualPlace.width, (card.width - 3 * Gap) / 2);
    }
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
    if (isMainNotificationPanel) { // moves the panel to its usual place, and in front of newer menus
        Owner().SetSiblingIndex(GetComponent<Element>()->GetCanvas()->Owner().Children().size());
        Place& place = GetComponent<Element>()->EditPlace();
        place.x = usualPlace.x;
        place.margin = usualPlace.margin;
        if (AreButtonsInTheWay(*GetComponent<Element>(), usualPlace.width))
            place.margin.top += RoomOfButtons + RoomBelowThem;
        place.width = usualPlace.width;
    }
    if (duration)
        duration->seconds = std::max(duration->seconds, SecondsToRead(_text->Shown()));
    Display({.displayDuration = duration});
    const auto& play = MediaOf(*this).playImpact;
    if (play && kind != Kind::Info)
        play(kind == Kind::Error ? Impact::Medium : Impact::Light);
}

} // namespace warren
