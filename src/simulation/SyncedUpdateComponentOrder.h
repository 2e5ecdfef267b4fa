#pragma once

#include "engine/ComponentTypeIndex.h"

#include <cstddef>
#include <optional>
#include <string_view>

// The order in which the component classes are updated within a tick. Replays depend on it, so never change
// the position of a class.
namespace warren::SyncedUpdateComponentOrder {

inline constexpr size_t RowCount = 54;

// The position of a component class in the update order. A subclass has a position of its own. Empty if the class gets
// no updates.
std::optional<size_t> RowOf(ComponentTypeIndex type);

std::string_view NameOf(size_t row);

} // namespace warren::SyncedUpdateComponentOrder
