#include "shell/session/MachineLog.h"

#include "backend/AppVersion.h"
#include "backend/Env.h"
#include "core/Device.h"
#include "core/Logger.h"

#include <cmath>
#include <string>

namespace warren {

void LogMachine(const Screen& screen) {
    const auto rounded = [](float number) { return std::to_string(std::lround(number)); };
    const char* device = Device::IsDesktop() ? "Desktop" : Device::IsPhone(screen) ? "Phone" : "Tablet";
    Logger::Info("App", "App version: " + std::string(AppVersion()));
    Logger::Info("App", "Environment: " + std::string(Env::EnvironmentName(Env::FromDefines())));
    Logger::Info("App", "Screen size: " + std::to_string(screen.width) + "x" + std::to_string(screen.height) +
                            ", dpi: " + rounded(screen.dotsPerInch));
    Logger::Info("App", std::string("Device is a ") + device);
}

} // namespace warren
