/*
 * Checks the names of bundles and maps the download server's manifests to their field names.
 */
#include "backend/records/CDNManifest.h"

#include "engine/Record.h"

#include <algorithm>

namespace warren {

// A name of 100 characters passes, but an empty one or one of 101 doesn't. Dots and slashes fail
// too, so "../a" can't lead out of a folder.
bool RemoteBundles::IsBundleName(std::string_view name) {
    constexpr size_t MostLetters = 100;
    return !name.empty() && name.size() <= MostLetters && std::ranges::all_of(name, [](char c) {
        return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9') || c == '_';
    });
}

template<> Record<BundleManifest> Describe() {
    return {{"assetNames", &BundleManifest::assetNames, Field::Required}};
}

template<> Record<CDNManifest> Describe() {
    return {
        {"version", &CDNManifest::version},
        {"engineVersion", &CDNManifest::engineVersion, Field::Required},
        {"bundleManifestByName", &CDNManifest::bundleManifestByName, Field::Required},
    };
}

} // namespace warren
