/*
 * Fills the page's action sheet to suit an item and carries out what its buttons offer, such as
 * wearing it, taking off a ring or cancelling a sale. Each kind of sheet gets its actions, texts
 * and buttons first and is shown last, through DisplaySheet. When the backend has accepted a
 * change, the matching items in the ItemGrid are changed in place, so that the cards are right
 * without another fetch. Selling and choosing a rabbit for a ring are left to the owner's
 * callbacks, which must be set beforehand.
 */
#include "app/menu/collection/ItemOptions.h"

#include "app/items/ItemExtensions.h"
#include "app/items/PutOn.h"
#include "app/menu/collection/ItemGrid.h"
#include "backend/AppConfig.h"
#include "backend/items/RemoteItemManager.h"
#include "backend/kingdom/ZBPRemoteInventoryManager.h"
#include "backend/records/PriceExtensions.h"
#include "backend/records/User.h"
#include "backend/records/UserData.h"
#include "shell/App.h"
#include "shell/Toast.h"
#include "ui/Button.h"
#include "ui/ButtonExtensions.h"
#include "ui/Canvas.h"
#include "ui/Child.h"
#include "ui/ColorPalette.h"
#include "ui/Label.h"
#include "ui/pullout/PulloutPage.h"
#include "ui/pullout/PulloutPageNav.h"

