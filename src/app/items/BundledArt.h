#pragma once

#include "engine/Event.h"
#include "engine/Task.h"
#include "presentation/wear/LocalArt.h"

#include <filesystem>
#include <memory>
#include <string>

namespace warren {

class Media;
class RemoteBundleManager;

// What players wear: the program's own art, and what it lacks from the bundles that have arrived.
class BundledArt final : public IRemoteArt {
public:
    // The bundles are kept in the folder. Whatever arrives stays with the media, which must outlive every request.
    BundledArt(Media& media, const std::filesystem::path& folder);

    void LoadPictures(std::string_view name, std::function<void(const SpriteAtlas*)> onLoaded) override;
    void LoadEffect(std::string_view name, std::function<void(const std::optional<RingEffect>&)> onLoaded) override;

    // The first addresses stay.
    void FetchFrom(std::string url, std::string backupUrl);

    Event<int>& OnUpdateProgress(); // in percent

    // Fetches what has changed; true when all of it is there. The figures of the base bundles take the place of the
    // program's own: `rabbit_front_SkeletonData.json` is a new "rabbit_front". Only the first time, so that nothing
    // changes its shape later.
    Task<bool> Update(bool useCache);

private:
    Task<bool> TakeFigures();

    Media& _media;
    LocalArt _own;
    std::shared_ptr<RemoteBundleManager> _bundles;
    bool _hasFigures = false;
};

} // namespace warren
