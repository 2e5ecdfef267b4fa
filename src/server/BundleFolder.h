#pragma once

#include "backend/records/CDNManifest.h"
#include "engine/OrderedMap.h"
#include "server/HttpMessages.h"

#include <filesystem>
#include <functional>
#include <map>
#include <memory>
#include <mutex>
#include <string>
#include <string_view>

namespace warren {

// Serves the art bundles in a folder. Files can be added and replaced at any time. All platforms get the same bundles.
class BundleFolder {
public:
    static constexpr std::string_view Path = "/cdn/remote_bundles/v10/";

    static std::filesystem::path In(const std::filesystem::path& dataFolder) { return dataFolder / "bundles"; }

    BundleFolder(std::filesystem::path folder, std::function<void(std::string_view line)> report)
        : _folder(std::move(folder)), _report(std::move(report)) {}

    // Can be called on any thread. Throws a refusal (404) if there is no such file.
    OutgoingResponse Answer(const IncomingRequest& request);

private:
    // What is known about a file. If its time or size changes, the file is read again.
    struct Bundle {
        std::filesystem::file_time_type time;
        std::uintmax_t size = 0;
        std::string digest; // MD5; empty if the file is damaged
        BundleManifest index;
    };
    using Bundles = std::map<std::string, Bundle>;

    Bundles FindBundles();
    Bundle ReadBundle(const std::filesystem::directory_entry& file) const;

    static std::string Manifest(const Bundles& bundles);
    static std::string Digests(const Bundles& bundles);
    OutgoingFile Seed(const Bundles& bundles);
    OutgoingFile Open(const std::string& name) const;
    std::string Read(const std::string& name) const;

    std::filesystem::path _folder;
    std::function<void(std::string_view line)> _report;
    std::mutex _mutex;
    Bundles _bundles;

    std::mutex _packing;
    std::shared_ptr<const std::string> _seed;
    std::string _seedDigests; // digests of the bundles in `_seed`
};

} // namespace warren
