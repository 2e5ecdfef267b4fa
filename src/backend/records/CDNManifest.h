#pragma once

#include "engine/OrderedMap.h"
#include "engine/RecordFwd.h"

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

// The list of files on the download server, and its layout.
namespace warren {

// The assets of one bundle. "index.json" in each bundle has the same format.
struct BundleManifest {
    std::vector<std::string> assetNames; // file names within the bundle
};

struct CDNManifest {
    uint32_t version = 0; // changes whenever any bundle changes
    std::string engineVersion;
    OrderedMap<BundleManifest> bundleManifestByName;
};

namespace RemoteBundles {

// The folder of the bundles, relative to the download address.
inline constexpr std::string_view Folder = "/remote_bundles/v10/";
inline constexpr std::string_view ManifestFile = "manifest.json";
// Each platform has its own folder, which contains its bundles and the following two files.
inline constexpr std::string_view DigestsFile = "md5.json";
inline constexpr std::string_view SeedFile = "seed.zip";

// The format version of the bundles' assets. The game ignores bundles with another version.
inline constexpr std::string_view EngineVersion = "1";

inline constexpr size_t MostBundleBytes = 32 << 20; // compressed as well as uncompressed
inline constexpr size_t MostSeedBytes = 256 << 20;
inline constexpr size_t MostKeptBytes = 512 << 20; // all bundles of one server on the player's disk

// A name like "rabbit_captain": only letters, digits and underscores, so that it is a valid file name on all systems.
bool IsBundleName(std::string_view name);

} // namespace RemoteBundles

template<> Record<BundleManifest> Describe();
template<> Record<CDNManifest> Describe();

} // namespace warren
