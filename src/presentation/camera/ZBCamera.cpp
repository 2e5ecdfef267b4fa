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

constexpr float SmoothingTimeFromAfar = 0.08f; // the way and the zoom are one movement
constexpr int ShakesAtFullAmplitude = 40;
constexpr int VisibleMargin = 2; // tiles

// One step of a critically damped spring.
float SmoothDamp(float current, float target, float& velocity, float smoothingTime, float seconds) {
    const float speed = 2 / std::max(smoothingTime, 0.0001f);
    const float step = speed * seconds;
    const float decay = 1 / (1 + step + 0.48f * step * step + 0.235f * step * step * step);
    const float change = current - target;
    const float push = (velocity + speed * change) * seconds;
    velocity = (velocity - speed * push) * decay;
    const float next = target + (change + push) * decay;
    if ((target > current) == (next > target)) {
        velocity = 0;
        return target;
    }
    return next;
}

// Of a shake with that share of the greatest amplitude.
std::optional<Impact> ImpactOf(float ratio) {
    if (ratio < 0.2f)
        return std::nullopt;
    if (ratio < 0.35f)
        return Impact::Light;
    return ratio < 0.45f ? Impact::Medium : Impact::Heavy;
}

// Where the middle of a picture lies that reaches so far to both sides. The pan begins where it lies without one.
float MiddleWithin(float from, float to, float wanted, float pan, float reach) {
    if (to - from <= 2 * reach)
        return (from + to) / 2;
    const float middle = std::clamp(wanted, from + reach, to - reach);
    return std::clamp(middle + pan, from + reach, to - reach);
}

// Where the middle lies that is as near to the rabbit as shows the other, too. There is room for both when the rabbit
// doesn't come to stand at the very edge.
float MiddleBeside(float rabbit, float other, float reach) {
    constexpr float AroundOther = 0.75f;
    constexpr float AroundRabbit = 1.1f;
    const float way = other - rabbit;
    const float aside = std::max(std::abs(way) + AroundOther - reach, 0.f);
    return aside + AroundRabbit <= reach ? rabbit + std::copysign(aside, way) : rabbit;
}

// The room with the tile there and a little water.
Rect WithPlace(const Rect& room, Vector2 place) {
    constexpr float Around = 0.75f;
    const float left = std::min(room.x, place.x - Around);
    const float right = std::max(room.XMax(), place.x + Around);
    const float bottom = std::min(room.y, place.y - Around);
    const float top = std::max(room.YMax(), place.y + Around);
    return {left, bottom, right - left, top - bottom};
}

bool IsValidDestroyerForShake(const LevelEntity* destroyer) {
    return !destroyer || (destroyer->entityName != "fire" && destroyer->entityName != "water");
}

} // namespace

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
            const bool isRabbit = &entity == _levelView->Environment().localPlayer;
            if (isRabbit && operation.type == MoveOperation::Type::Recoil)
                QueueShakeAmplitude(0.35f * maxShakeAmplitude);
            if (!isRabbit && operation.IsProjectedOffLand())
                ShowOffLand(operation.projectedLanding->position);
        }));
    _subscriptions.push_back(levelView.Manager().onSetUpComplete.Add([this] {
        _placesOffLand.clear();
        _baseHalfHeight = UsualHalfHeight();
    }));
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
        ZoomTo(zoomOut ? zoomOutScale : 1, seconds);
}

