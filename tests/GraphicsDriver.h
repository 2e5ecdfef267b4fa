#pragma once

namespace warren {

// Prevents false reports of the leak sanitizer: it ignores leaks of the software graphics driver only while the driver
// is loaded. Call this while a window is open.
void KeepGraphicsDriverLoaded();

} // namespace warren
