#pragma once

#include "engine/RecordFwd.h"

#include <cstdint>
#include <string>
#include <vector>

namespace warren {

// The settings that are fixed for this build: `content/config/app_config.json`.
struct AppConfig {
    struct AppId {
        std::string pellmont; // the backend's name for this app
        uint32_t steam = 0;
        std::string android;
        std::string ios;
    };

    struct AdsGameId {
        std::string android;
        std::string ios;
    };

    struct Url {
        std::string serverStatus; // a path that begins with "/" is on the backend
        std::string website;
        std::string discordServer; // the players' chat
        std::string privacyPolicy;
        std::string tos;
        std::string deepLinkScheme; // followed by "play/" and a sharing token, or "redeemCode/" and a gift code
    };

    std::string fullName;
    std::string displayName;
    std::string buildId;
    AppId appId;
    AdsGameId adsGameId;
    std::string adjustAppToken;
    Url url;
    std::vector<std::string> sceneNames;
    std::string pulloutMenuResourcePath;
    bool logSelection = true; // whether the log names each control that is selected by keyboard

    // Reads the file on first use. Throws if it is missing, because it is part of the program.
    static const AppConfig& Instance();

    static bool AdjustEnabled() { return false; }
};

template<> Record<AppConfig::AppId> Describe();
template<> Record<AppConfig::AdsGameId> Describe();
template<> Record<AppConfig::Url> Describe();
template<> Record<AppConfig> Describe();

} // namespace warren
