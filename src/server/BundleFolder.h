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

// The downloads of art: whatever bundles lie in a folder at the moment. They are the same for all platforms.
class BundleFolder {
public:
    static constexpr std::string_view Path = "/cdn/remote_bundles/v10/";

    static std::filesystem::path In(const std::filesystem::path& dataFolder) { return dataFolder / "bundles"; }

    BundleFolder(std::filesystem::path folder, std::function<void(std::string_view line)> report)
        : _folder(std::move(folder)), _report(std::move(report)) {}

    // From any thread. Throws a refusal when there is no such file.
    OutgoingResponse Answer(const IncomingRequest& request);

private:
    // What was found in a file, until it is replaced.
    struct Bundle {
        std::filesystem::file_time_type time;
        std::uintmax_t size = 0;
        std::string digest; // empty for a damaged one
        BundleManifest index;
    };
    using Bundles = std::map<std::string, Bundle>;

    Bundles Look();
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
    std::string _seedDigests; // of what it holds
};

} // namespace warren
