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

// Stores downloaded bundles in a folder. The digest of a bundle is saved after its file, so that the missing bundles
// are known after an interrupted download.
//
// The total size is limited to `mostBytes`. Files are read and written on another thread.
class LocalBundles {
public:
    using Digests = OrderedMap<std::string>; // by name of the bundle

    LocalBundles(std::filesystem::path folder, size_t mostBytes);

    bool Has(std::string_view name) const;
    // Null if the bundle is unknown, or is being downloaded.
    const std::string* DigestOf(std::string_view name) const { return _digests.Find(name); }

    // Marks these bundles as outdated until they are stored again.
    Task<bool> Forget(const std::vector<std::string>& names);

    // Returns false if the disk is full or the size limit is reached. If the digest doesn't fit the data, stores the
    // bundle, but doesn't count it as current.
    Task<bool> Put(std::string name, std::string bytes, std::string digest);

    // Whether a bundle was refused because of the size limit.
    bool IsFull() const { return _isFull; }

    // Deletes all bundles that aren't listed.
    void KeepOnly(const OrderedMap<BundleManifest>& listed);

    // Null if there is no such bundle. A damaged bundle is logged and deleted, so that it is downloaded again.
    Task<std::shared_ptr<const AssetBundle>> Open(std::string name);

private:
    bool ReserveSpace(const std::string& name, size_t size);
    void RemoveFile(std::string_view name) const;
    Task<bool> SaveDigests() const;

    std::filesystem::path _folder;
    size_t _mostBytes;
    std::map<std::string, size_t> _sizes; // of all bundles in the folder, including those that are being written
    bool _isFull = false;
    Digests _digests;
};

} // namespace warren
