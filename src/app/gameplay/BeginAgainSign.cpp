/*
 * Displays a bubble and makes its button pulse while the player hops in vain in an active round
 * that isn't a replay. Update compares this condition with `_isShown` and acts only when it
 * changes, which starts or ends the Beckon loop.
 */
#include "app/gameplay/BeginAgainSign.h"

#include "play/GameplayManager.h"
#include "ui/ButtonExtensions.h"
#include "ui/Child.h"
#include "ui/Control.h"
#include "ui/GraphicExtensions.h"
#include "ui/panels/BubbleDisplay.h"

namespace warren {

void BeginAgainSign::Watch(GameplayManager& manager) {
    _manager = &manager;
    _hops.Watch(manager);
}

void BeginAgainSign::Update() {
    const bool isDue = _hops.AreMany() && _manager->IsRoundActive() && !_manager->replayModule.IsPlaying();
    if (isDue == _isShown)
        return;
    _isShown = isDue;
    auto& name = Child<BubbleDisplay>(*this, "about");
    if (isDue) {
        name.Display();
        _beckoning = StartRoutine(Beckon());
    } else {
        name.Dismiss();
    }
}

Routine BeginAgainSign::Beckon() {
    constexpr Seconds Pause = 0.6f;
    while (_isShown) {
        // Growing and flashing run side by side, and both must finish before the pause.
        const RoutineHandle grown = StartRoutine(GraphicExtensions::Pulsate(&Owner(), 1.25f, 0.3f, 0.6f));
        co_await StartRoutine(ButtonExtensions::FlashGold(GetComponent<Control>(), false));
        co_await grown;
        co_await Pause;
    }
}

} // namespace warren
