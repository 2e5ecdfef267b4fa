#pragma once

#include "backend/records/CDNManifest.h"
#include "engine/Event.h"
#include "engine/Task.h"

#include <memory>
#include <optional>
#include <string>

namespace warren {

class AssetBundle;

// An asset, and the bundle that contains it together with the files that it needs.
struct BundledAsset {
    std::shared_ptr<const AssetBundle> bundle;
    std::string name;

    const std::string& Text() const;
};

// Provides graphics that don't ship with the program.
class IRemoteBundleManager {
public:
    // The addresses of the download server. Without them nothing is downloaded. The second is used if the first fails.
    std::string cdnURL;
    std::string cdnBackupURL;

    Event<int> onBundleUpdateProgress; // in percent

    virtual ~IRemoteBundleManager() = default;

    // Returns true if all bundles are there. `useCache` makes the request conditional, so that an unchanged server
    // needs only one request.
    virtual Task<bool> UpdateAll(bool useCache) = 0;

    // Whether all bundles of the server are on this device, even in an older version.
    virtual bool CheckRemoteBundleValidity() const = 0;

    // Finds an asset by its file name. Empty if no bundle contains it.
    virtual Task<std::optional<BundledAsset>> LoadAsset(std::string assetName) = 0;
};

// Used for development without a download server: downloads nothing, so that the game uses the graphics that ship with
// it.
class DevBundleManager final : public IRemoteBundleManager {
public:
    Task<bool> UpdateAll(bool) override { co_return true; }
    bool CheckRemoteBundleValidity() const override { return true; }
    Task<std::optional<BundledAsset>> LoadAsset(std::string) override { co_return std::nullopt; }
};

} // namespace warren
