#pragma once

#include "ui/Control.h"

#include <array>
#include <functional>
#include <initializer_list>

namespace warren {

enum class Nav { Up, Right, Down, Left };

// Sets where the keys lead from a control. Without it, or while it is disabled, they lead to the nearest control.
class ExplicitNavigation final : public Component {
public:
    std::array<Ref<Control>, 4> links; // indexed by Nav; null: leads nowhere
};

namespace SelectableExtensions {

// Sets the control to which the keys lead in these directions. If `other` is the control itself, they lead nowhere.
void SetNavigateTo(Control& control, Control* other, std::initializer_list<Nav> directions);
void SetNavigateVerticallyBetween(Control& top, Control& bottom);
void SetNavigateHorizontallyBetween(Control& left, Control& right);
void SetNavigateDownRightBetween(Control& control, Control& downRight);

// Disables the control's `ExplicitNavigation`, so that the keys lead to the nearest control again.
void SetAutomaticNavigation(Control& control);
// The control's `ExplicitNavigation`; null if it is missing or disabled.
const ExplicitNavigation* GetExplicitNavigation(const Control& control);

// Whether the control is visible, enabled, and not covered by something that blocks touches.
bool IsReachable(const Control& control);

// The nearest control in that direction. Considers only reachable controls below `container` that pass the test. Null
// if there is none.
using Test = std::function<bool(const Control&)>;
Control* FindNearest(const Control& control, const SceneObject& container, Nav direction, const Test& test = {});
inline Control* FindNearestOnUp(const Control& control, const SceneObject& container) {
    return FindNearest(control, container, Nav::Up);
}
inline Control* FindNearestOnDown(const Control& control, const SceneObject& container) {
    return FindNearest(control, container, Nav::Down);
}

Control* FindHighestSelectable(const SceneObject& container);
Control* FindLowestSelectable(const SceneObject& container);

} // namespace SelectableExtensions

} // namespace warren
