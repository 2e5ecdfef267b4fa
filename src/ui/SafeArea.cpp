/*
 * Fits elements to the part of the screen that stays uncovered. At the start, and when the screen
 * or the simulated device changes, the area is compared with the last one, and applied and
 * announced only if it differs. The base class moves the element's anchors, while bars override
 * that step and change their size and padding instead.
 */
#include "ui/SafeArea.h"

#include "engine/ListenWhileAlive.h"
#include "ui/Canvas.h"
#include "ui/DeviceSimulator.h"

#include <utility>

namespace warren {

const Screen& SafeArea::GetScreen() const {
    return GetComponent<Element>()->GetCanvas()->GetScreen();
}

// Returns the whole screen unless a device is simulated, because no desktop covers a part of the window.
Rect SafeArea::DeviceSafeArea(const Screen& screen) {
    const DeviceSimulator* simulator = DeviceSimulator::Instance();
    return simulator ? simulator->GetSafeArea(screen) : DeviceSimulator::WholeScreen(screen);
}

void SafeArea::OnCreate() {
    // Starting from the whole screen lets the first Refresh leave the template's place alone if
    // nothing is covered.
    _lastSafeArea = DeviceSimulator::WholeScreen(GetScreen());
}

void SafeArea::OnStart() {
    if (DeviceSimulator* simulator = DeviceSimulator::Instance())
        _simulator = ListenWhileAlive(*this, simulator->onSafeAreaToggled, [this] { Refresh(); });
    _screen = ListenWhileAlive(*this, GetComponent<Element>()->GetCanvas()->onScreenChanged, [this] { Refresh(); });
    Refresh();
}

void SafeArea::Refresh() {
    const Rect area = DeviceSafeArea(GetScreen());
    if (area == _lastSafeArea)
        return;
    _lastSafeArea = area;
    ApplySafeArea(area);
    onSafeAreaUpdated.Raise();
}

void SafeArea::ApplySafeArea(Rect area) {
    const Rect whole = DeviceSimulator::WholeScreen(GetScreen());
    Place& place = GetComponent<Element>()->EditPlace();
    // Anchors are shares of the screen: with a height of 2000 pixels, an area from 100 to 1900
    // gives 0.05 and 0.95.
    place.anchorMin = {area.x / whole.width, area.y / whole.height};
    place.anchorMax = {area.XMax() / whole.width, area.YMax() / whole.height};
}

void BarSafeArea::ApplySafeArea(Rect area) {
    const Canvas& canvas = *GetComponent<Element>()->GetCanvas();
    const float pixels = _edge == Edge::Left  ? area.x
                         : _edge == Edge::Top ? static_cast<float>(GetScreen().height) - area.YMax()
                                              : area.y;
    const float inset = pixels / canvas.PixelsPerUnit();
    // Only the difference from the last inset is added, so repeated calls don't pile up: 60 pixels
    // at 2 pixels per unit add 30 units, and a later inset of 0 takes them away again.
    const float change = inset - std::exchange(_inset, inset);
    Place& place = GetComponent<Element>()->EditPlace();
    float& size = _edge == Edge::Left ? place.width : place.height;
    if (size > 0) // enlarges the bar, unless it adapts to its content
        size += change;
    (_edge == Edge::Left  ? place.padding.left
     : _edge == Edge::Top ? place.padding.top
                          : place.padding.bottom) += change;
}

} // namespace warren
