#pragma once

#include <string_view>

namespace warren {

class FigureComponent;
class Rig;
struct RigAnimation;
struct RigData;

// What a figure does while its entity does nothing: it lands, shows its joy, idles or sleeps.
class FigureRest {
public:
    static constexpr float MixSeconds = 0.12f;

    explicit FigureRest(const FigureComponent& figure) : _figure(figure) {}

    void BeginLife();

    // For a short while, also if it is still on its way.
    void BeGlad() { _isGladFor = 0.5f; }
    void Wait(float seconds) { _isGladFor -= seconds; }

    // Another animation of its entity follows, or none, with an empty name. True when the figure lands.
    bool BeginAfter(std::string_view animation, std::string_view next);
    // It is seen from another side.
    void ChooseAnew() { _animation = nullptr; }

    void Play(Rig& rig, float seconds);

private:
    const RigAnimation* FindEnding(std::string_view animation) const;
    std::string_view FindKind(const RigData& rig) const;
    const RigAnimation* FindNext() const;

    const FigureComponent& _figure;
    std::string_view _kind = "idle";
    const RigAnimation* _animation = nullptr;
    float _time = 0;
    float _isGladFor = 0; // in seconds
};

} // namespace warren
