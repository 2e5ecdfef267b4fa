#pragma once

#include "ui/Element.h"

#include <string>
#include <string_view>

namespace warren {

// Puts the children of its element side by side. Sizes are inside the padding.
class Layout : public Component {
public:
    virtual float WishWidth(const Element& element) const = 0;
    virtual float WishHeight(const Element& element, float width) const = 0;
    virtual void Arrange(Element& element, Rect room) = 0;
};

// What is left over or missing goes to the children that grow; when there are none, the children stand together at
// `pack`.
class Row final : public Layout {
public:
    float gap = 0;
    AlignX pack = AlignX::Left;
    bool isEven = false; // all are equally wide, whatever they wish

    static const Record<Row>& Settings();

    float WishWidth(const Element& element) const override;
    float WishHeight(const Element& element, float width) const override;
    void Arrange(Element& element, Rect room) override;

private:
    // Calls visit(child, its width) from left to right.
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

// A column that folds on a screen too low for it, as that of a phone held sideways: one child stands beside the others
// then, below the one that spans both.
class FoldingColumn final : public Layout {
public:
    float gap = 0;

    static const Record<FoldingColumn>& Settings();

    float WishWidth(const Element& element) const override;
    float WishHeight(const Element& element, float width) const override;
    void Arrange(Element& element, Rect room) override;

private:
    bool IsFolded(const Element& element) const;
    // All that is neither above nor beside.
    bool IsRest(const Element& child) const;
    Element* Find(const Element& element, std::string_view name) const;
    float BesideWidth(float width) const { return _besideWidth > 0 ? _besideWidth : (width - SideGap) / 2; }

    static constexpr float SideGap = 20;

    std::string _beside; // the names of children
    std::string _above;
    float _width = 0; // 0: as wide as its content
    float _foldedWidth = 0;
    float _besideWidth = 0;  // 0: half
    float _neededHeight = 0; // of the screen; 0: as its content wishes
};

// Cells of one size, row by row from the top.
class Grid final : public Layout {
public:
    bool sharesRow = false; // the only one is shared like a `Row`: a longer word has more room
    int columns = 0;        // 0: as many as have room
    float cellWidth = 0;    // 0: an equal share of the width; then `columns` must be set
    float cellHeight = 0;   // 0: as the highest child wishes
    Vector2 gap;
    AlignX pack = AlignX::Left; // where a row stands that isn't full; one at the right is filled from there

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
