#pragma once

#include "backend/records/Item.h"
#include "engine/Color.h"
#include "ui/ScrollList.h"

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace warren {

struct Sprite;

// A row of a list. It has small buttons for moving it up, moving it down and removing it. A button without an action is
// hidden.
struct AdminRow {
    std::string title;
    std::string detail = {};
    // Whether the record is published, which sets the colour of the row. Empty if it can't be published by itself.
    std::optional<bool> isPublished = {};
    std::optional<Rarity> rarity = {};          // sets the colour of the title
    std::optional<ItemInfo> figure = {};        // shown before the title
    std::shared_ptr<const Sprite> picture = {}; // shown before the title
    std::function<void()> open = {};
    std::function<void(size_t place)> moveTo = {}; // called by the buttons, or when the row is dragged by its picture
    std::function<void()> remove = {};
};

// Shows one row of the list. Made from the template "admin_row".
class AdminCell final : public CellView {
public:
    void Configure(const std::vector<AdminRow>& rows, size_t place);

    void OnCreate() override;

private:
    Color _usualColor; // the title's colour in rows without a rarity
    // Keeps the picture alive while it is drawn, even if the list has dropped it.
    std::shared_ptr<const Sprite> _picture;
};

} // namespace warren
