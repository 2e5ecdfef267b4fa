#pragma once

#include "ui/Element.h"

#include <string>
#include <string_view>

namespace warren {

// Base class of layouts, which arrange the children of their element. Sizes exclude the padding.
class Layout : public Component {
public:
    virtual float WishWidth(const Element& element) const = 0;
    virtual float WishHeight(const Element& element, float width) const = 0;
    virtual void Arrange(Element& element, Rect room) = 0;
};

// Arranges children from left to right. Those with `grow` share the space that is left over or missing. If no child has
// `grow`, `pack` aligns all children as a group.
class Row final : public Layout {
public:
    float gap = 0;
    AlignX pack = AlignX::Left;
    bool isEven = false; // all children get the same width

    static const Record<Row>& Settings();

    float WishWidth(const Element& element) const override;
    float WishHeight(const Element& element, float width) const override;
    void Arrange(Element& element, Rect room) override;

private:
    // Calls visit(child, width) from left to right.
    template<class Visit> void ForEachWidth(const Element& element, float width, Visit visit) const;
};

class Column final : public Layout {
public:
    float gap = 0;
    AlignY pack = AlignY::Top;

    static const Record<Column>& Settings();

    float WishWidth(const Element& element) const override;
    float WishHeight(const Element& element, float width) const override;
    void Arrange(Element& element, Rect room) override;
};

// A column that is rearranged if the screen is too low for it, like a phone held sideways: one child then stands beside
// the others, and another spans the full width above them.
class FoldingColumn final : public Layout {
public:
    float gap = 0;

    static const Record<FoldingColumn>& Settings();

    float WishWidth(const Element& element) const override;
    float WishHeight(const Element& element, float width) const override;
    void Arrange(Element& element, Rect room) override;

private:
    bool IsFolded(const Element& element) const;
    // Whether the child is neither `_above` nor `_beside`.
    bool IsRest(const Element& child) const;
    Element* Find(const Element& element, std::string_view name) const;
    float BesideWidth(float width) const { return _besideWidth > 0 ? _besideWidth : (width - SideGap) / 2; }

    static constexpr float SideGap = 20;

    std::string _beside; // name of the child that stands beside the others if the screen is too low
    std::string _above;  // name of the child that spans the full width above the others if the screen is too low
    float _width = 0;    // 0: as wide as its content
    float _foldedWidth = 0;
    float _besideWidth = 0;  // 0: half of the width
    float _neededHeight = 0; // height of the screen below which the column folds; 0: folds if its content doesn't fit
};

// Cells of one size, row by row from the top.
class Grid final : public Layout {
public:
    bool sharesRow = false; // if all children fit into one row, longer texts get more space, as in a `Row`
    int columns = 0;        // 0: as many as fit
    float cellWidth = 0;    // 0: an equal share of the width; then `columns` must be set
    float cellHeight = 0;   // 0: the height of the tallest child
    Vector2 gap;
    AlignX pack = AlignX::Left; // alignment of an incomplete row; `Right` also fills rows from the right

    static const Record<Grid>& Settings();

    float WishWidth(const Element& element) const override;
    float WishHeight(const Element& element, float width) const override;
    void Arrange(Element& element, Rect room) override;

private:
    int ColumnsIn(float width) const;
    float CellWidth(float width, int columnCount) const;
    float CellHeight(const Element& element, float width) const;
};

} // namespace warren
