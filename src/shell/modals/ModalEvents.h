#pragma once

#include "backend/records/UserAppSession.h"
#include "ui/panels/ModalDisplayer.h"

namespace warren::ModalEvents {

// Records in the player's session which modals are displayed.
inline void Record(ModalDisplayer& displayer) {
    displayer.onModalWillDisplay.AddForever(
        [](const Modal& modal) { UserAppSession::AddViewEvent("DISPLAY_MODAL", {{"name", modal.Owner().name}}); });
    displayer.onModalWillDismiss.AddForever(
        [](const Modal& modal) { UserAppSession::AddViewEvent("DISMISS_MODAL", {{"name", modal.Owner().name}}); });
}

} // namespace warren::ModalEvents
