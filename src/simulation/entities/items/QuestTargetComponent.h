#pragma once

#include "engine/Event.h"
#include "simulation/entities/EntityComponent.h"
#include "simulation/entities/items/QuestProgress.h"

#include <memory>

namespace warren {

// An entity that counts towards a quest of the player, but only once. Until then, the player sees a mark on it.
class QuestTargetComponent : public EntityComponent {
public:
    void OnPool() override { StopCounting(); }

    // Makes the entity count towards this quest, unless the quest is null or already complete.
    void Configure(const std::shared_ptr<QuestProgress>& quest);

    bool Counts() const { return _quest != nullptr; }

protected:
    virtual void BeginListening() {}
    virtual void StopListening() {}

    // Does nothing if the entity has already counted.
    void Count();

private:
    void ShowCount() const;
    void StopCounting();
    void CompleteQuest(const QuestProgress& quest) const;

    std::shared_ptr<QuestProgress> _quest;
};

// An entity that counts when the local player touches it.
class CollideQuestComponent final : public QuestTargetComponent {
public:
    void OnCreate() override;
};

// Ice that counts when the local player slides over it.
class SlideIceQuestComponent final : public QuestTargetComponent {
protected:
    void BeginListening() override;
    void StopListening() override;

private:
    Subscription _moves;
};

} // namespace warren
