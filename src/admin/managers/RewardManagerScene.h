#pragma once

#include "admin/toolkit/ContentManagerScene.h"
#include "backend/records/Reward.h"

namespace warren {

// Edits the rewards in presents and eggs, and how likely each of them is.
class RewardManagerScene final : public ContentManagerScene<Reward> {
    RemotePublishableContentManager<Reward>& RemoteContentManager() const override;
    std::string ListTitle() const override { return "Rewards"; }
    AdminRow Describe(const Reward& reward) const override;
    void Fill(Form& form, Reward& reward) override;
    void AddActions() override;
};

} // namespace warren
