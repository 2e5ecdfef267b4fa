#pragma once

#include <string>

namespace warren {

// Whoever edits the game plays nothing meanwhile, hears no music and wants no news. All is as before when this goes.
class QuietGame {
public:
    QuietGame();
    QuietGame(const QuietGame&) = delete;
    QuietGame& operator=(const QuietGame&) = delete;
    ~QuietGame();

private:
    float _secondsBetweenNews = 0;
    std::string _music;
};

} // namespace warren
