#pragma once

#include "engine/Event.h"
#include "simulation/entities/EntityComponent.h"
#include "simulation/entities/items/QuestProgress.h"

#include <memory>

namespace warren {

// Something that counts, once, towards a quest of the player. It is marked for as long as it still counts.
class QuestTargetComponent : public EntityComponent {
public:
    void OnPool() override { StopCounting(); }

    // A quest that is complete already needs no more targets.
    void Configure(const std::shared_ptr<QuestProgress>& quest);

    bool Counts() const { return _quest != nullptr; }

protected:
    virtual void BeginListening() {}
    virtual void StopListening() {}

    // Nothing when it counted before.
    void Count();

private:
    void ShowCount() const;
    void StopCounting();
    void CompleteQuest(const QuestProgress& quest) const;

    std::shared_ptr<QuestProgress> _quest;
};

// Counts when the local player touches it.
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