// Without a way to go it stays free to follow another shape of the picture.
void ZBCamera::ZoomTo(float scaleOfBaseZoom, float seconds) {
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

Routine ZBCamera::WaitForZoomEnd() {
    while (IsZooming())
        co_await NextFrame{};
}

void ZBCamera::MoveCameraTo(Vector2 position, float seconds, std::function<void()> onComplete) {
    autoPanCamera = false;
    position = WithinRoom(position);
    if (seconds == 0) {
        _moveEaser.reset();
        _position = position;
        UpdateVisibleCoordinates();
        if (onComplete)
            onComplete();
        return;
    }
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
    _velocity = {};
    _zoomEaser.reset();
    UpdateVisibleCoordinates();
}

Vector2 ZBCamera::PlaceOfRabbit() {
    const LevelEntity* player = _levelView->Environment().localPlayer;
    if (const EntityView* view = player ? _levelView->FindView(*player) : nullptr) {
        _followed = player;
        _placeOfRabbit = view->Center();
    }
    return _placeOfRabbit;
}

Vector2 ZBCamera::WithinRoom(Vector2 place, Vector2 pan) const {
    if (!room || WantedHalfHeight() < _baseHalfHeight) // whoever is looked at closely stands in the middle
        return place + pan;
    const Rect seen = WithPlace(RoomWithPlacesOffLand(), place); // whoever is carried away stays in sight
    const float reach = _halfHeight * (1 - 2 * covered);
    return {MiddleWithin(seen.x, seen.XMax(), place.x, pan.x, _halfHeight * _aspect),
            MiddleWithin(seen.y, seen.YMax(), place.y, pan.y, reach)};
}

Rect ZBCamera::RoomWithPlacesOffLand() const {
    Rect seen = *room;
    for (const Vector2 place : _placesOffLand)
        seen = WithPlace(seen, place);
    return seen;
}

// Where the land is seen whole, what was pushed off it is seen beside it.
float ZBCamera::UsualHalfHeight() const {
    const float usual = tilesHeight * 0.5f;
    if (!room)
        return usual;
    const Rect seen = RoomWithPlacesOffLand();
    const auto needed = [usual](float land, float all, float perHeight) {
        constexpr float Rounding = 0.01f;
        const bool isSeenWhole = land <= 2 * usual * perHeight + Rounding;
        return isSeenWhole ? all / (2 * perHeight) : usual;
    };
    return std::max(
        {usual, needed(room->width, seen.width, _aspect), needed(room->height, seen.height, 1 - 2 * covered)});
}

void ZBCamera::ShowOffLand(Vector2 place) {
    constexpr float SecondsToStepBack = 0.6f;
    const bool isZoomed = WantedHalfHeight() != _baseHalfHeight;
    _placesOffLand.push_back(place);
    _baseHalfHeight = UsualHalfHeight();
    if (!isZoomed)
        ZoomTo(1, SecondsToStepBack);
}

Vector2 ZBCamera::DesiredCameraPosition() {
    Vector2 place = PlaceOfRabbit();
    if (companion)
        place = {MiddleBeside(place.x, companion->x, _halfHeight * _aspect), (place.y + companion->y) / 2};
    const auto* controls = _levelView->Manager().GetComponent<GameplayControls>();
    return WithinRoom(place, controls ? controls->CurrentPanTranslation() : Vector2());
}

void ZBCamera::LateUpdate() {
    const float seconds = GetScene().clock.delta;
    if (_moveEaser) {
        const Vector3 position = _moveEaser->Update(seconds);
        _position = {position.x, position.y};
        if (_moveEaser->IsComplete()) {
            _moveEaser.reset();
            if (const auto onComplete = std::exchange(_onMoveComplete, nullptr))
                onComplete();
        }
    } else if (autoPanCamera && seconds > 0) {
        Follow(seconds);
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

    TellListener();
    AdvanceShake(seconds);
    if (std::abs(_position.x - _visibleFrom.x) >= 1 || std::abs(_position.y - _visibleFrom.y) >= 1 ||
        GetCameraTileSize() != _visibleSize)
        UpdateVisibleCoordinates();
}

// One hears from where one looks.
void ZBCamera::TellListener() {
    if (!_audioSystem)
        return;
    _audioSystem->listener = _position;
    _audioSystem->UpdateSoundDistanceLimits({_halfHeight * _aspect, _halfHeight});
}

void ZBCamera::Follow(float seconds) {
    const Vector2 target = DesiredCameraPosition();
    const bool isFar = _halfHeight > _baseHalfHeight;
    const auto damp = [&](float current, float end, float& velocity, float smoothingTime) {
        return SmoothDamp(current, end, velocity, isFar ? SmoothingTimeFromAfar : smoothingTime, seconds);
    };
    _position = {damp(_position.x, target.x, _velocity.x, smoothingTimeX),
                 damp(_position.y, target.y, _velocity.y, smoothingTimeY)};
}

void ZBCamera::QueueShakeAmplitude(float amplitude) {
    if (screenShakeEnabled)
        _queuedShakeAmplitude += amplitude;
}

void ZBCamera::AdvanceShake(float seconds) {
    if (_queuedShakeAmplitude > 0 && (!_shake || _queuedShakeAmplitude > _shake->Amplitude())) {
        const float amplitude = std::min(std::exchange(_queuedShakeAmplitude, 0.f), maxShakeAmplitude);
        const float ratio = amplitude / maxShakeAmplitude;
        const int shakes = FloatExtensions::RoundToInt(ratio * ShakesAtFullAmplitude);
        if (shakes > 0)
            _shake.emplace(shakeDuration * ratio, amplitude, true, shakes);
        if (const auto impact = ImpactOf(ratio))
            onImpact.Raise(*impact);
    }
    if (_shake) {
        _shakeOffset = _shake->Update(seconds);
        if (_shake->IsComplete())
            _shake.reset();
    }
}

float ZBCamera::VolumeAt(Vector2 position) const {
    return _audioSystem ? _audioSystem->VolumeAtPosition(position) : 1;
}

void ZBCamera::OnExplosions(std::span<const Vector2> positions) {
    constexpr float VolumeForStrongest = 5;
    float volume = 0;
    for (const Vector2 position : positions)
        volume += VolumeAt(position);
    QueueShakeAmplitude(std::min(volume / VolumeForStrongest, 1.f) * maxShakeAmplitude);
}

void ZBCamera::OnEntityWillDestroy(const LevelEntity* destroyer, const LevelEntity& destroyed) {
    if (destroyer && destroyer->entityName == "water" && &destroyed == _levelView->Environment().localPlayer)
        QueueShakeAmplitude(0.5f * maxShakeAmplitude);
}

void ZBCamera::OnEntityDidDestroy(const LevelEntity* destroyer, const LevelEntity& destroyed) {
    const bool shakes = destroyed.destroyComponent && destroyed.destroyComponent->shakeOnDestroy;
    if (shakes && IsValidDestroyerForShake(destroyer))
        QueueShakeAmplitude(VolumeAt(destroyed.WorldCenter()) * 0.5f * maxShakeAmplitude);
}

ZBCamera::TileSize ZBCamera::GetCameraTileSize() const {
    const float height = std::ceil(2 * _halfHeight);
    return {static_cast<int>(std::ceil(_aspect * height)), static_cast<int>(height)};
}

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
    for (int y = center.y - height / 2 - VisibleMargin; y <= center.y + height / 2 + VisibleMargin; ++y) {
        for (int x = center.x - width / 2 - VisibleMargin; x <= center.x + width / 2 + VisibleMargin; ++x)
            _visibleCoordinates.push_back({x, y});
    }
    onVisibleCoordinatesUpdated.Raise(_visibleCoordinates);
}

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
