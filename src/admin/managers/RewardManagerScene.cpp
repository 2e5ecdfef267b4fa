/*
 * Supplies what the general content manager needs for rewards: the client, the text of a row, the
 * form and the action for republishing. Describe is used for the list as well as for the heading
 * of the form, so both show a reward in the same way.
 */
#include "admin/managers/RewardManagerScene.h"

#include "admin/toolkit/ItemClassNames.h"
#include "app/items/ItemExtensions.h"
#include "app/items/ItemSkeletonGraphic.h"
#include "backend/ContentManagers.h"
#include "core/IntExtensions.h"
#include "shell/Program.h"

#include <algorithm>
#include <array>

namespace warren {

namespace {

// The item classes that a reward can contain. A player can own any number of these items.
constexpr std::array ItemClassOptions = {ItemClass::Gold, ItemClass::Gem, ItemClass::Hint, ItemClass::SlowTime,
                                         ItemClass::WhitelistKey};

} // namespace

RemotePublishableContentManager<Reward>& RewardManagerScene::RemoteContentManager() const {
    return AppOf(*this).Client<RemoteRewardManager>();
}

// A published reward with weight 20 and a drop rate of 12.5 has the detail "weight 20, 12.5%", a
// draft "weight 20, draft". The class name is in the plural unless there is exactly one use.
AdminRow RewardManagerScene::Describe(const Reward& reward) const {
    const Terms& terms = AppOf(*this).GetProgram().GetMedia().GetTerms();
    AdminRow row{.title = IntExtensions::ToLocaleString(reward.uses) + " " +
                          ItemClassExtensions::ToLocalizedString(reward.itemClass, reward.uses != 1, terms),
                 .detail = "weight " + std::to_string(reward.dropWeight) + ", " +
                           (reward.IsPublished() ? IntExtensions::WithDecimals(reward.dropRate, 1) + "%" : "draft"),
                 .isPublished = reward.IsPublished()};
    // Fill dereferences the figure without a check, so it must be set for every reward.
    row.figure.emplace().itemClass = reward.itemClass;
    return row;
}

void RewardManagerScene::Fill(Form& form, Reward& reward) {
    std::vector<std::string> names;
    for (const char* itemClass : ItemClassOptions)
        names.push_back(NameOfItemClass(itemClass));
    ItemSkeletonGraphic& figure = form.AddFigure();
    // Reads the reward through a reference, so each call shows the values as they are edited at
    // that moment.
    const auto show = [this, &form, &reward, &figure] {
        const AdminRow row = Describe(reward);
        form.ShowTitle(row.title);
        figure.Configure(*row.figure, "front");
    };
    show();
    // The names were added in the order of ItemClassOptions, so one index serves both: Gem is 1. A
    // class that isn't among the options gives 5, their number.
    const auto chosen = std::ranges::find(ItemClassOptions, reward.itemClass);
    form.AddChoice("Gives", std::move(names), static_cast<int>(chosen - ItemClassOptions.begin()),
                   [&reward, show](int index) {
                       reward.itemClass = ItemClassOptions[static_cast<size_t>(index)];
                       show();
                   });
    // Passes `show`, because the amount is part of the title. The weight below isn't, so it needs
    // no callback.
    form.AddNumber("How many", reward.uses, 1, Form::MaxAmount, show);
    form.AddNumber("Weight", reward.dropWeight);
    form.AddNote(
        "In each egg, and in each present that lies in a level, players find one of the published rewards. One "
        "of weight 20 is drawn twice as often as one of weight 10.");
}

void RewardManagerScene::AddActions() {
    AddPublishAction("Republish all", [this] {
        Request<bool>(AppOf(*this).Client<RemoteRewardManager>().RepublishAll(), [this](bool) {
            ReloadCollectionView([](const std::vector<Reward>& rewards) {
                // Decides by the reloaded rewards and not by the answer, since republishing brings
                // players nothing while all are drafts. An empty list gets the same error message.
                if (std::ranges::any_of(rewards, &Reward::IsPublished))
                    Toast::DisplaySuccessText("Published");
                else
                    Toast::DisplayErrorText("All are drafts: players find none of them. Open one and publish it.");
            });
        });
    });
}

} // namespace warren
