#pragma once

#include "core/Coordinate.h"
#include "simulation/entities/EntityComponent.h"

#include <string>

namespace warren {

// A rod that turns, with a saw of its own at the tip. The saw lives exactly as long as the rod is in the level.
class RotatingSawComponent final : public EntityComponent,
                                   public IEnvironmentAddListener,
                                   public IEnvironmentSetUpListener,
                                   public IEnvironmentRemoveListener {
public:
    std::string sawTemplate;
    float rodLength = 1;

    // Null when there is none.
    LevelEntity* sawEntity = nullptr;

    static const Record<RotatingSawComponent>& Settings();

    void OnEnvironmentDidAdd(LevelEnvironment& environment) override;
    void OnEnvironmentSetUpComplete() override;
    void OnEnvironmentWillRemove(LevelEnvironment& environment) override;

    void UpdateSawPosition();
    Coordinate SawStartCoordinate() const;

    // For a rotation in degrees, clockwise from north.
    Vector2 LocalRodTipPosition(float rotation) const;
    Vector2 DesiredSawPosition(float rotation) const;

private:
    LevelEntity* CreateSawEntity(LevelEnvironment& environment);
};

} // namespace warren
