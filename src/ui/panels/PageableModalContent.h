#pragma once

#include "engine/Component.h"

namespace warren {

// Marks the content of a modal that has several pages.
class PageableModalContent final : public Component {};

} // namespace warren
