#pragma once

#include <map>
#include <string>
#include <vector>

namespace warren {

// A flip-book: for each layer of its entity the names of the pictures that it shows one after the other, "-" for none.
// Names are unique within an entity.
// Every picture has its pivot where the entity stands, so nothing needs an offset.
struct BakedAnimation {
    std::string name;
    float secondsPerFrame = 0;
    std::vector<std::vector<std::string>> framesByLayer;
};

// All flip-books of an entity. Its skins share them and have pictures of their own under the same names.
struct BakedEntity {
    std::string name;
    std::vector<std::string> sortingLayers; // of its layers, from back to front
    std::vector<BakedAnimation> animations;
    std::map<std::string, std::vector<std::string>> sheetsBySkin; // the folders of its pictures
};

using BakedEntities = std::vector<BakedEntity>;

// Where the pictures of one layer lie.
inline std::string SheetPath(const std::string& entity, const std::string& skin, int layer) {
    return "Sprites/BakedAnimations/" + entity + "/" + entity + "_" + skin + "_" + std::to_string(layer) + "_0";
}

} // namespace warren
