#include "app/menu/profile/ProfileHeader.h"

#include "app/items/NonConsumableItemCardToggle.h"
#include "core/IntExtensions.h"
#include "ui/Child.h"
#include "ui/Label.h"

namespace warren {

void ProfileHeader::OnCreate() {
    _rabbitCard = &Child<Element>(*this, "stage").Owner().AddComponent<NonConsumableItemCardToggle>();
}

void ProfileHeader::Configure(const GetProfileResponse& profile) {
    _rabbitCard->Configure(profile.user.equippedRabbit.value_or(Item{}));
    UpdateCountTexts(profile.userData);
    if (profile.user.id == User::Current().id)
        _rabbitUpdated =
            UserData::OnEquippedRabbitUpdated().Add([this](const Item& rabbit) { _rabbitCard->Configure(rabbit); });
}

void ProfileHeader::UpdateCountTexts(const UserData& counts) const {
    const auto show = [this](const char* tab, int32_t count) {
        Child<Label>(*this, tab).SetText(IntExtensions::ToLocaleString(count));
    };
    show("items/number", counts.itemsCount);
    show("followers/number", counts.followersCount);
    show("following/number", counts.followingCount);
}

} // namespace warren
