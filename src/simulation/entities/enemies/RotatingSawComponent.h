#pragma once

#include "core/Coordinate.h"
#include "simulation/entities/EntityComponent.h"

#include <string>

namespace warren {

// A rotating rod with a saw at its tip. The saw is an entity of its own, which exists as long as
// the rod is in the level.
class RotatingSawComponent final : public EntityComponent,
                                   public IEnvironmentAddListener,
                                   public IEnvironmentSetUpListener,
                                   public IEnvironmentRemoveListener {
public:
    std::string sawTemplate;
    float rodLength = 1;

    // The saw at the tip; may be null.
    LevelEntity* sawEntity = nullptr;

    static const Record<RotatingSawComponent>& Settings();

    void OnEnvironmentDidAdd(LevelEnvironment& environment) override;
    void OnEnvironmentSetUpComplete() override;
    void OnEnvironmentWillRemove(LevelEnvironment& environment) override;

    void UpdateSawPosition();
    Coordinate SawStartCoordinate() const;

    // `rotation` is in degrees, clockwise from north.
    Vector2 LocalRodTipPosition(float rotation) const;
    Vector2 DesiredSawPosition(float rotation) const;

private:
    LevelEntity* CreateSawEntity(LevelEnvironment& environment);
};

} // namespace warren
