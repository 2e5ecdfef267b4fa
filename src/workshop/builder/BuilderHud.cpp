#include "workshop/builder/BuilderHud.h"

#include "engine/ListenWhileAlive.h"
#include "ui/Button.h"
#include "ui/Canvas.h"
#include "ui/Child.h"
#include "ui/Label.h"
#include "ui/Layout.h"
#include "ui/SafeArea.h"
#include "ui/SparedWhenLow.h"
#include "ui/panels/NotificationPanel.h"
#include "workshop/builder/BuilderControls.h"
#include "workshop/builder/BuilderNavBar.h"
#include "workshop/builder/EditLevelNamePanel.h"
#include "workshop/builder/MainToolbox.h"
#include "workshop/editing/PointingEditor.h"
#include "workshop/editing/TileEditor.h"

#include <algorithm>

namespace warren {

namespace {

constexpr float Margin = 12;
constexpr float RoomOfMenuButton = 66;
constexpr float RowHeight = 54;
constexpr float GapOfButtons = 8;
constexpr float NarrowGap = 4;         // all in one row of an upright phone
constexpr float RoomOfSecondLine = 12; // that an error over the next step may have
constexpr float RoomOfNames = 24;      // under the buttons, that of whatever is pointed at

// The level fills the middle of a low screen from top to bottom, so what is said stands at the left there.
void MakeWayForLevel(Place& place, const Canvas& canvas) {
    constexpr float Widest = 280;
    const bool isLow = SparedWhenLow::IsLow(canvas);
    place.x = isLow ? AlignX::Left : AlignX::Center;
    place.margin.left = isLow ? Margin - place.margin.x : 0;
    place.margin.right = isLow ? canvas.Root().GetPlace().width - Margin - Widest : 0;
}

} // namespace

void BuilderHud::OnCreate() {
    Canvas& canvas = *GetComponent<Element>()->GetCanvas();
    controls = &canvas.Make<BuilderControls>("builder_surface", &Owner());
    tileEditor = &canvas.Make<TileEditor>("tile_editor", &Owner());
    pointingEditor = &canvas.Make<PointingEditor>("pointing_editor", &Owner());
    messagePanel = canvas.Make("builder_message", &Owner()).GetComponent<NotificationPanel>();
    renameButton = canvas.Make("builder_name", &Owner()).GetComponent<Button>();
    navBar = &canvas.Make<BuilderNavBar>("builder_nav_bar", &Owner());
    navBar->renameButton = renameButton;
    toolbox = &canvas.Make<MainToolbox>("builder_toolbox", &Owner());
    editNamePanel = &canvas.Make<EditLevelNamePanel>("builder_name_panel", &Owner());
    _screenChanged = ListenWhileAlive(*this, canvas.onScreenChanged, [this] { Arrange(); });
    Arrange();
}

void BuilderHud::SetName(std::string_view name) const {
    Child<Label>(*renameButton, "text").SetText(name);
}

// Held upright, the buttons have a row of their own, and the cards two.
void BuilderHud::Arrange() const {
    const Canvas& canvas = *GetComponent<Element>()->GetCanvas();
    const bool isUpright = canvas.GetScreen().width < canvas.GetScreen().height;
    toolbox->Resize(canvas);
    navBar->GetComponent<Row>()->gap = isUpright ? NarrowGap : GapOfButtons;
    Place& bar = navBar->GetComponent<Element>()->EditPlace();
    bar.x = isUpright ? AlignX::Center : AlignX::Right;
    bar.margin.right = isUpright ? 0 : RoomOfMenuButton;
    bar.margin.top = isUpright ? Margin + RowHeight : Margin;
    editNamePanel->GetComponent<Element>()->EditPlace().margin.top = bar.margin.top; // clear of the menu button
    Place& guide = pointingEditor->Guide().EditPlace();
    guide.margin.top = bar.margin.top + RowHeight;
    MakeWayForLevel(guide, canvas);
    Place& message = messagePanel->GetComponent<Element>()->EditPlace();
    message.margin.top = bar.margin.top + RowHeight + (SparedWhenLow::IsLow(canvas) ? RoomOfSecondLine : RoomOfNames);
    MakeWayForLevel(message, canvas);
    // Below the buttons: who has just saved wants to play. Held upright, it makes room for them by itself.
    if (NotificationPanel* toast = NotificationPanel::FindMainPanel(GetScene())) {
        toast->usualPlace.margin.top = isUpright ? bar.margin.top : bar.margin.top + RowHeight;
        MakeWayForLevel(toast->usualPlace, canvas);
    }
}

Rect BuilderHud::RoomForLevel() const {
    constexpr float Gap = 10;
    constexpr float MessageHeight = 36;
    const Canvas& canvas = *GetComponent<Element>()->GetCanvas();
    const Rect safe = SafeArea::DeviceSafeArea(canvas.GetScreen());
    const float left = safe.x / canvas.PixelsPerUnit() + Gap;
    const float bottom = Child<Element>(*toolbox, "items").RectOnCanvas().YMax() + Gap; // that stands on it
    const float belowButtons = navBar->GetComponent<Element>()->RectOnCanvas().y - Gap;
    // There, what hangs beside a tile may reach up to the message.
    const float top = SparedWhenLow::IsLow(canvas) ? belowButtons - RoomOfSecondLine - MessageHeight : belowButtons;
    return {left, bottom, safe.width / canvas.PixelsPerUnit() - 2 * Gap, top - bottom};
}

float BuilderHud::CoveredAbove() const {
    const Rect bar = navBar->GetComponent<Element>()->RectOnCanvas();
    const float height = GetComponent<Element>()->GetCanvas()->Root().Size().y;
    return std::max(0.f, height - bar.y) / height;
}

float BuilderHud::CoveredBelow() const {
    const Rect bar = toolbox->GetComponent<Element>()->RectOnCanvas();
    return bar.YMax() / GetComponent<Element>()->GetCanvas()->Root().Size().y;
}

} // namespace warren
