/*
 * Measures and places the children of an element in rows, columns, folding columns and grids. Work
 * goes from width to height: a layout first reports the width it wishes, then the height it needs
 * at a given width, and finally divides the room it gets among the children. It keeps no results
 * between these steps, so they agree only while the width and the wishes of the children stay the
 * same. Vertical positions grow upwards, so stacking starts at the upper edge of the room and
 * subtracts.
 */
#include "ui/Layout.h"

#include "engine/Record.h"
#include "ui/Canvas.h"

#include <algorithm>
#include <cmath>

namespace warren {

namespace {

// Visits the children that take part in the layout.
template<class Visit> void ForEachPlaced(const Element& element, Visit visit) {
    element.ForEachChild([&](Element& child) {
        if (!child.GetPlace().isFree)
            visit(child);
    });
}

int CountPlaced(const Element& element) {
    int count = 0;
    ForEachPlaced(element, [&](const Element&) { ++count; });
    return count;
}

// Adds up the preferred sizes of the children, and distributes the space that is left over or missing.
struct Line {
    int count = 0;
    // Sum of the sizes without gaps. `growth` below is the sum by which spare space is divided.
    float wish = 0;
    float growth = 0;

    void Add(const Element& child, float size) {
        ++count;
        wish += size;
        growth += child.GetPlace().grow;
    }
    // Three children have two gaps. Without children the number of gaps stays 0 instead of
    // becoming -1.
    float WithGaps(float gap) const { return wish + gap * static_cast<float>(std::max(count - 1, 0)); }

