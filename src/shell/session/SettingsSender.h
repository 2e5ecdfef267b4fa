#pragma once

#include "backend/records/UserData.h"
#include "engine/Component.h"
#include "engine/Event.h"
#include "engine/Routine.h"

#include <string>

namespace warren {

// Tells the backend what the player has changed in the settings: only that, and one thing after the other, so that the
// last word counts.
class SettingsSender final : public Component {
public:
    // What can't be sent now goes with the next change.
    void Send();

    void OnCreate() override;

private:
    Routine SendChanges();

    struct Settings {
        UserData userData;
        ZBPUserAppData userAppData;
        std::string language;
    };

    static Settings Current();

    Settings _known; // to the backend
    RoutineHandle _sending;
    Subscription _login;
};

} // namespace warren
