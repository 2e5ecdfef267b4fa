#pragma once

#include "ui/panels/ModalDisplayer.h"

#include <string>

// Modals as players meet them, without what leads there.
namespace warren {

// "RewardModal", or with one of its contents: "RewardModal:full". Most have "empty", "one" and "full".
Modal& MakeSampleModal(ModalDisplayer& displayer, const std::string& name);

} // namespace warren
