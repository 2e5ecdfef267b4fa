#pragma once

#include "ui/keys/KeyListener.h"
#include "workshop/builder/EntityToolbox.h"

#include <array>
#include <string>
#include <string_view>

namespace warren {

struct SelectElementActionSet {
    PlayerAction nextElement{"Next Element", {Key::Tab, ControllerControl::RightBumper}};
    PlayerAction previousElement{"Previous Element",
                                 {KeyCombination{Key::LeftShift, Key::Tab}, KeyCombination{Key::RightShift, Key::Tab},
                                  ControllerControl::LeftBumper}};
    PlayerAction selectElement{"Select Element",
                               {Key::Digit1, Key::Digit2, Key::Digit3, Key::Digit4, Key::Digit5, Key::Digit6,
                                Key::Digit7, Key::Digit8, Key::Digit9, Key::Digit0}};
    std::array<PlayerAction*, 3> All() { return {&previousElement, &nextElement, &selectElement}; }
};

// The kinds that replace each other, side by side. Made from the template "builder_family".
class EntityFamilyToolboxPopup final : public KeyListener<SelectElementActionSet> {
public:
    Event<EntityToolboxItem&> onSelectFamilyEntityItem; // by a key

    std::string selectedFamilyMemberName;

    EntityToolbox& Toolbox() const { return *_toolbox; }

    void OnCreate() override;

private:
    void UpdateActions(SelectElementActionSet& actions) override;
    void SelectNeighbour(int step);
    void SelectEntityAtIndex(int index);

    EntityToolbox* _toolbox = nullptr;
};

} // namespace warren
