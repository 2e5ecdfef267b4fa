#pragma once

#include "core/Direction.h"
#include "engine/RecordFwd.h"
#include "engine/graphics/ParticleSystem.h"
#include "presentation/ViewComponent.h"

namespace warren {

class TilesetComponent;

// Notes rise from ground that plays one, and ground that travels leaves a wake of foam. So does what floats.
class GroundParticlesComponent final : public ViewComponent {
public:
    float movingFoamWidth = 0.4f; // from the middle of the strip to its ends, in tiles

    static const Record<GroundParticlesComponent>& Settings();

    void OnCreate() override;
    void OnShow() override;
    void Animate(float seconds) override;
    void Draw(DrawList& list) override;

private:
    void FollowWay(Vector2 way, float seconds);
    void BeginWake(Direction wake);
    bool IsOpenTo(Direction side) const;

    const TilesetComponent* _tileset = nullptr;
    ParticleSystem _notes;
    ParticleSystem _foam;
    Vector2 _formerCenter;
    Direction _wake = Direction::None; // where it lies
    bool _isSilentAndStill = true;
};

} // namespace warren
