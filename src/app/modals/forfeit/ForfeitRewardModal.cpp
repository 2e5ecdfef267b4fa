/*
 * Connects the buttons of a confirmation dialog: two log the press and run the caller's action,
 * and the action button just closes it.
 */
#include "app/modals/forfeit/ForfeitRewardModal.h"

#include "backend/records/UserAppSession.h"
#include "ui/Button.h"
#include "ui/Child.h"

#include <utility>

namespace warren {

// Call this once per modal: handlers are added without clearing earlier ones, so a second call
// would make one press run both actions.
void ForfeitRewardModal::Configure(std::function<void()> useHint, std::function<void()> skip) {
    const auto bind = [this](std::string_view button, std::string_view event, std::function<void()> action) {
        auto& control = Child<Button>(*this, button);
        control.Owner().SetActive(static_cast<bool>(action));
        control.onClick.AddForever([event, action = std::move(action)] {
            UserAppSession::AddButtonPressEvent(event);
            action();
        });
    };
    bind("hint", "FORFEIT_MODAL_HINT", std::move(useHint));
    bind("skip", "FORFEIT_MODAL_SKIP", std::move(skip));
    onActionButtonPressed.AddForever([this] { Close(); });
}

} // namespace warren
