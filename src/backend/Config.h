#pragma once

#include "backend/Env.h"
#include "engine/RecordFwd.h"
#include "engine/Task.h"

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace warren {

class IRemoteConfigLoader;

// Where one environment has its backend and its downloads. The program ships `content/config/ENVIRONMENT.json`; a
// remote copy replaces it for the rest of the run and is where the next one begins.
struct Config {
    Env::Type environment = Env::Type::Test;
    std::string appServerURL; // where all play who choose no other server; each has a backend of his own without one
    std::string marketplaceURL;
    std::string cdnURL;       // one that begins with "/" is the backend's own
    std::string cdnBackupURL; // tried when the first fails
    std::vector<std::string> adProviderPriority;

    static Config LoadConfig(std::string_view environmentName) { return LoadConfig(Env::FromString(environmentName)); }

    // For another way to get the remote copy, to be set before the configuration is loaded.
    static std::unique_ptr<IRemoteConfigLoader>& RemoteConfigLoader();

    // The record to use now. With a callback the remote copy is fetched too, and told at a later frame if it comes.
    static Config LoadConfig(Env::Type environment, std::function<void(const Config&)> onRemoteConfigLoaded = {});

private:
    bool TakeCachedCopy(const std::string& cdn);
};

template<> Record<Config> Describe();

class IRemoteConfigLoader {
public:
    virtual ~IRemoteConfigLoader() = default;
    virtual std::string GetRemoteConfigUrl(std::string_view cdnURL) const = 0;
    // None when it can't be had from there.
    virtual Task<std::optional<Config>> LoadRemoteConfig(std::string cdnURL) = 0;
};

class RemoteConfigLoader : public IRemoteConfigLoader {
public:
    std::string GetRemoteConfigUrl(std::string_view cdnURL) const override;
    Task<std::optional<Config>> LoadRemoteConfig(std::string cdnURL) override;
};

} // namespace warren
