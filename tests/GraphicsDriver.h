#pragma once

namespace warren {

// Call it while a window is open. The driver that draws without a graphics card leaves some bytes behind; the leak
// sanitiser can only tell that they are the driver's, and forgive them, while it stays loaded.
void KeepGraphicsDriverLoaded();

} // namespace warren
