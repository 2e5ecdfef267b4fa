#pragma once

#include "backend/records/Login.h"
#include "engine/Component.h"
#include "engine/Event.h"

#include <string_view>
#include <vector>

namespace warren {

class NonConsumableItemCardToggle;

// Over the tabs of a player's page: his rabbit on its stage. The tabs themselves say how much is behind them.
class ProfileHeader final : public Component {
public:
    void Configure(const GetProfileResponse& profile);
    void UpdateCountTexts(const UserData& counts) const;
    void ShowDeeds(const GetProfileResponse& profile) const;

    void OnCreate() override;
    void OnDestroy() override { _subscriptions.clear(); }

private:
    void ShowCount(std::string_view place, int64_t count) const;

    NonConsumableItemCardToggle* _rabbitCard = nullptr;
    bool _isOwn = false;
    std::vector<Subscription> _subscriptions;
};

} // namespace warren
