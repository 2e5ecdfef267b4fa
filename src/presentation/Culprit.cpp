/*
 * Stages the moment after the player is destroyed. Watch() subscribes to the simulation, and a
 * blow against the local player leads to Accuse(), which remembers the destroyer and moves the
 * camera in. LateUpdate() then makes the destroyer's view blink until the next set-up is complete,
 * when Forget() undoes the changes to view and camera.
 */
#include "presentation/Culprit.h"

#include "engine/Scene.h"
#include "play/GameplayManager.h"
#include "presentation/EntityView.h"
#include "presentation/LevelView.h"
#include "presentation/camera/ZBCamera.h"
#include "simulation/DestroySystem.h"
#include "simulation/LevelEnvironment.h"

#include <cmath>
#include <numbers>
#include <utility>

namespace warren {

void Culprit::Watch(LevelView& levelView, ZBCamera& camera) {
    _levelView = &levelView;
    _camera = &camera;
    LevelEnvironment& environment = levelView.Environment();
    _subscriptions.push_back(environment.destroySystem->onEntityWillDestroy.Add(
        [this, &environment](const LevelEntity* destroyer, const LevelEntity& destroyed) {
            if (&destroyed == environment.localPlayer)
                Accuse(destroyer);
        }));
    _subscriptions.push_back(environment.onEntityRemoved.Add([this](const LevelEntity& entity) {
        // The pointer isn't owned, so it has to be dropped once the entity leaves the level.
        // View() then returns null and the blinking ends.
        if (&entity == _entity)
            _entity = nullptr;
    }));
    _subscriptions.push_back(levelView.Manager().onSetUpComplete.Add([this] {
        // Tests the flag and not _entity, which may be null by now although the camera still has
        // to go back to the rabbit. The exchange also keeps set-ups without a defeat before them
        // from moving the camera.
        if (std::exchange(_isShown, false))
            Forget();
    }));
}

void Culprit::Accuse(const LevelEntity* destroyer) {
    constexpr float Nearer = 0.7f;
    constexpr float SecondsToLeanIn = 0.25f;
    _entity = destroyer;
    _time = 0;
    _isShown = true;
    // The destroyer may be null or have no view. The camera leans in all the same. A view that is
    // found implies that _entity isn't null.
    EntityView* view = View();
    if (view && _entity->projectileComponent)
        view->place = view->Center(); // else it would be gone before anybody has seen it
    _camera->ZoomTo(Nearer, SecondsToLeanIn);
    _camera->MoveCameraTo(_camera->PlaceOfRabbit(), SecondsToLeanIn);
}

EntityView* Culprit::View() const {
    return _entity ? _levelView->FindView(*_entity) : nullptr;
}

void Culprit::LateUpdate() {
    constexpr Color Alarm = {1, 0.35f, 0.3f, 1};
    constexpr float BlinksPerSecond = 4;
    constexpr float Growth = 0.4f;
    EntityView* view = View();
    if (!view)
        return;
    _time += GetScene().clock.delta;
    // Runs from 0 to 1 and back four times a second: 0 at the start, 1 after 0.125 seconds, and 0
    // again after 0.25.
    const float alarm = 0.5f - 0.5f * std::cos(2 * std::numbers::pi_v<float> * BlinksPerSecond * _time);
    view->tint = Mix(White, Alarm, alarm);
    const LevelEntity* player = _levelView->Environment().localPlayer;
    // While the rabbit still has a view, only the tint blinks. Growing and moving to the top layer
    // wait until that view is gone.
    if (player && _levelView->FindView(*player))
        return;
    view->size = 1 + Growth * alarm;
    view->layer = SortingLayer::Top; // over the clouds that are left of the rabbit
}

// What can't move stands there in the next round, too. From how far that is looked at is for others to say.
void Culprit::Forget() {
    if (EntityView* view = View()) {
        view->tint = White;
        view->size = 1;
        view->layer.reset();
        view->place.reset();
    }
    _entity = nullptr;
    _camera->FollowRabbit();
}

} // namespace warren
