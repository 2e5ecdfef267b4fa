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
    ScreenResolution screenResolution = ScreenResolution::P1080; // of older records
    OrderedMap<int32_t> keys;                                    // that the player has chosen, by what they do
};

// One installation of the game, as a backend knows it. A guest is known there only by its token.
struct UserDevice {
    enum class Format : int32_t { Phone, Tablet, Desktop };
    using Settings = UserDeviceSettings;

    std::string token;
    std::string earlierToken; // until the backend has known the device by the new one; never sent
    std::string model;
    Format format = Format::Desktop;
    std::string os;
    int32_t platform = 0;
    std::optional<Settings> settings;
    std::string fcmToken;
    std::string idfa;
    std::string adid;

    // This installation. `LoadUserDevice` reads it at the start of the program, or makes it at the first one, and tells
    // the backend's clients its token.
    static UserDevice& Current();
    static void LoadUserDevice(const Screen& screen);
    static void Save();
    // Saves twice, so that the previous version of the file holds the same.
    static void SaveWithBackup();
    // Whether the next start will know this device again. Saves what couldn't be saved before.
    static bool EnsureSaved();
};

namespace ScreenResolutionExtensions {

// "1080P", or the translated word for the largest one.
std::string ToDisplayString(UserDeviceSettings::ScreenResolution resolution);

} // namespace ScreenResolutionExtensions

template<> Record<DisplayResolution> Describe();
template<> Record<UserDeviceSettings> Describe();
template<> Record<UserDevice> Describe();

} // namespace warren
