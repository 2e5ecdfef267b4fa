#pragma once

#include <string>

namespace warren {

class App;

// Stops the music, the check for news and the count of playing time while an administrator works. The destructor
// restores them.
class SuspendedGame {
public:
    explicit SuspendedGame(App& app);
    SuspendedGame(const SuspendedGame&) = delete;
    SuspendedGame& operator=(const SuspendedGame&) = delete;
    ~SuspendedGame();

private:
    App& _app;
    float _secondsBetweenNews = 0;
    std::string _music;
};

} // namespace warren
