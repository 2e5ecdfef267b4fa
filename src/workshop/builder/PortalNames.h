#pragma once

#include "core/MessageDisplay.h"
#include "engine/Component.h"
#include "engine/Event.h"
#include "engine/Routine.h"
#include "engine/TextMap.h"
#include "presentation/ViewComponent.h"

#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace warren {

class LevelDefinition;

// Over each portal of a lobby that is built, where it leads; and its look. Stands beside the LevelView.
class PortalNames final : public Component, public LevelDrawable {
public:
    // To show them again: what players don't have yet has its name now, too.
    Event<> onDraftsKnown;

    void Show(const LevelDefinition& lobby);
    // Nothing without such a portal.
    std::string_view NameOver(std::string_view portalId) const;

    void OnStart() override;
    void Draw(DrawList& list) override;

private:
    struct Name {
        std::string portalId;
        Vector2 place;
        std::unique_ptr<MessageDisplay> bubble;
    };

    Routine LearnDrafts();

    std::vector<Name> _names;
    TextMap<std::string> _draftNameByPortalId;
};

} // namespace warren
