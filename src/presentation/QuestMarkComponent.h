#pragma once

#include "presentation/StateParticlesComponent.h"

namespace warren {

class QuestTargetComponent;

// Shows glints around entities that still count for one of the player's quests.
class QuestMarkComponent final : public StateParticlesComponent {
public:
    void OnShow() override;

protected:
    std::string_view EffectName() const override;
    bool ShouldEmit() const override;

private:
    const QuestTargetComponent* _target = nullptr;
};

} // namespace warren
