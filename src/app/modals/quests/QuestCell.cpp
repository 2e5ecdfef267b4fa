/*
 * Shows a quest with its progress, its reward and a button to claim it. Configure resets the cell
 * and then either sets the final state directly or lets FillBar animate towards it. Both ways end
 * in SetClaimable, which swaps the bar for the claim button. Rewards that are visits get a figure
 * that keeps changing, driven by a second routine.
 */
#include "app/modals/quests/QuestCell.h"

#include "app/items/ItemSkeletonGraphic.h"
#include "app/modals/quests/QuestTexts.h"
#include "shell/App.h"
#include "shell/Interface.h"
#include "shell/Toast.h"
#include "ui/Button.h"
#include "ui/Canvas.h"
#include "ui/Child.h"
#include "ui/Label.h"
#include "ui/Picture.h"
#include "ui/ProgressBar.h"
#include "ui/Squash.h"

#include <algorithm>

namespace warren {

namespace {

constexpr RealSeconds BeforeBarFills = 0.5f;
constexpr RealSeconds BarFills = 0.3f;
constexpr RealSeconds VisitorStays = 0.2f;
constexpr const char* Visitors[] = {"clover", "snowdrop", "ember", "luna", "merlin"};

} // namespace

void QuestCell::OnCreate() {
    _claim = &Child<Button>(*this, "claim");
    _bar = &Child<ProgressBar>(*this, "progress");
    Child<Button>(*this, "sample").onClick.AddForever([] { Toast::DisplaySuccess("Modal/ROYAL_QUESTS_DESC"); });
    _claim->onClick.AddForever([this] {
        // Looked up at the press, so the callback may be set after the cell was created.
        if (onClaimPressed)
            onClaimPressed(*this);
    });
}

void QuestCell::Configure(const UserQuest& quest, bool animatesProgress) {
    // Must come first: ShowVisitors never ends by itself, so the routine of an earlier quest would
    // go on changing the figure.
    StopRoutines();
    _quest = quest;
    QuestTexts::ConfigureQuest(Child<Label>(*this, "Text"), quest);
    Child<Label>(*_bar, "count").SetText(QuestTexts::ProgressText(quest));
    Child<Element>(*this, "sample").Owner().SetActive(quest.isSample);
    ShowReward();
    // Starts from an empty bar without the button, so that a completed quest isn't claimable
    // before the animation has ended.
    SetClaimable(false);
    _bar->SetProgress(0);
    if (animatesProgress) {
        StartRoutine(FillBar());
        return;
    }
    _bar->SetProgress(QuestTexts::ProgressOf(quest));
    SetClaimable(quest.state == UserQuest::State::Completed);
}

void QuestCell::ShowReward() {
    QuestTexts::ConfigureReward(Child<Label>(*this, "reward"), _quest.reward);
    // Quests of type CollideWithItems are excepted: even with an encounter as the reward they show
    // the icon, if there is a sprite for it.
    const bool isVisit = _quest.reward.itemClass == ItemClass::Encounter && _quest.type != UserQuest::CollideWithItems;
    Child<Element>(*this, "visitor").Owner().SetActive(isVisit);
    auto& icon = Child<Picture>(*this, "Icon");
    const Sprite* sprite = QuestTexts::ToSprite(*this, _quest);
    icon.Owner().SetActive(!isVisit && sprite);
    icon.SetSprite(sprite);
    if (isVisit)
        StartRoutine(ShowVisitors());
}

// The button and the bar are never visible together. onClaimShown is called each time the button
// is shown, with or without animation.
void QuestCell::SetClaimable(bool isClaimable) const {
    _claim->Owner().SetActive(isClaimable);
    _bar->Owner().SetActive(!isClaimable && !_quest.isSample); // a sample quest has no progress
    if (isClaimable && onClaimShown)
        onClaimShown(*_claim);
}

// Reads the stored quest, not the argument of Configure, which may be gone after the first wait.
// The button of a completed quest appears after about 0.5 + 0.3 = 0.8 seconds.
Routine QuestCell::FillBar() {
    co_await BeforeBarFills;
    _bar->SetProgressAnimated(QuestTexts::ProgressOf(_quest), BarFills);
    co_await BarFills;
    if (_quest.state != UserQuest::State::Completed)
        co_return;
    SetClaimable(true);
    _claim->GetComponent<Squash>()->Pop();
    AppOf(*this).GetInterface().Audio().PlayUISoundEffect("success", false);
}

Routine QuestCell::ShowVisitors() {
    auto& figure = ItemSkeletonGraphic::In(*this, "visitor");
    // Runs in a circle until StopRoutines: with five names, index 4 is followed by (4 + 1) % 5 =
    // 0.
    for (size_t i = 0;; i = (i + 1) % std::size(Visitors)) {
        ItemInfo visitor;
        visitor.itemClass = ItemClass::Rabbit;
        visitor.skinName = Visitors[i];
        figure.Configure(visitor, "side");
        co_await VisitorStays;
    }
}

} // namespace warren
