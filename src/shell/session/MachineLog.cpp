/*
 * Writes one block of lines to the log: version, environment, data folder, screen, safe area, kind
 * of device and language. It only reads, and changes no state of the game.
 */
#include "shell/session/MachineLog.h"

#include "backend/AppVersion.h"
#include "backend/Env.h"
#include "core/Device.h"
#include "core/LanguageHelper.h"
#include "core/Logger.h"
#include "engine/DataFolder.h"
#include "ui/SafeArea.h"

#include <cmath>
#include <string>

namespace warren {

void LogMachine(const Screen& screen) {
    // Rounds to whole numbers, so 95.6 is logged as 96. Rounding has no usable result for infinity
    // or NaN, so these become "unknown".
    const auto rounded = [](float number) {
        return std::isfinite(number) ? std::to_string(std::lround(number)) : std::string("unknown");
    };
    // Desktop is tested first, so the screen only decides between phone and tablet.
    const char* device = Device::IsDesktop() ? "Desktop" : Device::IsPhone(screen) ? "Phone" : "Tablet";
    Logger::Info("App", "App version: " + std::string(AppVersion()));
    Logger::Info("App", "Environment: " + std::string(Env::EnvironmentName(Env::FromDefines())));
    Logger::Info("App", "Persistent data path (data://): " + DataFolder::Path().string());
    Logger::Info("App", "Screen size: " + std::to_string(screen.width) + "x" + std::to_string(screen.height) +
                            ", dpi: " + rounded(screen.dotsPerInch) + ", size: " + rounded(Device::ScreenSize(screen)) +
                            " in");
    const Rect safe = SafeArea::DeviceSafeArea(screen);
    Logger::Info("App", "Safe area x: " + rounded(safe.x) + ", y: " + rounded(safe.y) +
                            ", width: " + rounded(safe.width) + ", height: " + rounded(safe.height));
    Logger::Info("App", std::string("Device is a ") + device);
    Logger::Info("App", "Preferred language: " + std::string(LanguageHelper::GetPreferredLanguageCode()));
}

} // namespace warren
