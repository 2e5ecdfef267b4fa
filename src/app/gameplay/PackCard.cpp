#include "app/gameplay/PackCard.h"

#include "app/gameplay/KingdomProgressDisplay.h"
#include "app/items/InventoryHeader.h"
#include "backend/kingdom/KingdomContext.h"
#include "backend/records/UserData.h"
#include "core/Device.h"
#include "engine/Hear.h"
#include "ui/Canvas.h"
#include "ui/Child.h"
#include "ui/Label.h"
#include "ui/panels/DisplayPanel.h"

namespace warren {

void PackCard::OnCreate() {
    _panel = GetComponent<DisplayPanel>();
    _levels = &Child<Element>(*this, "levels").Owner().AddComponent<KingdomProgressDisplay>();
    _gold = &Child<Element>(*this, "gold").Owner().AddComponent<InventoryHeaderBadge>();
}

void PackCard::Show(std::string_view levelId) {
    constexpr float AboveLevelName = 62; // which stands in the middle of an upright screen
    const KingdomContext& context = KingdomContext::Instance();
    const auto pack = context.GetLevelPackProgress(context.GetLevelPackIdForLevelId(levelId));
    Child<Label>(*this, "name").SetText(context.GetDisplayNameForLevelPackId(pack->id));
    _levels->Show(*pack, levelId, "pack_card_mark");
    _gold->SetCount(UserData::Current().inventory.gold);
    Element& element = *GetComponent<Element>();
    if (Device::IsPortrait(element.GetCanvas()->GetScreen()))
        element.EditPlace().margin.bottom = AboveLevelName;
}

void PackCard::Display(std::string_view nextLevelId) {
    Show(nextLevelId);
    ListenToGold();
    _panel->Display();
}

void PackCard::DisplayWin(std::string_view levelId) {
    Show(levelId);
    StartRoutine(Celebrate(std::string(levelId)));
}

void PackCard::Dismiss() const {
    _panel->Dismiss();
}

Routine PackCard::Celebrate(std::string levelId) {
    constexpr Seconds ForTheJump = 0.5f;
    constexpr Seconds ToBeSeen = 0.4f;
    co_await ForTheJump;
    _panel->Display();
    co_await ToBeSeen;
    _levels->CelebrateLevel(levelId);
    CountGold();
    ListenToGold();
}

void PackCard::ListenToGold() {
    _earned = Hear(*this, UserData::OnInventoryUpdated(), [this](const UserData&) { CountGold(); });
}

void PackCard::CountGold() const {
    _gold->SetCount(UserData::Current().inventory.gold);
    _gold->OnArrived(0);
}

} // namespace warren
