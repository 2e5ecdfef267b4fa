#include "app/menu/profile/ProfileHeader.h"

#include "app/items/NonConsumableItemCardToggle.h"
#include "backend/kingdom/ZBPRemoteLevelManager.h"
#include "core/IntExtensions.h"
#include "engine/RecordJson.h"
#include "shell/App.h"
#include "ui/Child.h"
#include "ui/Label.h"

namespace warren {

namespace {

constexpr std::string_view LevelsCount = "levels/number";

} // namespace

void ProfileHeader::OnCreate() {
    _rabbitCard = &Child<Element>(*this, "stage").Owner().AddComponent<NonConsumableItemCardToggle>();
}

void ProfileHeader::Configure(const GetProfileResponse& profile) {
    _rabbitCard->Configure(profile.user.equippedRabbit.value_or(Item{}));
    UpdateCountTexts(profile.userData);
    const auto appData = FromJson<ZBPUserAppData>(profile.userAppData.text);
    ShowCount(LevelsCount, appData ? appData->publishedLevelsCount : 0);
    if (profile.user.id != User::Current().id)
        return;
    _subscriptions.push_back(
        UserData::OnEquippedRabbitUpdated().Add([this](const Item& rabbit) { _rabbitCard->Configure(rabbit); }));
    _subscriptions.push_back(App::Instance()->Client<ZBPRemoteLevelManager>().onPublishedLevelsCountChanged.Add(
        [this](int32_t count) { ShowCount(LevelsCount, count); }));
}

void ProfileHeader::UpdateCountTexts(const UserData& counts) const {
    ShowCount("items/number", counts.itemsCount);
    ShowCount("followers/number", counts.followersCount);
    ShowCount("following/number", counts.followingCount);
}

void ProfileHeader::ShowCount(std::string_view place, int32_t count) const {
    Child<Label>(*this, place).SetText(IntExtensions::ToLocaleString(count));
}

} // namespace warren
