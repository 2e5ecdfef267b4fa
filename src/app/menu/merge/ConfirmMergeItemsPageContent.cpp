/*
 * Merges the chosen items on the server and plays the result as an animation. Configure makes a
 * card for each item, and the confirm button starts Merge, which sends the request, hides the
 * buttons, lets the figures hop into the present and opens it. The present then calls
 * OnItemRevealed, which leads to the final sheet in DisplayDone. From the response on, _merged
 * holds the new item, and the inactive back button marks that the animation is still running.
 */
#include "app/menu/merge/ConfirmMergeItemsPageContent.h"

#include "app/items/ItemExtensions.h"
#include "app/items/ItemSkeletonGraphic.h"
#include "app/items/NonConsumableItemCardToggle.h"
#include "app/modals/rewards/RewardItemDisplay.h"
#include "backend/kingdom/ZBPRemoteInventoryManager.h"
#include "core/BehaviourExtensions.h"
#include "core/SharedRandom.h"
#include "shell/App.h"
#include "shell/Toast.h"
#include "shell/loading/SceneTransitioner.h"
#include "ui/Button.h"
#include "ui/Canvas.h"
#include "ui/Child.h"
#include "ui/GraphicExtensions.h"
#include "ui/Label.h"
#include "ui/Picture.h"
#include "ui/pullout/PulloutMenu.h"
#include "ui/pullout/PulloutPage.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <utility>

