#pragma once

#include "backend/records/Inventory.h"
#include "engine/Component.h"
#include "ui/Spring.h"

#include <functional>

namespace warren {

class RigPicture;

// A wrapped present, which shows its content once it is opened. Made from the template "reward_item".
class RewardItemDisplay final : public Component {
public:
    bool isFirst = true; // opens with a special sound and a stronger vibration

    void Configure(const InventoryRewards::Reward& reward);

    // Opens the present. Later calls do nothing. The completion runs when the gift appears.
    void OpenReward(std::function<void()> completion);

    void OnCreate() override;
    void Update() override;

private:
    void ShowGift();
    void RemoveBox();
    void Play(std::string_view sound) const;

    bool _isOpened = false;
    std::function<void()> _completion;

    RigPicture* _box = nullptr;
    SceneObject* _card = nullptr;
    Spring _cardSize{.stiffness = 260, .bounce = 0.6f};
};

} // namespace warren
