/*
 * Shows items filtered by the currency Ether and lets the player open an item's market page or its
 * owner's profile. LoadPageContent hides both messages and starts the grid, whose first page
 * decides between them. Choosing an item formats its name first and then opens the action sheet.
 * The sheet's buttons depend on whether AddressOf yields an address.
 */
#include "app/menu/collection/NFTItemsSubPageContent.h"

#include "app/items/ItemExtensions.h"
#include "app/menu/PulloutMenuExtensions.h"
#include "app/menu/SubPageData.h"
#include "app/menu/TabbedPageContent.h"
#include "app/menu/UserExtensions.h"
#include "app/menu/collection/ItemGrid.h"
#include "backend/items/RemoteMarketManager.h"
#include "backend/kingdom/ZBPRemoteReferenceDataManager.h"
#include "backend/records/Login.h"
#include "backend/records/UserAppSession.h"
#include "backend/records/UserData.h"
#include "shell/App.h"
#include "ui/Button.h"
#include "ui/Child.h"
#include "ui/Label.h"
#include "ui/pullout/PulloutMenu.h"
#include "ui/pullout/PulloutPage.h"
#include "ui/pullout/PulloutPageNav.h"

namespace warren {

void NFTItemsSubPageContent::OnCreate() {
    _grid = &Owner().AddComponent<ItemGrid>();
    _grid->fetch = [this](int page) { return Fetch(page); };
    _grid->onFetched = [this](GetInventoryItemsResponse& page, bool isFirst) {
        // Later pages don't count: an empty one doesn't mean that there are no items.
        if (!isFirst)
            return;
        Child<Element>(*this, "about").Owner().SetActive(!page.result.empty());
        Child<Element>(*this, "nothing").Owner().SetActive(page.result.empty());
    };
    _grid->onItemSelected = [this](const InventoryItem& item) {
        ItemExtensions::GetFormattedName(item.GetItemInfo(), *this, false,
                                         [this, item](const std::string& name) { DisplayItemOptions(item, name); });
    };
}

Task<RequestResult<GetInventoryItemsResponse>> NFTItemsSubPageContent::Fetch(int page) const {
    GetInventoryItemsRequest request;
    request.filter.currency = {CurrencyType::Ether};
    request.page = page;
    return AppOf(*this).Client<RemoteMarketManager>().GetInventoryItems(request);
}

void NFTItemsSubPageContent::LoadPageContent() {
    // Neither message is known to be right until the first page arrives. If that request fails,
    // both stay hidden.
    Child<Element>(*this, "about").Owner().SetActive(false);
    Child<Element>(*this, "nothing").Owner().SetActive(false);
    _grid->Load();
}

// The item's page on an external market for unique items. Empty if there is no such market.
std::string NFTItemsSubPageContent::AddressOf(const InventoryItem& item) const {
    constexpr std::string_view Token = "{0}";
    std::string address = AppOf(*this).Client<ZBPRemoteReferenceDataManager>().raribleUrlFormat;
    const size_t place = address.find(Token);
    const std::optional<int32_t> token = item.sourceInfo ? item.sourceInfo->nftTokenId : std::nullopt;
    // An empty format has no placeholder, so it's returned empty, which the caller takes as no
    // market. With token 17, "item/{0}" becomes "item/17". Without a token id, the placeholder is
    // just removed.
    if (place != address.npos)
        address.replace(place, Token.size(), token ? std::to_string(*token) : "");
    return address;
}

void NFTItemsSubPageContent::DisplayItemOptions(const InventoryItem& item, const std::string& name) {
    // A named local, because owner may refer to it until the end of the method.
    const ZiduzezoUser player = ToZiduzezoUser(User::Current(), UserData::Current());
    const UserInfo& owner = item.IsCurrentUserProduct() ? player : UserInfo::GetUserInfo(item.user);
    PulloutActionSheet& sheet = PulloutPageNav::FindPulloutPage(*this)->ActionSheet();
    // Copies the owner's id, because item may be gone by the time the button is pressed.
    const auto visitOwner = [this, id = item.user](PulloutActionSheet& asked) {
        asked.Dismiss();
        OnViewUserPressed(id);
    };
    const std::string address = AddressOf(item);
    // Without a market page, visiting the owner becomes the primary action instead of the
    // secondary one.
    if (address.empty())
        sheet.Configure(visitOwner);
    else
        sheet.Configure([this, address](PulloutActionSheet&) { MediaOf(*this).openAddress(address); }, visitOwner);
    sheet.Text().SetTerm("Pullout/Profile/USERS_ITEM");
    sheet.Text().SetRichParam("NAME", name);
    UserExtensions::SetUsernameParam(sheet.Text(), owner);
    Child<Label>(sheet.PrimaryButton(), "text").SetTerm("VIEW");
    // Must come after VIEW is set: without an address this is the same label, and the later text
    // wins.
    auto& visit = Child<Label>(address.empty() ? sheet.PrimaryButton() : sheet.SecondaryButton(), "text");
    visit.SetTerm("Pullout/Market/VIEW_USER");
    visit.SetParam("USERNAME", owner.usernameDisplay);
    ItemExtensions::DisplayItemPreview(sheet, item.GetItemInfo());
    sheet.Display();
}

void NFTItemsSubPageContent::OnViewUserPressed(const std::string& userId) {
    // Found before the request, so that the callback needs only the menu and not this sub-page,
    // which may be replaced while the profile loads.
    PulloutMenu* menu = PulloutPageNav::FindPulloutMenu(*this);
    PulloutMenuExtensions::FetchAndDisplayProfile(*this, userId, [menu](const GetProfileResponse& profile) {
        UserAppSession::AddButtonPressEvent(
            "NFT_RABBIT_CELL", {{"location", "NFT_ITEMS"}, {"usernameDisplay", profile.user.usernameDisplay}});
        // If the menu shows a page without tabs, no sub-page is selected.
        if (auto* page = ComponentCast<TabbedPageContent>(*menu->Page().PageContent()))
            page->SelectSubPageData(SubPageData::PlayerItemsPageData);
    });
}

} // namespace warren
