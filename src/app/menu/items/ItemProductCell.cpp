/*
 * Fills one row of the market with an item's card, name, price and buy button, and keeps its
 * time-dependent texts running. Configure stores the product and sets up the button, then calls
 * ShowDetails, which decides what the two small labels show. Up to two routines run from there,
 * one for the countdown and one that alternates texts. They write to labels that the next product
 * reuses, so ShowDetails stops them before anything else.
 */
#include "app/menu/items/ItemProductCell.h"

#include "app/items/NonConsumableItemCardToggle.h"
#include "app/items/RarityExtensions.h"
#include "app/menu/items/BuyButton.h"
#include "app/menu/items/Shop.h"
#include "backend/PlayersLanguage.h"
#include "backend/items/RemoteItemManager.h"
#include "core/DateTimeExtensions.h"
#include "core/IntExtensions.h"
#include "core/Logger.h"
#include "ui/Button.h"
#include "ui/Canvas.h"
#include "ui/Child.h"
#include "ui/ColorPalette.h"
#include "ui/GraphicExtensions.h"
#include "ui/Label.h"

#include <chrono>
#include <utility>

namespace warren {

namespace {

// False for a date that is missing or can't be read as well as for one that has passed, so such
// products get no countdown.
bool IsExpiring(const StoreProduct& product) {
    const auto end = DateTimeExtensions::FromISO8601String(product.expiresAt);
    return end && *end > std::chrono::system_clock::now();
}

// An item that isn't cached counts as common, which also affects how ShowDetails shares out the
// labels.
Rarity RarityOf(const StoreProduct& product) {
    const Item* item = RemoteItemManager::GetCachedItem(product.id);
    return item ? item->rarity : Rarity::Common;
}

} // namespace

void ItemProductCell::OnCreate() {
    _card = &Child<Element>(*this, "card").Owner().AddComponent<NonConsumableItemCardToggle>();
    _name = &Child<Label>(*this, "Text");
    _secondary = &Child<Label>(*this, "secondary");
    _tertiary = &Child<Label>(*this, "tertiary");
    _buy = &Child<Button>(*this, "Button");
}

void ItemProductCell::Configure(const StoreProductWithClassProduct& product, Shop& shop, ToggleGroup* previews,
                                bool isOwned, std::function<void(const StoreProduct&)> onExpired) {
    _product = product;
    _onExpired = std::move(onExpired);
    _name->SetText(InPlayersLanguage(product.displayName));
    if (const Item* item = RemoteItemManager::GetCachedItem(product.id))
        _card->Configure(*item, previews);
    else
        LogError(*this, "Missing cached item for store product [" + product.productId + "] " + product.displayName);
    _card->SetBanner(isOwned ? "Pullout/Market/OWNED" : "");

    // A rabbit or ring may be sold through a product for its whole item class. Then the player buys that product, and
    // chooses this item with it.
    const bool isPart = product.itemClassProduct != nullptr;
    const StoreProduct& sold = isPart ? *product.itemClassProduct : static_cast<const StoreProduct&>(product);
    const bool isTaken = isOwned && sold.AskingPrice().IsFree(); // a free product is available only once
    BuyButton::Configure(*_buy, sold, isOwned);
    // Must follow BuyButton::Configure, which disables the button of an owned item. Here it is
    // enabled again unless the product is free, because pressing it leads to OnOwnedPressed. A
    // missing supply means unlimited and counts as 1, while a supply of 0 disables the button.
    _buy->SetInteractable(!isTaken && product.remainingSupply.value_or(1) > 0 && !sold.productId.empty());
    // The row can be configured again for another product, and the old action would otherwise run
    // too.
    _buy->onClick.Clear();
    // The sold product is copied, but the shop is held by reference and must outlive this action.
    // The last argument is empty if the item is sold on its own.
    _buy->onClick.AddForever([this, &shop, sold, isOwned, part = isPart ? product.id : std::string()] {
        if (isOwned)
            shop.OnOwnedPressed(sold, _buy, part);
        else
            shop.OnBuyPressed(sold, _buy, part);
    });
    ShowDetails();
}

// Shows the countdown, the rarity and the supply. Called again whenever the row comes back into view.
void ItemProductCell::ShowDetails() {
    _countDown.Stop();
    _alternation.Stop();
    _secondary->StopRoutines(); // ends a fade that belongs to the previous product
    // The id is empty until the first Configure. A hidden row starts no routines.
    if (_product.id.empty() || !IsActiveAndEnabled())
        return;
    const bool isLimited = _product.remainingSupply.has_value();
    const bool isExpiring = IsExpiring(_product);
    for (Label* text : {_secondary, _tertiary})
        text->SetColor(MediaOf(*this).palette.altTextColor);
    _secondary->Owner().SetActive(isLimited || isExpiring);
    _tertiary->Owner().SetActive(true);
    // The rarity moves up to the secondary label if the tertiary one is needed for the countdown
    // or the supply. With neither, it takes the tertiary label and the secondary one is hidden.
    RarityExtensions::SetRarity(isLimited || isExpiring ? *_secondary : *_tertiary, RarityOf(_product));
    if (isExpiring)
        _countDown = StartRoutine(RefreshExpirationTimeTextRoutine());
    else if (isLimited)
        SetRemainingAmount(*_tertiary);
    // With both a deadline and a limited supply, the countdown has the tertiary label, so rarity
    // and supply compete for the secondary one. A common rarity gives way to the supply; any other
    // takes turns with it.
    if (isExpiring && isLimited && RarityOf(_product) == Rarity::Common) {
        _secondary->Owner().SetActive(true);
        SetRemainingAmount(*_secondary);
    } else if (isExpiring && isLimited) {
        _alternation = StartRoutine(UpdateSecondaryTextRoutine());
    }
}

// A supply of 0 switches to the sold-out text in the error colour.
void ItemProductCell::SetRemainingAmount(Label& text) const {
    const ColorPalette& colors = MediaOf(*this).palette;
    const int32_t remaining = _product.remainingSupply.value_or(0);
    text.SetTerm(remaining > 0 ? "Modal/COUNT_REMAINING" : "Modal/SOLD_OUT");
    text.SetParam("COUNT", IntExtensions::ToLocaleString(remaining));
    text.SetColor(remaining > 0 ? colors.altTextColor : colors.errorColor);
}

Routine ItemProductCell::RefreshExpirationTimeTextRoutine() {
    while (IsExpiring(_product)) {
        // The loop condition has just parsed the same string, so the date has a value here.
        _tertiary->SetText(DateTimeExtensions::ToHHMMSSStringUntil(
            std::chrono::system_clock::now(), *DateTimeExtensions::FromISO8601String(_product.expiresAt)));
        co_await RealSeconds(1);
    }
    // Reached when the time runs out, but not if ShowDetails stops the routine earlier.
    if (_onExpired)
        _onExpired(_product);
}

// Alternates between the rarity and the remaining supply, which share one line.
Routine ItemProductCell::UpdateSecondaryTextRoutine() {
    constexpr float AlphaTickDuration = 10;
    constexpr RealSeconds ShowSeconds = 2;
    // Has no end of its own; it runs until ShowDetails stops it.
    for (bool showsRarity = true;; showsRarity = !showsRarity) {
        if (showsRarity)
            RarityExtensions::SetRarity(*_secondary, RarityOf(_product));
        else
            SetRemainingAmount(*_secondary);
        // The text is swapped before this fade from 0, and the previous round ended at 0, so the
        // player doesn't see the change itself.
        co_await GraphicExtensions::AnimateAlpha(*_secondary, AlphaTickDuration, 0, 1, EaseFunction::QuadraticInOut);
        co_await ShowSeconds;
        co_await GraphicExtensions::AnimateAlpha(*_secondary, AlphaTickDuration, 1, 0, EaseFunction::QuadraticInOut);
    }
}

} // namespace warren
