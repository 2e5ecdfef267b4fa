/*
 * Moves and draws one insect on a ground tile. It walks straight to a random point near the
 * centre, turns to the next one on arrival, and goes on until Kill. Its place is kept as an offset
 * from the ground, so it follows the ground's view. One clock serves both animations: Kill
 * restarts it, and IsThere reads it to tell when the death animation is over.
 */
#include "presentation/weather/Bug.h"

#include "core/SharedRandom.h"
#include "engine/Wrapped.h"
#include "presentation/EntityView.h"
#include "presentation/LevelView.h"

#include <cmath>
#include <numbers>

namespace warren {

namespace {

// A random point in the circle in which a bug moves. All points are equally likely.
Vector2 RandomOffset() {
    constexpr float FarthestFromCenter = 0.4f;
    const float angle = SharedRandom::Between(0, 2 * std::numbers::pi_v<float>);
    // The root makes up for the area growing with the square of the radius. A draw of 0.25 gives
    // 0.4 * 0.5 = 0.2, so a quarter of the points fall within half the radius, which is a quarter
    // of the area.
    const float distance = FarthestFromCenter * std::sqrt(SharedRandom::Between(0, 1));
    return {distance * std::cos(angle), distance * std::sin(angle)};
}

} // namespace

Bug::Bug(const RigData& rig, LevelEntity& ground) : _rig(rig), _ground(&ground), _offset(RandomOffset()) {
    MoveToRandomPosition();
}

bool Bug::IsThere() const {
    const RigAnimation* death = _rig.Data().FindAnimation("death");
    // Without a "death" animation, a killed bug is gone at once.
    return _ground && !(_isDead && (!death || _animationTime >= death->duration));
}

Vector2 Bug::Position(const LevelView& levelView) const {
    const LevelEntity* ground = _ground.Get();
    const EntityView* view = ground ? levelView.FindView(*ground) : nullptr;
    return view ? view->Center() + _offset : _offset;
}

void Bug::MoveToRandomPosition() {
    _target = RandomOffset();
    const Vector2 way = _target - _offset;
    // atan2 gives 90 degrees for a way straight up, which becomes 0 here, so the rig is expected
    // to face up when unrotated.
    _rotation = std::atan2(way.y, way.x) * 180 / std::numbers::pi_v<float> - 90;
}

void Bug::Advance(float seconds) {
    // Runs for dead bugs too, since the death animation depends on it.
    _animationTime += seconds;
    if (_isDead)
        return;
    const Vector2 way = _target - _offset;
    const float distance = std::hypot(way.x, way.y);
    const float step = movementSpeed * seconds;
    // A distance of 0 goes to the other branch, so the division is never by zero.
    if (step < distance) {
        _offset = _offset + way * (step / distance);
    } else {
        _offset = _target;
        MoveToRandomPosition();
    }
}

void Bug::Kill() {
    _isDead = true;
    _animationTime = 0;
}

void Bug::Draw(DrawList& list, const LevelView& levelView) {
    // Clears what the previous animation left behind, for example when "idle" gives way to
    // "death".
    _rig.SetToSetUpPose();
    if (const RigAnimation* animation = _rig.Data().FindAnimation(_isDead ? "death" : "idle"))
        _rig.Apply(*animation,
                   _isDead ? static_cast<float>(_animationTime) : Wrapped(_animationTime, animation->duration));
    if (const EntityView* view = _ground ? levelView.FindView(*_ground.Get()) : nullptr)
        _rig.color = view->color;
    _rig.Draw(list, Transform2D::Of(Position(levelView), _rotation), OrderOf(StaticSortingOrder::AnimatedDecal));
}

} // namespace warren
