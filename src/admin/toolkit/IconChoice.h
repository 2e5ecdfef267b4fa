#pragma once

#include "backend/records/Item.h"
#include "engine/Color.h"

#include <memory>
#include <optional>
#include <string>

namespace warren {

struct Sprite;

// One of the choices in an `IconSelector`.
struct IconChoice {
    std::string name; // passed to the caller when this is chosen
    std::string title;
    std::shared_ptr<const Sprite> picture = {};
    std::optional<ItemInfo> figure = {}; // shown instead of the picture
    Color color = White;                 // tints the picture
};

} // namespace warren
