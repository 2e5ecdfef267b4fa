#pragma once

#include "backend/records/Login.h"
#include "engine/Component.h"
#include "engine/Event.h"

#include <string_view>
#include <vector>

namespace warren {

class NonConsumableItemCardToggle;

// The rabbit of a player on its stage, above the tabs of the player's page. Fills in the counts on the tabs, too.
class ProfileHeader final : public Component {
public:
    void Configure(const GetProfileResponse& profile);
    void UpdateCountTexts(const UserData& counts) const;
    void ShowAchievements(const GetProfileResponse& profile) const;

    void OnCreate() override;
    void OnDestroy() override { _subscriptions.clear(); }

private:
    void ShowCount(std::string_view place, int64_t count) const;

    NonConsumableItemCardToggle* _rabbitCard = nullptr;
    bool _isOwn = false;
    std::vector<Subscription> _subscriptions;
};

} // namespace warren
