#pragma once

#include <string>

namespace warren {

class App;

// Whoever edits the game plays nothing meanwhile, hears no music and wants no news. All is as before when this goes.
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
