/*
 * Waits for the builder's answer about a new level, then records the entry, or calls Reject() if
 * there is no level.
 */
#include "app/lobbies/CreateLevelPortalComponent.h"

#include "backend/records/UserAppSession.h"
#include "shell/App.h"
#include "shell/BuilderNavigator.h"

namespace warren {

Routine CreateLevelPortalComponent::CreateLevel() {
    if (co_await AppOf(*this).Builder()->CreateLevel())
        UserAppSession::AddPlayEvent("ENTERED_CREATE_LEVEL_PORTAL");
    else
        Reject();
}

} // namespace warren
