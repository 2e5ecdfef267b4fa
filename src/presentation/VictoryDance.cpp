#include "presentation/VictoryDance.h"

#include "play/GameplayManager.h"
#include "presentation/LevelParticles.h"
#include "presentation/LevelSorting.h"
#include "presentation/LevelView.h"
#include "presentation/Media.h"
#include "presentation/SortingLayer.h"
#include "presentation/camera/ZBCamera.h"
#include "simulation/LevelEnvironment.h"

#include <algorithm>
#include <cmath>

namespace warren {

namespace {

constexpr float JumpSeconds = 0.45f;
constexpr float JumpHeight = 1.1f; // tiles
constexpr float SecondsToFullSize = 0.2f;

} // namespace

void VictoryDance::Watch(LevelView& levelView, ZBCamera& camera) {
    _levelView = &levelView;
    _camera = &camera;
    GameplayManager& manager = levelView.Manager();
    _subscriptions.push_back(manager.onRoundEnded.Add([this](const RoundResult& result) {
        const LevelEntity* player = _levelView->Environment().localPlayer;
        if (result.endResult == EndResult::Win && !(player && _levelView->FindView(*player)))
            Begin();
    }));
    _subscriptions.push_back(manager.onSetUpComplete.Add([this] { _rabbit.reset(); }));
}

void VictoryDance::Begin() {
    const RigData* rabbit = _levelView->GetMedia().GetRig("rabbit_front");
    if (!rabbit)
        return;
    _rabbit.emplace(*rabbit);
    const Coordinate portal = LevelEnvironment::CoordinateAt(_camera->PlaceOfRabbit());
    _place = {static_cast<float>(portal.x) + 0.5f, static_cast<float>(portal.y) + 0.5f};
    _time = 0;
    _hasLanded = false;
}

void VictoryDance::LateUpdate() {
    if (!_rabbit)
        return;
    _time += _levelView->FrameSeconds();
    const float danced = _time - JumpSeconds;
    if (danced >= 0 && !_hasLanded) {
        _hasLanded = true;
        if (auto* particles = GetComponent<LevelParticles>())
            particles->Play("VictoryParticles", _place, OrderIn(SortingLayer::Top, 0));
    }
    _rabbit->SetToSetUpPose();
    if (const RigAnimation* dance = _rabbit->Data().FindAnimation("celebrate_south"))
        _rabbit->Apply(*dance, danced < 0 ? dance->duration * 0.4f : std::fmod(danced, dance->duration));
}

void VictoryDance::Draw(DrawList& list) {
    if (!_rabbit)
        return;
    const float jump = std::min(_time / JumpSeconds, 1.f);
    const float size = std::min(0.2f + _time / SecondsToFullSize, 1.f);
    const Vector2 height = {0, JumpHeight * 4 * jump * (1 - jump)};
    _rabbit->Draw(list, Transform2D::Of(_place + height, 0, {size, size}),
                  OrderIn(SortingLayer::Top, SortingOrderForY(_place.y) + SortingOrderSeparation));
}

} // namespace warren
