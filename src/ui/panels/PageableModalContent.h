#pragma once

#include "engine/Component.h"

namespace warren {

// Marks the content of a modal that is leafed through.
class PageableModalContent final : public Component {};

} // namespace warren
