#include "backend/records/CDNManifest.h"

#include "engine/Record.h"

#include <algorithm>

namespace warren {

bool RemoteBundles::IsBundleName(std::string_view name) {
    constexpr size_t MostLetters = 100;
    return !name.empty() && name.size() <= MostLetters && std::ranges::all_of(name, [](char letter) {
        return (letter >= 'a' && letter <= 'z') || (letter >= 'A' && letter <= 'Z') ||
               (letter >= '0' && letter <= '9') || letter == '_';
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
