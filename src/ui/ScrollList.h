#pragma once

#include "ui/Canvas.h"
#include "ui/Scroll.h"

#include "engine/TextMap.h"

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace warren {

class ScrollList;

// A row of a list. It is reused for other entries, so everything that it shows must be set each time.
class CellView : public Component {
public:
    std::string cellIdentifier; // name of the row's template
    int dataIndex = -1;         // index of the entry that the row shows; -1 while the row is unused
};

// Provides the entries of a list.
class ScrollListDelegate {
public:
    virtual ~ScrollListDelegate() = default;
    virtual int GetNumberOfCells(ScrollList& list) = 0;
    virtual float GetCellViewSize(ScrollList& list, int dataIndex) = 0;

    // Returns a row from `list.TakeCell` that shows the entry.
    virtual CellView& GetCellView(ScrollList& list, int dataIndex) = 0;
};

// A list of any length that has objects only for visible rows. Rows are deactivated when they leave the visible part,
// and activated when they return, which restarts their timers. If the template of a row has a `minHeight` instead of a
// `height`, the row grows with its content.
class ScrollList final : public Scroll {
public:
    float gap = 0;

    const CellView* heldCell = nullptr; // this row stays while it is out of sight, because the player is dragging it

    // Raised when a row has left the visible part, before it is reused for another entry.
    Event<CellView&> onCellWillRecycle;

    static const Record<ScrollList>& Settings();

    // The delegate must exist until it is replaced, or until the list is destroyed.
    void SetDelegate(ScrollListDelegate* delegate);

    // A shortcut for lists with rows of one kind. `bind` shows an entry in a row:
    //
    //     list.Show<PlayerRow>("player_row", players.size(), [this](PlayerRow& row, int i) { row.Show(players[i]); });
    template<class Row> void Show(std::string templateName, size_t count, std::function<void(Row&, int)> bind) {
        class Rows final : public ScrollListDelegate {
        public:
            std::string name;
            int count = 0;
            std::function<void(Row&, int)> bind;

            int GetNumberOfCells(ScrollList&) override { return count; }
            float GetCellViewSize(ScrollList& list, int) override { return list.HeightOf(name); }
            CellView& GetCellView(ScrollList& list, int dataIndex) override {
                Row& row = list.TakeCell<Row>(name);
                bind(row, dataIndex);
                return row;
            }
        };
        auto rows = std::make_unique<Rows>();
        rows->name = std::move(templateName);
        rows->count = static_cast<int>(count);
        rows->bind = std::move(bind);
        SetDelegate(rows.get());
        _ownDelegate = std::move(rows);
    }

    // Reloads the number and heights of the rows immediately, and the rows themselves in the next layout.
    void ReloadData();

    // Returns an unused row, or creates one. Called by delegates.
    template<class Row> Row& TakeCell(std::string_view templateName) {
        if (CellView* free = TakeFree(templateName))
            return static_cast<Row&>(*free);
        Row& row = GetComponent<Element>()->GetCanvas()->template Make<Row>(templateName, &Rows());
        row.cellIdentifier = templateName;
        return row;
    }
    // The height that this template gives its rows.
    float HeightOf(std::string_view templateName) const;

    int Count() const { return static_cast<int>(_tops.size()) - 1; }
    int FirstVisibleIndex() const { return IndexAt(ScrollPosition()); }
    // Null if the row isn't visible.
    CellView* CellAt(int dataIndex) const;
    const std::vector<CellView*>& VisibleCells() const { return _shown; }

    // The scroll position at which the row is at the top.
    float PositionOf(int dataIndex) const;
    // Scrolls without animation, so that the row's upper edge is `share` of the list's height below the top.
    void JumpTo(int dataIndex, float share = 0);
    // Scrolls smoothly until the whole row is visible, or at least its upper part.
    void Reveal(int dataIndex);

    void Arrange(Element& element, Rect room) override;

protected:
    float ContentHeight(const Element& element, float width) const override;
    void OnMoved() override;

private:
    SceneObject& Rows();
    CellView* TakeFree(std::string_view templateName);
    int IndexAt(float fromTop) const;
    int EndIndex() const; // index after the last visible row

    // The selected control of a row: the index of the entry, and the control's name. After a reload, the list selects
    // the control with this name in the new row of the entry.
    struct SelectedPart {
        int dataIndex;
        std::string name;
    };
    std::optional<SelectedPart> TakeSelection() const;
    void GiveSelection(const SelectedPart& part) const;

    void Recycle(CellView& cell);
    void Place(CellView& cell, int dataIndex);
    void GrowRows(float width);

    ScrollListDelegate* _delegate = nullptr;
    std::unique_ptr<ScrollListDelegate> _ownDelegate;
    std::vector<float> _tops{0}; // how far each row is from the top; the last value is the end of the last row
    std::vector<float> _growth;  // how much higher each row has become since it was first shown
    std::vector<CellView*> _shown;
    TextMap<std::vector<CellView*>> _free;
    float _height = 0; // height of the visible part
    bool _needsRows = false;
};

namespace ScrollListExtensions {

// Reloads the list. If the selected control is in the list, deselects it, because its row may show another entry
// afterwards. Players with a keyboard or controller keep their selection; otherwise they would have to start at the top
// again. Does nothing if the list is inactive.
void ReloadDataWithDeselect(ScrollList* list);

} // namespace ScrollListExtensions

} // namespace warren
