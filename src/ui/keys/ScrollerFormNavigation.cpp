#include "ui/keys/ScrollerFormNavigation.h"

#include "core/Ancestors.h"
#include "engine/Scene.h"
#include "ui/ScrollList.h"
#include "ui/SelectionExtensions.h"
#include "ui/keys/KeyListenerManager.h"

#include <algorithm>
#include <cmath>

namespace warren {

namespace {

constexpr float UnitsPerSecond = 900; // at full deflection of the stick
constexpr float MinDistance = 2;      // tolerance, because a spring never quite reaches its target

// The last row whose middle is visible; the first one if `isDown` is false.
const CellView* LastVisibleRow(const ScrollList& list, bool isDown) {
    const Rect seen = list.GetComponent<Element>()->RectOnCanvas();
    const CellView* last = nullptr;
    for (const CellView* row : list.VisibleCells()) {
        if (seen.Contains(row->GetComponent<Element>()->MiddleOnCanvas()) && (isDown || !last))
            last = row;
    }
    return last;
}

} // namespace

void ScrollerFormNavigation::OnEnable() {
    FormNavigation::OnEnable();
    _navigated = onNavigate.Add([this](const Control& control) { Reveal(control); });
    for (ScrollList* list : Owner().GetComponentsInChildren<ScrollList>(true))
        _cellsWillRecycle.push_back(
            list->onCellWillRecycle.Add([this, list](const CellView& cell) { LeaveCell(*list, cell); }));
}

void ScrollerFormNavigation::OnDisable() {
    _navigated.End();
    _cellsWillRecycle.clear();
    FormNavigation::OnDisable();
}

void ScrollerFormNavigation::UpdateActions(FormNavigationActionSet& actions) {
    for (PlayerAction* move : {&actions.navUp, &actions.navDown}) {
        if (move->WasPressed() && ScrollInsteadOfLeaving(move == &actions.navUp ? Nav::Up : Nav::Down) &&
            TakePress(*move))
            move->Ignore();
    }
    FormNavigation::UpdateActions(actions);
    const KeyListenerManager* keys = KeyListenerManager::Find(GetScene());
    const Controller* controller = keys && keys->Devices() ? keys->Devices()->ActiveController() : nullptr;
    if (!controller || controller->rightStick == Vector2{})
        return;
    Scroll* scroll = ScrollAround(GetComponent<Element>()->GetCanvas()->Selected());
    if (!scroll) {
        const auto scrolls = Owner().GetComponentsInChildren<Scroll>();
        scroll = scrolls.empty() ? nullptr : scrolls.front();
    }
    if (!scroll)
        return;
    const float push = scroll->IsHorizontal() ? controller->rightStick.x : -controller->rightStick.y;
    scroll->SetScrollPosition(scroll->ScrollPosition() + push * UnitsPerSecond * GetScene().clock.unscaledDelta);
}

// Scrolls the list instead of moving the selection past it, if its last visible row has no controls. Otherwise the keys
// would never reach the rows after it.
bool ScrollerFormNavigation::ScrollInsteadOfLeaving(Nav direction) const {
    constexpr float Page = 0.7f; // fraction of the visible height
    const Control* selected = Selected();
    const auto lists = Owner().GetComponentsInChildren<ScrollList>();
    if (!selected || !IsResponsibleFor(*selected) || lists.empty())
        return false;
    ScrollList* list = lists.front();
    const bool isDown = direction == Nav::Down;
    const CellView* last = LastVisibleRow(*list, isDown);
    if (!last || SelectableExtensions::FindHighestSelectable(last->Owner()) ||
        Ancestors::Contain(&selected->Owner(), list->Owner()))
        return false;
    const auto isAbove = [list](const Control& control) {
        return control.GetComponent<Element>()->MiddleOnCanvas().y > list->GetComponent<Element>()->MiddleOnCanvas().y;
    };
    const Control* next = Neighbour(*selected, direction);
    if (next && (Ancestors::Contain(&next->Owner(), list->Owner()) || isAbove(*next) == isAbove(*selected)))
        return false;
    const float page = Page * list->GetComponent<Element>()->Size().y;
    const float position = list->ScrollPosition();
    const float wanted = std::clamp(position + (isDown ? page : -page), 0.f, std::max(list->ScrollSize(), 0.f));
    if (std::abs(wanted - position) < MinDistance)
        return false;
    list->ScrollTo(wanted);
    return true;
}

Scroll* ScrollerFormNavigation::ScrollAround(const SceneObject* object) const {
    if (!Ancestors::Contain(object, Owner()))
        return nullptr;
    for (; object != &Owner(); object = object->Parent()) {
        if (Scroll* scroll = object->GetComponent<Scroll>())
            return scroll;
    }
    return Owner().GetComponent<Scroll>();
}

// Scrolls every area that contains the control, because one scrolling area can lie inside another.
void ScrollerFormNavigation::Reveal(const Control& control) const {
    for (Scroll* scroll = ScrollAround(&control.Owner()); scroll; scroll = ScrollAround(scroll->Owner().Parent())) {
        if (const float way = DistanceTo(*scroll, control.Owner()); way != 0)
            scroll->ScrollTo(scroll->ScrollPosition() + way);
    }
}

// Like the base class, but doesn't leave a list that can still scroll in this direction. Prefers other controls of the
// list, even if they are partly out of sight. If there are none, returns `from`; selecting that again scrolls the list.
Control* ScrollerFormNavigation::Neighbour(const Control& from, Nav direction) const {
    Control* next = FormNavigation::Neighbour(from, direction);
    const Scroll* scroll = ScrollAround(&from.Owner());
    if (!scroll || (next && Ancestors::Contain(&next->Owner(), scroll->Owner())))
        return next;
    const Nav before = scroll->IsHorizontal() ? Nav::Left : Nav::Up;
    const Nav behind = scroll->IsHorizontal() ? Nav::Right : Nav::Down;
    if (direction != before && direction != behind)
        return next;
    if (Control* inList = SelectableExtensions::FindNearest(from, scroll->Owner(), direction))
        return inList;
    const float way = DistanceTo(*scroll, from.Owner());
    const bool hasMore = direction == before ? way < -MinDistance : way > MinDistance;
    return hasMore ? from.GetComponent<Control>() : next;
}

// The distance to scroll until the object is well in view. If there is space, up to two more rows become visible beyond
// it, because keys move the selection faster than the list scrolls, and only to visible rows.
float ScrollerFormNavigation::DistanceTo(const Scroll& scroll, const SceneObject& object) {
    const SceneObject* row = &object;
    while (row != &scroll.Owner() && !row->GetComponent<CellView>())
        row = row->Parent();
    const SceneObject& shown = row == &scroll.Owner() ? object : *row;
    const Rect seen = scroll.GetComponent<Element>()->RectOnCanvas();
    const Rect rect = shown.GetComponent<Element>()->RectOnCanvas();
    const bool isHorizontal = scroll.IsHorizontal();
    const float length = isHorizontal ? rect.width : rect.height;
    const float beyond = std::clamp(((isHorizontal ? seen.width : seen.height) - length) / 2, 0.f, 2 * length);
    const float before = beyond + (isHorizontal ? seen.x - rect.x : rect.YMax() - seen.YMax());
    const float behind = beyond + (isHorizontal ? rect.XMax() - seen.XMax() : seen.y - rect.y);
    const float way = before > 0 ? -before : std::max(behind, 0.f);
    const float position = scroll.ScrollPosition();
    return std::clamp(position + way, 0.f, std::max(scroll.ScrollSize(), 0.f)) - position;
}

void ScrollerFormNavigation::LeaveCell(const ScrollList& list, const CellView& cell) const {
    Canvas& canvas = *GetComponent<Element>()->GetCanvas();
    SceneObject* selected = canvas.Selected();
    if (!Ancestors::Contain(selected, cell.Owner()))
        return;
    const bool leavesBelow = cell.dataIndex > list.FirstVisibleIndex();
    Control* next = SelectableExtensions::FindNearest(
        *selected->GetComponent<Control>(), list.Owner(), leavesBelow ? Nav::Up : Nav::Down,
        [&cell](const Control& other) { return !Ancestors::Contain(&other.Owner(), cell.Owner()); });
    LoggingSelector::Select(canvas, next ? &next->Owner() : nullptr, "ScrollerFormNavigation.LeaveCell");
}

} // namespace warren
