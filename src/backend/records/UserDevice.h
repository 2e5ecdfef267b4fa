#pragma once

#include "engine/OrderedMap.h"
#include "engine/RecordFwd.h"
#include "engine/Screen.h"

#include <cstdint>
#include <optional>
#include <string>

namespace warren {

struct DisplayResolution {
    int32_t width = 0;
    int32_t height = 0;
    int32_t refreshRate = 0;
};

struct UserDeviceSettings {
    enum class ScreenResolution : int32_t { P480, P720, P1080, Max };

    float musicVolume = 0.9f;
    float fxVolume = 0.9f;
    bool windowed = false;
    bool vibrationEnabled = true;
    bool vSync = false;
    std::optional<DisplayResolution> resolution;
    ScreenResolution screenResolution = ScreenResolution::P1080; // used by older versions only
    OrderedMap<int32_t> keys;                                    // key codes that the player has assigned, by action
};

// One installation of the game, as a backend knows it. A guest is identified only by its token.
struct UserDevice {
    enum class Format : int32_t { Phone, Tablet, Desktop };
    using Settings = UserDeviceSettings;

    std::string token;
    std::string earlierToken; // the previous token, until the new one has worked; never sent
    std::string model;
    Format format = Format::Desktop;
    std::string os;
    int32_t platform = 0;
    std::optional<Settings> settings;
    std::string fcmToken;
    std::string idfa;
    std::string adid;

    // This installation. `LoadUserDevice` loads it when the program starts, or creates it on the first start, and sets
    // the token in ServerContext.
    static UserDevice& Current();
    static void LoadUserDevice(const Screen& screen);
    static void Save();
    // Saves twice, so that the previous version of the file is identical.
    static void SaveWithBackup();
    // Saves the device if it has no file yet. Returns whether the file exists, so that the next start recognises the
    // device.
    static bool EnsureSaved();
};

namespace ScreenResolutionExtensions {

// Returns "1080P", for example, or a translated word for the maximum.
std::string ToDisplayString(UserDeviceSettings::ScreenResolution resolution);

} // namespace ScreenResolutionExtensions

template<> Record<DisplayResolution> Describe();
template<> Record<UserDeviceSettings> Describe();
template<> Record<UserDevice> Describe();

} // namespace warren
