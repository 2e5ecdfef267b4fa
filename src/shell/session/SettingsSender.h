#pragma once

#include "backend/records/UserData.h"
#include "engine/Component.h"
#include "engine/Event.h"
#include "engine/Routine.h"

#include <string>

namespace warren {

struct ZBPLoginResponse;

// Sends changed settings to the backend: only the changes, and one request at a time, so that the last change counts.
// Repeats failed requests, even after a restart, because some settings concern other players, such as whether they may
// watch.
class SettingsSender final : public Component {
public:
    void Send();

    // Applies the player's account as the backend has it now. Settings that were changed here and not sent yet are
    // kept. If the language was changed on another device, uses that here, too.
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
    void ApplyUnsentChanges();

    Settings _known; // the settings that the backend has
    RoutineHandle _sending;
    Subscription _login;
    bool _isDue = false;
    float _secondsToNextAttempt = 0;
};

} // namespace warren
