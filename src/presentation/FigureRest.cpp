/*
 * Keeps one animation going while the figure rests, and picks the next when it ends. BeginAfter()
 * may set a landing, which Play() then lets run to its end unless the kind of rest changes or joy
 * cuts in. A null `_animation` means that Play() must choose anew.
 */
#include "presentation/FigureRest.h"

#include "core/SharedRandom.h"
#include "presentation/FigureComponent.h"
#include "simulation/entities/LevelEntity.h"
#include "simulation/entities/enemies/FollowComponent.h"
#include "simulation/entities/ground/PortalComponent.h"
#include "simulation/entities/ground/RabbitComponent.h"
#include "simulation/entities/machines/ToggleComponent.h"

#include <utility>

namespace warren {

namespace {

constexpr int LongRestPercent = 30;

bool IsOff(const LevelEntity& entity) {
    return (entity.toggleComponent && !entity.toggleComponent->isOn) ||
           (entity.portalComponent && !entity.portalComponent->IsOpen());
}

} // namespace

void FigureRest::Reset() {
    _animation = nullptr;
    _isGladFor = 0;
}

bool FigureRest::BeginAfter(std::string_view animation, std::string_view next) {
    _animation = next.empty() ? FindEnding(animation) : nullptr;
    _time = 0;
    return _animation != nullptr;
}

// The animation that ends a hop, or a collision in which the entity was thrown back.
const RigAnimation* FigureRest::FindEnding(std::string_view animation) const {
    if (animation == "run")
        return _figure.FindAnimation("land");
    return animation == "stun" ? _figure.FindAnimation("rebound") : nullptr;
}

// The first match wins: off, watching, then asleep or idle. The last two are returned without a
// check that the rig has them, so Play() must cope with a null animation.
std::string_view FigureRest::FindKind(const RigData& rig) const {
    if (IsOff(_figure.Entity()) && rig.FindAnimation("off_idle"))
        return "off_idle";
    const FollowComponent* follower = _figure.Entity().followComponent;
    if (follower && follower->isFollowing && _figure.FindAnimation("watch"))
        return "watch";
    return RabbitComponentExtensions::IsAsleep(_figure.Entity()) ? "sleep" : "idle";
}

const RigAnimation* FigureRest::FindNext() const {
    const RigAnimation* longIdle = nullptr;
    // The roll is made only for "idle", and 30 of its 100 results allow the long variant.
    if (_kind == "idle" && SharedRandom::Generator().Next(100) < LongRestPercent &&
        RabbitComponentExtensions::IsBored(_figure.Entity()))
        longIdle = _figure.FindAnimation("idle_long");
    return longIdle ? longIdle : _figure.FindAnimation(_kind);
}

void FigureRest::Play(Rig& rig, float seconds) {
    if (const std::string_view kind = FindKind(rig.Data()); std::exchange(_kind, kind) != kind) {
        rig.BeginMix(MixSeconds);
        // Falling asleep has its own beginning; the other kinds go straight to FindNext().
        _animation = kind == "sleep" ? _figure.FindAnimation("sleep_begin") : nullptr;
        _time = 0;
    }

    _time += seconds;
    // Joy is used up here, so one call of BeGlad() plays it only once.
    if (std::exchange(_isGladFor, 0.f) > 0) {
        _animation = _figure.FindAnimation("pickup");
        _time = 0;
    }
    if (!_animation || _time >= _animation->duration) {
        // Only a fresh choice starts at random: a roll of 25 in an animation of 2 s gives 0.5 s.
        // After an animation that has ended, the next starts at 0.
        const bool isNew = !_animation;
        _animation = FindNext();
        // Starts at a random time, so that neighbours don't move in unison.
        _time = isNew && _animation
                    ? _animation->duration * static_cast<float>(SharedRandom::Generator().Next(100)) / 100
                    : 0;
    }
    if (_animation)
        rig.Apply(*_animation, _time);
}

} // namespace warren
