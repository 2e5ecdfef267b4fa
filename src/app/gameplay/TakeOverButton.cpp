#include "app/gameplay/TakeOverButton.h"

#include "app/gameplay/PlayAids.h"
#include "play/GameplayManager.h"
#include "ui/Button.h"
#include "ui/Child.h"

namespace warren {

void TakeOverButton::Watch(const GameplayManager& manager, PlayAids& aids) {
    _manager = &manager;
    Child<Button>(*this, "button").onClick.AddForever([&aids] { aids.HintButtonPressed(); });
}

void TakeOverButton::Update() {
    Child<Button>(*this, "button").Owner().SetActive(_manager->hintModule.IsActive());
}

} // namespace warren
