#pragma once

#include "engine/Result.h"
#include "presentation/wear/IRemoteArt.h"

namespace warren {

class SpriteCache;

// Loads art from the folder "bundles", which is part of the program.
class LocalArt final : public IRemoteArt {
public:
    explicit LocalArt(const SpriteCache& sprites) : _sprites(sprites) {}

    void LoadPictures(std::string_view name, std::function<void(const SpriteAtlas*)> onLoaded) override;
    void LoadEffect(std::string_view name, std::function<void(const std::optional<RingEffect>&)> onLoaded) override;

    // Parses an effect. Downloaded effects have the same format as those in "bundles".
    static Result<RingEffect> ReadEffect(std::string_view json);

private:
    const SpriteCache& _sprites;
};

} // namespace warren
