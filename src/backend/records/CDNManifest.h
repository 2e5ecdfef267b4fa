#pragma once

#include "engine/OrderedMap.h"
#include "engine/RecordFwd.h"

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

// What lies on the server of the downloads, and where.
namespace warren {

// Also the file "index.json" of each bundle.
struct BundleManifest {
    std::vector<std::string> assetNames; // of files in the bundle
};

struct CDNManifest {
    uint32_t version = 0; // another one whenever any bundle changes
    std::string engineVersion;
    OrderedMap<BundleManifest> bundleManifestByName;
};

namespace RemoteBundles {

// Below the address of the downloads.
inline constexpr std::string_view Folder = "/remote_bundles/v10/";
inline constexpr std::string_view ManifestFile = "manifest.json";
// These lie in a folder for each platform, beside its bundles.
inline constexpr std::string_view DigestsFile = "md5.json";
inline constexpr std::string_view SeedFile = "seed.zip";

// Of the art in the bundles; a program that can't read it leaves them alone.
inline constexpr std::string_view EngineVersion = "1";

inline constexpr size_t MostBundleBytes = 32 << 20; // packed as well as unfolded
inline constexpr size_t MostSeedBytes = 256 << 20;
inline constexpr size_t MostKeptBytes = 512 << 20; // of one server, by a player

// Like "rabbit_captain": letters, digits and underscores, so that it can be the name of a file anywhere.
bool IsBundleName(std::string_view name);

} // namespace RemoteBundles

template<> Record<BundleManifest> Describe();
template<> Record<CDNManifest> Describe();

} // namespace warren
