#pragma once

#include "presentation/StateParticlesComponent.h"

namespace warren {

class QuestTargetComponent;

// Glints around what still counts for a quest of the player.
class QuestMarkComponent final : public StateParticlesComponent {
public:
    void OnShow() override;

protected:
    std::string_view EffectName() const override;
    bool IsTrue() const override;

private:
    const QuestTargetComponent* _target = nullptr;
};

} // namespace warren
