#pragma once

namespace warren {

// Prevents false reports of the leak sanitizer. It can only ignore leaks of the software graphics driver while that is
// loaded. Call it while a window is open.
void KeepGraphicsDriverLoaded();

} // namespace warren
