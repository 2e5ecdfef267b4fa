#pragma once

#include "backend/bundles/AssetBundle.h"
#include "backend/records/CDNManifest.h"
#include "engine/OrderedMap.h"
#include "engine/Task.h"

#include <filesystem>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace warren {

// The bundles that have arrived, in a folder of the player's. The digest of each is noted once its file is in place, so
// that whatever interrupts a download, the next one knows what is missing.
//
// However much a server offers, it takes no more than so much of the player's disk.
//
// Files are read and written beside the game.
class LocalBundles {
public:
    using Digests = OrderedMap<std::string>; // by bundle

    LocalBundles(std::filesystem::path folder, size_t mostBytes);

    bool Has(std::string_view name) const;
    // Null when it is unknown, or on its way.
    const std::string* DigestOf(std::string_view name) const { return _digests.Find(name); }

    // Until they are put here again, these count as missing.
    Task<bool> Forget(const std::vector<std::string>& names);

    // False when the disk refuses, or when there is no room. With another digest than its own it stays, and doesn't
    // count as current.
    Task<bool> Put(std::string name, std::string bytes, std::string digest);

    // Some bundle had no room.
    bool IsFull() const { return _isFull; }

    // All others go.
    void KeepOnly(const OrderedMap<BundleManifest>& listed);

    // Null when there is none; a damaged one is reported and goes, to be fetched anew.
    Task<std::shared_ptr<const AssetBundle>> Open(std::string name);

private:
    bool TakeRoom(const std::string& name, size_t size);
    void RemoveFile(std::string_view name) const;
    Task<bool> SaveDigests() const;

    std::filesystem::path _folder;
    size_t _mostBytes;
    std::map<std::string, size_t> _sizes; // of all bundles that are here, or are just being written
    bool _isFull = false;
    Digests _digests;
};

} // namespace warren
