#include "backend/records/UserDevice.h"

#include "engine/Record.h"

namespace warren {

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
    };
}

template<> Record<UserDevice> Describe() {
    return {
        {"token", &UserDevice::token},       {"model", &UserDevice::model},
        {"format", &UserDevice::format},     {"os", &UserDevice::os},
        {"platform", &UserDevice::platform}, {"settings", &UserDevice::settings},
        {"fcmToken", &UserDevice::fcmToken}, {"idfa", &UserDevice::idfa},
        {"adid", &UserDevice::adid},
    };
}

} // namespace warren
