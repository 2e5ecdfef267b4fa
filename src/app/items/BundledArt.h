#pragma once

#include "presentation/wear/LocalArt.h"

#include <memory>
#include <string_view>

namespace warren {

class RemoteBundleManager;

// What players wear: the program's own art, and what it lacks from the bundles that have arrived.
class BundledArt final : public IRemoteArt {
public:
    // The pictures that arrive stay in the cache.
    BundledArt(SpriteCache& sprites, std::shared_ptr<RemoteBundleManager> bundles);

    void LoadPictures(std::string_view name, std::function<void(const SpriteAtlas*)> onLoaded) override;
    void LoadEffect(std::string_view name, std::function<void(const std::optional<RingEffect>&)> onLoaded) override;

private:
    SpriteCache& _sprites;
    LocalArt _own;
    std::shared_ptr<RemoteBundleManager> _bundles;
};

} // namespace warren
