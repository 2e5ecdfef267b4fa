#include "admin/managers/RewardManagerScene.h"

#include "backend/ContentManagers.h"
#include "core/IntExtensions.h"

namespace warren {

RemotePublishableContentManager<Reward>& RewardManagerScene::Contents() const {
    return App::Instance()->Client<RemoteRewardManager>();
}

AdminRow RewardManagerScene::Describe(const Reward& reward) const {
    const std::string rate = reward.IsPublished() ? IntExtensions::WithDecimals(reward.dropRate, 1) + "%" : "-";
    return {.title = IntExtensions::ToLocaleString(reward.uses) + " " + reward.itemClass,
            .detail = "weight " + std::to_string(reward.dropWeight) + ", " + rate};
}

void RewardManagerScene::Fill(Form& form, Reward& reward) {
    form.AddChoice("Gives", {"gold", "gem", "hint", "slowtime"}, reward.itemClass);
    form.AddNumber("How many", reward.uses, 1);
    form.AddNumber("Weight", reward.dropWeight);
}

void RewardManagerScene::AddActions() {
    AddListAction("Republish all", [this] {
        Request<bool>(App::Instance()->Client<RemoteRewardManager>().RepublishAll(),
                      [this](bool) { ReloadCollectionView(); });
    });
}

} // namespace warren
