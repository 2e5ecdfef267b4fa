/*
 * Checks that a scroll list creates just the rows in view, reuses them, and keeps positions and
 * heights right when its content changes. Show or SetDelegate only announces the content; rows
 * appear in the next layout, so a test runs a frame before it asks for cells. Apart from the test
 * of growing text, rows are 40 high without a gap in a list 400 high, from which the expected
 * numbers follow.
 */
#include "Interface.h"

#include "AllocationCount.h"

#include "ui/Child.h"
#include "ui/Label.h"
#include "ui/ListCells.h"
#include "ui/ScrollList.h"

#include <set>

namespace warren {
namespace {

class NumberRow final : public CellView {
public:
    int number = -1;
    // Counts activations, which shows whether a reused row was switched off and on again.
    int appearances = 0;

    void OnEnable() override { ++appearances; }
};

struct ScrollListTest : Interface {
    ScrollList* list = nullptr;
    // Holds each row object once, however often it is filled, so its size tells how many were
    // really created.
    std::set<NumberRow*> rows;
    int binds = 0;

    ScrollListTest() {
        Read(R"({"numbers": {"is": "list", "ScrollList": {"gap": 0}, "Element": {"width": 300, "height": 400}},
                 "number": {"is": "panel", "Element": {"height": 40}}})");
        Open();
        list = &canvas->Make<ScrollList>("numbers");
    }

