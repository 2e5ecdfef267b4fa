/*
 * Searches upwards from the component's own object for the page, and reaches the menu through the
 * page it has found.
 */
#include "ui/pullout/PulloutPageNav.h"

#include "core/Ancestors.h"
#include "ui/pullout/PulloutPage.h"

namespace warren {

PulloutPage* PulloutPageNav::FindPulloutPage(const Component& part) {
    return Ancestors::Find<PulloutPage>(&part.Owner());
}

PulloutMenu* PulloutPageNav::FindPulloutMenu(const Component& part) {
    const PulloutPage* page = FindPulloutPage(part);
    return page ? &page->GetPulloutMenu() : nullptr;
}

} // namespace warren
