/*
 * Shows the gains of a win as a gold badge and a column of rows, which are made as they are
 * needed. Celebrate is the turning point: rows added before it keep their target progress in
 * _waitingRows, and it sets them going after the gold; rows added later begin at once. Both lists
 * point to the same row elements, so they have to be cleared together when the rows are destroyed.
 */
#include "app/gameplay/WinGains.h"

#include "app/items/InventoryHeader.h"
#include "app/modals/quests/QuestTexts.h"
#include "backend/records/UserData.h"
#include "engine/Hear.h"
#include "engine/Scene.h"
#include "ui/Canvas.h"
#include "ui/Child.h"
#include "ui/Label.h"
#include "ui/ParticlePicture.h"
#include "ui/Picture.h"
#include "ui/ProgressBar.h"
#include "ui/Squash.h"

#include <utility>

namespace warren {

namespace {

std::string Plus(const std::string& count) {
    // Without a count there is no lone plus sign: "3" becomes "+3", and an empty text stays empty.
    return count.empty() ? "" : "+" + count;
}

} // namespace

void WinGains::OnCreate() {
    _gold = &Child<Element>(*this, "gold").Owner().AddComponent<InventoryHeaderBadge>();
    _gold->SetCount(UserData::Current().inventory.gold);
}

void WinGains::CountGold() {
    _inventoryUpdated = Hear(*this, UserData::OnInventoryUpdated(), [this](const UserData&) { ShowGold(); });
}

void WinGains::ShowGold() {
    _gold->SetCount(UserData::Current().inventory.gold);
    _gold->OnArrived(0);
}

void WinGains::Celebrate(int32_t goldEarned) {
    // Brings the badge up to date in any case; the earned amount only appears if there is one.
    ShowGold();
    if (goldEarned > 0) {
        auto& earned = Child<Label>(*this, "earned");
        earned.Owner().SetActive(true);
        earned.SetText("+" + std::to_string(goldEarned));
        earned.GetComponent<Squash>()->Pop();
    }
    CountGold(); // with what quests add
    // WinRewards::Take waits for this flag before it claims anything.
    _hasCelebrated = true;
    // The exchange empties the list before the loop, so that celebrating again doesn't repeat
    // these rows.
    for (const auto& [row, progress] : std::exchange(_waitingRows, {}))
        CelebrateRow(*row, progress);
}

void WinGains::SetAside(int32_t gold) {
    // Only the difference to what was set aside before is passed on: after 20, a call with 50
    // passes 30, and a call with 0 then passes -50, which takes all of it back.
    _gold->Await(gold - std::exchange(_setAside, gold));
    _gold->OnArrived(0);
}

Element& WinGains::AddRow(std::string_view picture, std::string_view name) {
    auto& row = GetComponent<Element>()->GetCanvas()->Make<Element>(name, &Owner());
    Child<Picture>(row, "Icon").SetSprite(picture);
    row.GetComponent<Squash>()->Pop();
    _rows.push_back(&row);
    return row;
}

void WinGains::RemoveRows() {
    // A pointer left in either list would lead to a destroyed row, and a later Celebrate or
    // RemoveRows would follow it.
    for (const Element* row : _rows)
        GetScene().Destroy(row->Owner());
    _rows.clear();
    _waitingRows.clear();
}

// It looks like the gold of the level: it is his already.
void WinGains::ShowGained(const Element& row, const std::string& gains) const {
    auto& reward = Child<Label>(row, "reward");
    reward.SetRichText(gains);
    reward.SetColor(Child<Label>(*this, "earned").GetColor());
}

void WinGains::ShowQuest(const UserQuest& quest, float progressBefore) {
    Element& row = AddRow("ui/things/level");
    Child<Picture>(row, "Icon").SetSprite(QuestTexts::ToSprite(*this, quest));
    auto& text = Child<Label>(row, "Text");
    const std::string count = QuestTexts::CountText(quest.reward.itemClass, quest.reward.quantity);
    // A reward that is his already gets the plus and the colour of the gold earned; one that he
    // still has to work for is shown as a bare count.
    if (quest.IsComplete())
        ShowGained(row, Plus(count));
    else
        Child<Label>(row, "reward").SetRichText(count);
    if (count.empty() && quest.IsComplete())
        QuestTexts::ConfigureReward(text, quest.reward); // a visit, say, is what he wants to hear of
    else
        QuestTexts::ConfigureQuest(text, quest);
    auto& bar = Child<ProgressBar>(row, "progress");
    Child<Label>(bar, "count").SetText(QuestTexts::ProgressText(quest));
    // The bar starts where he was before this round, so that the animation covers just what the
    // round has added.
    bar.SetProgress(progressBefore);
    CelebrateInTurn(row, QuestTexts::ProgressOf(quest));
}

// The level's own gold comes first.
void WinGains::CelebrateInTurn(const Element& row, float progress) {
    if (_hasCelebrated)
        CelebrateRow(row, progress);
    else
        _waitingRows.emplace_back(&row, progress);
}

void WinGains::CelebrateRow(const Element& row, float progress) {
    constexpr RealSeconds BarFills = 0.5f;
    Child<ProgressBar>(row, "progress").SetProgressAnimated(progress, BarFills);
    // Only a full bar sparkles; one that is still on its way just fills.
    if (progress >= 1)
        Sparkle(row);
}

void WinGains::ShowLevelUp(const LevelUpInfo& levelUp) {
    Element& row = AddRow("ui/things/level");
    auto& text = Child<Label>(row, "Text");
    text.SetTerm("Notifications/LEVEL_UP");
    text.SetParam("LEVEL", std::to_string(levelUp.levelReached));
    // Strings the counts of all rewards together, each with a space before it: "2" and "1" become
    // " +2 +1".
    std::string present;
    for (const InventoryRewards::Reward& reward : levelUp.rewards)
        present +=
            " " + Plus(QuestTexts::CountText(reward.inventoryItem->itemClass, reward.inventoryItem->initialUses));
    ShowGained(row, present);
    Child<Element>(row, "progress").Owner().SetActive(false);
    // The bar is hidden, but a progress of 1 still makes the row sparkle when its turn comes.
    CelebrateInTurn(row, 1);
}

void WinGains::Sparkle(const Element& row) {
    Child<ParticlePicture>(row, "burst").Play();
    // The sound function may be unset, and calling an empty one would throw.
    if (const auto& play = MediaOf(row).playSound)
        play("success");
}

} // namespace warren
