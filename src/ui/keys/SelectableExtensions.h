#pragma once

#include "ui/Control.h"

#include <array>
#include <functional>
#include <initializer_list>

namespace warren {

enum class Nav { Up, Right, Down, Left };

// Says where the keys lead from a control. Without it, or while it is switched off, they lead to the nearest one.
class ExplicitNavigation final : public Component {
public:
    std::array<Ref<Control>, 4> links; // by Nav; null leads nowhere
};

namespace SelectableExtensions {

// Makes the control's navigation explicit. A link to itself leads nowhere; links that aren't named stay as they are.
void SetNavigateTo(Control& control, Control* other, std::initializer_list<Nav> directions);
void SetNavigateVerticallyBetween(Control& top, Control& bottom);
void SetNavigateHorizontallyBetween(Control& left, Control& right);
void SetNavigateDownRightBetween(Control& control, Control& downRight);

// The links are kept for the next time.
void SetAutomaticNavigation(Control& control);
// Null while it is automatic.
const ExplicitNavigation* GetExplicitNavigation(const Control& control);

// Seen, switched on and not covered by something that keeps touches away.
bool IsReachable(const Control& control);

// The nearest one in that direction, among those below `container` that are reachable and pass the test; null when
// there is none.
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