    // The child must have been added to this line before, as `growth` is the divisor. With sizes
    // 50 and 30, `grow` 1 and 3, and 40 to spare, the results are 60 and 60. A negative `spare` is
    // taken away in the same proportion, but no growing child gets less than 0.
    float SizeOf(const Element& child, float size, float spare) const {
        const float grow = child.GetPlace().grow;
        return grow > 0 ? std::max(0.f, size + spare * grow / growth) : size;
    }
};

constexpr auto All = [](const Element&) { return true; };

// The largest height that the content of a card can have on this screen.
float RoomOnScreen(const Element& element) {
    constexpr float Margin = 16; // between the card and the edges of the screen
    // Layout sizes exclude the padding, so it is subtracted along with the margin above and below
    // the card.
    return element.GetCanvas()->Root().GetPlace().height - 2 * Margin - element.GetPlace().padding.Height();
}

// `belongs` selects the children to measure, so that a folded column can stack only some of them.
template<class Belongs> Line StackOf(const Element& element, float width, Belongs belongs) {
    Line line;
    ForEachPlaced(element, [&](const Element& child) {
        if (belongs(child))
            line.Add(child, child.WishHeight(width));
    });
    return line;
}

template<class Belongs> void Stack(const Element& element, Rect room, float gap, AlignY pack, Belongs belongs) {
    const Line line = StackOf(element, room.width, belongs);
    const float spare = room.height - line.WithGaps(gap);
    // Growing children use up the spare space themselves, so `pack` then has no effect. Otherwise,
    // with 40 to spare, the group moves down by 0, 20 or 40 for Top, Center and Bottom. If the
    // group is too high, `spare` is negative and a centred group sticks out equally at both ends.
    const float share = line.growth > 0 || pack == AlignY::Top ? 0 : pack == AlignY::Bottom ? 1 : 0.5f;
    float top = room.YMax() - spare * share;
    ForEachPlaced(element, [&](Element& child) {
        if (!belongs(child))
            return;
        const float height = line.SizeOf(child, child.WishHeight(room.width), spare);
        // The y of a rectangle is its lower edge, so the height is subtracted from `top` first.
        child.PutInto({room.x, top - height, room.width, height});
        top -= height + gap;
    });
}

} // namespace

const Record<Row>& Row::Settings() {
    static const Record<Row> Fields = {
        Component::Settings(), {"gap", &Row::gap}, {"pack", &Row::pack}, {"isEven", &Row::isEven}};
    return Fields;
}

float Row::WishWidth(const Element& element) const {
    Line line;
    float widest = 0;
    ForEachPlaced(element, [&](const Element& child) {
        line.Add(child, child.WishWidth());
        widest = std::max(widest, child.WishWidth());
    });
    // Equal widths must suit the widest child: 30, 50 and 40 with a gap of 10 need 150 + 20, not
    // 120 + 20.
    if (isEven)
        line.wish = widest * static_cast<float>(line.count);
    return line.WithGaps(gap);
}

template<class Visit> void Row::ForEachWidth(const Element& element, float width, Visit visit) const {
    Line line;
    ForEachPlaced(element, [&](const Element& child) { line.Add(child, child.WishWidth()); });
    const float spare = width - line.WithGaps(gap);
    // The sum is the width without the gaps: 170 with three children and a gap of 10 gives 150 / 3
    // = 50. The lower limit of 1 avoids a division by zero in an empty row.
    const float even = (line.wish + spare) / static_cast<float>(std::max(line.count, 1));
    ForEachPlaced(element,
                  [&](Element& child) { visit(child, isEven ? even : line.SizeOf(child, child.WishWidth(), spare)); });
}

// The height of a child can depend on its width, so it is asked at the width that Arrange hands
// out for the same room.
float Row::WishHeight(const Element& element, float width) const {
    float height = 0;
    ForEachWidth(element, width, [&](const Element& child, float childWidth) {
        height = std::max(height, child.WishHeight(childWidth));
    });
    return height;
}

void Row::Arrange(Element& element, Rect room) {
    // Starts at minus one gap because the loop also adds a gap after the last child: 50 and 30
    // with a gap of 10 give -10 + 60 + 40 = 90.
    float used = -gap;
    ForEachWidth(element, room.width, [&](const Element&, float width) { used += width + gap; });
    const float share = pack == AlignX::Center ? 0.5f : pack == AlignX::Right ? 1 : 0;
    float x = room.x + (room.width - used) * share;
    ForEachWidth(element, room.width, [&](Element& child, float width) {
        child.PutInto({x, room.y, width, room.height});
        x += width + gap;
    });
}

const Record<Column>& Column::Settings() {
    static const Record<Column> Fields = {Component::Settings(), {"gap", &Column::gap}, {"pack", &Column::pack}};
    return Fields;
}

float Column::WishWidth(const Element& element) const {
    float width = 0;
    ForEachPlaced(element, [&](const Element& child) { width = std::max(width, child.WishWidth()); });
    return width;
}

float Column::WishHeight(const Element& element, float width) const {
    return StackOf(element, width, All).WithGaps(gap);
}

void Column::Arrange(Element& element, Rect room) {
    Stack(element, room, gap, pack, All);
}

const Record<FoldingColumn>& FoldingColumn::Settings() {
    static const Record<FoldingColumn> Fields = {Component::Settings(),
                                                 {"gap", &FoldingColumn::gap},
                                                 {"beside", &FoldingColumn::_beside},
                                                 {"above", &FoldingColumn::_above},
                                                 {"width", &FoldingColumn::_width},
                                                 {"foldedWidth", &FoldingColumn::_foldedWidth},
                                                 {"besideWidth", &FoldingColumn::_besideWidth},
                                                 {"neededHeight", &FoldingColumn::_neededHeight}};
    return Fields;
}

// Looks only at children that take part in the layout, and returns null if none has the name.
Element* FoldingColumn::Find(const Element& element, std::string_view name) const {
    Element* found = nullptr;
    ForEachPlaced(element, [&](Element& child) {
        if (child.Owner().name == name)
            found = &child;
    });
    return found;
}

bool FoldingColumn::IsRest(const Element& child) const {
    return child.Owner().name != _beside && child.Owner().name != _above;
}

// Without the child that goes beside the others, the column stays unfolded. The content is
// measured at `_width`, not at the width it currently has, so folding can't change the answer and
// all three steps of the layout choose the same form.
bool FoldingColumn::IsFolded(const Element& element) const {
    const Element* beside = Find(element, _beside);
    if (!beside || _neededHeight > 0)
        return beside && element.GetCanvas()->Root().GetPlace().height < _neededHeight;
    return beside->WishHeight(_width) > 0 && StackOf(element, _width, All).WithGaps(gap) > RoomOnScreen(element);
}

float FoldingColumn::WishWidth(const Element& element) const {
    float width = IsFolded(element) ? _foldedWidth : _width;
    // A configured width of 0 falls back to the widest child.
    if (width <= 0)
        ForEachPlaced(element, [&](const Element& child) { width = std::max(width, child.WishWidth()); });
    return width;
}

float FoldingColumn::WishHeight(const Element& element, float width) const {
    if (!IsFolded(element)) {
        const Line line = StackOf(element, width, All);
        const float height = line.WithGaps(gap);
        // A child with `grow` shrinks if space is missing, so the column needn't be higher than the screen.
        return line.growth > 0 ? std::min(height, RoomOnScreen(element)) : height;
    }
    const Element* above = Find(element, _above);
    const float besideWidth = BesideWidth(width);
    // With a width of 500 and no `_besideWidth`, both sides get (500 - 20) / 2 = 240.
    const float rest = StackOf(element, width - besideWidth - SideGap, [this](const Element& child) {
                           return IsRest(child);
                       }).WithGaps(gap);
    // The two sides share the height, so only the higher one counts: 40 above, a gap of 10, and
    // sides of 120 and 90 give 170. The result of the second Find needs no check, because IsFolded
    // is true only if that child exists.
    return (above ? above->WishHeight(width) + gap : 0) +
           std::max(Find(element, _beside)->WishHeight(besideWidth), rest);
}

void FoldingColumn::Arrange(Element& element, Rect room) {
    if (!IsFolded(element))
        return Stack(element, room, gap, AlignY::Top, All);
    if (Element* above = Find(element, _above)) {
        const float height = above->WishHeight(room.width);
        above->PutInto({room.x, room.YMax() - height, room.width, height});
        // Lowering the height cuts the strip off the top, since `room.y` is the lower edge and
        // stays.
        room.height -= height + gap;
    }
    const float width = BesideWidth(room.width);
    Element& beside = *Find(element, _beside);
    // Limited to what is left of the room, then centred in it. The rest is centred as well, so
    // both sides line up around the same middle.
    const float height = std::min(room.height, beside.WishHeight(width));
    beside.PutInto({room.x, room.y + (room.height - height) / 2, width, height});
    const Rect rest = {room.x + width + SideGap, room.y, room.width - width - SideGap, room.height};
    Stack(element, rest, gap, AlignY::Center, [this](const Element& child) { return IsRest(child); });
}

const Record<Grid>& Grid::Settings() {
    static const Record<Grid> Fields = {Component::Settings(),
                                        {"sharesRow", &Grid::sharesRow},
                                        {"columns", &Grid::columns},
                                        {"cellWidth", &Grid::cellWidth},
                                        {"cellHeight", &Grid::cellHeight},
                                        {"gap", &Grid::gap},
                                        {"pack", &Grid::pack}};
    return Fields;
}

int Grid::ColumnsIn(float width) const {
    if (columns > 0)
        return columns;
    // A row has one gap less than cells, so one gap is added to the width before dividing: 320
    // with cells of 100 and a gap of 10 gives 330 / 110 = 3. At least one column remains, as the
    // callers divide by the result.
    return cellWidth > 0 ? std::max(1, static_cast<int>((width + gap.x) / (cellWidth + gap.x))) : 1;
}

float Grid::CellWidth(float width, int columnCount) const {
    // The reverse of the calculation in ColumnsIn: 330 / 3 - 10 = 100.
    return cellWidth > 0 ? cellWidth : (width + gap.x) / static_cast<float>(columnCount) - gap.x;
}

// `width` is the width of one cell, not of the grid.
float Grid::CellHeight(const Element& element, float width) const {
    if (cellHeight > 0)
        return cellHeight;
    float height = 0;
    ForEachPlaced(element, [&](const Element& child) { height = std::max(height, child.WishHeight(width)); });
    return height;
}

float Grid::WishWidth(const Element& element) const {
    float width = cellWidth;
    if (width <= 0)
        ForEachPlaced(element, [&](const Element& child) { width = std::max(width, child.WishWidth()); });
    // Without a fixed number of columns, the grid wishes for one row with all children. An empty
    // grid would get minus one gap, which the limit below raises to 0.
    const int count = columns > 0 ? columns : CountPlaced(element);
    return std::max(0.f, static_cast<float>(count) * (width + gap.x) - gap.x);
}

float Grid::WishHeight(const Element& element, float width) const {
    const int columnCount = ColumnsIn(width);
    // Rounds up, so that an incomplete row counts: 7 children in 3 columns give 9 / 3 = 3 rows.
    const int rows = (CountPlaced(element) + columnCount - 1) / columnCount;
    return std::max(0.f,
                    static_cast<float>(rows) * (CellHeight(element, CellWidth(width, columnCount)) + gap.y) - gap.y);
}

// The columns are centred if they don't fill the width.
void Grid::Arrange(Element& element, Rect room) {
    const int columnCount = ColumnsIn(room.width);
    if (sharesRow && CountPlaced(element) <= columnCount)
        return Row().Arrange(element, room);
    const float width = CellWidth(room.width, columnCount);
    const float height = CellHeight(element, width);
    const float used = static_cast<float>(columnCount) * (width + gap.x) - gap.x;
    // If the cells are wider than the room, they start at its left edge and don't stick out on
    // that side.
    const float left = room.x + std::max(0.f, room.width - used) / 2;
    const int count = CountPlaced(element);
    const float share = pack == AlignX::Center ? 0.5f : 0;
    int index = 0;
    ForEachPlaced(element, [&](Element& child) {
        const int row = index / columnCount;
        // Empty cells in this row: with 7 children in 3 columns, row 2 lacks 9 - 7 = 2, and
        // centring moves its child by one column. For full rows the difference is 0 or negative,
        // so they don't move.
        const int missing = std::max(0, (row + 1) * columnCount - count);
        const int place = index % columnCount;
        // `Right` mirrors the columns, so the first of three goes to column 2 and an incomplete
        // row ends up at the right without a shift.
        const float column = static_cast<float>(pack == AlignX::Right ? columnCount - 1 - place : place) +
                             static_cast<float>(missing) * share;
        child.PutInto({left + column * (width + gap.x),
                       room.YMax() - height - static_cast<float>(row) * (height + gap.y), width, height});
        ++index;
    });
}

} // namespace warren
