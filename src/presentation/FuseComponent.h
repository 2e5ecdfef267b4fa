#pragma once

#include "presentation/StateParticlesComponent.h"

#include <string_view>

namespace warren {

class FigureComponent;

// Sparks fly from the fuse of a lit bomb, unless ice holds it. Stands after its FigureComponent.
class FuseComponent final : public StateParticlesComponent {
public:
    void OnCreate() override;

protected:
    std::string_view EffectName() const override { return "FuseParticles"; }
    bool IsTrue() const override;
    Vector2 Place() const override;

private:
    FigureComponent* _figure = nullptr;
};

} // namespace warren
