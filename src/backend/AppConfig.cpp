/*
 * Reads the settings shipped with the program and ties their JSON keys to fields. Each Describe
 * lists the keys of one struct, and the list of AppConfig refers to the nested structs, which have
 * lists of their own. A new setting needs both a field and an entry here.
 */
#include "backend/AppConfig.h"

#include "backend/ConfigResource.h"
#include "engine/Record.h"

namespace warren {

const AppConfig& AppConfig::Instance() {
    // Read once, at the first call. If reading throws, the static stays uninitialised and the next
    // call tries again.
    static const AppConfig Shipped = ReadConfigResource<AppConfig>("app_config");
    return Shipped;
}

template<> Record<AppConfig::AppId> Describe() {
    return {
        {"pellmont", &AppConfig::AppId::pellmont},
        {"steam", &AppConfig::AppId::steam},
        {"android", &AppConfig::AppId::android},
        {"ios", &AppConfig::AppId::ios},
    };
}

template<> Record<AppConfig::AdsGameId> Describe() {
    return {
        {"android", &AppConfig::AdsGameId::android},
        {"ios", &AppConfig::AdsGameId::ios},
    };
}

template<> Record<AppConfig::Url> Describe() {
    return {
        {"serverStatus", &AppConfig::Url::serverStatus},
        {"website", &AppConfig::Url::website},
        {"discordServer", &AppConfig::Url::discordServer},
        {"privacyPolicy", &AppConfig::Url::privacyPolicy},
        {"tos", &AppConfig::Url::tos},
        {"deepLinkScheme", &AppConfig::Url::deepLinkScheme},
    };
}

// Nested objects follow the same scheme: "url" leads to the list for Url, where "website" fills
// url.website.
template<> Record<AppConfig> Describe() {
    return {
        {"fullName", &AppConfig::fullName},
        {"displayName", &AppConfig::displayName},
        {"buildId", &AppConfig::buildId},
        {"appId", &AppConfig::appId},
        {"adsGameId", &AppConfig::adsGameId},
        {"adjustAppToken", &AppConfig::adjustAppToken},
        {"url", &AppConfig::url},
        {"sceneNames", &AppConfig::sceneNames},
        {"pulloutMenuResourcePath", &AppConfig::pulloutMenuResourcePath},
        {"logSelection", &AppConfig::logSelection},
    };
}

} // namespace warren
