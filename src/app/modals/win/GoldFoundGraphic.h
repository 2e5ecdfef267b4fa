#pragma once

#include "engine/Component.h"
#include "engine/Duration.h"
#include "engine/Vector.h"
#include "ui/Spring.h"

namespace warren {

class Element;

// One of the coins of a level: an empty place until it flies in.
class GoldFoundGraphic final : public Component {
public:
    static constexpr RealSeconds FlightDuration = 0.45f;

    // From the middle of that element. Each number has a higher sound than the one before.
    void Get(const Element& from, int number);

    void OnCreate() override;
    void Update() override;

private:
    void Land();

    SceneObject* _coin = nullptr;
    bool _isFlying = false;
    Vector2 _from; // in the coin's place
    float _seconds = 0;
    int _number = 0;
    Spring _size{.stiffness = 400, .bounce = 0.65f};
};

} // namespace warren
