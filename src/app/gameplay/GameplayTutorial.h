#pragma once

#include "backend/accounts/UserPreferences.h"
#include "engine/Component.h"
#include "engine/Event.h"

#include <string_view>

namespace warren {

class Element;
class LevelGame;
class PlayerAction;

// Shows a new player what to press: at the first visit how to move, at the next how to see the whole level. It goes
// once he has done it, or has read it and plays on.
class GameplayTutorial final : public Component {
public:
    // The kingdom's second level, where the lesson of the first has its room on an upright phone.
    bool hasCoinsBelow = false;

    void Teach(LevelGame& game);

    void OnCreate() override;
    void Update() override;

private:
    enum class Tutorial { None, Move, Zoom };

    Routine Begin();
    void FindRoom();
    void Display(std::string_view demonstration);
    void ShowDevice();
    void NameKeys() const;
    void NameKey(std::string_view drawnKey, std::string_view param, const PlayerAction& action) const;
    void PressNext();
    void Dismiss();

    LevelGame* _game = nullptr;
    Tutorial _currentTutorial = Tutorial::None;
    Element* _demonstration = nullptr; // keys are its children, pressed one after the other
    double _seconds = 0;
    bool _isByController = false;
    Subscription _roundStart;
    Subscription _deviceChanged;
};

} // namespace warren
