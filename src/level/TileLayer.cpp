/*
 * Converts layers to sorting layer names and back; None becomes "Default", which isn't in the
 * table and therefore reads back as Middle.
 */
#include "level/TileLayer.h"

namespace warren::TileLayerHelper {

std::string_view SortingLayerName(TileLayer layer) {
    const std::string_view name = NameOf(layer);
    return name.empty() ? "Default" : name;
}

TileLayer FromSortingLayerName(std::string_view name) {
    for (const EnumName& entry : TileLayerNames) {
        if (entry.name == name)
            return static_cast<TileLayer>(entry.value);
    }
    return TileLayer::Middle;
}

} // namespace warren::TileLayerHelper
