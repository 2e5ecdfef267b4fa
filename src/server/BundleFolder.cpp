#include "server/BundleFolder.h"

#include "backend/bundles/AssetBundle.h"
#include "core/StringExtensions.h"
#include "engine/Files.h"
#include "engine/RecordJson.h"
#include "server/Refusal.h"
#include "server/Secrets.h"

#include <charconv>
#include <fstream>
#include <stdexcept>
#include <utility>

namespace warren {

namespace {

// Computes a version number that changes when any bundle changes.
uint32_t VersionOf(const std::string& digests) {
    constexpr int Digits = 8;
    const std::string hash = Secrets::Hash(digests);
    uint32_t version = 0;
    std::from_chars(hash.data(), hash.data() + Digits, version, 16);
    return version;
}

} // namespace

OutgoingResponse BundleFolder::Answer(const IncomingRequest& request) {
    const std::string_view path = std::string_view(request.path).substr(Path.size());
    const std::string name(path.substr(path.find('/') + 1)); // without the platform's folder
    const bool isManifest = path == RemoteBundles::ManifestFile;
    const Bundles bundles = FindBundles();
    OutgoingResponse response;
    if (request.verb != "GET")
        throw Refusal{404, "Errors/BAD_REQUEST"};
    if (isManifest)
        response.json = Manifest(bundles);
    else if (name == RemoteBundles::DigestsFile)
        response.json = Digests(bundles);
    else if (name == RemoteBundles::SeedFile)
        response.file = Seed(bundles);
    else if (bundles.contains(name))
        response.file = Open(name);
    else
        throw Refusal{404, "Errors/BAD_REQUEST"};

    if (isManifest) {
        response.eTag = '"' + Secrets::Hash(response.json) + '"';
        if (response.eTag == request.knownETag) {
            response.status = 304;
            response.json.clear();
        }
    }
    return response;
}

BundleFolder::Bundles BundleFolder::FindBundles() {
    const std::lock_guard lock(_mutex);
    Bundles found;
    std::error_code ignored; // a missing folder counts as empty
    for (const auto& file : std::filesystem::directory_iterator(_folder, ignored)) {
        const std::string name = file.path().filename().string();
        if (!RemoteBundles::IsBundleName(name) || !file.is_regular_file())
            continue;
        const auto known = _bundles.find(name);
        const bool isKnown = known != _bundles.end() && known->second.time == file.last_write_time() &&
                             known->second.size == file.file_size();
        found[name] = isKnown ? known->second : ReadBundle(file);
    }
    _bundles = found;
    std::erase_if(found, [](const auto& bundle) { return bundle.second.digest.empty(); });
    return found;
}

BundleFolder::Bundle BundleFolder::ReadBundle(const std::filesystem::directory_entry& file) const {
    Bundle bundle;
    bundle.time = file.last_write_time();
    bundle.size = file.file_size();
    const std::string name = file.path().filename().string();
    if (bundle.size > RemoteBundles::MostBundleBytes) {
        _report("backend: the bundle " + name + " is too large");
        return bundle;
    }
    const std::string bytes = Read(name);
    const Result<AssetBundle> opened = AssetBundle::Open(bytes);
    if (opened) {
        bundle.index = opened->Index();
        bundle.digest = StringExtensions::ToMD5(bytes);
    } else {
        _report("backend: the bundle " + name + " can't be used: " + opened.Error());
    }
    return bundle;
}

std::string BundleFolder::Manifest(const Bundles& bundles) {
    CDNManifest manifest;
    manifest.version = VersionOf(Digests(bundles));
    manifest.engineVersion = RemoteBundles::EngineVersion;
    for (const auto& [name, bundle] : bundles)
        manifest.bundleManifestByName.Append(name) = bundle.index;
    return ToJson(manifest);
}

std::string BundleFolder::Digests(const Bundles& bundles) {
    OrderedMap<std::string> digests;
    for (const auto& [name, bundle] : bundles)
        digests.Append(name) = bundle.digest;
    return ToJson(digests);
}

// A zip file of all bundles, built once and then shared by all requests. Refused if the bundles have more than 48 MB:
// clients then download them one by one.
OutgoingFile BundleFolder::Seed(const Bundles& bundles) {
    constexpr std::uintmax_t MaxSeedSize = 48 << 20;
    std::uintmax_t size = 0;
    for (const auto& [name, bundle] : bundles)
        size += bundle.size;
    if (size > MaxSeedSize)
        throw Refusal{404, "Errors/BAD_REQUEST"};
    const std::lock_guard lock(_packing);
    std::string digests = Digests(bundles);
    if (!_seed || digests != _seedDigests) {
        Zip::Files files;
        for (const auto& [name, bundle] : bundles)
            files[name] = Read(name);
        Result<std::string> archive = Zip::Pack(files);
        if (!archive)
            throw std::runtime_error(archive.Error());
        _seed = std::make_shared<const std::string>(std::move(*archive));
        _seedDigests = std::move(digests);
    }
    return {_seed->size(), [seed = _seed](size_t from, size_t count) { return seed->substr(from, count); }};
}

// Opens the file before the download, so that the client gets a complete file even if an administrator replaces it
// meanwhile.
OutgoingFile BundleFolder::Open(const std::string& name) const {
    const std::filesystem::path path = _folder / name;
    const auto file = std::make_shared<std::ifstream>(path, std::ios::binary);
    const auto read = [file](size_t from, size_t count) {
        std::string piece(count, '\0');
        file->seekg(static_cast<std::streamoff>(from));
        file->read(piece.data(), static_cast<std::streamsize>(count));
        piece.resize(static_cast<size_t>(file->gcount()));
        return piece;
    };
    return {std::filesystem::file_size(path), read};
}

std::string BundleFolder::Read(const std::string& name) const {
    std::string bytes;
    if (const std::error_code error = Files::Read(_folder / name, bytes))
        throw std::runtime_error(name + ": " + error.message());
    return bytes;
}

} // namespace warren
