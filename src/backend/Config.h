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

// The addresses of the backend and of downloads, for one environment. The program ships
// `content/config/ENVIRONMENT.json`. A remote copy replaces it for the rest of the run, and is cached for the next
// start.
struct Config {
    Env::Type environment = Env::Type::Test;
    std::string appServerURL; // the server for all players; if empty, each game runs its own backend
    std::string marketplaceURL;
    std::string cdnURL;       // a path that begins with "/" is on the backend
    std::string cdnBackupURL; // tried if `cdnURL` fails
    std::vector<std::string> adProviderPriority;

    static Config LoadConfig(std::string_view environmentName) { return LoadConfig(Env::FromString(environmentName)); }

    // Fetches the remote copy of the configuration. Tests and tools may replace this loader before it is used.
    static std::unique_ptr<IRemoteConfigLoader>& RemoteConfigLoader();

    // Returns the configuration to use now. If there is a callback, also fetches the remote copy, and calls it in a
    // later frame if the copy arrives.
    static Config LoadConfig(Env::Type environment, std::function<void(const Config&)> onRemoteConfigLoaded = {});

private:
    bool TakeCachedCopy(const std::string& cdn);
};

template<> Record<Config> Describe();

class IRemoteConfigLoader {
public:
    virtual ~IRemoteConfigLoader() = default;
    virtual std::string GetRemoteConfigUrl(std::string_view cdnURL) const = 0;
    // Fetches the configuration from this address. Empty if that fails.
    virtual Task<std::optional<Config>> LoadRemoteConfig(std::string cdnURL) = 0;
};

class RemoteConfigLoader : public IRemoteConfigLoader {
public:
    std::string GetRemoteConfigUrl(std::string_view cdnURL) const override;
    Task<std::optional<Config>> LoadRemoteConfig(std::string cdnURL) override;
};

} // namespace warren
