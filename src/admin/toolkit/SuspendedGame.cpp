/*
 * The constructor saves the interval between checks and the current music before it overwrites
 * them, and the destructor writes both back. The scene timer has no saved state: it is switched
 * off, then on.
 */
#include "admin/toolkit/SuspendedGame.h"

#include "shell/App.h"
#include "shell/Program.h"
#include "shell/session/NotificationPolling.h"
#include "shell/session/SceneTimer.h"

#include <utility>

namespace warren {

SuspendedGame::SuspendedGame(App& app) : _app(app) {
    RealSeconds& interval = app.Client<NotificationPolling>().notificationCheckInterval;
    _secondsBetweenNews = std::exchange(interval, RealSeconds(0)).seconds;
    app.Client<SceneTimer>().SetEnabled(false);
    // Has to be read before the next line replaces it.
    _music = app.GetProgram().Sound().Music();
    app.GetProgram().Sound().PlayMusic({});
}

SuspendedGame::~SuspendedGame() {
    _app.Client<NotificationPolling>().notificationCheckInterval = _secondsBetweenNews;
    _app.Client<SceneTimer>().SetEnabled(true);
    _app.GetProgram().Sound().PlayMusic(_music);
}

} // namespace warren
