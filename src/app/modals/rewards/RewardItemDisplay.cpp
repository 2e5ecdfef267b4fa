/*
 * Lets a wrapped present open and its gift pop out. Configure fills in the figure and the name,
 * which stays transparent until the box is gone. OpenReward starts the box animation, whose events
 * lead to ShowGift and finally RemoveBox, and Update then grows the card on a spring. OnCreate has
 * to run first, because the other steps use the box and card that it looks up.
 */
#include "app/modals/rewards/RewardItemDisplay.h"

#include "app/items/ItemExtensions.h"
#include "app/items/ItemSkeletonGraphic.h"
#include "core/IntExtensions.h"
#include "engine/Scene.h"
#include "ui/Canvas.h"
#include "ui/Child.h"
#include "ui/Label.h"
#include "ui/ParticlePicture.h"
#include "ui/RigPicture.h"

#include <utility>

namespace warren {

void RewardItemDisplay::OnCreate() {
    _box = &Child<RigPicture>(*this, "box");
    _card = &Child<Element>(*this, "card").Owner();
    _card->SetActive(false);
    Child<Element>(*this, "name").tint.a = 0;
}

void RewardItemDisplay::Configure(const InventoryRewards::Reward& reward) {
    auto& name = Child<Label>(*this, "name");
    if (reward.itemInfo) {
        ItemSkeletonGraphic::In(*this, "figure").Configure(*reward.itemInfo, "front");
        ItemExtensions::GetFormattedName(*reward.itemInfo, *this, true,
                                         [&name](const std::string& richText) { name.SetRichText(richText); });
    } else if (reward.inventoryItem) {
        const InventoryItem& item = *reward.inventoryItem;
        // Claimable uses go before initial ones: 3 claimable and 5 initial uses show "x 3", while
        // 0 claimable and 5 initial show "x 5".
        const int32_t uses = item.claimableUses > 0 ? item.claimableUses : item.initialUses;
        ItemSkeletonGraphic::In(*this, "figure").Configure(item.GetItemInfo());
        name.SetRichText("<size=1.5>x " + IntExtensions::ToLocaleString(uses) + "</size>");
    }
}

// Opens the present. Shows the gift immediately if the box has no animation.
void RewardItemDisplay::OpenReward(std::function<void()> completion) {
    if (std::exchange(_isOpened, true))
        return;
    _completion = std::move(completion);
    const auto opening = _box->PlayOnce("open");
    if (!opening) {
        RemoveBox();
        return;
    }
    opening->onEvent.AddForever([this](TrackEntry&, const AnimationEvent& event) {
        if (event.name == "show_gift")
            ShowGift();
        else if (event.name == "special_sound" && isFirst)
            Play("gift_special");
    });
    opening->onComplete.AddForever([this](TrackEntry&) { RemoveBox(); });
}

// Replaces the box by the name of the gift.
void RewardItemDisplay::RemoveBox() {
    // The animation may end without a show_gift event, so the gift is shown here at the latest.
    // After such an event this call does nothing.
    ShowGift();
    _box->Owner().SetActive(false);
    Child<Element>(*this, "name").tint.a = 1;
}

void RewardItemDisplay::ShowGift() {
    if (_card->IsActive())
        return;
    _card->SetActive(true);
    _cardSize.JumpTo(0);
    _cardSize.target = 1;
    // Shrinks the card at once, so it isn't seen at full size before the next Update applies the
    // spring.
    _card->scale = {0, 0, 1};
    Child<ParticlePicture>(*this, "sparkles").Stop();
    Child<ParticlePicture>(*this, "burst").Play();
    if (const auto& play = MediaOf(*this).playImpact)
        play(isFirst ? Impact::Heavy : Impact::Light);
    // Empties the member before the call, so the completion can't run twice.
    if (const auto completion = std::exchange(_completion, nullptr))
        completion();
}

void RewardItemDisplay::Play(std::string_view sound) const {
    if (const auto& play = MediaOf(*this).playSound)
        play(sound);
}

void RewardItemDisplay::Update() {
    if (_cardSize.IsAtRest())
        return;
    _cardSize.Advance(GetScene().clock.unscaledDelta);
    _card->scale = {_cardSize.value, _cardSize.value, 1};
}

} // namespace warren
