/*
 * Leads the player from wrapped presents to their contents. Configure builds one RewardItemDisplay
 * for each reward and sets the action button to Claim, which asks the backend if needed and then
 * starts the opening animation. Each display reports back when its gift appears, and the last
 * report sets the texts, offers the prize and turns the action button into a way out. A bought
 * item skips Claim: OnStart opens its box directly. The order of _rewards matters, because
 * ConfigureRewards moves a prize to the front and OfferToWear looks only there.
 */
#include "app/modals/rewards/RewardModal.h"

#include "app/items/ItemExtensions.h"
#include "app/items/PutOn.h"
#include "app/items/RarityExtensions.h"
#include "app/modals/rewards/RewardItemDisplay.h"
#include "backend/items/RemoteItemManager.h"
#include "backend/kingdom/KingdomContext.h"
#include "backend/kingdom/ZBPRemoteInventoryManager.h"
#include "backend/records/UserData.h"
#include "core/TransformExtensions.h"
#include "shell/App.h"
#include "shell/Toast.h"
#include "shell/menu/PulloutMenuScene.h"
#include "shell/menu/ZBPageData.h"
#include "ui/Button.h"
#include "ui/ButtonExtensions.h"
#include "ui/Canvas.h"
#include "ui/Child.h"
#include "ui/Label.h"
#include "ui/Layout.h"
#include "ui/TextLinkClickHandler.h"
#include "ui/keys/FormNavigation.h"
#include "ui/panels/ActivityView.h"

#include <algorithm>
#include <cctype>
#include <utility>

