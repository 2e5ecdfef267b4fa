/*
 * Turns explosions and destroyed entities into camera shakes, one at a time. The handlers weigh
 * each event as a share of `maxShakeAmplitude` and hand it to QueueShakeAmplitude(), which only
 * adds to a sum. AdvanceShake() later takes the whole sum, starts the shake, raises `onImpact` and
 * writes `_shakeOffset`, which GetView() adds to the position.
 */
#include "core/FloatExtensions.h"
#include "presentation/LevelView.h"
#include "presentation/camera/ZBCamera.h"
#include "presentation/sound/AudioSystem.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/entities/LevelEntity.h"
#include "simulation/entities/destruction/DestroyComponent.h"

#include <algorithm>
#include <utility>

namespace warren {

namespace {

// The vibration for a shake with this share of the maximum amplitude. Empty if the shake is too weak.
std::optional<Impact> ImpactOf(float ratio) {
    if (ratio < 0.2f)
        return std::nullopt;
    if (ratio < 0.35f)
        return Impact::Light;
    return ratio < 0.45f ? Impact::Medium : Impact::Heavy;
}

bool IsValidDestroyerForShake(const LevelEntity* destroyer) {
    return !destroyer || (destroyer->entityName != "fire" && destroyer->entityName != "water");
}

} // namespace

void ZBCamera::QueueShakeAmplitude(float amplitude) {
    if (screenShakeEnabled)
        _queuedShakeAmplitude += amplitude;
}

void ZBCamera::AdvanceShake(float seconds) {
    constexpr int ShakesAtFullAmplitude = 40;
    // A weaker sum stays queued and keeps growing until it exceeds the current shake or that shake
    // ends.
    if (_queuedShakeAmplitude > 0 && (!_shake || _queuedShakeAmplitude > _shake->Amplitude())) {
        const float amplitude = std::min(std::exchange(_queuedShakeAmplitude, 0.f), maxShakeAmplitude);
        // Duration and number of shakes both scale with the ratio, so the frequency stays about
        // the same. With a maximum of 0.25, an amplitude of 0.125 gives 20 shakes in half of
        // `shakeDuration`.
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
    // Two explosions at full volume give 2/5 of the maximum, five or more give all of it.
    QueueShakeAmplitude(std::min(volume / VolumeForStrongest, 1.f) * maxShakeAmplitude);
}

// OnEntityDidDestroy() ignores water as destroyer, so a drowned player is counted only here.
void ZBCamera::OnEntityWillDestroy(const LevelEntity* destroyer, const LevelEntity& destroyed) {
    if (destroyer && destroyer->entityName == "water" && &destroyed == _levelView->Environment().localPlayer)
        QueueShakeAmplitude(0.5f * maxShakeAmplitude);
}

void ZBCamera::OnEntityDidDestroy(const LevelEntity* destroyer, const LevelEntity& destroyed) {
    const bool shakes = destroyed.destroyComponent && destroyed.destroyComponent->shakeOnDestroy;
    if (shakes && IsValidDestroyerForShake(destroyer))
        QueueShakeAmplitude(VolumeAt(destroyed.WorldCenter()) * 0.5f * maxShakeAmplitude);
}

} // namespace warren
