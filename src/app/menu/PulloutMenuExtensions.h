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

// Opens the page and returns its content, ready to be configured. Null when something else is shown instead.
//
//     if (auto* search = PulloutMenuExtensions::LoadPage<SearchPageContent>(menu, ZBPageData::SearchPageData()))
template<class Content> Content* LoadPage(PulloutMenu& menu, const PulloutPageData* page) {
    PulloutPageContent* content = menu.LoadPageData(page);
    return content ? ComponentCast<Content>(*content) : nullptr;
}

// Leads to what is shown now, with its tab and with where its own back button leads. To be taken before the next page
// is loaded:
//
//     const auto back = PulloutMenuExtensions::WayBack(menu);
//     menu.LoadPageData(ZBPageData::NewsPageData());
//     menu.Page().DisplayBackButton(back);
std::function<void()> WayBack(PulloutMenu& menu);

// Opens the menu on the player's own items of that class.
void DisplayPlayerItems(PulloutMenuScene& scene, std::string_view itemClass);

// The page of a player, with a way back.
void DisplayProfile(PulloutMenu& menu, const GetProfileResponse& profile);

// Fetches it first. Who asks stands in the menu; he is told once the page is there, to be configured, and the player
// hears of a failure.
void FetchAndDisplayProfile(Component& requester, const std::string& userId,
                            std::function<void(const GetProfileResponse&)> onDisplayed = {});

} // namespace PulloutMenuExtensions

} // namespace warren