namespace warren {

void ItemOptions::OnCreate() {
    _grid = GetComponent<ItemGrid>();
}

PulloutActionSheet& ItemOptions::Sheet() const {
    return PulloutPageNav::FindPulloutPage(*this)->ActionSheet();
}

void ItemOptions::SetText(const Button& button, std::string_view term) {
    Child<Label>(button, "text").SetTerm(term);
}

void ItemOptions::DisplaySheet(const InventoryItem& item) const {
    ItemExtensions::DisplayItemPreview(Sheet(), item.GetItemInfo());
    Sheet().Display();
}

void ItemOptions::DisplayOther(const InventoryItem& item, const std::string& name) const {
    PulloutActionSheet& sheet = Sheet();
    sheet.Configure(PulloutActionSheet::DismissSheet);
    sheet.Text().SetRichText(name);
    SetText(sheet.PrimaryButton(), "BACK");
    ButtonExtensions::MakeButterButton(sheet.PrimaryButton());
    sheet.SetSecondaryButtonActive(false);
    DisplaySheet(item);
}

void ItemOptions::DisplayCurrentUserItemOptions(const InventoryItem& item, const std::string& name) {
    // The order matters: an item for sale gets only the sheet for cancelling, so it can't be
    // equipped or sold again from here until the sale is cancelled.
    if (item.itemClass == ItemClass::WhitelistKey)
        DisplayWhitelistKeyActionSheet(name);
    else if (item.IsForSale())
        DisplayCancelSaleActionSheet(item);
    else
        DisplaySellAndEquipActionSheet(item, name);
}

// Explains the whitelist key. The button opens the chat server of the players' community, where the key is handed out.
void ItemOptions::DisplayWhitelistKeyActionSheet(const std::string& name) const {
    const InventoryItem key = InventoryItem::WhitelistKeyInventoryItem(User::Current().id);
    const std::string& address = AppConfig::Instance().url.discordServer;
    // Without an address the button would have nothing to open, so the key gets the sheet with
    // just a back button.
    if (address.empty())
        return DisplayOther(key, name);
    PulloutActionSheet& sheet = Sheet();
    sheet.Configure([this, address](PulloutActionSheet&) { MediaOf(*this).openAddress(address); });
    sheet.Text().SetText(name);
    Child<Label>(sheet.PrimaryButton(), "text").SetText("Discord");
    ButtonExtensions::MakeDiscordButton(sheet.PrimaryButton());
    sheet.SetSecondaryButtonActive(false);
    DisplaySheet(key);
}

void ItemOptions::DisplaySellAndEquipActionSheet(const InventoryItem& item, const std::string& name) {
    const bool isRabbit = item.itemClass == ItemClass::Rabbit;
    const bool isWorn = item.id == UserData::Current().equippedRabbit.inventoryItemId;
    const ItemInfo info = item.GetItemInfo();
    // A worn rabbit without a number or a ring can't be equipped again, isn't offered for sale and
    // has no ring to take off.
    if (isRabbit && isWorn && !info.numberId && !info.equippedRing)
        return DisplayOther(item, name); // shows a sheet without any action
    PulloutActionSheet& sheet = Sheet();
    // The actions copy the item, because they run after this call has returned. The third reads
    // equippedRing, so its button is turned on below only for an item with a ring.
    sheet.Configure([this, item](PulloutActionSheet&) { OnEquipItemPressed(item); },
                    [this, item](PulloutActionSheet&) { onSellPressed(item); },
                    [this, item](PulloutActionSheet&) { StartRoutine(UnequipRing(item.equippedRing->id)); });
    sheet.Text().SetRichText(name);
    SetText(sheet.PrimaryButton(), isRabbit ? "Pullout/MyItems/EQUIP_RABBIT" : "Pullout/MyItems/EQUIP_RING");
    sheet.SetPrimaryButtonActive(!isWorn);
    SetText(sheet.SecondaryButton(), isRabbit ? "Pullout/MyItems/SELL_RABBIT" : "Pullout/MyItems/SELL_RING");
    // Stays hidden until OfferSale has learned the rarity. A rabbit without a number isn't offered
    // for sale at all.
    sheet.SetSecondaryButtonActive(false);
    if (info.equippedRing)
        OfferToUnequip(*info.equippedRing);
    if (info.numberId || !isRabbit)
        OfferSale(info);
    DisplaySheet(item);
}

void ItemOptions::OfferToUnequip(const ItemInfo& ring) {
    Sheet().SetTertiaryButtonActive(true);
    auto& text = Child<Label>(Sheet().TertiaryButton(), "text");
    text.SetTerm("Pullout/MyItems/UNEQUIP_RING");
    // Empties the name until the formatted one arrives, so that the button doesn't show an
    // unfilled parameter in the meantime.
    text.SetParam("NAME", "");
    ItemExtensions::GetFormattedName(ring, *this, true,
                                     [&text](const std::string& name) { text.SetRichParam("NAME", name); });
}

// Hides the button for selling a unique item, because those are sold on other markets.
void ItemOptions::OfferSale(const ItemInfo& item) {
    RemoteItemManager::GetItemRarity(item.itemClass, item.skinName, this, [this](Rarity rarity) {
        Sheet().SetSecondaryButtonActive(rarity != Rarity::NFT);
    });
}

void ItemOptions::OnEquipItemPressed(const InventoryItem& item) {
    if (item.itemClass == ItemClass::Ring)
        onAttachRingPressed(item); // lets the player choose the rabbit for the ring
    else
        Wear(item);
}

void ItemOptions::DisplayCancelSaleActionSheet(const InventoryItem& item) {
    PulloutActionSheet& sheet = Sheet();
    sheet.Configure([this, item](PulloutActionSheet&) { StartRoutine(CancelSale(item)); });
    const UniversalListing& listing = *item.universalListing;
    const bool isElsewhere = listing.origin == ListingOrigin::Web3 && listing.web3Price;
    const Price price = isElsewhere ? static_cast<const Price&>(*listing.web3Price) : item.AskingPrice();
    // For a Web3 listing with a price, the fee is 5 percent, rounded down: 250 * 5 / 100 gives 12,
    // so the player receives 238. The multiplication comes first because 5 / 100 would be 0 in
    // whole numbers. Other listings bring their own fee.
    const int64_t fee = isElsewhere ? price.amount * 5 / 100 : listing.web2Price.value_or(Web2Price()).marketFee;
    sheet.Text().SetTerm("Pullout/SellItem/YOU_RECEIVE_IF_SOLD");
    sheet.Text().SetRichParam("AMOUNT",
                              PriceExtensions::ToRichTextFormattedPriceString(price.amount - fee, price.currencyType,
                                                                              MediaOf(*this).palette.darkTextColor));
    SetText(sheet.PrimaryButton(), "Pullout/SellItem/CANCEL_SALE");
    ButtonExtensions::MakeRedButton(sheet.PrimaryButton());
    // CancelSale builds a web address from marketplaceURL for such a listing, so the button is
    // disabled while that is empty.
    sheet.PrimaryButton().SetInteractable(!isElsewhere || !AppOf(*this).GetConfig().marketplaceURL.empty());
    sheet.SetSecondaryButtonActive(false);
    DisplaySheet(item);
}

InventoryItem ItemOptions::DefaultRabbit() {
    const Item& worn = UserData::Current().equippedRabbit;
    // An empty id means that the player wears the default rabbit. The worn item is then copied, so
    // that the card keeps its ring.
    const bool isWorn = worn.inventoryItemId.empty();
    InventoryItem rabbit(isWorn ? worn : DefaultItem(ItemClass::Rabbit));
    rabbit.user = User::Current().id;
    rabbit.isEquipped = isWorn;
    return rabbit;
}

Routine ItemOptions::Equip(InventoryItem item) {
    // A copy, because UserData may already hold the new rabbit or ring when PutOn is done, and the
    // marks need the earlier state.
    const Item before = UserData::Current().equippedRabbit;
    if (!co_await PutOn(item.GetItemInfo(), *this))
        co_return;
    // Read before the item is moved into MarkRabbit, since the toast below needs it too.
    const bool isRabbit = item.itemClass == ItemClass::Rabbit;
    if (isRabbit)
        MarkRabbit(std::move(item), before);
    else
        MarkRing(item.id, before.equippedRing ? before.equippedRing->inventoryItemId : std::string());
    Sheet().Dismiss();
    Toast::DisplaySuccess(isRabbit ? "Pullout/MyItems/RABBIT_EQUIPPED" : "Pullout/MyItems/RING_EQUIPPED");
}

void ItemOptions::MarkRabbit(InventoryItem rabbit, const Item& before) const {
    // If rabbit A wears a ring and B has none, equipping B moves the ring from A to B. If B has
    // its own ring, A keeps the first one, unless A is the default rabbit.
    const bool ringGoesAlong = before.equippedRing && !rabbit.equippedRing;
    if (ringGoesAlong)
        rabbit.equippedRing = std::make_shared<InventoryItem>(*before.equippedRing);
    _grid->ForEachItem([&](InventoryItem& each) {
        each.isEquipped = each.itemClass == rabbit.itemClass && each.id == rabbit.id;
        if (each.isEquipped)
            each.equippedRing = rabbit.equippedRing;
        else if (each.id.empty() || (ringGoesAlong && each.id == before.inventoryItemId))
            each.equippedRing = nullptr; // the ring moves to the new rabbit; the default rabbit never keeps one
    });
}

// Marks the new ring as equipped instead of the one before. The rings of other rabbits stay as they are.
void ItemOptions::MarkRing(const std::string& id, const std::string& idBefore) const {
    _grid->ForEachItem([&](InventoryItem& each) {
        if (each.id == id || each.id == idBefore)
            each.isEquipped = each.id == id;
    });
}

Routine ItemOptions::UnequipRing(std::string ringId) {
    const ActivityView::Guard busy = AppOf(*this).DisplayActivityView();
    const auto response =
        co_await AppOf(*this).Client<ZBPRemoteInventoryManager>().UnequipItem(InventoryItemRequest{ringId}, this);
    if (response.failure)
        Toast::DisplayFailure(*response.failure);
    if (!response.success)
        co_return;
    const auto& worn = UserData::Current().equippedRabbit.equippedRing;
    // The ring may be on a rabbit that the player isn't wearing. The worn rabbit must then keep
    // its own.
    if (worn && worn->inventoryItemId == ringId)
        UserData::UpdateEquippedRabbitRing(nullptr);
    // The ring can appear twice: as its own card and inside the rabbit that wears it. Both are
    // updated.
    _grid->ForEachItem([&](InventoryItem& each) {
        if (each.id == ringId)
            each.isEquipped = false;
        if (each.equippedRing && each.equippedRing->id == ringId)
            each.equippedRing = nullptr;
    });
    Sheet().Dismiss();
    Toast::DisplaySuccess("Pullout/MyItems/RING_UNEQUIPPED");
}

Routine ItemOptions::CancelSale(InventoryItem item) {
    // A Web3 listing isn't cancelled here. The player is sent to the item's page on the
    // marketplace, and the loaded item stays as it is.
    if (item.universalListing->origin == ListingOrigin::Web3) {
        MediaOf(*this).openAddress(AppOf(*this).GetConfig().marketplaceURL + "/i/" + item.id);
        Sheet().Dismiss();
        co_return;
    }
    const ActivityView::Guard busy = AppOf(*this).DisplayActivityView();
    const auto response = co_await AppOf(*this).Client<ZBPRemoteInventoryManager>().CancelSale(item, this);
    if (response.failure)
        Toast::DisplayFailure(*response.failure);
    // After a refusal, updates the list, because another player may have just bought the item.
    if (response.failure && response.failure->IsRefusal()) {
        // Dismissed before the refresh: once the grid has forgotten the chosen item, the refresh
        // doesn't open a sheet for it again.
        Sheet().Dismiss();
        _grid->RefreshPages();
    }
    // After a failure that isn't a refusal, the sheet stays open, so the player can try again.
    if (!response.success)
        co_return;
    _grid->ForEachItem([&](InventoryItem& each) {
        if (each.id == item.id)
            each.universalListing.reset();
    });
    Sheet().Dismiss();
    Toast::DisplaySuccess("Pullout/SellItem/SALE_CANCELED");
}

} // namespace warren
