#pragma once

#include "engine/Screen.h"

// What kind of device the game runs on. A desktop can play a phone or a tablet, to try their layouts.
namespace warren::Device {

// To be set at start-up, and by nothing else.
inline bool MobileOverride = false;

// Whether keyboard and controllers choose among the buttons on the screen. On phones and tablets nothing does.
inline bool SelectionEnabled = true;

// The layouts of a phone, and nobody at its keyboard.
inline void PlayPhone() {
    MobileOverride = true;
    SelectionEnabled = false;
}

inline bool IsMobile() {
    return MobileOverride;
}
inline bool IsDesktop() {
    return !IsMobile();
}

bool IsPortrait(const Screen& screen);

// A desktop has the layouts of a tablet, however long its window is.
bool IsPhone(const Screen& screen);
inline bool IsTablet(const Screen& screen) {
    return !IsPhone(screen);
}

// The diagonal in inches; infinite when the screen doesn't know its density. A phone that a desktop plays is as large
// as one with so many points, however large its window is.
float ScreenSize(const Screen& screen);

// How many times the shorter side fits whole into the longer one.
float AspectRatio(const Screen& screen);

} // namespace warren::Device
