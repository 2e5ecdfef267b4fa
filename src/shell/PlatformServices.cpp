/*
 * Answers each request for a phone service with a line in the log. Only DisplayRateApp() keeps
 * something between calls: the time of its last request, in the preferences.
 */
#include "shell/PlatformServices.h"

#include "core/Logger.h"
#include "engine/Preferences.h"

#include <chrono>
#include <string>

namespace warren::PlatformServices {

namespace {

constexpr std::string_view Tag = "PlatformServices";

} // namespace

void InitializeAttribution(Env::Type environment) {
    Logger::Info(Tag, "No attribution on a desktop, environment " + std::string(Env::EnvironmentName(environment)));
}

void RegisterForPushNotifications() {
    Logger::Info(Tag, "No push notifications on a desktop");
}

void DisplayRateApp() {
    constexpr std::string_view LastRequestKey = "last_rate_app_request_timestamp";
    constexpr int64_t ThreeDays = 3 * 24 * 60 * 60;
    using namespace std::chrono;
    const int64_t now = duration_cast<seconds>(system_clock::now().time_since_epoch()).count();
    Preferences preferences;
    // Three days are 259200 seconds: a request at 1000000 silences all before 1259200. Without a
    // stored time, the first request passes at once.
    if (preferences.Has(LastRequestKey) && preferences.GetInt(LastRequestKey) + ThreeDays > now)
        return;
    preferences.SetInt(LastRequestKey, now);
    Logger::Info(Tag, "No store on a desktop that would ask for a review");
}

} // namespace warren::PlatformServices
