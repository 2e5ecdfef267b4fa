#pragma once

#include "engine/rig/Rig.h"
#include "presentation/ViewComponent.h"

#include <optional>
#include <string>

namespace warren {

// The card that lies on a container and shows what is inside. In a container that one can look into, the contents are
// seen themselves too.
class ContainerItemDisplay final : public ViewComponent {
public:
    // How much higher than usual it floats.
    float containerDisplayShift = 0;

    static const Record<ContainerItemDisplay>& Settings();

    void OnShow() override { _size = 0; }
    void Animate(float seconds) override;
    void Draw(DrawList& list) override;

private:
    bool IsDisplayed() const;

    std::string _name; // of what is on the card
    std::optional<Rig> _item;
    float _size = 0; // from 0, folded away, to 1
    double _time = 0;
};

} // namespace warren