    void Show(size_t count) {
        list->Show<NumberRow>("number", count, [this](NumberRow& row, int index) {
            row.number = index;
            rows.insert(&row);
            ++binds;
        });
    }
};

TEST_F(ScrollListTest, ARowWithAMinimumGrowsWithItsText) {
    Read(R"({"news": {"is": "row", "Element": {"height": 0, "minHeight": 40, "padding": {"x": 0, "y": 0}}}})");
    const std::string longText =
        "word word word word word word word word word word word word word word word word word word";
    const auto show = [&](const std::string& first) {
        list->Show<CellView>("news", 3, [first](CellView& row, int index) {
            Child<Label>(row, "text").SetText(index == 0 ? first : "word");
        });
        RunFrame();
    };
    // The text needs less than the minimum, so the first row is 40 high and the second starts at
    // 40.
    show("word");
    EXPECT_EQ(list->PositionOf(1), 40);
    show(longText);
    const float height = list->CellAt(0)->GetComponent<Element>()->Size().y;
    EXPECT_GT(height, 50);
    EXPECT_EQ(list->PositionOf(1), height);
    EXPECT_EQ(list->PositionOf(2), height + 40);
    // The reused row must also shrink back to its minimum when its text is short again.
    show("word");
    EXPECT_EQ(list->PositionOf(1), 40);
}

TEST_F(ScrollListTest, OnlyVisibleRowsAreCreated) {
    Show(10'000);
    EXPECT_EQ(binds, 0) << "rows must not be created before the next layout";
    RunFrame();
    // Ten rows of 40 fill the height of 400, and one more is kept ready.
    EXPECT_EQ(binds, 11);
    EXPECT_EQ(list->ScrollSize(), 10'000 * 40 - 400);

    // Scrolls down and up once, so that all buffers have reached their final size.
    DrawList pictures;
    const auto scroll = [&](float step) {
        for (int frame = 0; frame < 100; ++frame) {
            list->SetScrollPosition(list->ScrollPosition() + step);
            RunFrame();
            pictures.Clear();
            canvas->Draw(pictures);
        }
    };
    scroll(17);
    scroll(-17);
    // The third pass repeats the first, so rows and buffers already exist and nothing may be
    // allocated.
    const size_t before = AllocationCount();
    scroll(17);
    EXPECT_EQ(AllocationCount(), before);
    EXPECT_LE(rows.size(), 12u);
    // 100 steps of 17 lead to 1700, and 1700 / 40 = 42.5 lies in row 42.
    EXPECT_EQ(list->FirstVisibleIndex(), 42);
}

TEST_F(ScrollListTest, JumpsToARow) {
    Show(1000);
    // Row 500 starts at 500 * 40 = 20000. Its top is to be half the list's height down, so the
    // position is 20000 - 200 = 19800, and the first visible row is 19800 / 40 = 495.
    list->JumpTo(500, 0.5f);
    RunFrame();
    ASSERT_TRUE(list->CellAt(500));
    EXPECT_EQ(static_cast<NumberRow*>(list->CellAt(500))->number, 500);
    EXPECT_EQ(list->FirstVisibleIndex(), 495);
    EXPECT_FALSE(list->CellAt(0));
    const Rect row = list->CellAt(500)->GetComponent<Element>()->RectOnCanvas();
    const Rect whole = list->GetComponent<Element>()->RectOnCanvas();
    EXPECT_FLOAT_EQ(row.YMax(), whole.y + whole.height / 2);

    // A shorter list limits the scroll position.
    Show(12);
    RunFrame();
    // Twelve rows are 480 high, of which 400 are visible, so 80 is the furthest position.
    EXPECT_EQ(list->ScrollPosition(), 80);
    Show(0);
    RunFrame();
    EXPECT_TRUE(list->VisibleCells().empty());
}

TEST_F(ScrollListTest, RevealsARowAddedInThisFrame) {
    Show(10);
    RunFrame();
    Show(20);
    // Row 19 has no cell yet, as no frame has run since the list grew. The request must be kept
    // until the layout knows the row.
    list->Reveal(19);
    for (int frame = 0; frame < 120; ++frame)
        RunFrame();
    ASSERT_TRUE(list->CellAt(19));
    EXPECT_FLOAT_EQ(list->ScrollPosition(), list->ScrollSize());
}

TEST_F(ScrollListTest, ReusedRowsAreDeactivatedAndActivated) {
    Show(3);
    RunFrame();
    NumberRow& first = *static_cast<NumberRow*>(list->CellAt(0));
    int recycled = 0;
    list->onCellWillRecycle.AddForever([&](CellView&) { ++recycled; });
    list->ReloadData();
    RunFrame();
    EXPECT_EQ(recycled, 3);
    EXPECT_EQ(list->CellAt(0), &first) << "an entry must get the same row as before";
    // One activation came when the row first appeared, the other after the reload.
    EXPECT_EQ(first.appearances, 2);
}

// A row expands in the next frame. Then the list updates its heights.
TEST_F(ScrollListTest, RowsCanBeExpanded) {
    using Row = ExpandableCell<int>;
    // Supplies the rows itself and remembers which one is open, or -1 for none. A toggle changes
    // that number and reloads the list, which then asks for the heights again.
    struct Page final : ScrollListDelegate, Row::Delegate {
        int open = -1;
        ScrollList* list = nullptr;
        int GetNumberOfCells(ScrollList&) override { return 3; }
        float GetCellViewSize(ScrollList&, int index) override {
            return index == open ? Row::ExpandedHeight : Row::DefaultHeight;
        }
        CellView& GetCellView(ScrollList& shown, int index) override {
            Row& row = shown.TakeCell<Row>("number");
            row.delegate = this;
            row.Configure(index, index == open);
            return row;
        }
        void CellDidToggle(Row& row) override {
            open = row.IsExpanded() ? row.GetModel() : -1;
            ScrollListExtensions::ReloadDataWithDeselect(list);
        }
    };
    Page page;
    page.list = list;
    list->SetDelegate(&page);
    RunFrame();
    static_cast<Row*>(list->CellAt(1))->ToggleExpansion();
    RunFrame();
    RunFrame();
    EXPECT_EQ(list->CellAt(1)->GetComponent<Element>()->Size().y, 90);
    // Row 0 is 40 high and the open row 1 is 90, so row 2 starts at 130.
    EXPECT_EQ(list->PositionOf(2), 130);
    // The page is a local variable and ends before the list does, so the list must let go of it
    // first.
    list->SetDelegate(nullptr);
}

} // namespace
} // namespace warren
