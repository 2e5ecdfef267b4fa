#pragma once

#include "engine/Event.h"
#include "engine/Rect.h"
#include "engine/Screen.h"
#include "ui/Element.h"

namespace warren {

// Keeps its element within the part of the screen that nothing covers. If nothing covers the screen, the element stays
// as in its template.
class SafeArea : public Component {
public:
    Event<> onSafeAreaUpdated;

    // The part of the screen that nothing covers, in pixels.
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

// A bar at an edge of the screen. If something covers a part of the screen there, such as a notch, the bar grows, and
// keeps its content out of the covered part.
class BarSafeArea : public SafeArea {
protected:
    enum class Edge { Top, Bottom, Left };
    explicit BarSafeArea(Edge edge) : _edge(edge) {}

    void ApplySafeArea(Rect area) override;

private:
    Edge _edge;
    float _inset = 0;
};

class NavBarSafeArea final : public BarSafeArea {
public:
    NavBarSafeArea() : BarSafeArea(Edge::Top) {}
};

class BottomOptionsSafeArea final : public BarSafeArea {
public:
    BottomOptionsSafeArea() : BarSafeArea(Edge::Bottom) {}
};

class LeftSafeArea final : public BarSafeArea {
public:
    LeftSafeArea() : BarSafeArea(Edge::Left) {}
};

} // namespace warren
