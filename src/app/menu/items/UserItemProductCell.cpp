/*
 * Fills one row of a list with an item that a player sells. OnCreate looks up the child elements
 * that Configure then writes to. The card, seller and button are set at once from the item, while
 * name and rarity follow when RemoteItemManager responds.
 */
#include "app/menu/items/UserItemProductCell.h"

#include "app/items/NonConsumableItemCardToggle.h"
#include "app/items/RarityExtensions.h"
#include "app/menu/UserExtensions.h"
#include "app/menu/items/BuyButton.h"
#include "app/menu/items/Shop.h"
#include "backend/PlayersLanguage.h"
#include "backend/items/RemoteItemManager.h"
#include "backend/records/UserData.h"
#include "ui/Button.h"
#include "ui/Child.h"
#include "ui/GraphicButton.h"
#include "ui/Label.h"

namespace warren {

void UserItemProductCell::OnCreate() {
    _card = &Child<Element>(*this, "card").Owner().AddComponent<NonConsumableItemCardToggle>();
    _name = &Child<Label>(*this, "Text");
    _rarity = &Child<Label>(*this, "secondary");
    _seller = &Child<GraphicButton>(*this, "tertiary");
    _buy = &Child<Button>(*this, "Button");
}

void UserItemProductCell::Configure(const InventoryItem& item, Shop* shop, ToggleGroup* previews) {
    // Makes responses to earlier calls stale. If the row is configured twice in quick succession,
    // the first response carries 1, finds 2 here and is dropped.
    ++_request;
    _card->Configure(item, previews);
    if (shop && !item.IsCurrentUserProduct())
        BuyButton::Configure(*_buy, item);
    else
        BuyButton::ConfigureOwn(*_buy, item);
    // Without this, a row that is configured again would also pass its previous item to the shop.
    _buy->onClick.Clear();
    if (shop)
        _buy->onClick.AddForever([this, shop, item] { shop->OnBuyPressed(item, _buy); });

    if (item.IsCurrentUserProduct())
        UserExtensions::SetUsernameParam(*_seller->Text(), ToZiduzezoUser(User::Current(), UserData::Current()));
    else
        UserExtensions::SetUsernameParam(*_seller->Text(), UserInfo::GetUserInfo(item.user));
    // Placeholders until the response comes. They are set before the request so that they can't
    // overwrite its result.
    _name->SetText("");
    RarityExtensions::SetRarity(*_rarity, Rarity::Common);
    const ItemInfo info = item.GetItemInfo();
    RemoteItemManager::GetItem(info.itemClass, info.skinName, this, [this, request = _request](const Item& known) {
        if (request != _request)
            return;
        _name->SetText(InPlayersLanguage(known.displayName));
        RarityExtensions::SetRarity(*_rarity, known.rarity);
    });
}

} // namespace warren