namespace warren {

namespace {

// Builds the term of the description. A class "hat" would give "Modal/HAT_DESC", while rings have
// a term of their own.
std::string DescriptionTerm(std::string_view itemClass) {
    if (itemClass == ItemClass::Ring)
        return "Pullout/MyItems/RING_DESCRIPTION";
    std::string name(itemClass);
    std::ranges::transform(name, name.begin(), [](unsigned char c) { return static_cast<char>(std::toupper(c)); });
    return "Modal/" + name + "_DESC";
}

bool IsWorn(const ItemInfo& item) {
    const Item& rabbit = UserData::Current().equippedRabbit;
    // A ring is compared with the ring that the rabbit wears, which may be null, and anything else
    // with the rabbit itself.
    const ItemInfo* worn = item.itemClass == ItemClass::Ring ? rabbit.equippedRing.get() : &rabbit;
    return worn && worn->skinName == item.skinName;
}

bool IsPrize(const InventoryRewards::Reward& reward) {
    return reward.itemInfo && ItemClass::IsItemItemClass(reward.itemInfo->itemClass);
}

} // namespace

void RewardModal::OnCreate() {
    Modal::OnCreate();
    // Checks the button, because a controller raises this event even while the button is hidden.
    onCloseButtonPressed.AddForever([this] {
        if (IsCloseButtonEnabled())
            EndFlow();
    });
    DescriptionText().GetComponent<TextLinkClickHandler>()->Configure([this](const std::string& id) {
        if (id == "market")
            LeadToMarket();
    });
}

void RewardModal::Configure(std::vector<InventoryRewards::Reward> rewards, std::function<void()> onFlowComplete) {
    _rewards = std::move(rewards);
    _onFlowComplete = std::move(onFlowComplete);
    _openedCount = 0;
    _isComplete = false;
    ConfigureRewards();
    SetAction(_rewards.size() < 2 ? "Modal/REVEAL_REWARD" : "Modal/REVEAL_REWARDS", [this] { StartRoutine(Claim()); });
}

void RewardModal::ConfigureBought(const ItemInfo& item) {
    // Passes no inventory item, so there is nothing to claim. This call also creates the display
    // whose label is changed below.
    Configure({{.inventoryItem = {}, .itemInfo = item}}, {});
    // Has to be set before OnStart, which opens the box by itself just for purchases.
    _isBought = true;
    auto& name = Child<Label>(*_displays.front(), "name");
    name.SetTerm("Pullout/MyItems/EQUIPPED");
    // Shows that the item is equipped. The backend equips a purchase immediately, unless the player already had the
    // same item.
    name.Owner().SetActive(IsWorn(item));
    ItemExtensions::GetFormattedName(item, *this, false, [this](const std::string& name) {
        HeaderText().SetTerm("Store/ITEM_PURCHASED_FORMAT");
        HeaderText().SetRichParam("0", name);
    });
}

void RewardModal::OnStart() {
    Modal::OnStart();
    if (!_isBought)
        return;
    // Replaces the claim action by Close before the box opens, so the button of a purchase doesn't
    // start Claim.
    DisplayCompleteLayout();
    StartRoutine(PlayOpenRewardsAnimation());
}

// Puts rabbits and rings first: the first reward is shown large, above the others.
void RewardModal::ConfigureRewards() {
    auto& grid = Child<Grid>(*this, "rewards");
    auto& prize = Child<Element>(*this, "prize").Owner();
    TransformExtensions::DestroyChildren(grid.Owner());
    TransformExtensions::DestroyChildren(prize);
    _displays.clear();
    // Keeps the given order within both groups: other A, ring, other B becomes ring, other A,
    // other B.
    std::ranges::stable_partition(_rewards, IsPrize);
    // Without the check, 0 - 1 would wrap around to a huge size_t.
    const size_t others = _rewards.empty() ? 0 : _rewards.size() - 1;
    prize.SetActive(!_rewards.empty());
    grid.Owner().SetActive(others > 0);
    // The width follows the number of presents below the prize: 2 rewards leave one cell of 150, 5
    // leave four of 100, and 3 leave two of 80.
    grid.cellWidth = others == 1 ? 150 : others == 4 ? 100 : 80;
    for (const InventoryRewards::Reward& reward : _rewards) {
        const bool isFirst = _displays.empty();
        AddDisplay(isFirst ? "prize_reward_item" : "reward_item", isFirst ? prize : grid.Owner(), reward);
    }
}

void RewardModal::AddDisplay(std::string_view name, SceneObject& parent, const InventoryRewards::Reward& reward) {
    auto& display = GetComponent<Element>()->GetCanvas()->Make<RewardItemDisplay>(name, &parent);
    display.Configure(reward);
    // Has to come before push_back, since an empty list marks the first display.
    display.isFirst = _displays.empty();
    _displays.push_back(&display);
}

void RewardModal::SetAction(std::string_view term, std::function<void()> action) {
    Child<Label>(ActionButton(), "text").SetTerm(term);
    // The old action must go, or one press would both claim again and close.
    onActionButtonPressed.Clear();
    onActionButtonPressed.AddForever(std::move(action));
}

Routine RewardModal::Claim() {
    std::vector<std::string> ids;
    for (const InventoryRewards::Reward& reward : _rewards) {
        if (reward.inventoryItem && reward.inventoryItem->IsClaimable())
            ids.push_back(reward.inventoryItem->id);
    }
    const bool isClaimed = _rewards.empty() || !_rewards[0].inventoryItem || !_rewards[0].inventoryItem->IsClaimable();
    ActionButton().SetInteractable(false); // a second request would fail, because everything is already claimed
    if (!isClaimed) {
        const ActivityView::Guard busy = AppOf(*this).DisplayActivityView();
        const auto result = co_await AppOf(*this).Client<ZBPRemoteInventoryManager>().ClaimBatch(ids, this);
        if (result.failure)
            OnRewardError(*result.failure);
        if (!result.success) {
            // Enables a retry: the button still has the claim action, unless OnRewardError has
            // already changed it to Continue.
            ActionButton().SetInteractable(true);
            co_return;
        }
        KingdomContext::Instance().OnRewardsClaimed(ids);
        // A message takes the place of the animation: the boxes stay closed, and the action button
        // becomes Continue.
        if (const std::string& message = result.success->responseObject.claimMessage; !message.empty()) {
            DisplayCompleteLayout(); // the player has claimed the present on another device
            Toast::DisplayErrorText(message);
            co_return;
        }
    }
    StartRoutine(PlayOpenRewardsAnimation());
}

// Opens the presents one after the other, so that the player can look at each.
Routine RewardModal::PlayOpenRewardsAnimation() {
    constexpr float SecondsBetween = 0.5f;
    if (!_isBought) // blocks the button until all presents are open, except after a purchase, whose content is known
        onActionButtonPressed.Clear();
    if (const auto& play = MediaOf(*this).playSound)
        play("gift_rattle");
    // Without displays no completion would ever run, so the way out has to be shown here.
    if (_displays.empty())
        DisplayCompleteLayout();
    for (RewardItemDisplay* display : _displays) {
        // The wait runs from start to start and not until a gift appears: three presents start to
        // open at about 0, 0.5 and 1 seconds. The loop holds iterators into _displays, so the list
        // must not change meanwhile.
        display->OpenReward([this] { OnOpenRewardAnimationComplete(); });
        co_await RealSeconds{SecondsBetween};
    }
}

void RewardModal::OnOpenRewardAnimationComplete() {
    if (const auto& play = MediaOf(*this).playSound)
        play("reward_open");
    // Counts gifts instead of watching the last display, since animations can differ in length.
    // With three displays, the first two calls stop here.
    if (++_openedCount < _displays.size())
        return;
    // A purchase already has its header. For other rewards, the wear button must be active before
    // DisplayCompleteLayout, which then selects it in the form.
    if (!_isBought) {
        ConfigureText();
        OfferToWear();
    }
    DisplayCompleteLayout();
}

void RewardModal::ConfigureText() {
    DescriptionText().Owner().SetActive(true);
    if (_rewards.size() != 1) {
        HeaderText().SetTerm("Modal/YOUR_REWARDS");
        const bool hasRing = std::ranges::any_of(_rewards, [](const InventoryRewards::Reward& reward) {
            return reward.itemInfo && reward.itemInfo->itemClass == ItemClass::Ring;
        });
        DescriptionText().SetTerm(hasRing ? DescriptionTerm(ItemClass::Ring) : "Modal/REWARDS_DESC");
        return;
    }
    const InventoryRewards::Reward& reward = _rewards[0];
    const std::string itemClass = reward.itemInfo        ? reward.itemInfo->itemClass
                                  : reward.inventoryItem ? reward.inventoryItem->itemClass
                                                         : std::string();
    DescriptionText().SetTerm(DescriptionTerm(itemClass));
    // Shows the common title first. The lookup below replaces it once the rarity arrives.
    HeaderText().SetTerm(RarityExtensions::ToFoundTitleTerm(Rarity::Common, itemClass));
    if (!reward.itemInfo)
        return;
    RemoteItemManager::GetItemRarity(itemClass, reward.itemInfo->skinName, this, [this, itemClass](Rarity rarity) {
        HeaderText().SetTerm(RarityExtensions::ToFoundTitleTerm(rarity, itemClass));
    });
}

void RewardModal::DisplayCompleteLayout() {
    _isComplete = true;
    SetCloseButtonEnabled(true);
    ActionButton().SetInteractable(true);
    SetAction("Modal/CONTINUE", [this] { Close(); });
    auto& wear = Child<Button>(*this, "wear");
    Form().BeginSelectionAt(wear.Owner().IsActive() ? &wear : &ActionButton());
}

// If there is nothing left to claim, the player can go on, and finds the rewards in the menu. After other failures the
// player can try again, or close the modal and claim them later.
void RewardModal::OnRewardError(const RequestFailureInfo& failure) {
    constexpr int NothingToClaim = 400;
    SetCloseButtonEnabled(true);
    if (failure.Says(NothingToClaim))
        DisplayCompleteLayout();
    Toast::DisplayFailure(failure);
}

// Opens the market in the menu. The scene behind the modal waits until the menu is closed.
void RewardModal::LeadToMarket() {
    auto* scene = GetScene().Find<PulloutMenuScene>();
    Close();
    if (scene)
        scene->DisplayPulloutMenu(ZBPageData::ItemsPageData());
}

// Offers to equip the prize, because most players want that. It can also be done later in the menu.
void RewardModal::OfferToWear() {
    // A prize anywhere in the list has been moved to the front, so one check is enough. It also
    // makes sure that itemInfo is set.
    if (_rewards.empty() || !IsPrize(_rewards.front()))
        return;
    auto& wear = Child<Button>(*this, "wear");
    wear.Owner().SetActive(true);
    Child<Label>(wear, "text").SetTerm(ItemClassExtensions::ToWearTerm(_rewards.front().itemInfo->itemClass));
    ButtonExtensions::MakeGoldButton(ActionButton());
    wear.onClick.AddForever([this, item = *_rewards.front().itemInfo] { StartRoutine(Wear(item)); });
}

// Takes the item by value, because a coroutine may outlive its caller's argument. The modal stays
// open if PutOn reports false.
Routine RewardModal::Wear(ItemInfo prize) {
    if (co_await PutOn(std::move(prize), *this))
        Close();
}

void RewardModal::EndFlow() {
    // Empties the member first, so a repeated close event can't run the completion twice.
    if (const auto completion = std::exchange(_onFlowComplete, nullptr))
        completion();
}

} // namespace warren
