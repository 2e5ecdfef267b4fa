#pragma once

#include "simulation/entities/ground/EnemyComponent.h"

namespace warren {

class SnowmanAttackComponent;
struct MoveOperation;

// Makes a snowman crush what it runs into not only during a charge, but also while it slips on ice.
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
