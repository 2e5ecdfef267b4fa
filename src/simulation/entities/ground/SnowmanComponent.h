#pragma once

#include "simulation/entities/ground/EnemyComponent.h"

namespace warren {

class SnowmanAttackComponent;
struct MoveOperation;

// Crushes what it runs into while it slips on ice, as it does when it charges.
class SnowmanComponent : public EnemyComponent {
public:
    void OnCreate() override;
    void OnPool() override;

private:
    void MoveOperationWillStart(const MoveOperation& operation);
    void MoveOperationDidComplete(const MoveOperation& operation);
    void OnFreeze();

    SnowmanAttackComponent* _attack = nullptr;
};

} // namespace warren
