/*
 * Tracks how far a level advances the user's quests. Each entry pairs a quest, whose
 * completedAmount is the baseline, with a QuestProgress shared with the marked objects.
 * AmountById() reports the difference between the two, and BeginAnew() moves the baseline up.
 * Targets are marked both when a set-up completes and when the quests arrive, because either can
 * happen first.
 */
#include "app/gameplay/LevelQuests.h"

#include "backend/items/RemoteUserQuestManager.h"
#include "core/IntExtensions.h"
#include "play/GameplayManager.h"
#include "shell/App.h"
#include "simulation/entities/items/QuestTargetComponent.h"

#include <algorithm>
#include <utility>

namespace warren {

void LevelQuests::Watch(GameplayManager& manager) {
    _manager = &manager;
    manager.onSetUpComplete.AddForever([this] { MarkTargets(); });
    StartRoutine(Ask());
}

Routine LevelQuests::Ask() {
    const auto result = co_await AppOf(*this).Client<RemoteUserQuestManager>().GetUserQuests({});
    // Without an answer the list stays empty, so no object is marked and no amount is reported.
    if (!result.success)
        co_return;
    for (const UserQuest& quest : result.success->responseObject.userQuests) {
        if (quest.IsCountedByLevels() && quest.state == UserQuest::State::Active && !quest.isSample)
            _quests.push_back(
                {quest, std::make_shared<QuestProgress>(QuestProgress{quest.completedAmount, quest.requiredAmount})});
    }
    MarkTargets();
}

namespace {

bool IsTargetOf(const UserQuest& quest, QuestTargetComponent& target) {
    // Ice is recognised by its component, before the metadata is read, so this type works without
    // metadata.
    if (quest.type == UserQuest::SlideIce)
        return ComponentCast<SlideIceQuestComponent>(target) != nullptr;
    // a quest about "tree" also counts "tree_christmas"
    return quest.metadata && target.entity->entityName.starts_with(quest.metadata->entityName);
}

} // namespace

// Marks each object for the first open quest to which it counts. Marks nothing during a hint or another replay.
void LevelQuests::MarkTargets() const {
    for (const LevelEntity* entity : _manager->Environment().AllEntities()) {
        entity->ForEach<QuestTargetComponent>([this](QuestTargetComponent& target) {
            const auto found = std::ranges::find_if(_quests, [&](const Counted& counted) {
                return !counted.progress->IsComplete() && IsTargetOf(counted.quest, target);
            });
            const bool counts = found != _quests.end() && !_manager->replayModule.IsPlaying();
            // Null removes an earlier mark, so this can run again after a quest is complete.
            target.Configure(counts ? found->progress : nullptr);
        });
    }
}

OrderedMap<int32_t> LevelQuests::AmountById() const {
    OrderedMap<int32_t> amountById;
    for (const auto& [quest, progress] : _quests) {
        // A baseline of 5 and a progress of 8 report 3; an unchanged quest is left out. The
        // subtraction uses 64 bits so that it can't overflow before the conversion.
        if (progress->completedAmount > quest.completedAmount)
            amountById.Append(quest.id) =
                IntExtensions::ToInt32(int64_t{progress->completedAmount} - quest.completedAmount);
    }
    return amountById;
}

void LevelQuests::BeginAnew() {
    // After a report of 5 to 8, the baseline becomes 8, so the same 3 aren't reported twice. The
    // progress itself keeps its total.
    for (Counted& counted : _quests)
        counted.quest.completedAmount = counted.progress->completedAmount;
}

} // namespace warren
