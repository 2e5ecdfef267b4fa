#pragma once

#include "engine/Component.h"
#include "engine/Duration.h"
#include "ui/Spring.h"

namespace warren {

// One of the gold coins of a level. Invisible until Get() lets it spin in.
class GoldFoundGraphic final : public Component {
public:
    static constexpr RealSeconds Duration = 0.45f;

    // The sound gets higher with `number`, which starts at 0.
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
