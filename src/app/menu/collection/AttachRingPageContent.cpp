/*
 * Lists the player's rabbits in an ItemGrid, previews the ring on the chosen one and asks the
 * backend to equip it. Configure must supply the ring and the way back before a rabbit is chosen,
 * because the preview, the request and the return all read them. Choosing a rabbit opens the
 * action sheet, whose button starts the request. After a success, the player's own record is
 * updated first, then the page goes back and shows the rabbit's options there.
 */
#include "app/menu/collection/AttachRingPageContent.h"

#include "app/items/ItemExtensions.h"
#include "app/items/ItemSkeletonGraphic.h"
#include "app/menu/TabbedPageContent.h"
#include "app/menu/collection/ItemGrid.h"
#include "app/menu/collection/ItemOptions.h"
#include "app/menu/collection/UserItemCollectionSubPageContent.h"
#include "app/menu/items/ItemFilter.h"
#include "backend/items/RemoteMarketManager.h"
#include "backend/kingdom/ZBPRemoteInventoryManager.h"
#include "backend/records/User.h"
#include "backend/records/UserData.h"
#include "engine/ComponentCast.h"
#include "shell/App.h"
#include "shell/Toast.h"
#include "ui/Button.h"
#include "ui/Child.h"
#include "ui/Label.h"
#include "ui/pullout/PulloutMenu.h"
#include "ui/pullout/PulloutPage.h"

#include <utility>

namespace warren {

void AttachRingPageContent::OnCreate() {
    PulloutPageContent::OnCreate();
    _grid = &Owner().AddComponent<ItemGrid>();
    _grid->fetch = [this](int page) {
        return AppOf(*this).Client<RemoteMarketManager>().GetUserItems(page, User::Current().id, ItemClass::Rabbit);
    };
    // A missing or zero nextPage marks the last page, so the default rabbit, which the inventory
    // doesn't contain, is added at the end of the list. With nextPage 2, nothing is added yet.
    _grid->onFetched = [](GetInventoryItemsResponse& page, bool) {
        if (page.nextPage.value_or(0) <= 0)
            page.result.push_back(ItemOptions::DefaultRabbit());
        for (InventoryItem& rabbit : page.result)
            rabbit.isEquipped = false; // the player would think that "Wearing" refers to the ring
    };
    _grid->onItemSelected = [this](const InventoryItem& rabbit) { OnItemSelected(rabbit); };
}

void AttachRingPageContent::Configure(const InventoryItem& ring, std::function<void()> back) {
    _ring = ring;
    _back = std::move(back);
    GetPulloutPage()->DisplayBackButton(_back);
    ItemSkeletonGraphic::In(*this, "ring").Configure(ring.GetItemInfo());
    Element& info = Child<Element>(*this, "info");
    // Stays hidden until the formatted name arrives, so that the text isn't shown with an unfilled
    // NAME.
    info.Owner().SetActive(false);
    ItemExtensions::GetFormattedName(ring.GetItemInfo(), *this, true, [&info](const std::string& name) {
        info.Owner().SetActive(true);
        Child<Label>(info, "Text").SetRichParam("NAME", name);
    });
}

void AttachRingPageContent::OnStart() {
    PulloutPageContent::OnStart();
    _grid->Load();
}

void AttachRingPageContent::OnItemSelected(const InventoryItem& rabbit) {
    const ItemInfo info = rabbit.GetItemInfo();
    ItemExtensions::GetFormattedName(info, *this, false, [this, rabbit, info](const std::string& name) {
        PulloutActionSheet& sheet = GetPulloutPage()->ActionSheet();
        sheet.Configure([this, rabbit](PulloutActionSheet&) { StartRoutine(EquipRing(rabbit)); });
        sheet.Text().SetTerm("Pullout/MyItems/PREVIEWING_RING");
        sheet.Text().SetRichParam("NAME", name);
        Child<Label>(sheet.PrimaryButton(), "text").SetTerm("Pullout/MyItems/EQUIP_RING");
        sheet.SetSecondaryButtonActive(false);
        ItemExtensions::DisplayItemPreview(sheet, info).DisplayRingPreview(info, _ring.GetItemInfo());
        sheet.Display();
    });
}

// Takes the rabbit by value, because a reference might not outlive the wait for the response. The
// guard keeps the activity view up until the routine ends, whether the request succeeds or fails.
Routine AttachRingPageContent::EquipRing(InventoryItem rabbit) {
    const ActivityView::Guard busy = AppOf(*this).DisplayActivityView();
    EquipItemRequest request;
    request.inventoryItemId = _ring.id;
    request.rabbitInventoryItemId = rabbit.id;
    const auto response = co_await AppOf(*this).Client<ZBPRemoteInventoryManager>().EquipItem(request, this);
    if (response.failure)
        Toast::DisplayFailure(*response.failure);
    if (response.success)
        OnRingEquipped(std::move(rabbit));
}

// Shows the rabbit with its new ring, and a button to take the ring off again.
void AttachRingPageContent::OnRingEquipped(InventoryItem rabbit) const {
    const Item& worn = UserData::Current().equippedRabbit;
    rabbit.equippedRing = std::make_shared<InventoryItem>(_ring);
    // An empty id stands for the default rabbit, which becomes the worn rabbit together with the
    // ring. This must run after the ring is set above, since the new Item is built from this copy.
    if (rabbit.id == worn.inventoryItemId || rabbit.id.empty())
        UserData::UpdateEquippedRabbit(Item(rabbit.GetItemInfo()));
    else if (worn.equippedRing && worn.equippedRing->inventoryItemId == _ring.id)
        UserData::UpdateEquippedRabbitRing(nullptr); // the ring has moved to another rabbit
    ItemFilter& filter = ItemFilter::Instance();
    filter.SelectTabIndex(ItemFilter::ItemClassIndex::Rabbit, filter.SelectedCurrencyTypeIndex());
    // Fetched before going back, since only locals may be used after that call.
    const PulloutPage& page = *GetPulloutPage();
    const std::function<void()> back = _back; // copied, because calling it destroys this page
    back();
    Toast::DisplaySuccess("Pullout/MyItems/RING_EQUIPPED");
    // The page now shown may have no content, no tabs or another kind of sub-page. The options are
    // then left out.
    const auto* tabs = page.PageContent() ? ComponentCast<TabbedPageContent>(*page.PageContent()) : nullptr;
    SubPageContent* content = tabs ? tabs->CurrentSubPageContent() : nullptr;
    if (auto* items = content ? ComponentCast<UserItemCollectionSubPageContent>(*content) : nullptr)
        items->DisplayOptions(rabbit);
}

} // namespace warren
