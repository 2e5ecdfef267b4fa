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

// Sprites of all kinds in a theme, as they look in a level. Used for the cards of the toolbox.
class KindPictures {
public:
    KindPictures(Renderer& renderer, Media& media, Theme theme, std::span<const std::string> names);

    // Null if the kind doesn't exist, or is invisible.
    const Sprite* Find(std::string_view name) const;

private:
    TextMap<Sprite> _pictures; // parts of one texture
};

} // namespace warren
