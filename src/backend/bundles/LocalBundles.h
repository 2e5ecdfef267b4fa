#pragma once

#include "backend/bundles/AssetBundle.h"
#include "engine/OrderedMap.h"
#include "engine/Task.h"

#include <filesystem>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace warren {

// The bundles that have arrived, in a folder of the player's. The digest of each is noted once its file is in place, so
// that whatever interrupts a download, the next one knows what is missing.
//
// Files are read and written beside the game.
class LocalBundles {
public:
    using Digests = OrderedMap<std::string>; // by bundle

    explicit LocalBundles(std::filesystem::path folder);

    bool Has(std::string_view name) const;
    // Null when it is unknown, or on its way.
    const std::string* DigestOf(std::string_view name) const { return _digests.Find(name); }

    // Until they are put here again, these count as missing.
    Task<bool> Forget(const std::vector<std::string>& names);

    // False when the disk refuses. With another digest than its own it stays, and doesn't count as current.
    Task<bool> Put(std::string name, std::string bytes, std::string digest);

    void Remove(std::string_view name);

    // Null when there is none; a damaged one is reported and goes, to be fetched anew.
    Task<std::shared_ptr<const AssetBundle>> Open(std::string name);

private:
    Task<bool> SaveDigests() const;

    std::filesystem::path _folder;
    Digests _digests;
};

} // namespace warren
