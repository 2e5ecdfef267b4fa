#pragma once

#include "backend/accounts/UserPreferences.h"
#include "engine/Component.h"
#include "engine/Event.h"

#include <string_view>

namespace warren {

class Element;
class LevelPlay;
class PlayerAction;

// Shows a new player what to press: at the first visit how to move, and later, where there is more than he sees, how to
// see all of it. It goes once he has done it, or has read it and plays on. Whoever taps on what he wants to reach
// between the two has forgotten how to move, and is shown it again.
class GameplayTutorial final : public Component {
public:
    void Teach(LevelPlay& play);
    // Or is about to.
    bool IsTeaching() const { return _beginning.IsRunning() || _currentTutorial != Tutorial::None; }

    void OnCreate() override;
    void Update() override;

private:
    enum class Tutorial { None, Move, Zoom };

    Routine Begin();
    Routine TeachZoom();
    void OnTap();
    Routine Remind();
    void FindRoom();
    bool PointsAtNothing() const;
    void PointElsewhere() const;
    void Display(Tutorial tutorial);
    void ShowDevice();
    void NameKeys() const;
    void NameKey(std::string_view drawnKey, std::string_view param, const PlayerAction& action) const;
    void PressNext();
    bool IsHopping() const;
    bool IsLearnt() const;
    void Dismiss();

    LevelPlay* _play = nullptr;
    Tutorial _currentTutorial = Tutorial::None;
    Element* _demonstration = nullptr; // keys are its children, pressed one after the other
    double _seconds = 0;
    bool _isByController = false;
    RoutineHandle _beginning;
    RoutineHandle _reminding;
    Subscription _tapped;
    Subscription _deviceChanged;
};

} // namespace warren
