/*
 * Shows a dancing rabbit after a win if the player has no view in the level. Watch() must be
 * called first, because it sets the level view and the camera and subscribes to the rounds.
 * Begin() fixes the place and resets the clock, Dress() creates the rabbit's rig with its skin and
 * sparkle, LateUpdate() poses both, and Draw() shows them. Whether _rabbit is set decides if there
 * is a dance at all; the set-up of a round resets it.
 */
#include "presentation/VictoryDance.h"

#include "core/SharedRandom.h"
#include "engine/Wrapped.h"
#include "play/GameplayManager.h"
#include "presentation/EntityView.h"
#include "presentation/FigureComponent.h"
#include "presentation/LevelParticles.h"
#include "presentation/LevelSorting.h"
#include "presentation/Media.h"
#include "presentation/SortingLayer.h"
#include "presentation/camera/ZBCamera.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/entities/LevelEntity.h"

#include <algorithm>

namespace warren {

namespace {

constexpr float JumpSeconds = 0.45f;
constexpr float JumpHeight = 1.1f; // tiles
constexpr float SecondsToFullSize = 0.2f;
constexpr float SecondsOfLastShots = 0.25f;

// Shows the last frame of the shooting animation, without recoil and muzzle flash.
void ShowAfterShot(EntityView& shooter) {
    Rig* rig = shooter.Owner().GetComponent<FigureComponent>()->ActiveRig();
    if (const RigAnimation* shot = rig ? rig->Data().FindAnimation("attack") : nullptr)
        rig->Apply(*shot, shot->duration);
}

} // namespace

void VictoryDance::Watch(LevelView& levelView, ZBCamera& camera) {
    _levelView = &levelView;
    _camera = &camera;
    GameplayManager& manager = levelView.Manager();
    _subscriptions.push_back(manager.onRoundEnded.Add([this](const RoundResult& result) {
        const LevelEntity* player = _levelView->Environment().localPlayer;
        const bool isWon = result.endResult == EndResult::Win || result.endResult == EndResult::UseHint;
        if (isWon && !(player && _levelView->FindView(*player)))
            Begin();
    }));
    _subscriptions.push_back(manager.onSetUpComplete.Add([this] { _rabbit.reset(); }));
}

void VictoryDance::Begin() {
    const RigData* rabbit = _levelView->GetMedia().GetRig("rabbit_front");
    if (!rabbit)
        return;
    Dress(*rabbit);
    const Vector2 portal = _camera->PlaceOfRabbit();
    // Centres the dance on the ground entity below the portal. Without one, the camera's place for
    // the rabbit is used as it is.
    LevelEntity* ground = _levelView->Environment().GroundEntityAtPosition(portal);
    _stage = {ground ? ground->WorldCenter() : portal, ground};
    _place = _stage.Position(*_levelView);
    _time = 0;
    _hasLanded = false;
}

void VictoryDance::Dress(const RigData& rabbit) {
    _rabbit.emplace(rabbit);
    _outfit = _levelView->outfit;
    Media& media = _levelView->GetMedia();
    // The skin and the effect may arrive late. Each call of Dress() raises _dance, so a callback
    // that still holds the number 3 does nothing once _dance is 4.
    const auto isStillDancing = [self = Ref(this), dance = ++_dance] { return self && self->_dance == dance; };
    if (!_outfit.rabbit.empty()) {
        media.skins.GetSkinAsync(*media.remoteArt, _rabbit->Data(), _outfit.rabbit, "",
                                 [this, isStillDancing](const RigSkin& skin) {
                                     // _rabbit needs its own check, because a new round resets it
                                     // without changing _dance.
                                     if (isStillDancing() && _rabbit)
                                         _rabbit->SetSkin(skin);
                                 });
    }
    // Comes before the early return, so that a rabbit that has taken off its ring also loses the
    // sparkle.
    _sparkle.Clear();
    if (_outfit.ring.empty())
        return;
    media.remoteArt->LoadEffect(
        "ring_" + _outfit.ring + "_particle_idle", [this, isStillDancing](const std::optional<RingEffect>& effect) {
            if (!effect || !isStillDancing())
                return;
            _sparklingBone = effect->boneToFollow;
            if (const auto* particles = _levelView->GetMedia().Particles().Find(effect->particles))
                _sparkle.Play(*particles, SharedRandom::Generator());
        });
}

void VictoryDance::LateUpdate() {
    if (!_rabbit)
        return;
    // This doesn't touch _time, so the dance goes on in the new outfit without another jump.
    if (_outfit != _levelView->outfit) // the player may have put on an item that was just won
        Dress(_rabbit->Data());
    _time += _levelView->FrameSeconds();
    _place = _stage.Position(*_levelView);
    _camera->SetPlaceOfRabbit(_place); // repeated in each frame, because the exit may move
    HideShots();
    // Negative during the jump. The first frame at or after 0 is the landing, and _hasLanded lets
    // its particles play only once.
    const double danced = _time - JumpSeconds;
    if (danced >= 0 && !_hasLanded) {
        _hasLanded = true;
        if (auto* particles = GetComponent<LevelParticles>())
            particles->Play("VictoryParticles", _place, OrderIn(SortingLayer::Top, 0));
    }
    _rabbit->SetToSetUpPose();
    // Holds the pose at 40% of the dance during the jump, and repeats the dance from its beginning
    // after the landing.
    if (const RigAnimation* dance = _rabbit->Data().FindAnimation("celebrate_south"))
        _rabbit->Apply(*dance, danced < 0 ? dance->duration * 0.4f : Wrapped(danced, dance->duration));

    // Needs the pose applied above, because the sparkle follows the posed bone. If the rig lacks
    // that bone, the sparkle is at the rabbit's own place.
    const int bone = _rabbit->Data().FindBoneIndex(_sparklingBone);
    _sparkle.position = (bone < 0 ? Place() : Place() * _rabbit->BonePlace(bone)).position;
    _sparkle.Advance(_levelView->FrameSeconds());
}

// Hides shots and attacks. The level goes on after the win, but nothing should seem to hit the winner or aim at it.
void VictoryDance::HideShots() const {
    // Falls from 1 to 0 in a quarter of a second: 0.5 after 0.125 seconds. The lower limit keeps
    // it at 0 afterwards.
    const float strength = std::max(1 - static_cast<float>(_time) / SecondsOfLastShots, 0.f);
    for (EntityView* view : _levelView->Views()) {
        if (view->entity->projectileComponent)
            view->color.a = strength;
        else if (view->entity->projectileShooterComponent)
            ShowAfterShot(*view);
    }
}

// The rabbit first jumps out of the portal, and grows during the jump.
Transform2D VictoryDance::Place() const {
    // The height follows a parabola: 4 * jump * (1 - jump) is 0 at both ends and 1 in the middle,
    // so the rabbit is 1.1 tiles up after 0.225 seconds and down again after 0.45.
    const float jump = std::min(static_cast<float>(_time) / JumpSeconds, 1.f);
    // Starts at a fifth of the full size and reaches it after 0.16 seconds, because only the
    // remaining 0.8 has to be added.
    const float size = std::min(0.2f + static_cast<float>(_time) / SecondsToFullSize, 1.f);
    return Transform2D::Of(_place + Vector2{0, JumpHeight * 4 * jump * (1 - jump)}, 0, {size, size});
}

void VictoryDance::Draw(DrawList& list) {
    if (!_rabbit)
        return;
    const DrawOrder order = OrderIn(SortingLayer::Top, SortingOrderForY(_place.y) + SortingOrderSeparation);
    _sparkle.Draw(list, order); // behind the rabbit, because the sparkle would cover the rabbit's face
    _rabbit->Draw(list, Place(), order);
}

} // namespace warren
