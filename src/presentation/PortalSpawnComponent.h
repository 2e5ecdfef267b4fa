#pragma once

#include "engine/rig/Rig.h"
#include "engine/rig/RigPlay.h"
#include "presentation/ViewComponent.h"
#include "presentation/decals/PlaceOnGround.h"

#include <functional>
#include <memory>
#include <optional>

namespace warren {

class FigureComponent;

// Shows how a rabbit enters a level: a portal opens, the rabbit steps out, and the portal closes. The rabbit's first
// move skips the rest, but the portal still closes. The simulation isn't affected.
class PortalSpawnComponent final : public ViewComponent {
public:
    // Calls `onExitPortal` when the rabbit leaves the portal, and `onComplete` when the rabbit has arrived.
    void PlaySpawnAnimation(std::function<void()> onExitPortal = {}, std::function<void()> onComplete = {});
    bool IsPlaying() const { return _stage == Stage::Opening || _stage == Stage::SteppingOut; }

    void OnCreate() override;
    void OnHide() override { End(); }
    void Animate(float seconds) override;
    void Draw(DrawList& list) override;

private:
    enum class Stage { None, Opening, SteppingOut, Closing };

    void StepOut();
    void OnEvent(const AnimationEvent& event);
    void LeavePortal();
    void OnSpawnComplete();
    void ClosePortal();
    void End();

    FigureComponent* _figure = nullptr;
    Stage _stage = Stage::None;
    std::optional<Rig> _portal;
    PlaceOnGround _portalPlace;
    std::unique_ptr<RigPlay> _portalPlay;
    std::unique_ptr<RigPlay> _rabbitPlay;
    std::function<void()> _onExitPortal;
    std::function<void()> _onComplete;
};

} // namespace warren
