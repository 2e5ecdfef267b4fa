#pragma once

#include "backend/Zip.h"
#include "backend/records/CDNManifest.h"

#include <string>
#include <string_view>

namespace warren {

// The graphics of one wearable item: a zip archive whose "index.json" lists the assets. Its other files are parts of
// these assets.
class AssetBundle {
public:
    static Result<AssetBundle> Open(std::string_view bytes);

    const BundleManifest& Index() const { return _index; }

    // Null if there is no such file.
    const std::string* Find(std::string_view file) const;

private:
    AssetBundle(Zip::Files files, BundleManifest index) : _files(std::move(files)), _index(std::move(index)) {}

    Zip::Files _files;
    BundleManifest _index;
};

} // namespace warren
