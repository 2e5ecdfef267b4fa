#pragma once

#include "engine/Component.h"
#include "engine/Duration.h"
#include "ui/Spring.h"

namespace warren {

// One of the coins of a level: an empty place until it spins in.
class GoldFoundGraphic final : public Component {
public:
    static constexpr RealSeconds Duration = 0.45f;

    // Each number has a higher sound than the one before.
    void Get(int number);

    void OnCreate() override;
    void Update() override;

private:
    void Land();

    SceneObject* _coin = nullptr;
    bool _isSpinning = false;
    float _seconds = 0;
    int _number = 0;
    Spring _size{.stiffness = 400, .bounce = 0.65f};
};

} // namespace warren
