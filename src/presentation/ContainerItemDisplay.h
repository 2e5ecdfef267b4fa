#pragma once

#include "engine/rig/Rig.h"
#include "presentation/ViewComponent.h"

#include <optional>
#include <string>

namespace warren {

class ContainerSystem;
class FigureComponent;

// The gap in the planks of a container, and what is seen of its contents there: they lie between two parts of its
// figure. Stands after its FigureComponent.
class ContainerItemDisplay final : public ViewComponent {
public:
    // Lifts the contents, in tiles.
    float containerDisplayShift = 0;

    static const Record<ContainerItemDisplay>& Settings();

    void OnCreate() override;
    void OnShow() override;
    void Animate(float seconds) override;
    void Draw(DrawList& list) override;
    // Without the container.
    void DrawItem(DrawList& list);

private:
    bool IsDisplayed() const;
    void UpdateItem();

    FigureComponent* _figure = nullptr;
    const ContainerSystem* _system = nullptr; // none where single things are shown
    std::string _name;                        // of what is seen inside
    std::optional<Rig> _item;
    float _openness = 0; // of the gap, from 0 to 1
    double _time = 0;
};

} // namespace warren
