#pragma once

#include "engine/ComponentTypeIndex.h"

#include <cstddef>
#include <optional>
#include <string_view>

// The order in which the components of a level advance within a tick, class by class. Replays depend on it: a class
// keeps its place for ever.
namespace warren::SyncedUpdateComponentOrder {

inline constexpr size_t RowCount = 54;

// Rows are exact classes: a subclass has a row of its own, never its base's. None for a class that doesn't advance.
std::optional<size_t> RowOf(ComponentTypeIndex type);

std::string_view NameOf(size_t row);

} // namespace warren::SyncedUpdateComponentOrder
