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

// A row of a list. It shows one entry after the other: whatever it holds of an entry must be set anew each time.
class CellView : public Component {
public:
    std::string cellIdentifier; // its template
    int dataIndex = -1;         // -1 while it waits to be used again
};

// Who knows what a list shows.
class ScrollListDelegate {
public:
    virtual ~ScrollListDelegate() = default;
    virtual int GetNumberOfCells(ScrollList& list) = 0;
    virtual float GetCellViewSize(ScrollList& list, int dataIndex) = 0;

    // A row from `list.TakeCell`, showing that entry.
    virtual CellView& GetCellView(ScrollList& list, int dataIndex) = 0;
};

// A list of any length that has only the rows that are seen. Rows are switched off when they leave and on when they
// return, which starts their timers anew. Where the template of a row has a `minHeight` instead of a `height`, the row
// grows with what it shows.
class ScrollList final : public Scroll {
public:
    float gap = 0;

    const CellView* heldCell = nullptr; // stays though it isn't seen: somebody drags it

    // Before a row shows another entry.
    Event<CellView&> onCellWillRecycle;

    static const Record<ScrollList>& Settings();

    // The delegate must live as long as it is asked.
    void SetDelegate(ScrollListDelegate* delegate);

    // The short way, for rows that are alike. `bind` shows an entry in a row:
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

    // Asks for everything again: for number and heights at once, for the rows in the next layout.
    void ReloadData();

    // For delegates: a row that is free, or a new one.
    template<class Row> Row& TakeCell(std::string_view templateName) {
        if (CellView* free = TakeFree(templateName))
            return static_cast<Row&>(*free);
        Row& row = GetComponent<Element>()->GetCanvas()->template Make<Row>(templateName, &Rows());
        row.cellIdentifier = templateName;
        return row;
    }
    // That the template gives its rows.
    float HeightOf(std::string_view templateName) const;

    int Count() const { return static_cast<int>(_tops.size()) - 1; }
    int FirstVisibleIndex() const { return IndexAt(ScrollPosition()); }
    // Null while that row isn't seen.
    CellView* CellAt(int dataIndex) const;
    const std::vector<CellView*>& VisibleCells() const { return _shown; }

    // How far to scroll until the row is at the top.
    float PositionOf(int dataIndex) const;
    // So that the row's upper edge is that share of the list's height below the top.
    void JumpTo(int dataIndex, float share = 0);
    // Glides until the whole row is seen, or at least its upper part.
    void Reveal(int dataIndex);

    void Arrange(Element& element, Rect room) override;

protected:
    float ContentHeight(const Element& element, float width) const override;
    void OnMoved() override;

private:
    SceneObject& Rows();
    CellView* TakeFree(std::string_view templateName);
    int IndexAt(float fromTop) const;
    int EndIndex() const; // behind the last row that is seen

    // What the keys work in a row, so that they work the same in the one that takes its place.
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
    std::vector<float> _tops{0}; // of each row, from the top; at last the end of all
    std::vector<float> _growth;  // of each row, as far as it has been seen
    std::vector<CellView*> _shown;
    TextMap<std::vector<CellView*>> _free;
    float _height = 0; // of what is seen
    bool _needsRows = false;
};

namespace ScrollListExtensions {

// The selection doesn't stay on a row that soon shows something else, unless the player is there by keys: he would have
// to begin at the top again. A list that is away is left alone.
void ReloadDataWithDeselect(ScrollList* list);

} // namespace ScrollListExtensions

} // namespace warren
