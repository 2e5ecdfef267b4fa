/*
 * Fills one card with an item's figure, number, stars and backdrop, and can let a press preview a
 * ring. Configure() resets what the previous item left, shows what is known at once and adds
 * number and rarity when the item's kind arrives. OnCreate() must have run before, since it finds
 * the parts that the other methods use.
 */
#include "app/items/NonConsumableItemCardToggle.h"

#include "app/items/ItemExtensions.h"
#include "app/items/ItemSkeletonGraphic.h"
#include "app/items/RarityExtensions.h"
#include "backend/items/RemoteItemManager.h"
#include "backend/records/UserData.h"
#include "ui/Child.h"
#include "ui/Label.h"
#include "ui/ParticlePicture.h"
#include "ui/Picture.h"
#include "ui/Squash.h"

namespace warren {

void NonConsumableItemCardToggle::OnCreate() {
    _toggle = GetComponent<Toggle>();
    _figure = &ItemSkeletonGraphic::In(*this, "figure");
    _number = &Child<Label>(*this, "number");
    _stars = &Child<Label>(*this, "stars");
    _banner = &Child<Label>(*this, "banner");
}

void NonConsumableItemCardToggle::Configure(const InventoryItem& inventoryItem, ToggleGroup* ringPreviewGroup) {
    ++_request;
    _item = inventoryItem.GetItemInfo();
    _figure->Configure(_item);
    // Removes the previous item's banner, so a caller sets its own after Configure().
    SetBanner({});
    ShowNumber();
    SetRingPreview(_item.itemClass == ItemClass::Ring ? ringPreviewGroup : nullptr);
}

void NonConsumableItemCardToggle::SetBanner(std::string_view term) const {
    _banner->Owner().SetActive(!term.empty());
    if (!term.empty())
        _banner->SetTerm(term);
}

void NonConsumableItemCardToggle::Celebrate() const {
    GetComponent<Squash>()->Pop();
    Child<ParticlePicture>(*this, "burst").Play();
}

void NonConsumableItemCardToggle::ShowNumber() {
    // Stops the flashing of an earlier unique item, which would otherwise go on beside the new
    // content.
    _flashing.Stop();
    const auto& unique = Child<Element>(*this, "unique");
    unique.Owner().SetActive(_item.nftTokenId.has_value());
    _number->SetText("");
    if (_item.nftTokenId) {
        ShowRarity(Rarity::NFT);
        // The routine needs an active card. For a hidden one, OnEnable() calls ShowNumber() again.
        if (IsActiveAndEnabled())
            _flashing = RarityExtensions::FlashNFTColors(Child<Label>(unique, "number"));
        return;
    }
    // Stands in until the real rarity is known, so that the stars and backdrop of the previous
    // item don't remain.
    ShowRarity(Rarity::Common);
    RemoteItemManager::GetItem(_item.itemClass, _item.skinName, this, [this, request = _request](const Item& kind) {
        if (request != _request)
            return;
        ItemExtensions::ConfigureNumberText(_item, kind, *_number);
        ShowRarity(kind.rarity);
    });
}

void NonConsumableItemCardToggle::ShowRarity(Rarity rarity) const {
    _stars->SetRichText(RarityExtensions::ToSpriteText(rarity));
    Child<Picture>(*this, "backdrop").SetColor(RarityExtensions::ToBackdrop(rarity));
}

void NonConsumableItemCardToggle::OnEnable() {
    // Only unique items flash, so other cards need no second request when they appear.
    if (_item.nftTokenId)
        ShowNumber();
}

void NonConsumableItemCardToggle::SetRingPreview(ToggleGroup* group) {
    // Ends the old subscription before the toggle is reset, so that the card never listens for two
    // groups.
    _preview.End();
    _toggle->SetIsOnSilently(false);
    _toggle->SetEnabled(group != nullptr); // without a group the card can't be pressed, but isn't drawn as disabled
    _toggle->SetGroup(group);
    // Hides the check mark on a card that only previews a ring.
    Child<Element>(*this, "on/mark").Owner().SetActive(group == nullptr);
    if (group)
        _preview = _toggle->onValueChanged.Add([this](bool isOn) { OnRingPreviewToggled(isOn); });
}

void NonConsumableItemCardToggle::OnRingPreviewToggled(bool isOn) const {
    // The figure changes from the ring to a rabbit that wears it; switching the toggle off
    // configures the plain ring again.
    if (isOn)
        _figure->DisplayRingPreview(UserData::Current().equippedRabbit, _item);
    else
        _figure->Configure(_item);
}

void NonConsumableItemCardToggle::UpdateAlpha(bool useAlpha) {
    constexpr Color Pale = {0.6f, 0.6f, 0.6f, 0.5f};
    // Reads the toggle's state just once, so call this again after the toggle is enabled or
    // disabled.
    GetComponent<Element>()->tint = useAlpha && !_toggle->IsInteractable() ? Pale : White;
}

} // namespace warren
