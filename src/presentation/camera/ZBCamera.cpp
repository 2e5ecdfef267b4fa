/*
 * Moves, zooms and shakes the view of a level, and reports which tiles are on or near the screen.
 * Watch() must come first, because it stores the level view and connects the shakes to events of
 * the simulation. In LateUpdate(), a move started by MoveCameraTo() takes precedence over the
 * springs that follow the rabbit. Zoom, saturation, listener and shake come after it, and the list
 * of tiles is renewed last, once position and size are settled for the frame.
 */
#include "presentation/camera/ZBCamera.h"

#include "core/FloatExtensions.h"
#include "engine/Scene.h"
#include "play/GameplayControls.h"
#include "play/GameplayManager.h"
#include "presentation/EntityView.h"
#include "presentation/LevelView.h"
#include "presentation/sound/AudioSystem.h"
#include "simulation/DestroySystem.h"
#include "simulation/ExplosionSystem.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/MovementSystem.h"
#include "simulation/entities/LevelEntity.h"
#include "simulation/entities/destruction/DestroyComponent.h"
#include "simulation/entities/ground/GroundComponent.h"
#include "simulation/entities/movement/MoveOperation.h"

#include <algorithm>
#include <cmath>
#include <set>
#include <utility>

namespace warren {

namespace {

// Added on each side of the view. LateUpdate() renews the list only after a movement of a whole
// tile, so the margin keeps the edges of the screen inside the list until then.
constexpr int VisibleMargin = 2; // tiles

// One step of a critically damped spring.
float SmoothDamp(float current, float target, float& velocity, float smoothingTime, float seconds) {
    // The lower limit prevents a division by zero if the smoothing time is 0.
    const float speed = 2 / std::max(smoothingTime, 0.0001f);
    const float step = speed * seconds;
    // Approximates exp(-step): a step of 1 gives 1 / 2.715, or about 0.368. It stays between 0 and
    // 1 for long frames too, so the spring can't swing out of control.
    const float decay = 1 / (1 + step + 0.48f * step * step + 0.235f * step * step * step);
    const float change = current - target;
    const float push = (velocity + speed * change) * seconds;
    velocity = (velocity - speed * push) * decay;
    const float next = target + (change + push) * decay;
    // The step would pass the target, so the movement ends there without any speed left. From 0
    // towards 10, a result of 10.2 becomes 10.
    if ((target > current) == (next > target)) {
        velocity = 0;
        return target;
    }
    return next;
}

} // namespace

// `audioSystem` may be null; UpdateListener() then does nothing. Call this once per level view,
// because every call adds another set of handlers for the same events.
void ZBCamera::Watch(LevelView& levelView, AudioSystem* audioSystem) {
    _levelView = &levelView;
    _audioSystem = audioSystem;
    LevelEnvironment& environment = levelView.Environment();
    _subscriptions.push_back(environment.explosionSystem->onBatchedExplosionsDisplayed.Add(
        [this](std::span<const Vector2> positions) { OnExplosions(positions); }));
    _subscriptions.push_back(environment.destroySystem->onEntityWillDestroy.Add(
        [this](const LevelEntity* destroyer, const LevelEntity& destroyed) {
            OnEntityWillDestroy(destroyer, destroyed);
        }));
    _subscriptions.push_back(environment.destroySystem->onEntityDidDestroy.Add(
        [this](const LevelEntity* destroyer, const LevelEntity& destroyed) {
            OnEntityDidDestroy(destroyer, destroyed);
        }));
    _subscriptions.push_back(environment.movementSystem->onMoveOperationDidStart.Add(
        [this](const LevelEntity& entity, const MoveOperation& operation) {
            if (&entity == _levelView->Environment().localPlayer && operation.type == MoveOperation::Type::Recoil)
                QueueShakeAmplitude(0.35f * maxShakeAmplitude);
        }));
    // Remembers where the followed entity was, since PlaceOfRabbit() returns this place once it
    // finds no view. The pointer `_followed` is only compared, so it may outlive its entity.
    _subscriptions.push_back(environment.onEntityRemoved.Add([this](const LevelEntity& entity) {
        if (&entity == _followed)
            _placeOfRabbit = entity.WorldCenter();
    }));
    _subscriptions.push_back(environment.onCue.Add([this](const Cue& cue) {
        if (cue.kind == Cue::Kind::Shake)
            QueueShakeAmplitude(0.4f * maxShakeAmplitude);
    }));
}

void ZBCamera::SetAspect(float aspect) {
    _aspect = aspect;
    if (!IsZooming())
        UpdateResolution();
}

void ZBCamera::Zoom(bool zoomOut, float seconds) {
    if (!disableZoom)
        ZoomTo(zoomOut ? ZoomOutScale : 1, seconds);
}

// Starts no easing if the zoom already has this value: IsZooming() must stay false, so that SetAspect() can still adapt
// the view.
void ZBCamera::ZoomTo(float scaleOfBaseZoom, float seconds) {
    // Relative to the base zoom and not to the current one, so repeated calls don't add up: with a
    // base of 5, a scale of 2 gives 10 each time.
    const float halfHeight = _baseHalfHeight * scaleOfBaseZoom;
    _zoomEaser.reset();
    if (seconds == 0)
        _halfHeight = halfHeight;
    else if (halfHeight != _halfHeight)
        _zoomEaser.emplace(_halfHeight, halfHeight, seconds, EaseFunction::QuadraticOut);
}

void ZBCamera::FadeColorSaturation(float value, float seconds) {
    _saturationEaser.emplace(_colorSaturation, value, seconds, EaseFunction::QuadraticOut);
}

// Returns without waiting if there is no zoom. A new zoom that starts in the meantime prolongs the
// wait.
Routine ZBCamera::WaitForZoomEnd() {
    while (IsZooming())
        co_await NextFrame{};
}

void ZBCamera::MoveCameraTo(Vector2 position, float seconds, std::function<void()> onComplete) {
    // The camera no longer follows the rabbit, even after the move, until `autoPanCamera` is set
    // again, as FollowRabbit() does.
    autoPanCamera = false;
    if (seconds == 0) {
        _moveEaser.reset();
        _position = position;
        UpdateVisibleCoordinates();
        if (onComplete)
            onComplete();
        return;
    }
    // Replaces the callback of a move that is still running, which is then not called.
    _onMoveComplete = std::move(onComplete);
    _moveEaser.emplace(Vector3{_position.x, _position.y, 0}, Vector3{position.x, position.y, 0}, seconds,
                       EaseFunction::QuadraticOut);
}

void ZBCamera::FollowRabbit() {
    _moveEaser.reset();
    autoPanCamera = true;
}

void ZBCamera::JumpToTarget() {
    UpdateResolution();
    _position = DesiredCameraPosition();
    // Otherwise, the springs would carry on with the speed from before the jump.
    _velocity = {};
    _zoomEaser.reset();
    UpdateVisibleCoordinates();
}

// Takes the centre of the view, so that the camera follows what the player sees. Without a player
// or a view, it returns the last known place, and the camera stays there.
Vector2 ZBCamera::PlaceOfRabbit() {
    const LevelEntity* player = _levelView->Environment().localPlayer;
    if (const EntityView* view = player ? _levelView->FindView(*player) : nullptr) {
        _followed = player;
        _placeOfRabbit = view->Center();
    }
    return _placeOfRabbit;
}

// False without a room. As the room is centred, `covered` is subtracted at both the top and the
// bottom. With a half height of 5, an aspect of 1.5 and `covered` = 0.1, a room of 15 by 8 tiles
// just fits, and `Rounding` absorbs small errors.
bool ZBCamera::IsRoomSeenWhole() const {
    constexpr float Rounding = 0.01f;
    const float height = 2 * _halfHeight + Rounding;
    return room && room->width <= height * _aspect && room->height <= height * (1 - 2 * covered);
}

Vector2 ZBCamera::DesiredCameraPosition() {
    // Called even if the room decides the position, because it also updates the remembered place
    // and `_followed`.
    const Vector2 rabbit = PlaceOfRabbit();
    if (IsRoomSeenWhole())
        return {room->x + room->width / 2, room->y + room->height / 2};
    const auto* controls = _levelView->Manager().GetComponent<GameplayControls>();
    return rabbit + (controls ? controls->CurrentPanTranslation() : Vector2());
}

void ZBCamera::LateUpdate() {
    const float seconds = GetScene().clock.delta;
    if (_moveEaser) {
        const Vector3 position = _moveEaser->Update(seconds);
        _position = {position.x, position.y};
        if (_moveEaser->IsComplete()) {
            // The easer and the callback are cleared before the call, so that the callback can
            // start another move without losing it.
            _moveEaser.reset();
            if (const auto onComplete = std::exchange(_onMoveComplete, nullptr))
                onComplete();
        }
    } else if (autoPanCamera && seconds > 0) {
        UpdateCameraPosition(seconds);
    }

    if (_zoomEaser) {
        _halfHeight = _zoomEaser->Update(seconds);
        if (_zoomEaser->IsComplete())
            _zoomEaser.reset();
    }
    if (_saturationEaser) {
        _colorSaturation = _saturationEaser->Update(seconds);
        if (_saturationEaser->IsComplete())
            _saturationEaser.reset();
    }

    // Needs the final position and zoom of this frame, because it passes on the centre and the
    // half size of the view.
    UpdateListener();
    AdvanceShake(seconds);
    // Measured from where the list was last built, so slow movement adds up: at 0.3 tiles per
    // frame, the fourth frame renews it.
    if (std::abs(_position.x - _visibleFrom.x) >= 1 || std::abs(_position.y - _visibleFrom.y) >= 1 ||
        GetCameraTileSize() != _visibleSize)
        UpdateVisibleCoordinates();
}

// Moves the point from which sounds are heard to the centre of the view.
void ZBCamera::UpdateListener() {
    if (!_audioSystem)
        return;
    _audioSystem->listener = _position;
    _audioSystem->UpdateSoundDistanceLimits({_halfHeight * _aspect, _halfHeight});
}

void ZBCamera::UpdateCameraPosition(float seconds) {
    const Vector2 target = DesiredCameraPosition();
    _position = {SmoothDamp(_position.x, target.x, _velocity.x, smoothingTimeX, seconds),
                 SmoothDamp(_position.y, target.y, _velocity.y, smoothingTimeY, seconds)};
}

// Rounds the height up first and derives the width from it. A half height of 4.3 with an aspect of
// 1.5 gives 9 rows and 14 columns.
ZBCamera::TileSize ZBCamera::GetCameraTileSize() const {
    const float height = std::ceil(2 * _halfHeight);
    return {static_cast<int>(std::ceil(_aspect * height)), static_cast<int>(height)};
}

// Leaves out the margin. With the centre at (20, 10) and 14 by 9 tiles, this is (14, 7), while the
// list of visible coordinates starts at (11, 4).
Coordinate ZBCamera::GetVisibleMinCoordinate() const {
    const auto [width, height] = GetCameraTileSize();
    const Coordinate center = LevelEnvironment::CoordinateAt(_position);
    return {center.x - width / 2 + 1, center.y - height / 2 + 1};
}

void ZBCamera::UpdateVisibleCoordinates() {
    _visibleFrom = _position;
    _visibleSize = GetCameraTileSize();
    const auto [width, height] = _visibleSize;
    const Coordinate center = LevelEnvironment::CoordinateAt(_position);
    _visibleCoordinates.clear();
    // Goes row by row with rising y. In the same example, x runs from 11 to 29 and y from 4 to 16,
    // which makes 247 coordinates.
    for (int y = center.y - height / 2 - VisibleMargin; y <= center.y + height / 2 + VisibleMargin; ++y) {
        for (int x = center.x - width / 2 - VisibleMargin; x <= center.x + width / 2 + VisibleMargin; ++x)
            _visibleCoordinates.push_back({x, y});
    }
    onVisibleCoordinatesUpdated.Raise(_visibleCoordinates);
}

// Starts from the last list of visible tiles, including its margin. It goes through all entities
// of the level, so its cost grows with the level and not just with the view.
std::vector<Coordinate> ZBCamera::GetOffGroundCoordinates() const {
    std::set<Coordinate> ground;
    for (const LevelEntity* entity : _levelView->Environment().AllEntities()) {
        if (GroundComponentExtensions::IsGround(entity))
            ground.insert(LevelEnvironment::CoordinateAt(entity->WorldCenter()));
    }
    std::vector<Coordinate> coordinates = _visibleCoordinates;
    std::erase_if(coordinates, [&ground](Coordinate coordinate) { return ground.contains(coordinate); });
    return coordinates;
}

} // namespace warren
