/*
 * Shows long lists with few row objects. Reloading asks the delegate for the count and heights and
 * turns them into running offsets, from which the visible range is found by binary search. The
 * next layout returns rows outside that range to a pool for each template, gets the lacking ones
 * from the delegate, and then adapts rows to their content. Scrolling requests such a layout only
 * when the visible range changes or a row is held. `_shown` stays sorted by entry, which lookups
 * at its ends rely on.
 */
#include "ui/ScrollList.h"

#include "core/Ancestors.h"
#include "core/ListExtensions.h"
#include "engine/ObjectTemplates.h"
#include "engine/Record.h"
#include "engine/Scene.h"
#include "ui/SelectionExtensions.h"
#include "ui/keys/KeyListenerManager.h"
#include "ui/keys/SelectableExtensions.h"

#include <algorithm>
#include <cmath>

namespace warren {

const Record<ScrollList>& ScrollList::Settings() {
    static const Record<ScrollList> Fields = {Component::Settings(), {"gap", &ScrollList::gap}};
    return Fields;
}

void ScrollList::SetDelegate(ScrollListDelegate* delegate) {
    _delegate = delegate;
    ReloadData();
}

void ScrollList::ReloadData() {
    // There is one offset more than rows. Two rows of 40 with a gap of 10 give 0, 50 and 100, so
    // the content is 100 - 10 = 90 high.
    _tops.assign(1, 0);
    const int count = _delegate ? _delegate->GetNumberOfCells(*this) : 0;
    _tops.reserve(static_cast<size_t>(std::max(count, 0)) + 1);
    // Resizing keeps the growth measured for entries that remain, so grown rows keep their height
    // across a reload; it goes by index, not by what an entry contains.
    _growth.resize(static_cast<size_t>(std::max(count, 0)));
    for (int i = 0; i < count; ++i)
        _tops.push_back(_tops.back() + _delegate->GetCellViewSize(*this, i) + _growth[static_cast<size_t>(i)] + gap);
    _needsRows = true;
    if (Element* element = GetComponent<Element>())
        element->Invalidate();
}

float ScrollList::ContentHeight(const Element&, float) const {
    // The last offset includes a gap after the last row, which is taken off here. An empty list
    // would get a negative height without the limit.
    return std::max(0.f, _tops.back() - gap);
}

float ScrollList::HeightOf(std::string_view templateName) const {
    constexpr float Default = 40;
    const SceneObject* example = MediaOf(*this).templates.Example(templateName);
    // The qualified name is needed because the method Place hides the type inside this class.
    const warren::Place place = example ? example->GetComponent<Element>()->GetPlace() : warren::Place();
    const float height = std::max(place.height, place.minHeight);
    return height > 0 ? height : Default;
}

SceneObject& ScrollList::Rows() {
    // The container must be the first child, because Content() takes that one as the part to
    // scroll.
    if (Owner().Children().empty()) {
        auto rows = std::make_unique<SceneObject>("rows");
        rows->AddComponent<Element>();
        GetScene().Add(std::move(rows), &Owner());
    }
    return *Owner().Children().front();
}

CellView* ScrollList::TakeFree(std::string_view templateName) {
    const auto found = _free.find(templateName);
    if (found == _free.end() || found->second.empty())
        return nullptr;
    CellView* cell = ListExtensions::Pop(found->second);
    cell->Owner().SetActive(true);
    return cell;
}

void ScrollList::Recycle(CellView& cell) {
    // Listeners are told first, while the row is still active and still knows its entry.
    onCellWillRecycle.Raise(cell);
    cell.dataIndex = -1;
    cell.Owner().SetActive(false);
    _free[cell.cellIdentifier].push_back(&cell);
}

int ScrollList::IndexAt(float fromTop) const {
    // Finds the first row that starts below the point, and steps back by one. With offsets 0, 50
    // and 100, both 50 and 95 give row 1; points outside the list give the first or last row.
    const auto next = std::upper_bound(_tops.begin(), _tops.end(), fromTop);
    return std::clamp(static_cast<int>(next - _tops.begin()) - 1, 0, std::max(Count() - 1, 0));
}

int ScrollList::EndIndex() const {
    // An empty list needs its own case, because IndexAt returns 0 there, and the range would
    // contain a row that doesn't exist.
    return Count() > 0 ? IndexAt(ScrollPosition() + _height) + 1 : 0;
}

CellView* ScrollList::CellAt(int dataIndex) const {
    const auto cell = std::ranges::find(_shown, dataIndex, &CellView::dataIndex);
    return cell == _shown.end() ? nullptr : *cell;
}

float ScrollList::PositionOf(int dataIndex) const {
    // The index may equal Count(), which gives the end of the list; Reveal uses this for the lower
    // edge of the last row.
    return _tops[static_cast<size_t>(std::clamp(dataIndex, 0, Count()))];
}

void ScrollList::JumpTo(int dataIndex, float share) {
    GetComponent<Element>()->GetCanvas()->UpdateLayout(); // determines the greatest scroll position
    // For a row at 1000, a visible height of 400 and a share of 0.5, this scrolls to 800, limited
    // to the ends of the list.
    SetScrollPosition(PositionOf(dataIndex) - _height * share);
}

void ScrollList::Reveal(int dataIndex) {
    GetComponent<Element>()->GetCanvas()->UpdateLayout();
    const float top = PositionOf(dataIndex);
    const float bottom = PositionOf(dataIndex + 1) - gap;
    // A row higher than the visible part is shown from its top: for a row from 500 to 1000 and a
    // height of 400, the smaller of 500 and 600 is taken.
    if (bottom - _height > ScrollPosition())
        ScrollTo(std::min(top, bottom - _height));
}

void ScrollList::OnMoved() {
    const int first = FirstVisibleIndex();
    const int end = EndIndex();
    // As the rows are sorted, the right number and both ends are enough to tell that nothing has
    // changed.
    const bool isAsShown = static_cast<int>(_shown.size()) == end - first && CellAt(first) && CellAt(end - 1);
    if (!isAsShown && end > 0)
        GetComponent<Element>()->Invalidate();
}

void ScrollList::Place(CellView& cell, int dataIndex) {
    const auto index = static_cast<size_t>(dataIndex);
    cell.dataIndex = dataIndex;
    warren::Place& place = cell.GetComponent<Element>()->EditPlace();
    place.y = AlignY::Top;
    place.margin.top = _tops[index];
    // A height of 0 lets a row with a `minHeight` adapt to its content; others get their reserved
    // space without the gap.
    place.height = place.minHeight > 0 ? 0 : _tops[index + 1] - _tops[index] - gap;
}

// Adapts the heights of rows to their content, and moves the rows below.
void ScrollList::GrowRows(float width) {
    for (const CellView* cell : _shown) {
        const Element& element = *cell->GetComponent<Element>();
        if (element.GetPlace().minHeight <= 0)
            continue;
        const auto index = static_cast<size_t>(cell->dataIndex);
        // The margin contains the row's offset in the list, set by Place, so it must not count as
        // height.
        const float height = element.WishHeight(width) - element.GetPlace().margin.Height();
        const float growth = height - (_tops[index + 1] - _tops[index] - gap);
        // Ignores differences below half a unit, so that rounding doesn't move rows again and
        // again.
        if (std::abs(growth) < 0.5f)
            continue;
        // If a row with 40 reserved needs 70, it gains 30, and all later offsets move down by 30.
        // The sum is kept for the next reload.
        _growth[index] += growth;
        for (size_t i = index + 1; i < _tops.size(); ++i)
            _tops[i] += growth;
        for (CellView* moved : _shown)
            Place(*moved, moved->dataIndex);
    }
}

std::optional<ScrollList::SelectedPart> ScrollList::TakeSelection() const {
    const KeyListenerManager* keys = KeyListenerManager::Find(GetScene());
    Canvas& canvas = *GetComponent<Element>()->GetCanvas();
    const SceneObject* selected = canvas.Selected();
    if (!selected || !keys || !keys->AreKeysInUse())
        return std::nullopt;
    const auto cell =
        std::ranges::find_if(_shown, [&](const CellView* each) { return Ancestors::Contain(selected, each->Owner()); });
    if (cell == _shown.end())
        return std::nullopt;
    // Copies the index and name now, because the row is about to be recycled and may show another
    // entry.
    SelectedPart part{(*cell)->dataIndex, selected->name};
    LoggingSelector::DeselectCurrent(canvas, "ScrollList.TakeSelection");
    return part;
}

void ScrollList::GiveSelection(const SelectedPart& part) const {
    if (_shown.empty())
        return;
    // The entry may be gone or out of sight after the reload, so the nearest shown one is used.
    // All rows were just replaced, so the shown indices have no holes and CellAt finds a row.
    const CellView& cell = *CellAt(std::clamp(part.dataIndex, _shown.front()->dataIndex, _shown.back()->dataIndex));
    Control* control = nullptr;
    for (Control* each : cell.Owner().GetComponentsInChildren<Control>()) {
        // The first reachable control serves as a fallback until one with the remembered name is
        // found.
        if (SelectableExtensions::IsReachable(*each) && (!control || each->Owner().name == part.name))
            control = each;
    }
    if (control)
        LoggingSelector::Select(*GetComponent<Element>()->GetCanvas(), &control->Owner(), "ScrollList.GiveSelection");
}

void ScrollList::Arrange(Element& element, Rect room) {
    _height = room.height;
    // Creates the container beforehand, because Scroll::Arrange returns early without content and
    // wouldn't limit the position.
    Rows();
    Scroll::Arrange(element, room); // also limits the scroll position

    const int first = FirstVisibleIndex();
    const int end = EndIndex();
    const bool isNew = std::exchange(_needsRows, false);
    // Must come before the recycling, which clears the indices that tell the selected entry.
    const std::optional<SelectedPart> selected = isNew ? TakeSelection() : std::nullopt;
    // Reuses the rows in reverse order, so that after a reload each entry gets the row that showed it before.
    for (size_t i = _shown.size(); i-- > 0;) {
        CellView* cell = _shown[i];
        // After a reload every row goes, even the held one. Otherwise, scrolling from rows 3 to 8
        // to rows 5 to 10 recycles only 3 and 4.
        if (!isNew && (cell == heldCell || (cell->dataIndex >= first && cell->dataIndex < end)))
            continue;
        _shown.erase(_shown.begin() + static_cast<ptrdiff_t>(i));
        Recycle(*cell);
    }
    for (int i = first; i < end; ++i) {
        if (CellAt(i))
            continue;
        // The delegate isn't null here: without one the count is 0 and the range is empty.
        CellView& cell = _delegate->GetCellView(*this, i);
        // Sets the row's index, by which the next line finds its place in the sorted list.
        Place(cell, i);
        _shown.insert(std::ranges::upper_bound(_shown, i, {}, &CellView::dataIndex), &cell);
    }
    GrowRows(room.width);
    if (selected)
        GiveSelection(*selected);
}

void ScrollListExtensions::ReloadDataWithDeselect(ScrollList* list) {
    if (!list || !list->IsActiveAndEnabled())
        return;
    Canvas& canvas = *list->GetComponent<Element>()->GetCanvas();
    const KeyListenerManager* keys = KeyListenerManager::Find(list->GetScene());
    // With keys in use the selection stays, and the next layout hands it to the entry's new row.
    if (!(keys && keys->AreKeysInUse()) && Ancestors::Contain(canvas.Selected(), list->Owner()))
        LoggingSelector::DeselectCurrent(canvas, "EventSystemExtensions.DeselectCurrentIfChildOf");
    list->ReloadData();
}

} // namespace warren
