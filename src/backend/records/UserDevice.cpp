/*
 * Loads, creates and saves the record that identifies this installation to a backend.
 * LoadUserDevice() must run before Current() is used or saved, as it fills the record and passes
 * the token on to ServerContext. Tokens are kept separately for each backend, but the settings are
 * shared: Save() copies them to the file of the local backend, and LoadUserDevice() takes them
 * from there.
 */
#include "backend/records/UserDevice.h"

#include "backend/Credential.h"
#include "backend/FileManager.h"
#include "backend/ServerContext.h"
#include "core/Device.h"
#include "core/Logger.h"
#include "core/StringExtensions.h"
#include "engine/DataFolder.h"
#include "engine/PerGame.h"
#include "engine/Record.h"

#include <sys/utsname.h>
#include <utility>

namespace warren {

namespace {

constexpr int TokenLength = 32;
constexpr int32_t LinuxPlatform = 13;
constexpr std::string_view Tag = "UserDevice";

// The file of this device for the current backend. Each backend has its own file, because each gives the device another
// token.
std::filesystem::path DeviceFilePath() {
    return ServerContext::Instance().FileOf("device");
}

// The file of this device for the local backend. The settings in this file apply to all backends.
std::filesystem::path OwnDeviceFilePath() {
    return DataFolder::Path() / "device";
}

UserDevice::Format GetFormat(const Screen& screen) {
    // Checked first, so the size of the screen matters only on devices that aren't desktops.
    if (Device::IsDesktop())
        return UserDevice::Format::Desktop;
    return Device::IsPhone(screen) ? UserDevice::Format::Phone : UserDevice::Format::Tablet;
}

UserDevice NewDevice() {
    UserDevice device;
    device.token = StringExtensions::RandomAlphaNumericString(TokenLength);
    // The member is optional and empty by default, so the default settings have to be put in
    // explicitly.
    device.settings = UserDevice::Settings();
    return device;
}

// Updates the data that can change between two starts of the program.
void DescribeSystem(UserDevice& device, const Screen& screen) {
    // Zero-initialised, so that the strings are empty if uname() fails.
    utsname system{};
    ::uname(&system);
    // Gives the name and release of the kernel, such as "Linux 6.1.0".
    device.os = std::string(system.sysname) + " " + system.release;
    device.platform = LinuxPlatform;
    device.format = GetFormat(screen);
    // Keeps a model that is already stored. The machine type, such as "x86_64", only fills the
    // gap.
    if (device.model.empty())
        device.model = system.machine;
}

} // namespace

UserDevice& UserDevice::Current() {
    static PerGame<UserDevice> current;
    return *current;
}

void UserDevice::LoadUserDevice(const Screen& screen) {
    Logger::Info(Tag, "Device file path: " + StringExtensions::ShortenPersistentDataPath(DeviceFilePath().string()));
    // With an error_code, exists() returns false on failure instead of throwing, so a file that
    // can't be checked counts as absent.
    std::error_code ignored;
    // Has to be asked before SaveWithBackup() below creates the file. It separates a first start,
    // where no login can be lost, from a file that exists but yields no token.
    const bool wasThere = std::filesystem::exists(DeviceFilePath(), ignored);
    std::optional<UserDevice> stored = FileManager::LoadObjectFromEncryptedFile<UserDevice>(DeviceFilePath());
    // A record without a token can't identify the device, so it is replaced as if nothing had been
    // loaded.
    const bool isNew = !stored || stored->token.empty();
    Current() = isNew ? NewDevice() : std::move(*stored);
    if (isNew && wasThere && !Credential::CachedCredential())
        // Marks the login as lost, because without the device token a guest can't be identified any more.
        Credential::CachedCredential().emplace().isLost = true;
    // Follows the load, so that the values of this start replace the stored ones.
    DescribeSystem(Current(), screen);
    // If the paths are equal, the settings have just been loaded from this file. Otherwise those
    // in the local backend's file win over those stored for the current backend. If that file
    // can't be loaded, the latter stay.
    if (DeviceFilePath() != OwnDeviceFilePath()) {
        if (auto own = FileManager::LoadObjectFromEncryptedFile<UserDevice>(OwnDeviceFilePath()))
            Current().settings = std::move(own->settings);
    }
    Logger::Info(Tag, isNew ? "Creating new device file" : "Loaded existing device file");
    // A first start writes both versions here, and so does a start on which either of them is
    // damaged. Otherwise nothing is written.
    if (!FileManager::AreBothReadable(DeviceFilePath()))
        SaveWithBackup();
    // Comes after the load, because only then is it settled whether the token is a stored or a new
    // one.
    ServerContext::Instance().deviceToken = Current().token;
}

void UserDevice::Save() {
    if (FileManager::SaveObjectToEncryptedFile(Current(), DeviceFilePath()))
        Logger::Info(Tag, "User device saved");
    // For the local backend both paths name the file that was just written, so there is nothing to
    // copy.
    if (DeviceFilePath() == OwnDeviceFilePath())
        return;
    std::error_code ignored;
    auto own = FileManager::LoadObjectFromEncryptedFile<UserDevice>(OwnDeviceFilePath());
    if (!own && std::filesystem::exists(OwnDeviceFilePath(), ignored))
        return; // keeps the damaged file, which tells LoadUserDevice() that the login at the local backend is lost
    // There is no file yet, so the local backend gets a device with a random token of its own.
    if (!own)
        own = NewDevice();
    // Copies nothing but the settings. Copying the whole record would replace the local backend's
    // token with that of another backend.
    own->settings = Current().settings;
    FileManager::SaveObjectToEncryptedFile(*own, OwnDeviceFilePath());
}

void UserDevice::SaveWithBackup() {
    Save();
    Save();
}

bool UserDevice::EnsureSaved() {
    std::error_code error;
    if (!std::filesystem::exists(DeviceFilePath(), error))
        Save();
    // Looks at the disk again, because Save() doesn't report whether it succeeded.
    return std::filesystem::exists(DeviceFilePath(), error);
}

std::string ScreenResolutionExtensions::ToDisplayString(UserDeviceSettings::ScreenResolution resolution) {
    switch (resolution) {
    case UserDeviceSettings::ScreenResolution::P480:
        return "480P";
    case UserDeviceSettings::ScreenResolution::P720:
        return "720P";
    case UserDeviceSettings::ScreenResolution::P1080:
        return "1080P";
    // Covers Max and also any number that has no enumerator.
    default:
        return ServerContext::Instance().Localized("Settings/MAX");
    }
}

template<> Record<DisplayResolution> Describe() {
    return {
        {"width", &DisplayResolution::width},
        {"height", &DisplayResolution::height},
        {"refreshRate", &DisplayResolution::refreshRate},
    };
}

template<> Record<UserDeviceSettings> Describe() {
    return {
        {"musicVolume", &UserDeviceSettings::musicVolume},
        {"fxVolume", &UserDeviceSettings::fxVolume},
        {"windowed", &UserDeviceSettings::windowed},
        {"vibrationEnabled", &UserDeviceSettings::vibrationEnabled},
        {"vSync", &UserDeviceSettings::vSync},
        {"resolution", &UserDeviceSettings::resolution},
        {"screenResolution", &UserDeviceSettings::screenResolution},
        {"keys", &UserDeviceSettings::keys},
    };
}

template<> Record<UserDevice> Describe() {
    return {
        {"token", &UserDevice::token},
        {"earlierToken", &UserDevice::earlierToken},
        {"model", &UserDevice::model},
        {"format", &UserDevice::format},
        {"os", &UserDevice::os},
        {"platform", &UserDevice::platform},
        {"settings", &UserDevice::settings},
        {"fcmToken", &UserDevice::fcmToken, Field::UpTo(4)},
        {"idfa", &UserDevice::idfa},
        {"adid", &UserDevice::adid},
    };
}

} // namespace warren
