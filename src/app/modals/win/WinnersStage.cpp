#include "app/modals/win/WinnersStage.h"

#include "app/items/ItemSkeletonGraphic.h"
#include "backend/records/UserData.h"
#include "ui/Canvas.h"
#include "ui/Child.h"
#include "ui/panels/ModalDisplayer.h"

namespace warren {

namespace {

// A phone that is held sideways has no room over a modal, which needs all its height: the stage stands beside it then.
class StagePlace final : public Component {
public:
    void OnCreate() override {
        _modal = GetComponent<Element>();
        _stage = &Child<Element>(*this, "stage");
        _marginOverModal = _modal->GetPlace().margin.top;
        _overModal = _stage->GetPlace();
        _screen = _modal->GetCanvas()->onScreenChanged.Add([this] { Choose(); });
        Choose();
    }

private:
    void Choose() const {
        constexpr float Low = 640;
        constexpr float BesideModal = -170;
        constexpr float AboveEdge = 70;
        const bool isLow = _modal->GetCanvas()->Root().GetPlace().height < Low;
        _modal->EditPlace().margin.top = isLow ? 0 : _marginOverModal;
        Place& place = _stage->EditPlace();
        place = _overModal;
        if (!isLow)
            return;
        place.x = AlignX::Left;
        place.y = AlignY::Bottom;
        place.margin = {.left = BesideModal, .bottom = AboveEdge};
    }

    Element* _modal = nullptr;
    Element* _stage = nullptr;
    float _marginOverModal = 0;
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
