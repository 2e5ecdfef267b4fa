#pragma once

#include "engine/rig/Rig.h"
#include "presentation/ViewComponent.h"

#include <optional>
#include <string>

namespace warren {

// The gap in the planks of a container through which one sees what is inside: whoever wants it must break it open. In a
// container that one can look into, the contents are seen themselves too.
class ContainerItemDisplay final : public ViewComponent {
public:
    void OnShow() override;
    void Animate(float seconds) override;
    void Draw(DrawList& list) override;
    // Without the planks.
    void DrawItem(DrawList& list);

private:
    bool IsDisplayed() const;
    Transform2D PlaceInLid() const;

    const Sprite* _gap = nullptr;
    const Sprite* _gapEdge = nullptr; // lies over the contents
    std::string _name;                // of what is seen inside
    std::optional<Rig> _item;
    float _size = 0; // from 0, folded away, to 1
    double _time = 0;
};

} // namespace warren
