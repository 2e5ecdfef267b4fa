#pragma once

#include "backend/records/CDNManifest.h"
#include "engine/Event.h"
#include "engine/Task.h"

#include <memory>
#include <optional>
#include <string>

namespace warren {

class AssetBundle;

// An asset, and the bundle with whatever else belongs to it.
struct BundledAsset {
    std::shared_ptr<const AssetBundle> bundle;
    std::string name;

    const std::string& Text() const;
};

// Hands out the art that doesn't come with the program.
class IRemoteBundleManager {
public:
    // Where to fetch from: without an address there is nothing. The second is tried when the first fails.
    std::string cdnURL;
    std::string cdnBackupURL;

    Event<int> onBundleUpdateProgress; // in percent

    virtual ~IRemoteBundleManager() = default;

    // True when all bundles are there. With the cache, an unchanged server costs one request.
    virtual Task<bool> UpdateAll(bool useCache) = 0;

    // Whether each bundle that the server has is there, in whatever version.
    virtual bool CheckRemoteBundleValidity() const = 0;

    // By its file name; none when no bundle has it.
    virtual Task<std::optional<BundledAsset>> LoadAsset(std::string assetName) = 0;
};

// For work on the game without a content server: it downloads nothing, and the figures that ship with the game do.
class DevBundleManager final : public IRemoteBundleManager {
public:
    Task<bool> UpdateAll(bool) override { co_return true; }
    bool CheckRemoteBundleValidity() const override { return true; }
    Task<std::optional<BundledAsset>> LoadAsset(std::string) override { co_return std::nullopt; }
};

} // namespace warren
