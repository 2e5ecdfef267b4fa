/*
 * Unpacks a bundle in memory and checks it against its own index, so that an opened bundle has a
 * file for each asset it lists. Problems are returned as a `Failure`, whose text completes a
 * sentence about the bundle.
 */
#include "backend/bundles/AssetBundle.h"

#include "engine/RecordJson.h"

namespace warren {

Result<AssetBundle> AssetBundle::Open(std::string_view bytes) {
    Result<Zip::Files> files = Zip::Unpack(bytes, RemoteBundles::MostBundleBytes);
    if (!files)
        return Failure{files.Error()};
    const auto index = files->find("index.json");
    if (index == files->end())
        return Failure{"it has no index.json"};
    Result<BundleManifest> manifest = FromJson<BundleManifest>(index->second);
    if (!manifest)
        return Failure{"its index.json: " + manifest.Error()};
    for (const std::string& name : manifest->assetNames) {
        if (!files->contains(name))
            return Failure{"it lacks its asset " + name};
    }
    return AssetBundle(std::move(*files), std::move(*manifest));
}

const std::string* AssetBundle::Find(std::string_view file) const {
    // The result points into the bundle, and is valid only as long as the bundle exists.
    const auto found = _files.find(file);
    return found == _files.end() ? nullptr : &found->second;
}

} // namespace warren
