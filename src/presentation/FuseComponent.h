#pragma once

#include "presentation/StateParticlesComponent.h"

#include <string_view>

namespace warren {

class FigureComponent;

// Shows sparks at the fuse of a lit bomb, unless it is frozen. Must come after the FigureComponent.
class FuseComponent final : public StateParticlesComponent {
public:
    void OnCreate() override;

protected:
    std::string_view EffectName() const override { return "FuseParticles"; }
    bool ShouldEmit() const override;
    Vector2 Place() const override;

private:
    FigureComponent* _figure = nullptr;
};

} // namespace warren
