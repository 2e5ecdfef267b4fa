#pragma once

#include "engine/Component.h"
#include "engine/Event.h"

#include <string_view>

namespace warren {

class Element;
class LevelPlay;
class PlayerAction;

// Shows a new player what to press: in the first level how to move, in the next one how to see more of a level. Each is
// shown once, until the player has done it.
class GameplayTutorial final : public Component {
public:
    void Teach(LevelPlay& play);

    void OnCreate() override;
    void Update() override;

private:
    enum class Tutorial { None, Move, Zoom };

    Routine BeginTutorial();
    void DisplayActiveTutorial();
    void ShowDevice();
    void NameKeys() const;
    void NameKey(std::string_view drawnKey, std::string_view param, const PlayerAction& action) const;
    void PressNext();
    void Dismiss();

    LevelPlay* _play = nullptr;
    Tutorial _currentTutorial = Tutorial::None;
    Element* _demonstration = nullptr; // keys are its children, pressed one after the other
    double _seconds = 0;
    bool _isByController = false;
    Subscription _deviceChanged;
};

} // namespace warren
