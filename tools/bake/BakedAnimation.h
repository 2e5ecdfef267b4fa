#pragma once

#include <map>
#include <string>
#include <vector>

namespace warren {

// A sprite animation. For each layer, it lists the names of the sprites that are shown in turn; "-" shows nothing.
// The names are unique within an entity. No sprite needs an offset, because its pivot is the entity's position.
struct BakedAnimation {
    std::string name;
    float secondsPerFrame = 0;
    std::vector<std::vector<std::string>> framesByLayer;
};

// All sprite animations of an entity. Its skins share them, but have their own sprites with the same names.
struct BakedEntity {
    std::string name;
    std::vector<std::string> sortingLayers; // the sorting layer of each layer, from back to front
    std::vector<BakedAnimation> animations;
    std::map<std::string, std::vector<std::string>> sheetsBySkin; // folders of the sprites, by skin
};

using BakedEntities = std::vector<BakedEntity>;

// The folder with the sprites of one layer.
inline std::string SheetPath(const std::string& entity, const std::string& skin, int layer) {
    return "Sprites/BakedAnimations/" + entity + "/" + entity + "_" + skin + "_" + std::to_string(layer) + "_0";
}

} // namespace warren
