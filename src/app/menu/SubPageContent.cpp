/*
 * Finds the tabbed page around a tab by searching upwards from its parent, and records a view
 * event when the tab starts.
 */
#include "app/menu/SubPageContent.h"

#include "app/menu/TabbedPageContent.h"
#include "backend/records/UserAppSession.h"
#include "core/Ancestors.h"

namespace warren {

TabbedPageContent* SubPageContent::GetTabbedPageContent() const {
    return Ancestors::Find<TabbedPageContent>(Owner().Parent());
}

void SubPageContent::OnStart() {
    PulloutPageContent::OnStart();
    UserAppSession::AddViewEvent(PageEventId() + "_PAGE");
}

} // namespace warren
