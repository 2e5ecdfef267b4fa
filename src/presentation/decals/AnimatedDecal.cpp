/*
 * Plays up to three animations in a row on one rig. PlayFrom() selects a part and Advance() moves
 * on to the next when its time is up. A null `_animation` marks the end, after which Draw() does
 * nothing.
 */
#include "presentation/decals/AnimatedDecal.h"

namespace warren {

namespace {

constexpr std::string_view Sequence[] = {"spawn", "idle", "death"};

} // namespace

void AnimatedDecal::PlayAnimationSequence(const RigData& rig, std::string_view skin, float startProgress) {
    if (!_rig || &_rig->Data() != &rig)
        _rig.emplace(rig);
    if (!_rig->SetSkin(skin))
        _rig->SetSkin("default");
    color = White;
    drift = {};
    isMirrored = idlesForever = false;
    const bool isThere = startProgress >= 0.5f;
    PlayFrom(isThere ? Idling : Spawning);
    // A progress of 0.75 begins a quarter into "idle", and 1 begins at its half.
    if (isThere && _animation)
        _time = (startProgress - 0.5f) * _animation->duration;
}

void AnimatedDecal::PlayFrom(size_t part) {
    _animation = nullptr;
    _time = 0;
    // Skips parts that the rig lacks. Past the last part, `_animation` stays null and HasEnded()
    // becomes true.
    for (; part < PartCount && !_animation; ++part) {
        _part = part;
        _animation = _rig->Data().FindAnimation(Sequence[part]);
    }
}

void AnimatedDecal::PlayDeathAnimation() {
    if (!HasEnded() && !IsDying())
        PlayFrom(Dying);
}

void AnimatedDecal::Advance(float seconds) {
    _time += seconds;
    position = position + drift * seconds;
    if (_animation && _time >= _animation->duration)
        PlayFrom(_part == Idling && idlesForever ? Idling : _part + 1);
}

void AnimatedDecal::Draw(DrawList& list) {
    if (!_animation)
        return;
    _rig->SetToSetUpPose();
    _rig->Apply(*_animation, _time);
    _rig->color = color;
    _rig->Draw(list, Transform2D::Of(position, 0, {isMirrored ? -1.f : 1.f, 1}), order);
}

} // namespace warren
