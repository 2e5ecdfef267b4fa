#pragma once

#include "core/MessageDisplay.h"
#include "engine/Component.h"
#include "presentation/ViewComponent.h"

#include <memory>
#include <vector>

namespace warren {

class LevelDefinition;

// Over each portal of a lobby that is built, where it leads; and its look. Stands beside the LevelView.
class PortalNames final : public Component, public LevelDrawable {
public:
    void Show(const LevelDefinition& lobby);
    void Draw(DrawList& list) override;

private:
    struct Name {
        Vector2 place;
        std::unique_ptr<MessageDisplay> bubble;
    };

    std::vector<Name> _names;
};

} // namespace warren
