#pragma once

#include "ui/Element.h"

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

// Cells of one size, row by row from the top.
class Grid final : public Layout {
public:
    int columns = 0;      // 0: as many as have room
    float cellWidth = 0;  // 0: an equal share of the width; then `columns` must be set
    float cellHeight = 0; // 0: as the highest child wishes
    Vector2 gap;
    AlignX pack = AlignX::Left; // where a row stands that isn't full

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
