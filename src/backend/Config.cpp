#include "backend/Config.h"

#include "backend/AppConfig.h"
#include "backend/ConfigResource.h"
#include "backend/Http.h"
#include "backend/ServerContext.h"
#include "engine/Record.h"

namespace warren {

namespace {

constexpr std::string_view ConfigTag = "Config";

// Tries the addresses in order, and calls `tell` with the first copy that it gets. Returns false if no address has a
// copy.
Task<bool> FetchRemoteCopy(std::vector<std::string> cdns, std::function<void(const Config&)> tell) {
    for (const std::string& cdn : cdns) {
        if (const std::optional<Config> config = co_await Config::RemoteConfigLoader()->LoadRemoteConfig(cdn)) {
            Logger::Info(ConfigTag, "Loaded remote config from " + cdn);
            tell(*config);
            co_return true;
        }
    }
    co_return false;
}

} // namespace

std::unique_ptr<IRemoteConfigLoader>& Config::RemoteConfigLoader() {
    static std::unique_ptr<IRemoteConfigLoader> loader = std::make_unique<warren::RemoteConfigLoader>();
    return loader;
}

Config Config::LoadConfig(Env::Type environment, std::function<void(const Config&)> onRemoteConfigLoaded) {
    // In development, uses "local.json" and no remote copy, because the backend runs on the same machine.
    const bool isLocal = environment == Env::Type::Development;
    auto config = ReadConfigResource<Config>(isLocal ? "local" : Env::EnvironmentName(environment));
    if (isLocal || !onRemoteConfigLoaded)
        return config;

    const std::string shippedCdn = config.cdnURL;
    if (!config.TakeCachedCopy(config.cdnURL))
        config.TakeCachedCopy(config.cdnBackupURL);
    std::vector<std::string> cdns{config.cdnURL, config.cdnBackupURL};
    // Also tries the shipped address. Otherwise a cached copy with a wrong address could never be replaced.
    if (config.cdnURL != shippedCdn)
        cdns.push_back(shippedCdn);
    (void)FetchRemoteCopy(std::move(cdns), std::move(onRemoteConfigLoaded));
    return config;
}

// Uses the cached copy of the configuration. Deletes it if it is damaged or belongs to another environment. Returns
// whether there was a copy, even if it was unusable.
bool Config::TakeCachedCopy(const std::string& cdn) {
    HttpCache& cache = HttpCache::Instance();
    const std::string key = Url::PathAndQuery(RemoteConfigLoader()->GetRemoteConfigUrl(cdn));
    const auto text = cache.GetCachedResponseString(key);
    if (!text || text->empty())
        return false;
    Logger::Info(ConfigTag, "Loaded remote config from cache");
    Result<Config> cached = FromJson<Config>(*text);
    if (cached && cached->environment == environment) {
        *this = std::move(*cached);
    } else {
        Logger::Info(ConfigTag, cached ? "Detected config environment change, deleting cached entry"
                                       : "The cached config is damaged, deleting cached entry");
        cache.RemoveEntry(key);
    }
    return true;
}

std::string RemoteConfigLoader::GetRemoteConfigUrl(std::string_view cdnURL) const {
    return ServerContext::Instance().AddressOf(cdnURL) + "/" + AppConfig::Instance().appId.pellmont +
           "/remote_config.json";
}

Task<std::optional<Config>> RemoteConfigLoader::LoadRemoteConfig(std::string cdnURL) {
    const std::string url = GetRemoteConfigUrl(cdnURL);
    const WebResponse response = co_await Http::Get(url);
    std::string problem = response.errorText;
    if (problem.empty()) {
        Result<Config> config = Http::ToObject<Config>(url, response);
        if (config)
            co_return std::move(*config);
        problem = config.Error();
    }
    Logger::Error("RemoteConfigLoader", "Failed to download remote config: " + problem);
    co_return std::nullopt;
}

template<> Record<Config> Describe() {
    return {
        {"environment", &Config::environment, Field::Required},
        {"appServerURL", &Config::appServerURL},
        {"marketplaceURL", &Config::marketplaceURL},
        {"cdnURL", &Config::cdnURL},
        {"cdnBackupURL", &Config::cdnBackupURL},
        {"adProviderPriority", &Config::adProviderPriority},
    };
}

} // namespace warren
