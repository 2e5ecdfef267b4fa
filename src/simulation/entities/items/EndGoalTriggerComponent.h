#pragma once

#include "engine/Event.h"
#include "simulation/entities/machines/LockTriggerComponent.h"

#include <string>

namespace warren {

struct MoveOperation;

// The exit of a level: the round is won when the local player reaches it.
class EndGoalTriggerComponent final : public LockTriggerComponent {
public:
    std::string winSound;

    static const Record<EndGoalTriggerComponent>& Settings();

    void OnCreate() override;
    void OnPool() override;

    bool ShouldTriggerByEntity(const LevelEntity& other) const override;
    void TriggerByEntity(LevelEntity& other) override;

private:
    void Celebrate(const LevelEntity& mover, MoveOperation& operation) const;

    Subscription _moves;
};

} // namespace warren
