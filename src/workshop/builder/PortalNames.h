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
class LevelEntity;

// Shows above each portal of an edited lobby where it leads, and lets the portals look as they do for players. Must be
// on the same object as the LevelView.
class PortalNames final : public Component, public LevelDrawable {
public:
    std::string lobbyId; // id of the edited level

    // Raised when the names of unpublished realms and packs have arrived. Call Show() again then.
    Event<> onDraftsKnown;
    // Ids of the gates that the lobby can have. In the kingdom's lobby they lead to realms, in a realm's lobby to the
    // realm's level packs. Empty before `onDraftsKnown`.
    const std::vector<std::string>& GateIds() const { return _gateIds; }

    void Show(const LevelDefinition& lobby);
    // Empty if the portal has no name.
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
    void OpenIfItLeadsOn(const LevelEntity& portal) const;

    std::vector<Name> _names;
    TextMap<std::string> _draftNameByPortalId;
    std::vector<std::string> _gateIds;
};

} // namespace warren
