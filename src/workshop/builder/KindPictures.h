#pragma once

#include "engine/TextMap.h"
#include "engine/graphics/Renderer.h"
#include "level/Theme.h"

#include <memory>
#include <span>
#include <string>
#include <string_view>

namespace warren {

class Media;

// What objects look like in a theme, each drawn once as it stands in a level: for the cards of the toolbox.
class KindPictures {
public:
    KindPictures(Renderer& renderer, Media& media, Theme theme, std::span<const std::string> names);

    // Null for a kind that isn't there, or has nothing to show.
    const Sprite* Find(std::string_view name) const;

private:
    TextMap<Sprite> _pictures; // of one texture
};

} // namespace warren
