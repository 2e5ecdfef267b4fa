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

// After a win, shows how the rabbit jumps out of the portal again and dances, until the level is left. The simulation
// has already removed the real rabbit.
class VictoryDance final : public Component, public LevelDrawable {
public:
    // Call this before the first level is built.
    void Watch(LevelView& levelView, ZBCamera& camera);

    bool IsPlaying() const { return _rabbit.has_value(); }

    void LateUpdate() override;
    void OnDestroy() override { _subscriptions.clear(); }
    void Draw(DrawList& list) override;

private:
    void Begin();
    void Dress(const RigData& rabbit); // shows the rabbit in the player's outfit
    void HideShots() const;
    Transform2D Place() const;

    std::vector<Subscription> _subscriptions;
    LevelView* _levelView = nullptr;
    ZBCamera* _camera = nullptr;
    std::optional<Rig> _rabbit;
    LevelView::Outfit _outfit;
    PlaceOnGround _stage;
    Vector2 _place;   // where the rabbit dances in this frame
    double _time = 0; // seconds since the beginning of the jump
    bool _hasLanded = false;
    ParticleSystem _sparkle; // sparkle of the player's ring
    std::string _sparklingBone;
    int _dance = 0; // number of the dance, to ignore art that was requested for an earlier one
};

} // namespace warren
