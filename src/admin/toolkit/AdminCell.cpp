/*
 * Shows one AdminRow in a cell of a scrolling list and lets the administrator drag it to another
 * place. AdminCell::OnCreate adds a RowGrip to the picture, and Configure later hands it the row's
 * `moveTo`. During a drag the grip marks its cell as the list's `heldCell`, scrolls the list and
 * shifts the row in Update, and reports the new place when the drag ends. Configure may run again
 * for another entry, so it sets or clears each part instead of relying on what was there.
 */
#include "admin/toolkit/AdminCell.h"

#include "app/items/ItemSkeletonGraphic.h"
#include "app/items/RarityExtensions.h"
#include "core/Ancestors.h"
#include "engine/Scene.h"
#include "ui/Button.h"
#include "ui/ButtonExtensions.h"
#include "ui/Child.h"
#include "ui/Label.h"
#include "ui/Picture.h"

#include <algorithm>

namespace warren {

namespace {

// The handle by which a row is dragged. The list scrolls while the row is near its upper or lower edge.
class RowGrip final : public Component, public InputListener {
public:
    // Set by AdminCell::Configure. While it is empty, Wants refuses the drag.
    std::function<void(size_t place)> moveTo;

    bool Wants(Gesture gesture) const override { return gesture == Gesture::Drag && moveTo; }

    void OnBeginDrag(const PointerEvent& event) override {
        _list = Ancestors::Find<ScrollList>(&Owner());
        _list->heldCell = Ancestors::Find<CellView>(&Owner());
        _grabbedAt = event.pressedAt.y - _list->ScrollPosition();
    }
    // Only notes the height. Update does the moving, because the list must go on scrolling while
    // the pointer rests near an edge.
    void OnDrag(const PointerEvent& event) override { _pointer = event.position.y; }
    void OnEndDrag(const PointerEvent&) override {
        // Must come before LetGo, which clears the `_list` that this reads.
        const std::optional<size_t> place = PlaceUnderPointer();
        const auto move = moveTo; // copied, because calling it may fill this row with another entry
        LetGo();
        if (place)
            move(*place);
    }

    void Update() override {
        if (!_list)
            return;
        constexpr float EdgeHeight = 40;
        constexpr float UnitsPerSecond = 500; // scrolling speed at the very edge
        const Rect seen = _list->GetComponent<Element>()->RectOnCanvas();
        // Grows from 0 at 40 units inside the edge to 1 at the edge and beyond. With the lower
        // edge at 100 and the pointer at 110, it is (100 + 40 - 110) / 40 = 0.75, which scrolls
        // 375 units a second.
        const float below = std::clamp((seen.y + EdgeHeight - _pointer) / EdgeHeight, 0.f, 1.f);
        const float above = std::clamp((_pointer + EdgeHeight - seen.YMax()) / EdgeHeight, 0.f, 1.f);
        if (below != above)
            _list->SetScrollPosition(_list->ScrollPosition() +
                                     (below - above) * UnitsPerSecond * GetScene().clock.unscaledDelta);
        // Keeps the row under the pointer while the list scrolls. Pressed at 300 with the list at
        // 100, `_grabbedAt` is 200. At 260 the row is shifted by 260 - 100 - 200 = -40, and by -90
        // once the list has scrolled to 150.
        MoveRow(_pointer - _list->ScrollPosition() - _grabbedAt);
    }
    // Ends the drag if the row is disabled meanwhile, so that the list doesn't keep it as its held
    // cell.
    void OnDisable() override { LetGo(); }

private:
    // Can also be called without a drag, and then only puts the row back at its resting position.
    void LetGo() {
        if (_list)
            _list->heldCell = nullptr;
        _list = nullptr;
        MoveRow(0);
    }
    void MoveRow(float way) { Owner().Parent()->SetLocalPosition({0, way, 0}); }

    // The position to which the row has been dragged. Empty if that is its own position.
    std::optional<size_t> PlaceUnderPointer() const {
        const Rect seen = _list->GetComponent<Element>()->RectOnCanvas();
        // A pointer outside the list counts as being just inside its edge, so the row there is
        // chosen.
        const float height = std::clamp(_pointer, seen.y + 1, seen.YMax() - 1);
        for (const CellView* cell : _list->VisibleCells()) {
            const Rect rect = cell->GetComponent<Element>()->RectOnCanvas();
            // The held row follows the pointer and would otherwise be found itself.
            if (cell != _list->heldCell && height >= rect.y && height < rect.YMax())
                return static_cast<size_t>(cell->dataIndex);
        }
        return {};
    }

    ScrollList* _list = nullptr; // null unless the row is being dragged
    float _pointer = 0;          // height of the pointer on the canvas
    float _grabbedAt = 0;        // height of the pointer when the drag began, minus the scroll position
};

void ShowWhetherPublished(Button& row, std::optional<bool> isPublished) {
    if (!isPublished)
        ButtonExtensions::MakeButton(row, "row", "ui/frames");
    else if (*isPublished)
        ButtonExtensions::MakeButterButton(row);
    else
        ButtonExtensions::MakePurpleLightButton(row);
}

} // namespace

// Runs before Configure can work: that needs the RowGrip, and it overwrites the title's colour,
// which is therefore saved here.
void AdminCell::OnCreate() {
    Child<Picture>(*this, "picture").Owner().AddComponent<RowGrip>();
    _usualColor = Child<Label>(*this, "Text").GetColor();
}

void AdminCell::Configure(const std::vector<AdminRow>& rows, size_t place) {
    const AdminRow& row = rows[place];
    auto& wholeRow = *GetComponent<Button>();
    ShowWhetherPublished(wholeRow, row.isPublished);
    auto& title = Child<Label>(*this, "Text");
    title.SetText(row.title);
    title.SetColor(row.rarity ? RarityExtensions::ToInk(*row.rarity) : _usualColor);
    Child<Label>(*this, "detail").SetText(row.detail);

    ItemSkeletonGraphic& figure = ItemSkeletonGraphic::In(*this, "figure");
    figure.Owner().SetActive(row.figure.has_value());
    if (row.figure)
        figure.Configure(*row.figure, "front");
    auto& picture = Child<Picture>(*this, "picture");
    // The cell takes its share of the picture first, since the Picture below gets only a plain
    // pointer.
    _picture = row.picture;
    picture.Owner().SetActive(bool(_picture));
    picture.SetSprite(_picture.get());
    picture.GetComponent<RowGrip>()->moveTo = row.moveTo;

    const auto setAction = [](Button& button, const std::function<void()>& action) {
        // Without this, a click would also run the actions of entries that the cell showed before.
        button.onClick.Clear();
        if (action)
            button.onClick.AddForever(action);
    };
    const auto show = [&](const char* name, bool isSeen, const std::function<void()>& action) {
        auto& button = Child<Button>(*this, name);
        button.Owner().SetActive(isSeen);
        setAction(button, action);
    };
    const auto showWayTo = [&](const char* name, size_t to) {
        // In the first row `place - 1` wraps around to the largest size_t, so the comparison with
        // the size hides "up" there, just as it hides "down" in the last row.
        const bool isFree = row.moveTo && to < rows.size() && rows[to].moveTo; // rows without `moveTo` keep their place
        // Copies the function, so the button doesn't refer to `rows` after Configure returns.
        show(name, isFree, [move = row.moveTo, to] { move(to); });
    };
    // Unlike the small buttons, the row stays visible without an action, and a click then does
    // nothing.
    setAction(wholeRow, row.open);
    showWayTo("up", place - 1);
    showWayTo("down", place + 1);
    show("remove", bool(row.remove), row.remove);
}

} // namespace warren
