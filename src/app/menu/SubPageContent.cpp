#include "app/menu/SubPageContent.h"

#include "app/menu/TabbedPageContent.h"
#include "backend/records/UserAppSession.h"

namespace warren {

TabbedPageContent* SubPageContent::GetTabbedPageContent() const {
    for (const SceneObject* object = Owner().Parent(); object; object = object->Parent()) {
        if (TabbedPageContent* page = object->GetComponent<TabbedPageContent>())
            return page;
    }
    return nullptr;
}

void SubPageContent::OnStart() {
    PulloutPageContent::OnStart();
    UserAppSession::AddViewEvent(PageEventId() + "_PAGE");
}

} // namespace warren
