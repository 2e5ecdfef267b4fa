#include "app/modals/win/WinnersStage.h"

#include "app/items/ItemSkeletonGraphic.h"
#include "backend/records/UserData.h"
#include "ui/panels/ModalDisplayer.h"

namespace warren {

void WinnersStage::ShowRabbit(const Modal& modal) {
    auto& winner = ItemSkeletonGraphic::In(modal, "rabbit");
    winner.Configure(UserData::Current().equippedRabbit, "front");
    winner.Play("celebrate_south");
}

} // namespace warren
