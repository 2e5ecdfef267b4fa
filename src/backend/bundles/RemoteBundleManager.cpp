/*
 * Keeps the bundles on this device in step with the download server. An update reads the manifest,
 * deletes bundles that are no longer listed, fetches the server's digests, and downloads what is
 * missing or outdated, either from one archive or in small groups. `LocalBundles` stores the
 * files, while this class keeps the manifest, the wanted digests and the opened bundles.
 * Concurrent updates are merged into one run. Assets are found through the manifest's asset names,
 * and a miss can start an update. Coroutines hold a shared pointer to the manager where it must
 * outlive a wait.
 */
#include "backend/bundles/RemoteBundleManager.h"

#include "backend/Http.h"
#include "backend/Worker.h"
#include "core/Benchmark.h"
#include "core/FloatExtensions.h"
#include "engine/RecordJson.h"

#include <algorithm>
#include <utility>

namespace warren {

namespace {

// If at least this many bundles are missing, downloads a single archive of all bundles, which is faster.
constexpr size_t DownloadSeedThreshold = 15;
// The number of bundles that are requested at the same time.
constexpr size_t ChunkSize = 5;

// Limits the list of digests to 4 MiB.
constexpr size_t MostListBytes = 4 << 20;

// Bundles, digests and the seed are in a folder for each platform. The manifest is outside these
// folders, so all platforms share it.
std::string FolderNameForPlatform() {
#if defined(__APPLE__)
    return "OSX/";
#elif defined(_WIN32)
    return "Windows/";
#elif defined(__ANDROID__)
    return "Android/";
#else
    return "Linux/";
#endif
}

std::string ManifestUrl(const std::string& base) {
    // Must give the same address as `FetchFrom` does for the manifest, because cache entries are
    // removed by it. No separator is added between the parts.
    return base + std::string(RemoteBundles::Folder) + std::string(RemoteBundles::ManifestFile);
}

std::string BaseBundleOf(std::string_view group) {
    return std::string(group) + "_base";
}

// Removes bundles with invalid names, because the names become file names.
void RemoveInvalidNames(CDNManifest& manifest) {
    OrderedMap<BundleManifest> bundles;
    for (auto& [name, bundle] : manifest.bundleManifestByName) {
        if (RemoteBundles::IsBundleName(name))
            bundles[name] = std::move(bundle);
        else
            Logger::Warn("RemoteBundleManager", "A bundle with a strange name is left out");
    }
    manifest.bundleManifestByName = std::move(bundles);
}

} // namespace

const std::string& BundledAsset::Text() const {
    // Relies on the asset being in the bundle: `LoadAsset` checks this, and `BaseAssets` takes its
    // names from an index that was checked when the bundle was opened. The text lives as long as
    // the bundle.
    return *bundle->Find(name);
}

Task<bool> RemoteBundleManager::UpdateAll(bool useCache) {
    const auto self = shared_from_this();
    const Benchmark update;
    // The result says only that the run has ended. Whether all bundles are there is checked at the
    // end, on the disk.
    co_await UpdateOrWaitForCompletion(useCache);
    update.Stop("UpdateAll", 1);
    const Benchmark load;
    for (const std::string_view group : BundleGroupNames) {
        const std::string name = BaseBundleOf(group);
        // Replaces a base bundle that is already open, because the update may have stored a newer
        // version. If it can't be opened, the earlier one stays in use.
        if (auto bundle = co_await _local.Open(name))
            _bundleByName[name] = std::move(bundle);
    }
    load.Stop("Load base asset bundles", 1);
    co_return CheckRemoteBundleValidity();
}

bool RemoteBundleManager::CheckRemoteBundleValidity() const {
    const Benchmark benchmark;
    if (!_cdnManifest) {
        LogError(*this, "CDN manifest has not been loaded");
        return false;
    }
    bool isValid = true;
    // Goes on after the first missing bundle, so that the log names all of them.
    for (const auto& [name, bundle] : _cdnManifest->bundleManifestByName) {
        if (_local.Has(name))
            continue;
        LogError(*this, "Asset bundle is missing: " + name);
        isValid = false;
    }
    if (isValid)
        benchmark.Stop("CheckRemoteBundleValidity", 1);
    return isValid;
}

Task<bool> RemoteBundleManager::UpdateOrWaitForCompletion(bool useCache) {
    // Only the first caller starts a run. Others wait for the same run, and their `useCache` has
    // no effect.
    const bool isFirst = _waiting.empty();
    // Registered before the run starts, because the run completes all entries of `_waiting` and
    // would miss one that is added after it ended.
    Task<bool> end = _waiting.emplace_back().GetTask();
    if (isFirst)
        (void)RunUpdate(useCache);
    return end;
}

Task<bool> RemoteBundleManager::RunUpdate(bool useCache) {
    const auto self = shared_from_this();
    LogInfo(*this, "Begin UpdateOrWaitForCompletion: all");
    // Gives servers that were silent in an earlier run another chance.
    _stalledServers.clear();
    const Benchmark download;
    const int status = co_await DownloadCDNManifest(useCache);
    download.Stop("DownloadCDNManifest", 2);
    // 304 means that the manifest hasn't changed, but an earlier download may have been
    // interrupted, so the local bundles are checked too. The status is compared first, because
    // without a manifest `NamesToFetch` must not be called.
    const bool isUnchanged = status == 304 && NamesToFetch().empty();
    const bool isReadable = status != 0 && _cdnManifest->engineVersion == RemoteBundles::EngineVersion;
    // Ignores an empty list, because the server has probably lost its bundles.
    const bool hasBundles = isReadable && !_cdnManifest->bundleManifestByName.IsEmpty();
    // Done before the downloads, so that the deleted bundles no longer count towards the size
    // limit.
    if (hasBundles)
        _local.KeepOnly(_cdnManifest->bundleManifestByName);
    if (hasBundles && !isUnchanged) {
        const Benchmark update;
        co_await FetchDigests();
        // Asks for the names only now, because outdated bundles can't be recognized before the
        // digests are known.
        Names failed = co_await UpdateAssetBundlesAsync(NamesToFetch());
        if (!failed.empty()) {
            LogInfo(*this, "Retrying " + std::to_string(failed.size()) + " failed bundles...");
            // There is one retry. Bundles that fail again are left to a later run.
            co_await UpdateAssetBundlesAsync(std::move(failed));
        }
        update.Stop("UpdateAssetBundles", 2);
    }
    LogInfo(*this, "Completed UpdateOrWaitForCompletion: all");
    // Empties the list before anyone is resumed. A resumed caller may ask for another update,
    // which must find the list empty to start a new run.
    for (TaskSource<bool>& waiting : std::exchange(_waiting, {}))
        waiting.Complete(true);
    co_return true;
}

// Returns the HTTP status, or 0 if no valid manifest was received.
Task<int> RemoteBundleManager::DownloadCDNManifest(bool useCache) {
    for (const std::string& base : {cdnURL, cdnBackupURL}) {
        const std::string url = ManifestUrl(base);
        LogInfo(*this, "Downloading CDN Manifest: " + url);
        const WebResponse response = co_await FetchFrom(base, std::string(RemoteBundles::ManifestFile), {}, useCache);
        if (!response.errorText.empty()) {
            LogError(*this, "Failed to download CDN manifest: " + response.errorText);
            continue;
        }
        Result<CDNManifest> manifest = Http::ToObject<CDNManifest>(url, response);
        if (!manifest) {
            LogError(*this, "Failed to read CDN manifest: " + manifest.Error());
            // Otherwise a later conditional request could be answered with the same unreadable
            // manifest.
            HttpCache::Instance().RemoveEntry(Url::PathAndQuery(url));
            continue;
        }
        _cdnManifest = std::move(*manifest);
        RemoveInvalidNames(*_cdnManifest);
        LogInfo(*this, "Loaded CDN manifest version " + std::to_string(_cdnManifest->version));
        if (_cdnManifest->engineVersion != RemoteBundles::EngineVersion) {
            LogError(*this, "Engine version mismatch. Manifest: " + _cdnManifest->engineVersion +
                                ", Client: " + std::string(RemoteBundles::EngineVersion));
            // The backup server isn't tried in this case. The status isn't 0 because a manifest
            // was read, so `RunUpdate` compares the engine version itself.
            co_return response.statusCode;
        }
        // Built anew, so that assets of removed bundles are forgotten. If two bundles list the
        // same asset, the later one is used.
        _bundleNameByAssetName.clear();
        for (const auto& [name, bundle] : _cdnManifest->bundleManifestByName) {
            for (const std::string& asset : bundle.assetNames)
                _bundleNameByAssetName[asset] = name;
        }
        co_return response.statusCode;
    }
    co_return 0;
}

Task<bool> RemoteBundleManager::FetchDigests() {
    // An empty list means that the digests are unknown. Old digests must not remain if the request
    // fails.
    _wantedDigests.Clear();
    const WebResponse response = co_await Fetch(std::string(RemoteBundles::DigestsFile), MostListBytes);
    if (response.errorText.empty()) {
        if (Result<LocalBundles::Digests> digests = FromJson<LocalBundles::Digests>(response.text)) {
            _wantedDigests = std::move(*digests);
            co_return true;
        }
    }
    LogError(*this, "Failed to download md5.json");
    // Removes the cached manifest. Otherwise the next start would conclude from it that the bundles are up to date.
    for (const std::string& base : {cdnURL, cdnBackupURL})
        HttpCache::Instance().RemoveEntry(Url::PathAndQuery(ManifestUrl(base)));
    co_return false;
}

std::string RemoteBundleManager::WantedDigest(std::string_view name) const {
    const std::string* digest = _wantedDigests.Find(name);
    // A bundle that the server's list lacks gets an empty digest. `Put` stores it as such, so the
    // comparison in `NamesToFetch` finds both equal and doesn't download the bundle each time.
    return digest ? *digest : std::string();
}

// Returns the missing and outdated bundles. Until the server's digests are known, every completely downloaded bundle
// counts as current.
RemoteBundleManager::Names RemoteBundleManager::NamesToFetch() const {
    Names names;
    for (const auto& [name, bundle] : _cdnManifest->bundleManifestByName) {
        // A digest counts only while its file exists, so a deleted file is downloaded again.
        const std::string* digest = _local.Has(name) ? _local.DigestOf(name) : nullptr;
        if (!digest || (!_wantedDigests.IsEmpty() && *digest != WantedDigest(name)))
            names.push_back(name);
    }
    return names;
}

// Returns the names of the bundles that couldn't be downloaded.
Task<RemoteBundleManager::Names> RemoteBundleManager::UpdateAssetBundlesAsync(Names names) {
    if (names.empty())
        co_return names;
    TellProgress(0);
    // Must precede the downloads: if the program ends in between, the next run finds no digests
    // for these bundles and fetches them again.
    co_await _local.Forget(names);
    if (names.size() > DownloadSeedThreshold)
        names = co_await FetchSeed(std::move(names));
    // After the seed, only the names that it couldn't supply are left here.
    co_return co_await FetchEach(std::move(names));
}

Task<RemoteBundleManager::Names> RemoteBundleManager::FetchEach(Names names) {
    Names failed;
    // With 12 names, the groups are 0 to 4, 5 to 9, and 10 to 11, and the progress is 42, 83 and
    // 100 percent. The next group starts when the slowest download of the current one has ended.
    for (size_t first = 0; first < names.size(); first += ChunkSize) {
        const size_t end = std::min(first + ChunkSize, names.size());
        std::vector<Task<bool>> chunk;
        for (size_t i = first; i < end; ++i)
            chunk.push_back(FetchBundle(names[i]));
        for (size_t i = first; i < end; ++i) {
            if (!co_await chunk[i - first])
                failed.push_back(names[i]);
        }
        TellProgress(static_cast<float>(end) / static_cast<float>(names.size()));
    }
    co_return failed;
}

Task<bool> RemoteBundleManager::FetchBundle(std::string name) {
    // Once a bundle was refused for lack of space, further ones aren't downloaded just to be
    // refused.
    if (_local.IsFull())
        co_return false;
    WebResponse response = co_await Fetch(name, RemoteBundles::MostBundleBytes);
    co_return response.errorText.empty() && co_await _local.Put(name, std::move(response.text), WantedDigest(name));
}

// Downloads the archive of all bundles, but stores only the requested ones. Returns the names of the bundles that
// couldn't be downloaded.
Task<RemoteBundleManager::Names> RemoteBundleManager::FetchSeed(Names names) {
    // The transport may call this while the manager is being given up, so it holds only a weak
    // pointer.
    const auto tell = [weak = weak_from_this()](float share) {
        if (const auto self = weak.lock())
            self->TellProgress(share);
    };
    const WebResponse response =
        co_await Fetch(std::string(RemoteBundles::SeedFile), RemoteBundles::MostSeedBytes, tell);
    if (!response.errorText.empty()) {
        LogError(*this, "Failed to download asset bundle seed");
        co_return names;
    }
    using Unpacked = Result<Zip::Files>;
    // Unpacks on another thread. The reference to `response` stays valid, because this coroutine
    // waits for the result.
    Unpacked files = co_await Worker::Instance().Run<Unpacked>(
        [&response] { return Zip::Unpack(response.text, RemoteBundles::MostSeedBytes); });
    if (!files) {
        LogError(*this, "Failed to unzip seed.zip: " + files.Error());
        // All names count as failed, so the caller downloads the bundles singly.
        co_return names;
    }
    Names failed;
    for (const std::string& name : names) {
        const auto file = files->find(name);
        if (file == files->end() || !co_await _local.Put(name, std::move(file->second), WantedDigest(name)))
            failed.push_back(name);
    }
    co_return failed;
}

Task<WebResponse> RemoteBundleManager::Fetch(std::string name, size_t mostBytes, WebTransport::Progress onProgress) {
    const std::string file = FolderNameForPlatform() + name;
    WebResponse response;
    // The backup is used only after an error of the first server. If both fail, the caller gets
    // the second error.
    for (const std::string& base : {cdnURL, cdnBackupURL}) {
        if (!response.errorText.empty())
            LogInfo(*this, "Attempting download from backup url: " + base + std::string(RemoteBundles::Folder) + file);
        response = co_await FetchFrom(base, file, onProgress, false);
        // A file that is too large counts as an error, so the backup server is tried as well.
        if (response.text.size() > mostBytes)
            response = {.errorText = "the file is too large"};
        const std::string status = "[" + std::to_string(response.statusCode) + "] ";
        if (response.errorText.empty()) {
            // Affects only the wording of the log: the names of bundles have no dot, unlike those
            // of the lists and the seed.
            const bool isBundle = name.find('.') == name.npos;
            LogInfo(*this, status + (isBundle ? "Downloaded asset bundle: " : "Downloaded platform asset: ") + name);
            break;
        }
        LogError(*this, status + "Failed to download platform asset: " + name + ": " + response.errorText);
    }
    co_return response;
}

Task<WebResponse> RemoteBundleManager::FetchFrom(std::string base, std::string file, WebTransport::Progress onProgress,
                                                 bool useCache) {
    if (base.empty())
        co_return WebResponse{.errorText = "there is no address for downloads"};
    // Without this, each further file of the run would wait again for a server that doesn't
    // answer.
    if (_stalledServers.contains(base))
        co_return WebResponse{.errorText = "it has been silent for too long"};
    const auto self = shared_from_this();
    WebRequest request{.url = base + std::string(RemoteBundles::Folder) + file, .followsRedirects = true};
    if (useCache)
        HttpCache::Instance().SetCacheHeaders(request);
    // Copied here because the request is moved away before the time is logged.
    const std::string line = "Request to " + request.url;
    const Benchmark benchmark;
    WebResponse response = co_await WebTransport::Instance().Send(std::move(request), std::move(onProgress));
    benchmark.Stop(line, 3);
    if (response.wasSilent)
        _stalledServers.insert(base);
    co_return response;
}

void RemoteBundleManager::TellProgress(float share) const {
    // Expects a share from 0 to 1.
    onBundleUpdateProgress.Raise(FloatExtensions::RoundToInt(share * 100));
}

Task<std::optional<BundledAsset>> RemoteBundleManager::LoadAsset(std::string assetName) {
    const auto self = shared_from_this();
    auto bundle = co_await BundleWith(assetName);
    // Each asset name can start an update only once, so an asset that the server lacks doesn't
    // cause a download at each call.
    if (!bundle && _requestedAssets.insert(assetName).second) {
        LogInfo(*this, "Cached asset bundle is missing for " + assetName + ", updating asset bundles...");
        co_await UpdateOrWaitForCompletion(false);
        bundle = co_await BundleWith(assetName);
    }
    // The manifest may name an asset that the stored bundle lacks, for example if that is an older
    // version.
    if (bundle && bundle->Find(assetName))
        co_return BundledAsset{std::move(bundle), std::move(assetName)};
    LogWarning(*this, (bundle ? "Missing asset in asset bundle: " : "Missing asset bundle for asset: ") + assetName);
    co_return std::nullopt;
}

Task<std::shared_ptr<const AssetBundle>> RemoteBundleManager::BundleWith(std::string assetName) {
    const auto known = _bundleNameByAssetName.find(assetName);
    if (known == _bundleNameByAssetName.end())
        co_return nullptr;
    // Copied, because an update may rebuild the map while the bundle is being opened.
    const std::string name = known->second;
    if (const auto open = _bundleByName.find(name); open != _bundleByName.end())
        co_return open->second;
    auto bundle = co_await _local.Open(name);
    // A failure isn't remembered, so the next call tries the disk again.
    if (bundle)
        _bundleByName[name] = bundle;
    co_return bundle;
}

std::vector<BundledAsset> RemoteBundleManager::BaseAssets() const {
    std::vector<BundledAsset> assets;
    for (const std::string_view group : BundleGroupNames) {
        const auto base = _bundleByName.find(BaseBundleOf(group));
        // Reads nothing from the disk: a group whose base bundle hasn't been opened yet
        // contributes no assets.
        if (base == _bundleByName.end())
            continue;
        for (const std::string& asset : base->second->Index().assetNames)
            assets.push_back({base->second, asset});
    }
    return assets;
}

} // namespace warren
