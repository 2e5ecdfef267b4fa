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

// How a rabbit first comes into a level: a portal opens where it stands, the rabbit steps out of it, and the portal
// closes. Its first move ends the show at once; only the portal closes in peace. The round knows nothing of it.
class PortalSpawnComponent final : public ViewComponent {
public:
    // The first is called when the rabbit leaves the portal, the second when the show is over.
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
