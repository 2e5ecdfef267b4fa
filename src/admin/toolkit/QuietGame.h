#pragma once

#include <string>

namespace warren {

class App;

// Whoever edits the game plays nothing meanwhile, hears no music and wants no news. All is as before when this goes.
class QuietGame {
public:
    explicit QuietGame(App& app);
    QuietGame(const QuietGame&) = delete;
    QuietGame& operator=(const QuietGame&) = delete;
    ~QuietGame();

private:
    App& _app;
    float _secondsBetweenNews = 0;
    std::string _music;
};

} // namespace warren
