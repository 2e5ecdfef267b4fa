#pragma once

#include "builder/options/ObjectOptions.h"
#include "engine/Event.h"
#include "engine/Routine.h"
#include "ui/panels/Modal.h"

#include <string>
#include <vector>

namespace warren {

class ScrollList;

// Where a portal of a lobby can lead: the realms of the kingdom, the level packs of the realm, or sorts of levels of
// other players. It is the portal's id that says so.
//
// Made from the template "PortalTargetModal".
class PortalTargetModal final : public Modal {
public:
    Event<const std::string&> onSelect; // the id that leads there

    // Set before it is displayed.
    OptionEditor kind = OptionEditor::Realms;
    std::string lobbyId;   // of the level
    std::string currentId; // of the portal

    void OnCreate() override;
    void OnStart() override;

private:
    struct Target {
        std::string name;
        std::string objectId;
    };

    Routine FetchTargets();
    void Show(std::vector<Target> targets);

    std::vector<Target> _targets;
    ScrollList* _list = nullptr;
};

} // namespace warren
