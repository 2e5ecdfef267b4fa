#pragma once

#include "ui/panels/ModalDisplayer.h"

#include <string>

// Creates modals with sample data, so that they can be drawn without playing.
namespace warren {

// `name` is that of a modal, such as "RewardModal", or of a modal and its sample data: "RewardModal:full". Most have
// the samples "empty", "one" and "full".
Modal& MakeSampleModal(ModalDisplayer& displayer, const std::string& name);

} // namespace warren