namespace warren {

namespace {

// Moves the figure in an arc into the present, where it disappears. `progress` goes from 0 to 1.
void Hop(SceneObject& figure, Vector2 way, float progress) {
    constexpr float Height = 90;
    constexpr float SmallEnough = 0.35f;
    // A half sine wave: 0 at the start, 90 in the middle of the way and 0 again at the end.
    const float up = Height * std::sin(progress * std::numbers::pi_v<float>);
    figure.SetLocalPosition({way.x * progress, way.y * progress + up, 0});
    // Shrinks slowly at first, then faster, because progress is squared: about 0.84 halfway and
    // 0.35 on arrival.
    const float size = 1 - (1 - SmallEnough) * progress * progress;
    figure.scale = {size, size, 1};
    figure.GetComponent<Element>()->tint.a = progress < 1 ? 1.f : 0.f;
}

} // namespace

void ConfirmMergeItemsPageContent::OnCreate() {
    PulloutPageContent::OnCreate();
    _present = &Child<Element>(*this, "present").Owner().AddComponent<RewardItemDisplay>();
    Child<Button>(*this, "cancel").onClick.AddForever([this] { OnBackPressed(); });
    Child<Button>(*this, "confirm").onClick.AddForever([this] { StartRoutine(Merge()); });
}

// Appends to _cards without clearing it, so it should run once for each page.
void ConfirmMergeItemsPageContent::Configure(const std::vector<InventoryItem>& selected,
                                             const std::function<void()>& back, std::function<void()> done) {
    _selectedItems = selected;
    _done = std::move(done);
    GetPulloutPage()->DisplayBackButton(back);
    SceneObject& area = Child<Element>(*this, "cards").Owner();
    for (const InventoryItem& item : selected) {
        SceneObject& card = GetComponent<Element>()->GetCanvas()->Make("merge_card", &area);
        _cards.push_back(&card.AddComponent<NonConsumableItemCardToggle>());
        _cards.back()->Configure(item);
    }
}

// If the menu was closed during the animation, opens the list of the player's items, which contains the new one.
void ConfirmMergeItemsPageContent::OnEnable() {
    // An item together with a hidden back button means that the merge succeeded but the reveal
    // hasn't happened. The callback owns a copy of _done, so it doesn't depend on this page while
    // `done` opens another one.
    if (_merged.itemInfo && !GetPulloutPage()->BackButton().Owner().IsActive())
        BehaviourExtensions::OnUpdate(*this, [done = _done] { done(); });
}

Routine ConfirmMergeItemsPageContent::Merge() {
    MergeItemsRequest request;
    for (const InventoryItem& item : _selectedItems)
        request.inventoryItemIds.push_back(item.id);
    {
        // Lives until the end of this block, so the activity view is gone before the animation
        // starts.
        const ActivityView::Guard busy = AppOf(*this).DisplayActivityView();
        const auto response = co_await AppOf(*this).Client<ZBPRemoteInventoryManager>().MergeItems(request, this);
        if (response.failure && response.failure->IsRefusal())
            OnBackPressed(); // the player no longer has all of the items
        // Also runs after a refusal, so the player is told why the page went back.
        if (response.failure)
            Toast::DisplayFailure(*response.failure);
        // A response without an item counts as no result: the page keeps its buttons, and no
        // animation starts.
        if (!response.success || !response.success->responseObject.itemInfo)
            co_return;
        _merged = response.success->responseObject;
    }
    HideOptions();
    // The chosen items have been merged, so the player can't return to the selection.
    GetPulloutPage()->DisplayBackButton(_done);
    // Stays hidden until OnItemRevealed. OnEnable relies on this to recognize an interrupted
    // animation.
    GetPulloutPage()->BackButton().Owner().SetActive(false);
    GetPulloutPage()->TitleText().SetText("");
    co_await HopIntoPresent();
    InventoryRewards::Reward reward;
    reward.itemInfo = _merged.itemInfo;
    _present->Configure(reward);
    _present->OpenReward([this] { OnItemRevealed(); });
}

// Makes the buttons invisible but keeps their space, so that the present doesn't move.
void ConfirmMergeItemsPageContent::HideOptions() const {
    auto& options = Child<Element>(*this, "options");
    options.tint.a = 0;
    // Invisible buttons could still be pressed, and "confirm" would start a second merge.
    for (const char* button : {"cancel", "confirm"})
        Child<Button>(options, button).SetInteractable(false);
}

// Finishes when the last figure has arrived. Without cards, it finishes at once.
Routine ConfirmMergeItemsPageContent::HopIntoPresent() {
    constexpr float Fading = 12;
    struct Hopper {
        SceneObject* figure;
        Vector2 way;
        float duration;
    };
    std::vector<Hopper> hoppers;
    const auto& playSound = MediaOf(*this).playSound;
    const Vector2 present = _present->GetComponent<Element>()->MiddleOnCanvas();
    for (NonConsumableItemCardToggle* card : _cards) {
        GraphicExtensions::AnimateAlpha(*card->GetComponent<Picture>(), Fading, 1, 0, EaseFunction::Linear);
        for (const char* part : {"backdrop", "number", "stars"})
            Child<Element>(*card, part).Owner().SetActive(false);
        // Measured before the figures move, from the middle of the figure to the middle of the
        // present. Hop scales this way by the progress.
        const Vector2 way = present - card->Figure().GetComponent<Element>()->MiddleOnCanvas();
        // Different durations let the figures arrive one after the other although they start
        // together.
        hoppers.push_back({&card->Figure().Owner(), way, SharedRandom::Between(0.7f, 1.2f)});
    }
    size_t arrived = 0;
    for (float time = 0; arrived < hoppers.size(); time += GetScene().clock.unscaledDelta) {
        // Counted anew in each frame and compared with the count of the previous frame. With
        // durations of 0.8 and 1.0, the count becomes 1 in the first frame at or after 0.8 and 2
        // at or after 1.0, so the sound plays twice. Figures that arrive in the same frame share
        // one sound.
        size_t inside = 0;
        for (const Hopper& hopper : hoppers) {
            const float progress = std::min(time / hopper.duration, 1.f);
            Hop(*hopper.figure, hopper.way, progress);
            inside += progress < 1 ? 0 : 1;
        }
        if (inside > arrived && playSound)
            playSound("gift_rattle");
        arrived = inside;
        co_await NextFrame();
    }
}

void ConfirmMergeItemsPageContent::OnItemRevealed() {
    const bool isRing = _merged.itemInfo->itemClass == ItemClass::Ring;
    GetPulloutPage()->TitleText().SetTerm(isRing ? "Pullout/Merge/YOUR_NEW_RING" : "Pullout/Merge/YOUR_NEW_RABBIT");
    Toast::DisplaySuccess("Pullout/Merge/MERGE_SUCCESSFUL");
    // Ends the state that OnEnable checks for, so reopening the menu no longer leaves this page.
    GetPulloutPage()->BackButton().Owner().SetActive(true);
    // Gives the player time to look at the new item.
    BehaviourExtensions::InSeconds(*this, 1.2f, [this] { DisplayDone(); });
    // Runs on the transitioner instead of this page and captures nothing, so the message doesn't
    // depend on the page still being open. At 3.25 seconds, it comes about two seconds after the
    // sheet.
    if (_merged.raffleTicketsEarned > 0)
        BehaviourExtensions::InSeconds(AppOf(*this).Transitioner(), 3.25f,
                                       [] { Toast::DisplaySuccess("Pullout/Merge/RAFFLE_TICKET_EARNED"); });
}

void ConfirmMergeItemsPageContent::DisplayDone() {
    PulloutActionSheet& sheet = GetPulloutPage()->ActionSheet();
    sheet.Configure([this](PulloutActionSheet&) { OnBackPressed(); });
    // Clears the old text, because the name is delivered through a callback.
    sheet.Text().SetText("");
    ItemExtensions::GetFormattedName(*_merged.itemInfo, *this, true,
                                     [&sheet](const std::string& name) { sheet.Text().SetRichText(name); });
    Child<Label>(sheet.PrimaryButton(), "text").SetTerm("DONE");
    sheet.SetSecondaryButtonActive(false);
    ItemExtensions::DisplayItemPreview(sheet, *_merged.itemInfo);
    sheet.Display();
    // Hides the new item on the page, because it would stick out behind the sheet, which shows it, too.
    Element& present = *_present->GetComponent<Element>();
    present.tint.a = 0;
    // The handler refers to an element of this page, so the page keeps the subscription.
    _sheetDismissed = sheet.onDidDismiss.Add([&present](PulloutActionSheet&) { present.tint.a = 1; });
}

} // namespace warren
