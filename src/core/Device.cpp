/*
 * Classifies the screen by its shape and physical size, which is derived from points on mobile
 * devices and from the reported density on desktops.
 */
#include "core/Device.h"

#include <algorithm>
#include <cmath>

namespace warren::Device {

namespace {

constexpr float LargestPhone = 6.6f; // diagonal in inches
constexpr float LongScreen = 2;      // aspect ratio; no tablet is that narrow
constexpr float PointsPerInch = 160; // typical for handheld devices

} // namespace

bool IsPortrait(const Screen& screen) {
    return screen.width < screen.height;
}

bool IsPhone(const Screen& screen) {
    return IsMobile() && (ScreenSize(screen) <= LargestPhone || AspectRatio(screen) >= LongScreen);
}

float ScreenSize(const Screen& screen) {
    const float dotsPerInch = IsMobile() ? PointsPerInch * screen.pixelsPerPoint : screen.dotsPerInch;
    // On a mobile device with 1170 by 2532 pixels and 3 pixels per point, this is 2789 / 480,
    // about 5.8 inches.
    return std::hypot(static_cast<float>(screen.width), static_cast<float>(screen.height)) / dotsPerInch;
}

float AspectRatio(const Screen& screen) {
    const auto [shorter, longer] = std::minmax(screen.width, screen.height);
    // Whole-number division: 2400 by 1080 gives 2, but 1920 by 1080 gives 1.
    const int ratio = shorter == 0 ? 0 : longer / shorter;
    return static_cast<float>(ratio);
}

} // namespace warren::Device
