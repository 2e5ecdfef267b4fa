#pragma once

#include "backend/records/Inventory.h"
#include "ui/panels/ModalDisplayer.h"

#include <functional>
#include <vector>

namespace warren {

class RewardItemDisplay;
struct RequestFailureInfo;

// Presents for the player to open. They are claimed from the backend when the player opens them.
//
//     auto& modal = Modals().Create<RewardModal>("RewardModal");
//     modal.Configure(answer.rewards, [this] { LoadNextLevel(); });
//     Modals().DisplayModal(modal);
class RewardModal final : public Modal {
public:
    // `onFlowComplete` runs once, when the player is done and the modal is already closing.
    void Configure(std::vector<InventoryRewards::Reward> rewards, std::function<void()> onFlowComplete);

    // Shows an item that the player has bought. Its box opens by itself.
    void ConfigureBought(const ItemInfo& item);

    // Shows the buttons for leaving, whether the presents have been opened or not.
    void DisplayCompleteLayout();
    bool IsComplete() const { return _isComplete; }

    void OnCreate() override;
    void OnStart() override;

private:
    void ConfigureRewards();
    void AddDisplay(std::string_view name, SceneObject& parent, const InventoryRewards::Reward& reward);
    void SetAction(std::string_view term, std::function<void()> action);
    Routine Claim();
    Routine PlayOpenRewardsAnimation();
    void OnOpenRewardAnimationComplete();
    void OnRewardError(const RequestFailureInfo& failure);
    void ConfigureText();
    void LeadToMarket();
    void OfferToWear();
    Routine Wear(ItemInfo prize);
    void EndFlow();

    std::vector<InventoryRewards::Reward> _rewards;
    std::vector<RewardItemDisplay*> _displays;
    std::function<void()> _onFlowComplete;
    size_t _openedCount = 0;
    bool _isComplete = false;
    bool _isBought = false;
};

} // namespace warren
