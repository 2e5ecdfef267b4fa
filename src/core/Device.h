#pragma once

#include "engine/Screen.h"

// The kind of device on which the game runs. A desktop can emulate a phone or a tablet, to test their layouts.
namespace warren::Device {

// Emulates a mobile device. Set this at start-up only.
inline bool MobileOverride = false;

// Whether the player can select buttons on the screen with a keyboard or controller. Off on phones and tablets.
inline bool SelectionEnabled = true;

// Emulates a phone: uses its layouts, and ignores the keyboard for selection.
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

// Always false on a desktop, which uses the layouts of a tablet, whatever the shape of its window.
bool IsPhone(const Screen& screen);
inline bool IsTablet(const Screen& screen) {
    return !IsPhone(screen);
}

// The diagonal in inches; infinite if the density is unknown. For an emulated phone it is computed from the size in
// points, so that the real size of the window doesn't matter.
float ScreenSize(const Screen& screen);

// The longer side divided by the shorter one, rounded down.
float AspectRatio(const Screen& screen);

} // namespace warren::Device
