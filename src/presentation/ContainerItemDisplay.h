#pragma once

#include "engine/rig/Rig.h"
#include "presentation/ViewComponent.h"

#include <optional>
#include <string>

namespace warren {

class ContainerSystem;
class FigureComponent;

// Opens a gap in the lid of a container, and draws the contents there, between two parts of the figure. Must come
// after the FigureComponent.
class ContainerItemDisplay final : public ViewComponent {
public:
    // How far the contents are raised, in tiles.
    float containerDisplayShift = 0;

    static const Record<ContainerItemDisplay>& Settings();

    void OnCreate() override;
    void OnShow() override;
    void Animate(float seconds) override;
    void Draw(DrawList& list) override;
    // Draws only the contents.
    void DrawItem(DrawList& list);

private:
    bool IsDisplayed() const;
    void UpdateItem();

    FigureComponent* _figure = nullptr;
    const ContainerSystem* _system = nullptr; // null outside a LevelStage
    std::string _name;                        // name of the object that is seen inside
    std::optional<Rig> _item;
    float _openness = 0; // how far the gap is open, from 0 to 1
    double _time = 0;
};

} // namespace warren
