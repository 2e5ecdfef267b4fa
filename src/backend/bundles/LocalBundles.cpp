#include "backend/bundles/LocalBundles.h"

#include "backend/FileManager.h"
#include "backend/Worker.h"
#include "core/Logger.h"
#include "core/StringExtensions.h"
#include "engine/Files.h"
#include "engine/RecordFile.h"

#include <utility>

namespace warren {

namespace {

// A bundle, or the error if it can't be opened.
using Opened = Result<std::shared_ptr<const AssetBundle>>;

Opened OpenFile(const std::filesystem::path& file) {
    std::string bytes;
    if (const std::error_code error = Files::Read(file, bytes))
        return Failure{error.message()};
    Result<AssetBundle> bundle = AssetBundle::Open(bytes);
    if (!bundle)
        return Failure{bundle.Error()};
    return std::make_shared<const AssetBundle>(std::move(*bundle));
}

Task<bool> Save(std::filesystem::path file, std::string bytes) {
    const size_t length = bytes.size();
    const std::error_code error = co_await Worker::Instance().Run<std::error_code>(
        [file, bytes = std::move(bytes)] { return Files::Write(file, bytes); });
    co_return FileManager::ReportSave(error, length, file);
}

} // namespace

LocalBundles::LocalBundles(std::filesystem::path folder, size_t mostBytes)
    : _folder(std::move(folder)), _mostBytes(mostBytes) {
    std::error_code ignored; // the folder doesn't exist before the first download
    for (const auto& entry : std::filesystem::directory_iterator(_folder, ignored)) {
        if (const std::string name = entry.path().filename().string(); Has(name))
            _sizes[name] = entry.file_size(ignored);
    }
    // If this file is missing or damaged, all bundles are downloaded again.
    if (Result<Digests> digests = ReadRecord<Digests>(_folder / RemoteBundles::DigestsFile))
        _digests = std::move(*digests);
}

bool LocalBundles::Has(std::string_view name) const {
    std::error_code error;
    return RemoteBundles::IsBundleName(name) && std::filesystem::is_regular_file(_folder / name, error);
}

Task<bool> LocalBundles::Forget(const std::vector<std::string>& names) {
    for (const std::string& name : names)
        _digests.Remove(name);
    return SaveDigests();
}

Task<bool> LocalBundles::Put(std::string name, std::string bytes, std::string digest) {
    // A proxy may have delivered an older version of the bundle, whose digest differs. The older version is used for
    // now, and replaced after the next start. Digests other than MD5 can't be checked.
    const std::string own = StringExtensions::ToLower(StringExtensions::ToMD5(bytes));
    const bool isCurrent = digest.size() != own.size() || StringExtensions::ToLower(digest) == own;
    if (!RemoteBundles::IsBundleName(name) || !ReserveSpace(name, bytes.size()) ||
        !co_await Save(_folder / name, std::move(bytes)))
        co_return false;
    if (isCurrent)
        _digests[name] = std::move(digest);
    co_return co_await SaveDigests();
}

void LocalBundles::KeepOnly(const OrderedMap<BundleManifest>& listed) {
    std::erase_if(_sizes, [&](const auto& bundle) {
        const bool isGone = !listed.Find(bundle.first);
        if (isGone)
            RemoveFile(bundle.first);
        return isGone;
    });
}

Task<std::shared_ptr<const AssetBundle>> LocalBundles::Open(std::string name) {
    if (!Has(name))
        co_return nullptr;
    const std::filesystem::path file = _folder / name;
    const Opened opened = co_await Worker::Instance().Run<Opened>([file] { return OpenFile(file); });
    if (opened)
        co_return *opened;
    LogError(*this, "The bundle " + name + " can't be opened: " + opened.Error());
    _sizes.erase(name);
    RemoveFile(name);
    co_return nullptr;
}

// Reserves disk space for a bundle, which may replace an earlier version. Returns false if the limit is reached.
bool LocalBundles::ReserveSpace(const std::string& name, size_t size) {
    size_t others = 0;
    for (const auto& [other, otherSize] : _sizes)
        others += other == name ? 0 : otherSize;
    if (others + size > _mostBytes) {
        if (!std::exchange(_isFull, true))
            LogWarning(*this, "The server offers more bundles than are kept");
        return false;
    }
    _sizes[name] = size;
    return true;
}

void LocalBundles::RemoveFile(std::string_view name) const {
    std::error_code ignored; // the file may be missing
    std::filesystem::remove(_folder / name, ignored);
}

Task<bool> LocalBundles::SaveDigests() const {
    return Save(_folder / RemoteBundles::DigestsFile, ToJson(_digests));
}

} // namespace warren
