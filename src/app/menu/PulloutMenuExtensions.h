#pragma once

#include "engine/ComponentCast.h"
#include "ui/pullout/PulloutMenu.h"
#include "ui/pullout/PulloutPageContent.h"

#include <functional>
#include <string>
#include <string_view>

namespace warren {

struct GetProfileResponse;
class PulloutMenuScene;

namespace PulloutMenuExtensions {

// Opens the page and returns its content, ready to be configured. Null if another page is shown instead.
//
//     if (auto* search = PulloutMenuExtensions::LoadPage<SearchPageContent>(menu, ZBPageData::SearchPageData()))
template<class Content> Content* LoadPage(PulloutMenu& menu, const PulloutPageData* page) {
    PulloutPageContent* content = menu.LoadPageData(page);
    return content ? ComponentCast<Content>(*content) : nullptr;
}

// Returns a function that opens the current page again, with its tab and its own back button. Call this before the next
// page is loaded:
//
//     const auto back = PulloutMenuExtensions::WayBack(menu);
//     menu.LoadPageData(ZBPageData::NewsPageData());
//     menu.Page().DisplayBackButton(back);
std::function<void()> WayBack(PulloutMenu& menu);

// Opens the menu on the player's own items of this class.
void DisplayPlayerItems(PulloutMenuScene& scene, std::string_view itemClass);

// Shows the page of a player, with a back button that leads to the current page.
void DisplayProfile(PulloutMenu& menu, const GetProfileResponse& profile);

// Fetches the profile and shows it, or tells the player why that failed. `requester` must be in the menu. `onDisplayed`
// runs once the page is there, and can configure it.
void FetchAndDisplayProfile(Component& requester, const std::string& userId,
                            std::function<void(const GetProfileResponse&)> onDisplayed = {});

} // namespace PulloutMenuExtensions

} // namespace warren
