#include "ui/keys/SelectableExtensions.h"

#include "core/Ancestors.h"
#include "core/SceneObjectExtensions.h"
#include "ui/Element.h"
#include "ui/Layout.h"
#include "ui/ScrollList.h"
#include "ui/panels/ActivityView.h"

#include <algorithm>
#include <cmath>
#include <limits>

namespace warren::SelectableExtensions {

namespace {

Rect RectOf(const Control& control) {
    const Element* element = control.GetComponent<Element>();
    return element ? element->RectOnCanvas() : Rect{};
}

// The area of the list row that contains the control, or of the control itself if it isn't in a list. Moving the
// selection up or down uses this area, so that it also reaches a small control at the side of a row.
Rect RowOf(const Control& control) {
    for (const SceneObject* object = &control.Owner(); object; object = object->Parent()) {
        if (object->GetComponent<CellView>())
            return object->GetComponent<Element>()->RectOnCanvas();
    }
    return RectOf(control);
}

// The extent of a rectangle along a direction, with greater values further in that direction.
struct Span {
    float min;
    float max;
    float Middle() const { return (min + max) / 2; }
};

Span Along(const Rect& rect, Nav direction) {
    switch (direction) {
    case Nav::Up:
        return {rect.y, rect.YMax()};
    case Nav::Right:
        return {rect.x, rect.XMax()};
    case Nav::Down:
        return {-rect.YMax(), -rect.y};
    default:
        return {-rect.XMax(), -rect.x};
    }
}

Span Across(const Rect& rect, Nav direction) {
    return Along(rect, direction == Nav::Up || direction == Nav::Down ? Nav::Right : Nav::Up);
}

constexpr float Unreachable = std::numeric_limits<float>::infinity();

// Decides between controls at the same distance: prefers the one that is centred on the current control. If the current
// control is wider than both, prefers the one further to the left; if it is higher than both, the lower one.
float CostOffMiddle(const Span& here, const Span& there) {
    constexpr float OffMiddle = 0.1f;
    constexpr float OffStart = 0.05f;
    const bool isWider = here.min <= there.min && here.max >= there.max;
    return isWider ? OffStart * (there.min - here.min) : OffMiddle * std::abs(there.Middle() - here.Middle());
}

// The column that contains the control; null if there is none.
const Column* ColumnOf(const Control& control) {
    return Ancestors::Find<Column>(control.Owner().Parent());
}

// The cost of moving the selection from `control` to `candidate`. Infinite if the candidate isn't in this direction, or
// is further away to the side than ahead. When moving left or right, also infinite if the candidate is above or below
// the control. Within a column, the distance to the side counts as 0.
float Distance(const Control& control, const Control& candidate, Nav direction) {
    const bool isVertical = direction == Nav::Up || direction == Nav::Down;
    const Rect from = RectOf(control);
    const Rect to = RectOf(candidate);
    const Span here = Along(from, direction);
    const Span there = Along(to, direction);
    const Span hereAcross = Across(from, direction);
    const Span rowAcross = Across(isVertical ? RowOf(candidate) : to, direction);
    const float way = there.Middle() - here.Middle();
    const Column* column = isVertical ? ColumnOf(control) : nullptr;
    const bool isInColumn = column && column == ColumnOf(candidate);
    const float aside =
        isInColumn ? 0 : std::max({0.f, rowAcross.min - hereAcross.max, hereAcross.min - rowAcross.max});
    const bool isOverOrBelow = !isVertical && aside > 0 && there.Middle() < here.max;
    if (way <= 0 || there.min < here.Middle() || aside > way || isOverOrBelow)
        return Unreachable;
    constexpr float CostAside = 2;
    return std::max(0.f, there.min - here.max) + CostAside * aside + CostOffMiddle(hereAcross, Across(to, direction));
}

template<class Measure> Control* FindLeast(const SceneObject& container, const Test& test, Measure measure) {
    Control* best = nullptr;
    float least = Unreachable;
    container.ForEachComponent<Control>([&](Control& candidate) {
        if (!IsReachable(candidate) || (test && !test(candidate)))
            return;
        if (const float measured = measure(candidate); measured < least) {
            best = &candidate;
            least = measured;
        }
    });
    return best;
}

} // namespace

void SetNavigateTo(Control& control, Control* other, std::initializer_list<Nav> directions) {
    auto& navigation = SceneObjectExtensions::AddComponentIfMissing<ExplicitNavigation>(control.Owner());
    navigation.SetEnabled(true);
    for (const Nav direction : directions)
        navigation.links[static_cast<size_t>(direction)] = other == &control ? nullptr : other;
}

void SetNavigateVerticallyBetween(Control& top, Control& bottom) {
    SetNavigateTo(top, &bottom, {Nav::Down});
    SetNavigateTo(bottom, &top, {Nav::Up});
}

void SetNavigateHorizontallyBetween(Control& left, Control& right) {
    SetNavigateTo(left, &right, {Nav::Right});
    SetNavigateTo(right, &left, {Nav::Left});
}

void SetNavigateDownRightBetween(Control& control, Control& downRight) {
    SetNavigateTo(control, &downRight, {Nav::Down, Nav::Right});
    SetNavigateTo(downRight, &control, {Nav::Up, Nav::Left});
}

void SetAutomaticNavigation(Control& control) {
    if (ExplicitNavigation* navigation = control.GetComponent<ExplicitNavigation>())
        navigation->SetEnabled(false);
}

const ExplicitNavigation* GetExplicitNavigation(const Control& control) {
    const ExplicitNavigation* navigation = control.GetComponent<ExplicitNavigation>();
    return navigation && navigation->IsEnabled() ? navigation : nullptr;
}

bool IsReachable(const Control& control) {
    if (!control.IsActiveAndEnabled() || !control.IsInteractable() || ActivityView::IsCovered(control))
        return false;
    for (const Element* element = control.GetComponent<Element>(); element; element = element->Parent()) {
        if (!element->isTouchable)
            return false;
    }
    return true;
}

Control* FindNearest(const Control& control, const SceneObject& container, Nav direction, const Test& test) {
    const auto isOther = [&](const Control& each) { return &each != &control && (!test || test(each)); };
    return FindLeast(container, isOther, [&](const Control& to) { return Distance(control, to, direction); });
}

Control* FindHighestSelectable(const SceneObject& container) {
    return FindLeast(container, {}, [](const Control& control) { return -RectOf(control).y; });
}

Control* FindLowestSelectable(const SceneObject& container) {
    return FindLeast(container, {}, [](const Control& control) { return RectOf(control).YMax(); });
}

} // namespace warren::SelectableExtensions
