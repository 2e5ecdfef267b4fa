#pragma once

#include "engine/Component.h"
#include "engine/Event.h"

#include <string_view>

namespace warren {

class Element;
class LevelPlay;
class PlayerAction;

// Shows a new player what to press: how to move in the first level, and how to zoom out in the next one. Each is shown
// once, until the player has done it.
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
    Element* _demonstration = nullptr; // its children are the keys, which are shown pressed in turn
    double _seconds = 0;
    bool _isByController = false;
    Subscription _deviceChanged;
};

} // namespace warren
