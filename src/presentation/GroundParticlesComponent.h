#pragma once

#include "core/Direction.h"
#include "engine/RecordFwd.h"
#include "engine/graphics/ParticleSystem.h"
#include "presentation/ViewComponent.h"

namespace warren {

class TilesetComponent;

// Shows notes above musical ground, and a trail of foam behind moving ground and floating objects.
class GroundParticlesComponent final : public ViewComponent {
public:
    float movingFoamWidth = 0.4f; // half the length of the strip of foam, in tiles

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
    Direction _wake = Direction::None; // on which side of the ground the foam is
    bool _isSilentAndStill = true;
};

} // namespace warren
