/*
 * Draws the equipped rabbit as soon as the object is enabled, then redraws it on each update until
 * OnDisable() drops the subscription.
 */
#include "app/items/OwnRabbit.h"

#include "app/items/ItemSkeletonGraphic.h"
#include "backend/records/UserData.h"
#include "engine/ListenWhileAlive.h"

namespace warren {

void OwnRabbit::OnEnable() {
    const auto show = [this](const Item& rabbit) {
        ItemSkeletonGraphic::In(*this, "figure").Configure(rabbit, "front");
    };
    show(UserData::Current().equippedRabbit);
    _equipped = ListenWhileAlive(*this, UserData::OnEquippedRabbitUpdated(), show);
}

} // namespace warren
