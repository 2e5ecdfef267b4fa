/*
 * Fills a card with a pack's name, level marks and presents, and lets it slide in. Display and
 * DisplayWin both go through Show, but after a win a routine brings the card in and waits for
 * goldEarned before it celebrates the gains. The ways to go on share one element, which OfferNext
 * creates, so OfferNext has to run before OfferWay.
 */
#include "app/gameplay/PackCard.h"

#include "app/gameplay/KingdomProgressDisplay.h"
#include "app/gameplay/WinGains.h"
#include "app/items/ItemSkeletonGraphic.h"
#include "app/menu/play/ProgressCells.h"
#include "backend/kingdom/KingdomContext.h"
#include "core/Device.h"
#include "core/ReadingTime.h"
#include "ui/Button.h"
#include "ui/Canvas.h"
#include "ui/Child.h"
#include "ui/Label.h"
#include "ui/ProgressBar.h"
#include "ui/SparedWhenLow.h"
#include "ui/keys/KeyBadge.h"
#include "ui/panels/DisplayPanel.h"

#include <algorithm>
#include <string>
#include <utility>

namespace warren {

void PackCard::OnCreate() {
    _panel = GetComponent<DisplayPanel>();
    _levels = &Child<Element>(*this, "levels").Owner().AddComponent<KingdomProgressDisplay>();
    _gains = &Owner().AddComponent<WinGains>();
}

void PackCard::Show(std::string_view levelId) {
    constexpr float AboveLevelName = 62; // which stands in the middle of an upright screen
    const KingdomContext& context = KingdomContext::Instance();
    _packId = context.GetLevelPackIdForLevelId(levelId);
    // The function owns a copy of the pack's id, so it doesn't depend on this card or on a later
    // change of _packId.
    Child<Label>(*this, "name").SetText([&context, pack = _packId] {
        return context.GetDisplayNameForLevelPackId(pack);
    });
    // The level must belong to a pack whose progress is known, because the result is dereferenced.
    _levels->Show(*context.GetLevelPackProgress(_packId), levelId, "pack_card_mark");
    ShowPresents();
    Element& element = *GetComponent<Element>();
    if (Device::IsPortrait(element.GetCanvas()->GetScreen()))
        element.EditPlace().margin.bottom = AboveLevelName;
}

// Until he has them.
void PackCard::ShowPresents() const {
    const auto pack = KingdomContext::Instance().GetLevelPackProgress(_packId);
    // A pack that has a reward, but none to claim, has given it away already. A promised item
    // takes the place of the presents, so the two are not shown together.
    const bool areTaken = pack->HasReward() && !pack->HasClaimableReward();
    Child<Element>(*this, "presents").Owner().SetActive(!areTaken && !pack->promised);
    Child<Element>(*this, "promised").Owner().SetActive(pack->promised.has_value());
    if (pack->promised)
        ItemSkeletonGraphic::In(*this, "promised").Configure(*pack->promised, "front");
}

void PackCard::Display(std::string_view nextLevelId) {
    Show(nextLevelId);
    const auto& play = GetComponent<Element>()->GetCanvas()->Make<Button>("pack_card_play", &Owner());
    KeyBadge::Of(play)->BindToPlayerAction({"Play", {Key::Return}}); // a controller's button hops
    _gains->CountGold();
    _panel->Display();
}

void PackCard::DisplayWin(std::string_view levelId) {
    Show(levelId);
    Element& element = *GetComponent<Element>();
    // This test comes first, so a low screen gets the left edge and keeps its width, even if it is
    // wider than high.
    if (SparedWhenLow::IsLow(*element.GetCanvas())) { // in the middle it would cover the rabbit
        constexpr float FromEdge = 12;
        element.EditPlace().x = AlignX::Left;
        element.EditPlace().margin.left = FromEdge;
    } else if (!Device::IsPortrait(element.GetCanvas()->GetScreen())) {
        constexpr float Roomy = 440;
        element.EditPlace().width = Roomy;
    }
    // The routine gets its own string, because it still runs after this call has returned and the
    // view may have ended.
    StartRoutine(Celebrate(std::string(levelId)));
}

void PackCard::OfferOnceMore(std::string_view levelId, int goldFound, std::function<void()> onPressed) {
    auto& again = GetComponent<Element>()->GetCanvas()->Make<Button>("pack_card_again", &Owner());
    Child<Label>(again, "text").SetParam("LEVEL_NAME", [id = std::string(levelId)] {
        return KingdomContext::Instance().GetDisplayNameForLevel(id, {});
    });
    SetGoldFoundCount(again, goldFound);
    again.onClick.AddForever(std::move(onPressed));
}

// From here on IsHeld() can be true. A touch from before this call counts too.
Label& PackCard::OfferNext(std::function<void()> onPressed) {
    Canvas& canvas = *GetComponent<Element>()->GetCanvas();
    _ways = &canvas.Make<Element>("pack_card_ways", &Owner());
    auto& next = canvas.Make<Button>("pack_card_next", &_ways->Owner());
    next.onClick.AddForever(std::move(onPressed));
    KeyBadge::Of(next)->BindToPlayerAction({"Go On", {Key::Return, ControllerControl::Action1}});
    return Child<Label>(next, "name");
}

void PackCard::ShowTimeLeft(float share) const {
    if (!_ways)
        return;
    auto& time = Child<ProgressBar>(*_ways, "time_left");
    // Nothing resets the touch, so once the card is held the bar stays hidden.
    time.Owner().SetActive(!IsHeld());
    time.SetProgress(share);
}

Button& PackCard::OfferWay(std::string_view button) const {
    return GetComponent<Element>()->GetCanvas()->Make<Button>(button, &_ways->Owner());
}

Seconds PackCard::TimeToRead(bool hasChoice) const {
    constexpr float WithoutRewards = 8;
    constexpr float EachReward = 2;
    // Without a choice, three rows of rewards give 8 + 2 * 3 = 14 seconds.
    if (!hasChoice)
        return WithoutRewards + EachReward * static_cast<float>(_gains->RowCount());
    std::string all;
    // The texts of buttons already added to the card count as well, so call this after the ways
    // have been offered.
    for (const Label* label : Owner().GetComponentsInChildren<Label>())
        all += label->Shown();
    return 2 * SecondsToRead(all);
}

void PackCard::Return() const {
    // The presents may have been claimed since the card was last shown.
    ShowPresents();
    _panel->Display();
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
    // Tests whether the gold is known, not how much it is, so 0 ends the wait too. Until then the
    // level's mark is already lit, but the gains stand still.
    while (!goldEarned)
        co_await NextFrame();
    _gains->Celebrate(*goldEarned);
}

void PackCard::ShowEndOf(const RealmProgress& realm) {
    _gains->RemoveRows();
    const Element& row = _gains->AddRow("ui/things/trophy", "pack_card_end");
    auto& text = Child<Label>(row, "Text");
    const bool isGolden = realm.progressState == ProgressState::GoldCompleted;
    text.SetTerm(isGolden ? "Modal/ALL_GOLD_FOUND" : "Modal/LEVEL_PACK_COMPLETED");
    text.SetParam("PACK", [id = realm.id] { return KingdomContext::Instance().GetDisplayNameForRealmId(id, false); });
    // Gives one gem to each pack of the realm, all in the realm's own state and not in that of the
    // single pack.
    SetGems(row, std::vector(realm.levelPacksProgress.size(), realm.progressState));
    WinGains::Sparkle(row);
}

} // namespace warren
