#pragma once

#include "engine/Component.h"
#include "engine/Event.h"
#include "engine/graphics/ParticleSystem.h"
#include "engine/rig/Rig.h"
#include "presentation/LevelView.h"
#include "presentation/ViewComponent.h"
#include "presentation/decals/PlaceOnGround.h"

#include <optional>
#include <string>

namespace warren {

class ZBCamera;

// A portal takes the winner out of the level before anybody could cheer. So it jumps out once more and dances, for the
// eyes only, until the level is left.
class VictoryDance final : public Component, public LevelDrawable {
public:
    // Before the first level is built.
    void Watch(LevelView& levelView, ZBCamera& camera);

    bool IsPlaying() const { return _rabbit.has_value(); }

    void LateUpdate() override;
    void OnDestroy() override { _subscriptions.clear(); }
    void Draw(DrawList& list) override;

private:
    void Begin();
    void Dress(const RigData& rabbit); // like the player
    void HideShots() const;
    Transform2D Place() const;

    std::vector<Subscription> _subscriptions;
    LevelView* _levelView = nullptr;
    ZBCamera* _camera = nullptr;
    std::optional<Rig> _rabbit;
    LevelView::Outfit _outfit;
    PlaceOnGround _stage;
    Vector2 _place;   // of the stage now
    double _time = 0; // in seconds, since the jump
    bool _hasLanded = false;
    ParticleSystem _sparkle; // of the ring that the player wears
    std::string _sparklingBone;
    int _dance = 0; // art that comes for an earlier one is too late
};

} // namespace warren
