#pragma once

#include "engine/Result.h"
#include "presentation/wear/IRemoteArt.h"

namespace warren {

class SpriteCache;

// What lies in the folder "bundles" of the program's own art and resources.
class LocalArt final : public IRemoteArt {
public:
    explicit LocalArt(const SpriteCache& sprites) : _sprites(sprites) {}

    void LoadPictures(std::string_view name, std::function<void(const SpriteAtlas*)> onLoaded) override;
    void LoadEffect(std::string_view name, std::function<void(const std::optional<RingEffect>&)> onLoaded) override;

    // One that is written as those of the program are.
    static Result<RingEffect> ReadEffect(std::string_view json);

private:
    const SpriteCache& _sprites;
};

} // namespace warren
