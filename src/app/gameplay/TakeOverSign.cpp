/*
 * Compares the hint module's state with the last one shown on each update, and changes the sign's
 * text and visibility only when the two differ.
 */
#include "app/gameplay/TakeOverSign.h"

#include "play/GameplayManager.h"
#include "ui/Child.h"
#include "ui/panels/BubbleDisplay.h"

namespace warren {

void TakeOverSign::Update() {
    if (_manager->hintModule.IsActive() == _isShown)
        return;
    _isShown = !_isShown;
    auto& name = Child<BubbleDisplay>(*this, "about");
    name.SetTerm(_isShown ? "Modal/TAKE_OVER" : "Modal/USE_HINT");
    if (_isShown)
        name.Display();
    else
        name.Dismiss();
}

} // namespace warren
