#pragma once

#include <string_view>

namespace warren {

class FigureComponent;
class Rig;
struct RigAnimation;
struct RigData;

// Chooses what a figure plays while its entity does nothing: it lands, shows joy, idles or sleeps.
class FigureRest {
public:
    static constexpr float MixSeconds = 0.12f;

    explicit FigureRest(const FigureComponent& figure) : _figure(figure) {}

    void Reset();

    // Shows joy as soon as the figure rests, but only within half a second.
    void BeGlad() { _isGladFor = 0.5f; }
    void Wait(float seconds) { _isGladFor -= seconds; }

    // Call this when the entity's animation changes from `animation` to `next`, which is empty if the entity stops
    // playing. Returns whether the figure plays a landing animation.
    bool BeginAfter(std::string_view animation, std::string_view next);
    // Call this when the figure is seen from another side.
    void RestartIdle() { _animation = nullptr; }

    void Play(Rig& rig, float seconds);

private:
    const RigAnimation* FindEnding(std::string_view animation) const;
    std::string_view FindKind(const RigData& rig) const;
    const RigAnimation* FindNext() const;

    const FigureComponent& _figure;
    std::string_view _kind = "idle";
    const RigAnimation* _animation = nullptr;
    float _time = 0;
    float _isGladFor = 0; // remaining seconds in which the figure may show joy
};

} // namespace warren
