#include "ui/SafeArea.h"

#include "core/Device.h"
#include "engine/Scene.h"
#include "engine/input/InputDevices.h"
#include "ui/Canvas.h"

namespace warren {

namespace {

Ref<DeviceSimulator>& LivingSimulator() {
    static Ref<DeviceSimulator> simulator;
    return simulator;
}

Rect WholeScreen(const Screen& screen) {
    return {0, 0, static_cast<float>(screen.width), static_cast<float>(screen.height)};
}

} // namespace

DeviceSimulator* DeviceSimulator::Instance() {
    return LivingSimulator().Get();
}

void DeviceSimulator::OnCreate() {
    if (Instance())
        GetScene().Destroy(*this);
    else
        LivingSimulator() = this;
}

void DeviceSimulator::Update() {
    if (devices && devices->Keys().WasPressed(Key::Equals))
        ToggleSimulator();
}

void DeviceSimulator::ToggleSimulator() {
    _device = _device == SimDevice::None ? SimDevice::NotchedPhone : SimDevice::None;
    onSafeAreaToggled.Raise();
}

Rect DeviceSimulator::GetSafeArea(const Screen& screen) const {
    constexpr Rect Upright{0, 0.04187192f, 1, 0.9039409f}; // in shares of the screen
    constexpr Rect OnItsSide{0.054187194f, 0.056f, 0.89162564f, 0.944f};
    const Rect whole = WholeScreen(screen);
    if (_device == SimDevice::None)
        return whole;
    const Rect share = Device::IsPortrait(screen) ? Upright : OnItsSide;
    return {share.x * whole.width, share.y * whole.height, share.width * whole.width, share.height * whole.height};
}

const Screen& SafeArea::GetScreen() const {
    return GetComponent<Element>()->GetCanvas()->GetScreen();
}

// No desktop covers a part of the window.
Rect SafeArea::DeviceSafeArea(const Screen& screen) {
    const DeviceSimulator* simulator = DeviceSimulator::Instance();
    return simulator ? simulator->GetSafeArea(screen) : WholeScreen(screen);
}

void SafeArea::OnCreate() {
    _lastSafeArea = WholeScreen(GetScreen());
}

void SafeArea::OnStart() {
    if (DeviceSimulator* simulator = DeviceSimulator::Instance())
        _simulator = simulator->onSafeAreaToggled.Add([this] { Refresh(); });
    _screen = GetComponent<Element>()->GetCanvas()->onScreenChanged.Add([this] { Refresh(); });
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
    const Rect whole = WholeScreen(GetScreen());
    Place& place = GetComponent<Element>()->EditPlace();
    place.anchorMin = {area.x / whole.width, area.y / whole.height};
    place.anchorMax = {area.XMax() / whole.width, area.YMax() / whole.height};
}

void BarSafeArea::OnCreate() {
    SafeArea::OnCreate();
    const Place& place = GetComponent<Element>()->GetPlace();
    _normalHeight = place.height;
    _normalPadding = place.padding;
}

void BarSafeArea::ApplySafeArea(Rect area) {
    const Canvas& canvas = *GetComponent<Element>()->GetCanvas();
    const float pixels = _edge == Edge::Top ? static_cast<float>(GetScreen().height) - area.YMax() : area.y;
    const float inset = pixels / canvas.PixelsPerUnit();
    Place& place = GetComponent<Element>()->EditPlace();
    place.height = _normalHeight + inset;
    place.padding = _normalPadding;
    (_edge == Edge::Top ? place.padding.top : place.padding.bottom) += inset;
}

} // namespace warren
