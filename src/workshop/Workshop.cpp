#include "workshop/Workshop.h"

namespace warren {

void AddWorkshop(App& /*app*/) {}

} // namespace warren
