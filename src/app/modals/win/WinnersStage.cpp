#include "app/modals/win/WinnersStage.h"

#include "app/items/ItemSkeletonGraphic.h"
#include "backend/records/UserData.h"
#include "core/Device.h"
#include "engine/ListenWhileAlive.h"
#include "ui/Canvas.h"
#include "ui/Child.h"
#include "ui/panels/ModalDisplayer.h"

namespace warren {

namespace {

// Puts the stage on top of the modal, or to its left if the screen is too low for both. Neither covers the menu button
// at the right.
class StagePlace final : public Component {
public:
    void OnCreate() override {
        _modal = GetComponent<Element>();
        _stage = &Child<Element>(*this, "stage");
        _usualModal = _modal->GetPlace();
        _overModal = _stage->GetPlace();
        _screen = ListenWhileAlive(*this, _modal->GetCanvas()->onScreenChanged, [this] { Choose(); });
        Choose();
    }

private:
    void Choose() const {
        constexpr float Low = 640;
        constexpr float RoomOfMenuButton = 70;
        constexpr float BesideModal = -170;
        constexpr float AboveEdge = 70;
        // Leaves space for another panel below the modal. The stage above the modal stays fully visible.
        constexpr float OverNeighbour = 18;
        Place& card = _modal->EditPlace();
        Place& stage = _stage->EditPlace();
        card = _usualModal;
        stage = _overModal;
        if (Device::IsPortrait(_modal->GetCanvas()->GetScreen()))
            card.margin.bottom = OverNeighbour;
        if (_modal->GetCanvas()->Root().GetPlace().height >= Low)
            return;
        card.x = AlignX::Right;
        card.margin = {.right = RoomOfMenuButton};
        stage.x = AlignX::Left;
        stage.y = AlignY::Bottom;
        stage.margin = {.left = BesideModal, .bottom = AboveEdge};
    }

    Element* _modal = nullptr;
    Element* _stage = nullptr;
    Place _usualModal;
    Place _overModal;
    Subscription _screen;
};

} // namespace

void WinnersStage::ShowRabbit(const Modal& modal) {
    modal.Owner().AddComponent<StagePlace>();
    auto& winner = ItemSkeletonGraphic::In(modal, "rabbit");
    winner.Configure(UserData::Current().equippedRabbit, "front");
    winner.Play("celebrate_south");
}

} // namespace warren
