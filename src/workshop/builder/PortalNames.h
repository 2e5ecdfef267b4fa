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

// Over each portal of a lobby that is built, where it leads; and its look, which is that for players. Stands beside the
// LevelView.
class PortalNames final : public Component, public LevelDrawable {
public:
    std::string lobbyId; // of the level that is built

    // To show them again: what players don't have yet has its name now, too.
    Event<> onDraftsKnown;
    // By then: the ids of portals to the realms, or to the packs of the realm, whose lobby it is.
    const std::vector<std::string>& GateIds() const { return _gateIds; }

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
    void OpenIfItLeadsOn(const LevelEntity& portal) const;

    std::vector<Name> _names;
    TextMap<std::string> _draftNameByPortalId;
    std::vector<std::string> _gateIds;
};

} // namespace warren
