#include "ui/pullout/PulloutPageNav.h"

#include "engine/SceneObject.h"
#include "ui/pullout/PulloutPage.h"

namespace warren {

PulloutPage* PulloutPageNav::FindPulloutPage(const Component& part) {
    for (const SceneObject* object = &part.Owner(); object; object = object->Parent()) {
        if (PulloutPage* page = object->GetComponent<PulloutPage>())
            return page;
    }
    return nullptr;
}

PulloutMenu* PulloutPageNav::FindPulloutMenu(const Component& part) {
    const PulloutPage* page = FindPulloutPage(part);
    return page ? &page->GetPulloutMenu() : nullptr;
}

} // namespace warren
