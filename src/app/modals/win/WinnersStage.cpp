#include "app/modals/win/WinnersStage.h"

#include "app/items/ItemSkeletonGraphic.h"
#include "backend/records/UserData.h"
#include "ui/Canvas.h"
#include "ui/Child.h"
#include "ui/panels/ModalDisplayer.h"

namespace warren {

namespace {

// A phone that is held sideways has none over a modal, which needs all its height.
void StandWhereThereIsRoom(const Modal& modal) {
    constexpr float Low = 640;
    constexpr float BesideModal = -170;
    constexpr float AboveEdge = 70;
    auto& stage = Child<Element>(modal, "stage");
    if (stage.GetCanvas()->Root().Size().y >= Low)
        return;
    modal.GetComponent<Element>()->EditPlace().margin.top = 0;
    Place& place = stage.EditPlace();
    place.x = AlignX::Left;
    place.y = AlignY::Bottom;
    place.margin = {.left = BesideModal, .bottom = AboveEdge};
}

} // namespace

void WinnersStage::ShowRabbit(const Modal& modal) {
    StandWhereThereIsRoom(modal);
    auto& winner = ItemSkeletonGraphic::In(modal, "rabbit");
    winner.Configure(UserData::Current().equippedRabbit, "front");
    winner.Play("celebrate_south");
}

} // namespace warren
