#pragma once

#include "builder/options/ObjectOptions.h"
#include "engine/Event.h"
#include "engine/Routine.h"
#include "ui/panels/Modal.h"

#include <string>
#include <vector>

namespace warren {

class ScrollList;

// Lets an administrator choose where a portal of a lobby leads: to a realm, to a level pack of the lobby's realm, or to
// a filter for other players' levels. The choice becomes the portal's id.
//
// Made from the template "PortalTargetModal".
class PortalTargetModal final : public Modal {
public:
    Event<const std::string&> onSelect; // raised with the portal's new id

    // Set these members before the modal is displayed.
    OptionEditor kind = OptionEditor::Realms;
    std::string lobbyId;   // the edited level
    std::string currentId; // the portal's current id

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
