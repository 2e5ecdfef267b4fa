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

// Beside a row's name there are up to three small buttons; those without an action aren't seen.
struct AdminRow {
    std::string title;
    std::string detail = {};
    std::optional<bool> isPublished = {};       // colours the row; none for what isn't published by itself
    std::optional<Rarity> rarity = {};          // colours the name
    std::optional<ItemInfo> figure = {};        // before it
    std::shared_ptr<const Sprite> picture = {}; // there too
    std::function<void()> open = {};
    std::function<void(size_t place)> moveTo = {}; // by two buttons, or dragged by its picture
    std::function<void()> remove = {};
};

// Shows one row of the list. Made from the template "admin_row".
class AdminCell final : public CellView {
public:
    void Configure(const std::vector<AdminRow>& rows, size_t place);

    void OnCreate() override;

private:
    Color _usualColor;                      // of the name
    std::shared_ptr<const Sprite> _picture; // as long as it is drawn, even if the list has another by then
};

} // namespace warren
