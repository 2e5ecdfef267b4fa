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
constexpr float NarrowGap = 4;         // small enough for all buttons to fit in one row on an upright phone
constexpr float RoomOfSecondLine = 12; // space above the message, for a toast with two lines
constexpr float RoomOfNames = 24;      // space for the name that appears below a hovered button

// On low screens, aligns messages to the left, because the level fills the middle from top to bottom.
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

// On upright screens, the buttons have a row of their own, and the toolbox has two rows of cards.
void BuilderHud::Arrange() const {
    const Canvas& canvas = *GetComponent<Element>()->GetCanvas();
    const bool isUpright = canvas.GetScreen().width < canvas.GetScreen().height;
    toolbox->Resize(canvas);
    navBar->GetComponent<Row>()->gap = isUpright ? NarrowGap : GapOfButtons;
    Place& bar = navBar->GetComponent<Element>()->EditPlace();
    bar.x = isUpright ? AlignX::Center : AlignX::Right;
    bar.margin.right = isUpright ? 0 : RoomOfMenuButton;
    bar.margin.top = isUpright ? Margin + RowHeight : Margin;
    editNamePanel->GetComponent<Element>()->EditPlace().margin.top = bar.margin.top;
    Place& guide = pointingEditor->Guide().EditPlace();
    guide.margin.top = bar.margin.top + RowHeight;
    MakeWayForLevel(guide, canvas);
    Place& message = messagePanel->GetComponent<Element>()->EditPlace();
    message.margin.top = bar.margin.top + RowHeight + (SparedWhenLow::IsLow(canvas) ? RoomOfSecondLine : RoomOfNames);
    MakeWayForLevel(message, canvas);
    // Show toasts below the buttons, so that the player can press "play" right after saving. On upright screens, toasts
    // avoid the buttons by themselves.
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
    // The toggle "items" is above the cards, so it is the upper end of the toolbox.
    const float bottom = Child<Element>(*toolbox, "items").RectOnCanvas().YMax() + Gap;
    const float belowButtons = navBar->GetComponent<Element>()->RectOnCanvas().y - Gap;
    // On low screens, leave room for the message, because panels are shown beside the tile and could cover it.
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
