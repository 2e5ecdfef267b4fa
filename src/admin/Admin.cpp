#include "admin/Admin.h"

namespace warren {

void AddAdmin(App& /*app*/) {}

} // namespace warren
