#pragma once

#include "backend/records/UserData.h"
#include "engine/Component.h"
#include "engine/Event.h"
#include "engine/Routine.h"

#include <string>

namespace warren {

struct ZBPLoginResponse;

// Tells the backend what the player has changed in the settings: only that, and one thing after the other, so that the
// last word counts. What can't be sent is tried again and again, also after a new start: others go by what the backend
// knows, say whether they may watch.
class SettingsSender final : public Component {
public:
    void Send();

    // The player's account as the backend has it now. What he has set here and it doesn't know yet stays as he left it;
    // the language that he has chosen elsewhere is spoken here, too.
    void TakeOver(ZBPLoginResponse account);

    void OnCreate() override;
    void Update() override;

private:
    Routine SendChanges();

    struct Settings {
        UserData userData;
        ZBPUserAppData userAppData;
        std::string language;
    };

    static Settings Current();
    void Keep() const;
    void TakeUpKept();

    Settings _known; // to the backend
    RoutineHandle _sending;
    Subscription _login;
    bool _isDue = false;
    float _secondsToNextAttempt = 0;
};

} // namespace warren
