#include "presentation/FigureWeight.h"

#include "engine/rig/Rig.h"
#include "presentation/EntityView.h"
#include "presentation/FigureComponent.h"
#include "simulation/entities/LevelEntity.h"
#include "simulation/entities/ground/GroundComponent.h"

#include <algorithm>

namespace warren {

namespace {

// A spring that comes to rest within half a second.
constexpr float Stiffness = 420;
constexpr float Damping = 13;
constexpr float LongestStep = 0.008f; // in seconds; longer steps would make the spring unstable

constexpr float LeanPerJolt = 11; // degrees per second, if the speed changes by one tile per second
constexpr float StretchPerJolt = 0.22f;
constexpr float GreatestJolt = 10; // tiles per second; a greater change isn't a push, but a jump to another place

void Swing(float& value, float& speed, float seconds) {
    for (float rest = seconds; rest > 0; rest -= LongestStep) {
        const float step = std::min(rest, LongestStep);
        speed -= (value * Stiffness + speed * Damping) * step;
        value += speed * step;
    }
}

} // namespace

void FigureWeight::Reset() {
    _velocity = {};
    _lean = _leanSpeed = 0;
    _stretch = _stretchSpeed = 0;
    _secondsAfloat = 0;
    _isNew = true;
    _wasAshore = false;
}

void FigureWeight::Show(Rig& rig, float seconds) {
    const LevelEntity& entity = _figure.Entity();
    if (_figure.view->place) // the player drags the figure in the builder
        Reset();
    else if (entity.containerComponent && seconds > 0)
        ShowOnGround(rig, seconds);
}

void FigureWeight::ShowOnGround(Rig& rig, float seconds) {
    const LevelEntity& entity = _figure.Entity();
    Tip(seconds);
    if (!entity.floatableComponent)
        return;
    if (!GroundComponentExtensions::IsGround(&entity))
        _wasAshore = true;
    else if (_wasAshore) // a crate only plunges if it was on land before
        Plunge(rig, seconds);
}

// Tips the figure when its speed changes. The ground holds the lower edge, so the upper edge lags behind, and swings on
// when the lower edge stops.
void FigureWeight::Tip(float seconds) {
    const Vector2 place = _figure.view->Center();
    const Vector2 velocity = _isNew ? Vector2() : (place - _place) * (1 / seconds);
    const Vector2 jolt = velocity - _velocity;
    _isNew = false;
    _place = place;
    _velocity = velocity;
    _leanSpeed -= std::clamp(jolt.x, -GreatestJolt, GreatestJolt) * LeanPerJolt;
    _stretchSpeed -= std::clamp(jolt.y, -GreatestJolt, GreatestJolt) * StretchPerJolt;
    Swing(_lean, _leanSpeed, seconds);
    Swing(_stretch, _stretchSpeed, seconds);
}

void FigureWeight::Plunge(Rig& rig, float seconds) {
    const RigAnimation* animation = rig.Data().FindAnimation("plunge");
    if (!animation || _secondsAfloat >= animation->duration)
        return;
    rig.Apply(*animation, _secondsAfloat);
    _secondsAfloat += seconds;
}

} // namespace warren
