#pragma once

#include "backend/WebTransport.h"
#include "backend/bundles/IRemoteBundleManager.h"
#include "backend/bundles/LocalBundles.h"
#include "backend/records/CDNManifest.h"
#include "engine/Event.h"
#include "engine/TextMap.h"

#include <memory>
#include <optional>
#include <set>
#include <string>
#include <vector>

namespace warren {

// The art that doesn't come with the program: fetches what has changed, and hands it out by the names of its files.
// Whoever waits for it keeps it alive.
class RemoteBundleManager : public IRemoteBundleManager, public std::enable_shared_from_this<RemoteBundleManager> {
public:
    // Those with what all things of a group share, like "rabbit_base", are there after each update.
    static constexpr std::string_view BundleGroupNames[] = {"rabbit", "ring"};

    explicit RemoteBundleManager(std::filesystem::path folder, size_t mostBytes = RemoteBundles::MostKeptBytes)
        : _local(std::move(folder), mostBytes) {}

    // A call during an update waits for that update.
    Task<bool> UpdateAll(bool useCache) override;
    bool CheckRemoteBundleValidity() const override;
    // Asks the server once about an unknown name.
    Task<std::optional<BundledAsset>> LoadAsset(std::string assetName) override;

    // All that is in the bundles named after a group.
    std::vector<BundledAsset> BaseAssets() const;

private:
    using Names = std::vector<std::string>;

    Task<bool> UpdateOrWaitForCompletion(bool useCache);
    Task<bool> RunUpdate(bool useCache);
    Task<int> DownloadCDNManifest(bool useCache);
    Task<bool> FetchDigests();
    Task<Names> UpdateAssetBundlesAsync(Names names);
    Task<Names> FetchEach(Names names);
    Task<Names> FetchSeed(Names names);
    Task<bool> FetchBundle(std::string name);
    Task<WebResponse> Fetch(std::string name, size_t mostBytes, WebTransport::Progress onProgress = {});
    Task<WebResponse> FetchFrom(std::string base, std::string file, WebTransport::Progress onProgress, bool useCache);

    std::string WantedDigest(std::string_view name) const;
    Names NamesToFetch() const;
    void TellProgress(float share) const;
    Task<std::shared_ptr<const AssetBundle>> BundleWith(std::string assetName);

    LocalBundles _local;
    std::optional<CDNManifest> _cdnManifest;
    LocalBundles::Digests _wantedDigests; // as the server has them
    TextMap<std::string> _bundleNameByAssetName;
    TextMap<std::shared_ptr<const AssetBundle>> _bundleByName;
    std::vector<TaskSource<bool>> _waiting; // for the update that runs
    std::set<std::string> _soughtNames;     // of assets
    std::set<std::string> _silentPlaces;    // that this update asks no more, or the player would wait for each file
};

} // namespace warren
