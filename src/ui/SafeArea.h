#pragma once

#include "engine/Event.h"
#include "engine/Rect.h"
#include "engine/Screen.h"
#include "ui/Element.h"

namespace warren {

class InputDevices;

// Pretends on a desktop that the screen has a notch and round corners, to try layouts. Put one into the scene of a
// tool; a key switches from device to device.
class DeviceSimulator final : public Component {
public:
    enum class SimDevice { None, NotchedPhone };

    Event<> onSafeAreaToggled;
    const InputDevices* devices = nullptr; // set by whoever owns the screen

    static DeviceSimulator* Instance();

    void ToggleSimulator();
    // In pixels, from the lower left corner.
    Rect GetSafeArea(const Screen& screen) const;

    void OnCreate() override;
    void Update() override;

private:
    SimDevice _device = SimDevice::None;
};

// Keeps its element within the part of the screen that nothing covers. Where that is the whole screen, the element
// stays as its template has it.
class SafeArea : public Component {
public:
    Event<> onSafeAreaUpdated;

    // In pixels.
    Rect AppliedSafeArea() const { return _lastSafeArea; }
    static Rect DeviceSafeArea(const Screen& screen);

    void Refresh();

    void OnCreate() override;
    void OnStart() override;

protected:
    virtual void ApplySafeArea(Rect area);

    const Screen& GetScreen() const;

    Rect _lastSafeArea;

private:
    Subscription _simulator;
    Subscription _screen;
};

// A bar at the upper or lower edge of the screen. It grows by what is covered there, and its content stays free.
class BarSafeArea : public SafeArea {
public:
    float NormalHeight() const { return _normalHeight; }

    void OnCreate() override;

protected:
    enum class Edge { Top, Bottom };
    explicit BarSafeArea(Edge edge) : _edge(edge) {}

    void ApplySafeArea(Rect area) override;

private:
    Edge _edge;
    float _normalHeight = 0;
    Insets _normalPadding;
};

class NavBarSafeArea final : public BarSafeArea {
public:
    NavBarSafeArea() : BarSafeArea(Edge::Top) {}
};

class BottomOptionsSafeArea final : public BarSafeArea {
public:
    BottomOptionsSafeArea() : BarSafeArea(Edge::Bottom) {}
};

} // namespace warren
