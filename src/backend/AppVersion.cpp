#include "backend/AppVersion.h"

namespace warren {

std::string_view AppVersion() {
    return WARREN_VERSION;
}

} // namespace warren
