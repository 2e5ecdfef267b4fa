#pragma once

#include "engine/Event.h"
#include "engine/Task.h"
#include "presentation/wear/LocalArt.h"

#include <filesystem>
#include <memory>
#include <string>

namespace warren {

struct BundledAsset;
class Media;
class RemoteBundleManager;

// What players wear: the program's own art, and what it lacks from the bundles that have arrived.
class BundledArt final : public IRemoteArt {
public:
    // The bundles are kept in the folder, and whatever comes out of them with the media.
    BundledArt(Media& media, const std::filesystem::path& folder);

    void LoadPictures(std::string_view name, std::function<void(const SpriteAtlas*)> onLoaded) override;
    void LoadEffect(std::string_view name, std::function<void(const std::optional<RingEffect>&)> onLoaded) override;

    // Told while bundles arrive, in percent.
    Event<int>& OnUpdateProgress() const;

    // Fetches what has changed; true when all of it is there. The first addresses stay. The figures of the base bundles
    // take the place of the program's own: `rabbit_front_SkeletonData.json` is a new "rabbit_front". Only the first
    // time, so that nothing changes its shape later.
    Task<bool> Update(const std::string& url, const std::string& backupUrl);

private:
    Task<const SpriteAtlas*> TakePictures(BundledAsset asset);
    Task<bool> FetchPictures(std::string name, std::function<void(const SpriteAtlas*)> onLoaded);
    Task<bool> FetchEffect(std::string name, std::function<void(const std::optional<RingEffect>&)> onLoaded);
    void TakeParticles(const BundledAsset& asset, const std::string& name) const;
    Task<bool> TakeFigures();
    void TakeFigure(const BundledAsset& asset) const;

    Media& _media;
    LocalArt _own;
    std::shared_ptr<RemoteBundleManager> _bundles;
    bool _hasFigures = false;
    // Owns nothing. What has been asked for may arrive when all this is gone, and nobody is left to be told.
    std::shared_ptr<BundledArt> _self{this, [](BundledArt*) {}};
};

} // namespace warren
