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

// Art for what players wear. Some of it ships with the game, everything else comes from downloaded bundles.
class BundledArt final : public IRemoteArt {
public:
    // Bundles are stored in `folder`. Their contents are added to `media`.
    BundledArt(Media& media, const std::filesystem::path& folder);

    void LoadPictures(std::string_view name, std::function<void(const SpriteAtlas*)> onLoaded) override;
    void LoadEffect(std::string_view name, std::function<void(const std::optional<RingEffect>&)> onLoaded) override;

    // The progress of the download, in percent.
    Event<int>& OnUpdateProgress() const;

    // Downloads changed bundles, and returns true if all are complete. Only the first call sets the addresses.
    // Characters in the base bundles replace those that ship with the game: `rabbit_front_SkeletonData.json` replaces
    // "rabbit_front". This happens only after the first update, so that no character changes its look while the game
    // runs.
    Task<bool> Update(const std::string& url, const std::string& backupUrl);

private:
    Task<const SpriteAtlas*> TakePictures(BundledAsset asset);
    Task<bool> FetchPictures(std::string name, std::function<void(const SpriteAtlas*)> onLoaded);
    Task<bool> FetchEffect(std::string name, std::function<void(const std::optional<RingEffect>&)> onLoaded);
    void TakeParticles(const BundledAsset& asset, const std::string& name) const;
    Task<bool> LoadRigs();
    void LoadRig(const BundledAsset& asset) const;

    Media& _media;
    LocalArt _own;
    std::shared_ptr<RemoteBundleManager> _bundles;
    bool _hasLoadedRigs = false;
    // Lets coroutines check whether this object still exists, because they may finish after it is destroyed. Doesn't
    // own the object.
    std::shared_ptr<BundledArt> _self{this, [](BundledArt*) {}};
};

} // namespace warren
