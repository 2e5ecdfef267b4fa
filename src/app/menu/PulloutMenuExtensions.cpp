/*
 * Moves the pullout menu between pages while keeping a way back to where the player was. WayBack
 * takes a snapshot of the current page and returns a function that rebuilds it. DisplayProfile
 * uses that snapshot when it opens another player's page, and FetchAndDisplayProfile first gets
 * the profile from the backend and then goes through DisplayProfile. Snapshots must be taken
 * before the next page loads, since they read the menu's current state.
 */
#include "app/menu/PulloutMenuExtensions.h"

#include "app/menu/SubPageData.h"
#include "app/menu/TabbedPageContent.h"
#include "app/menu/items/ItemFilter.h"
#include "app/menu/profile/ProfilePageContent.h"
#include "backend/accounts/UserRecordManagers.h"
#include "shell/App.h"
#include "shell/Toast.h"
#include "shell/menu/PulloutMenuScene.h"
#include "shell/menu/ZBPageData.h"
#include "ui/panels/ActivityView.h"
#include "ui/pullout/PulloutPage.h"
#include "ui/pullout/PulloutPageNav.h"

#include <optional>
#include <utility>

namespace warren::PulloutMenuExtensions {

// The returned function holds the menu by reference, so it must not be called after the menu is
// gone. The rest is copied, because the page it was read from will have been replaced by then.
std::function<void()> WayBack(PulloutMenu& menu) {
    std::string subPage;
    std::optional<GetProfileResponse> profile;
    if (PulloutPageContent* content = menu.Page().PageContent()) {
        const auto* tabs = ComponentCast<TabbedPageContent>(*content);
        if (tabs && tabs->CurrentSubPageContent())
            subPage = tabs->CurrentSubPageContent()->Owner().name;
        // Remembers the shown profile for the way back, but not the player's own one, which may change in between.
        if (const auto* shown = ComponentCast<ProfilePageContent>(*content); shown && !shown->IsCurrentUserProfile())
            profile = shown->Profile();
    }
    // Keeping the page's own back action makes longer trails work. Going from A to B to C, the
    // button on C reopens B and then gives B its old action, which leads to A.
    return [&menu, page = menu.CurrentPageData(), subPage, profile, before = menu.Page().OnBackButtonPressed()] {
        PulloutPageContent* content = menu.LoadPageData(page);
        if (!content)
            return;
        if (before)
            menu.Page().DisplayBackButton(before);
        if (auto* shown = ComponentCast<ProfilePageContent>(*content); shown && profile)
            shown->Configure(*profile);
        // The tab comes last, once the page is configured. A name that is not among the tabs
        // leaves the open tab as it is.
        if (auto* tabs = ComponentCast<TabbedPageContent>(*content))
            tabs->SelectSubPageData(subPage);
    };
}

// The filter is a shared instance and is set before the menu opens, so the class stays selected
// even if the items page is not shown. The chosen currency type is kept.
void DisplayPlayerItems(PulloutMenuScene& scene, std::string_view itemClass) {
    ItemFilter& filter = ItemFilter::Instance();
    filter.SelectTabIndex(ItemFilter::ToItemClassIndex(itemClass), filter.SelectedCurrencyTypeIndex());
    scene.DisplayPulloutMenu();
    if (auto* items = LoadPage<TabbedPageContent>(scene.Menu(), ZBPageData::ItemsPageData()))
        items->SelectSubPageData(SubPageData::MyItemsPageData);
}

void DisplayProfile(PulloutMenu& menu, const GetProfileResponse& profile) {
    PulloutPageContent* content = menu.Page().PageContent();
    auto* shown = content ? ComponentCast<ProfilePageContent>(*content) : nullptr;
    // When this player is already shown, the page is only refreshed. Loading it again would make
    // its back button lead to the same player.
    if (shown && shown->Profile().user.id == profile.user.id)
        return shown->Configure(profile);
    const std::function<void()> back = WayBack(menu);
    if (auto* page = LoadPage<ProfilePageContent>(menu, ZBPageData::ZBPProfilePageData())) {
        page->Configure(profile);
        menu.Page().DisplayBackButton(back);
    }
}

namespace {

Routine Fetch(Component& requester, std::string userId, std::function<void(const GetProfileResponse&)> onDisplayed) {
    PulloutMenu& menu = *PulloutPageNav::FindPulloutMenu(requester);
    ActivityView::Guard busy = ActivityView::Display(menu.Owner());
    const auto response = co_await AppOf(requester).Client<RemoteUserDataManager>().GetProfile(userId, &requester);
    // Ended before the result is handled, so the activity view does not stay over the message or
    // the new page.
    busy.End();
    if (response.failure)
        Toast::DisplayFailure(*response.failure);
    if (!response.success)
        co_return;
    const GetProfileResponse& profile = response.success->responseObject;
    DisplayProfile(menu, profile);
    if (onDisplayed)
        onDisplayed(profile);
}

} // namespace

// The id and the callback are passed to the coroutine by value, because it is suspended during the
// request and the caller's own objects may be gone when it resumes.
void FetchAndDisplayProfile(Component& requester, const std::string& userId,
                            std::function<void(const GetProfileResponse&)> onDisplayed) {
    requester.StartRoutine(Fetch(requester, userId, std::move(onDisplayed)));
}

} // namespace warren::PulloutMenuExtensions
