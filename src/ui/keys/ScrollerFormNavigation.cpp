#include "ui/keys/ScrollerFormNavigation.h"

#include "engine/Scene.h"
#include "ui/ScrollList.h"
#include "ui/SelectionExtensions.h"
#include "ui/keys/KeyListenerManager.h"

namespace warren {

namespace {

constexpr float UnitsPerSecond = 900; // with the stick all the way out

bool IsWithin(const SceneObject* object, const SceneObject& container) {
    while (object && object != &container)
        object = object->Parent();
    return object;
}

} // namespace

void ScrollerFormNavigation::OnEnable() {
    FormNavigation::OnEnable();
    const auto scrolls = Owner().GetComponentsInChildren<Scroll>(true);
    _scroll = scrolls.empty() ? nullptr : scrolls.front();
    _navigated = onNavigate.Add([this](const Control& control) { Reveal(control); });
    if (ScrollList* list = _scroll ? dynamic_cast<ScrollList*>(_scroll.Get()) : nullptr)
        _cellWillRecycle = list->onCellWillRecycle.Add([this](const CellView& cell) { LeaveCell(cell); });
}

void ScrollerFormNavigation::OnDisable() {
    _navigated.End();
    _cellWillRecycle.End();
    FormNavigation::OnDisable();
}

void ScrollerFormNavigation::UpdateActions(FormNavigationActionSet& actions) {
    FormNavigation::UpdateActions(actions);
    const KeyListenerManager* keys = KeyListenerManager::Find(GetScene());
    const Controller* controller = keys && keys->Devices() ? keys->Devices()->ActiveController() : nullptr;
    if (_scroll && controller && controller->rightStick.y != 0)
        _scroll->SetScrollPosition(_scroll->ScrollPosition() -
                                   controller->rightStick.y * UnitsPerSecond * GetScene().clock.unscaledDelta);
}

// With as much of its neighbour as it is high itself, so that there is one to go to.
void ScrollerFormNavigation::Reveal(const Control& control) const {
    if (!_scroll || !IsWithin(&control.Owner(), _scroll->Owner()))
        return;
    const Rect seen = _scroll->GetComponent<Element>()->RectOnCanvas();
    const Rect rect = control.GetComponent<Element>()->RectOnCanvas();
    const float above = rect.YMax() + rect.height - seen.YMax();
    const float below = seen.y - (rect.y - rect.height);
    if (above > 0)
        _scroll->ScrollTo(_scroll->ScrollPosition() - above);
    else if (below > 0)
        _scroll->ScrollTo(_scroll->ScrollPosition() + below);
}

void ScrollerFormNavigation::LeaveCell(const CellView& cell) {
    Canvas& canvas = *GetComponent<Element>()->GetCanvas();
    SceneObject* selected = canvas.Selected();
    if (!IsWithin(selected, cell.Owner()))
        return;
    const ScrollList& list = static_cast<const ScrollList&>(*_scroll);
    const bool leavesBelow = cell.dataIndex > list.FirstVisibleIndex();
    Control* next = SelectableExtensions::FindNearest(
        *selected->GetComponent<Control>(), _scroll->Owner(), leavesBelow ? Nav::Up : Nav::Down,
        [&cell](const Control& other) { return !IsWithin(&other.Owner(), cell.Owner()); });
    LoggingSelector::Select(canvas, next ? &next->Owner() : nullptr, "ScrollerFormNavigation.LeaveCell");
}

} // namespace warren
