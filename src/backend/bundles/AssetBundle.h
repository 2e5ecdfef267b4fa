#pragma once

#include "backend/Zip.h"
#include "backend/records/CDNManifest.h"

#include <string>
#include <string_view>

namespace warren {

// The art of one thing to wear, in one file: a zip archive whose "index.json" says which of its files are assets. The
// others belong to these.
class AssetBundle {
public:
    static Result<AssetBundle> Open(std::string_view bytes);

    const BundleManifest& Index() const { return _index; }

    // Null when it has no such file.
    const std::string* Find(std::string_view file) const;

private:
    AssetBundle(Zip::Files files, BundleManifest index) : _files(std::move(files)), _index(std::move(index)) {}

    Zip::Files _files;
    BundleManifest _index;
};

} // namespace warren
