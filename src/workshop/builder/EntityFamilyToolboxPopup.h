#pragma once

#include "workshop/builder/EntityToolbox.h"
#include "workshop/builder/SelectElementListener.h"

#include <string>

namespace warren {

// Shows all kinds of a family as cards. Made from the template "builder_family".
class EntityFamilyToolboxPopup final : public SelectElementListener {
public:
    Event<EntityToolboxItem&> onSelectFamilyEntityItem; // raised when the player selects a card with the keyboard

    std::string selectedFamilyMemberName;

    EntityToolbox& Toolbox() const { return *_toolbox; }

    void OnCreate() override;

private:
    int ElementCount() const override { return static_cast<int>(_toolbox->Names().size()); }
    int SelectedElement() const override;
    void SelectElement(int index) override;

    EntityToolbox* _toolbox = nullptr;
};

} // namespace warren
