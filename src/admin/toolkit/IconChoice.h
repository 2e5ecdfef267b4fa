#pragma once

#include "backend/records/Item.h"
#include "engine/Color.h"

#include <memory>
#include <optional>
#include <string>

namespace warren {

struct Sprite;

// Something that an `IconSelector` offers.
struct IconChoice {
    std::string name; // which would else have to be typed
    std::string title;
    std::shared_ptr<const Sprite> picture = {};
    std::optional<ItemInfo> figure = {}; // instead
    Color color = White;                 // of the picture
};

} // namespace warren
