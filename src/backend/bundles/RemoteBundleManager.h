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

// Downloads bundles that have changed, and finds assets in them by file name. A running update keeps this object alive.
class RemoteBundleManager : public IRemoteBundleManager, public std::enable_shared_from_this<RemoteBundleManager> {
public:
    // Each group has a bundle with the assets that all its items share, such as "rabbit_base". It is opened after each
    // update.
    static constexpr std::string_view BundleGroupNames[] = {"rabbit", "ring"};

    explicit RemoteBundleManager(std::filesystem::path folder, size_t mostBytes = RemoteBundles::MostKeptBytes)
        : _local(std::move(folder), mostBytes) {}

    // If an update is running already, waits for that one.
    Task<bool> UpdateAll(bool useCache) override;
    bool CheckRemoteBundleValidity() const override;
    // If the name is unknown, asks the server, but only once for each name.
    Task<std::optional<BundledAsset>> LoadAsset(std::string assetName) override;

    // The assets of all shared bundles, such as "rabbit_base".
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
    LocalBundles::Digests _wantedDigests; // the digests of the bundles on the server
    TextMap<std::string> _bundleNameByAssetName;
    TextMap<std::shared_ptr<const AssetBundle>> _bundleByName;
    std::vector<TaskSource<bool>> _waiting; // calls that wait for the running update
    std::set<std::string> _requestedAssets; // names of assets that the server was already asked for
    // Download servers that timed out in this update, and are skipped until the next one.
    std::set<std::string> _stalledServers;
};

} // namespace warren
