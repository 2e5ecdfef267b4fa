/*
 * Runs the entrance as a sequence of stages: Opening until the portal idles, SteppingOut while the
 * figure plays the rabbit's own animation, Closing, and None. Animate() moves from stage to stage,
 * and events in the rabbit's animation trigger the effects and the early closing of the portal. A
 * move of the entity, or the end of the rabbit's animation, completes the entrance, and only the
 * portal is left to play. End() is the common reset, which gives the figure back its normal look.
 */
#include "presentation/PortalSpawnComponent.h"

#include "engine/SceneObject.h"
#include "presentation/EntityView.h"
#include "presentation/FigureComponent.h"
#include "presentation/LevelParticles.h"
#include "presentation/LevelSorting.h"
#include "presentation/LevelView.h"
#include "presentation/Media.h"
#include "presentation/sound/AudioSystemExtensions.h"
#include "presentation/wear/EquipperComponent.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/entities/LevelEntity.h"
#include "simulation/entities/ground/GroundedComponent.h"
#include "simulation/entities/movement/MovementComponent.h"

#include <utility>

namespace warren {

namespace {

constexpr const char* RigName = "portal_spawn";
constexpr int Track = 0;
constexpr float StepOutSpeed = 1.6f; // speeds up the animation, because players want to begin

} // namespace

void PortalSpawnComponent::OnCreate() {
    _figure = GetComponent<FigureComponent>();
}

void PortalSpawnComponent::PlaySpawnAnimation(std::function<void()> onExitPortal, std::function<void()> onComplete) {
    // Drops the callbacks of an entrance that is still running, without calling them. This must
    // come before the new state is set, because End() would also clear that and show the figure.
    End();
    _onExitPortal = std::move(onExitPortal);
    _onComplete = std::move(onComplete);
    _stage = Stage::Opening;
    _figure->isHidden = true;

    const RigData* portal = view->level->GetMedia().GetRig(RigName);
    if (!portal) {
        // Without a portal, the entrance is complete at once: `onComplete` is called before this
        // method returns, and `onExitPortal` isn't called.
        OnSpawnComplete();
        return;
    }
    _portal.emplace(*portal);
    _portalPlace = {view->Center(), GroundedComponentExtensions::GroundEntityToCenterTo(&Entity(), false)};
    _portal->SetSkin(ThemeExtensions::ToAssetName(view->level->Environment().GetTheme()));
    _portalPlay = std::make_unique<RigPlay>(*portal);
    _portalPlay->state.SetAnimation(Track, "spawn");
    _portalPlay->state.AddAnimation(Track, "idle", true);
}

void PortalSpawnComponent::Animate(float seconds) {
    // In the other stages, _portal and _portalPlay are set, so the code below and Draw() use them
    // without a check.
    if (_stage == Stage::None)
        return;
    _portalPlay->state.Update(seconds);
    if (_stage == Stage::Closing) {
        if (_portalPlay->state.Current(Track)->IsComplete())
            _stage = Stage::None;
        return;
    }
    if (MovementComponentExtensions::CurrentMoveOperation(&Entity())) {
        // The order matters: OnSpawnComplete() sets the stage to None, and ClosePortal() then sets
        // it to Closing. The other way round, the portal would vanish at once. If the rabbit
        // hasn't left the portal yet, `onExitPortal` is dropped.
        OnSpawnComplete();
        ClosePortal();
        return;
    }
    if (_stage == Stage::Opening) {
        // "idle" was queued behind "spawn", so it becomes the current animation once the portal
        // has opened.
        if (_portalPlay->state.Current(Track)->Name() == "idle")
            StepOut();
        return;
    }
    _rabbitPlay->state.Update(seconds);
    if (_rabbitPlay->state.Current(Track)->IsComplete()) {
        OnSpawnComplete();
        ClosePortal();
    }
}

// The portal closes at its own pace, even if the rabbit has moved on.
void PortalSpawnComponent::ClosePortal() {
    // The event "close_portal" may have started this animation already; setting it again would
    // restart it.
    if (_portalPlay->state.Current(Track)->Name() != "close")
        _portalPlay->state.SetAnimation(Track, "close");
    _stage = Stage::Closing;
}

void PortalSpawnComponent::StepOut() {
    const RigData* rabbit = _figure->DataFor(Direction::South);
    _rabbitPlay = rabbit ? std::make_unique<RigPlay>(*rabbit) : nullptr;
    const auto entry = _rabbitPlay ? _rabbitPlay->state.SetAnimation(Track, "spawn_portal_south") : nullptr;
    if (!entry) {
        OnSpawnComplete();
        return;
    }
    _rabbitPlay->state.timeScale = StepOutSpeed;
    entry->onEvent.AddForever([this](TrackEntry&, const AnimationEvent& event) { OnEvent(event); });
    _stage = Stage::SteppingOut;
    _figure->isHidden = false;
    // The figure points into _rabbitPlay. End() clears this pointer before a later entrance can
    // replace the object.
    _figure->playsInstead = &_rabbitPlay->state;
    _figure->Animate(0); // applies the new pose, because the first frame would otherwise show the old one
}

void PortalSpawnComponent::OnEvent(const AnimationEvent& event) {
    if (event.name == "portal_exit")
        LeavePortal();
    else if (event.name == "close_portal")
        _portalPlay->state.SetAnimation(Track, "close");
}

void PortalSpawnComponent::LeavePortal() {
    auto* equipper = GetComponent<EquipperComponent>();
    // A burst from the equipper replaces both the standard sound and the standard particles.
    if (!equipper || !equipper->PlayBurst()) {
        AudioSystemExtensions::PlayOneOffSoundEffect(Entity(), "portal_exit");
        DrawOrder order = view->Order();
        ++order.order;
        if (auto* particles = view->level->GetComponent<LevelParticles>())
            particles->Play("PortalExitParticles", view->Center(), order);
    }
    if (_onExitPortal)
        _onExitPortal();
}

void PortalSpawnComponent::OnSpawnComplete() {
    // Takes the callback out before End() clears it, and calls it last, so that it finds the
    // component already reset.
    const auto onComplete = std::exchange(_onComplete, nullptr);
    End();
    if (onComplete)
        onComplete();
}

void PortalSpawnComponent::End() {
    _stage = Stage::None;
    _figure->isHidden = false;
    _figure->playsInstead = nullptr;
    _onExitPortal = nullptr;
    _onComplete = nullptr;
}

void PortalSpawnComponent::Draw(DrawList& list) {
    if (_stage == Stage::None)
        return;
    _portal->SetToSetUpPose();
    _portal->Apply(_portalPlay->state);
    const Vector2 place = _portalPlace.Position(*view->level);
    _portal->Draw(list, Transform2D::Of(place), OrderIn(SortingLayer::Bottom, SortingOrderForY(place.y)));
}

} // namespace warren
