#pragma once

#include "core/Direction.h"
#include "engine/Component.h"
#include "engine/Duration.h"
#include "engine/EnumNames.h"
#include "engine/Event.h"
#include "engine/Routine.h"

#include <functional>
#include <optional>

namespace warren {

class Element;

struct SlideOptions {
    // Dismisses the panel after this time, counted from the last call of Display().
    std::optional<RealSeconds> displayDuration = {};
    RealSeconds slide = 0.15f;             // 0: without animation
    std::function<void()> completion = {}; // not called if the slide is reversed
};

// Slides into view from beyond the edge where it is placed, and out again. It can be reversed at any time, and ends in
// the state that was requested last.
//
// The layout places it where it is visible. While hidden it still takes up space there, but is invisible and ignores
// touches.
class DisplayPanel : public Component {
public:
    enum class DisplayState { Hidden, AnimatingShown, Shown, AnimatingHidden };

    Direction displayDirection = Direction::South; // direction in which the panel moves to appear
    DisplayState startingState = DisplayState::Hidden;

    // An element behind the panel that fades in and out with it.
    Ref<Element> backdrop;

    Event<> onDisplay; // raised even if the panel is already displayed
    Event<> onDismiss;
    Event<> onDidDismiss;

    static const Record<DisplayPanel>& Settings();

    void Display(const SlideOptions& options = {});
    void Dismiss(const SlideOptions& options = {});
    // Does nothing during an animation.
    void ToggleDisplay();

    DisplayState GetDisplayState() const { return _state; }
    bool IsDisplayedOrDisplaying() const {
        return _state == DisplayState::AnimatingShown || _state == DisplayState::Shown;
    }
    bool IsHiddenOrHiding() const { return !IsDisplayedOrDisplaying(); }

    void OnCreate() override;
    void LateUpdate() override;
    void OnDisable() override;

private:
    void SlideTo(DisplayState end, const SlideOptions& options);
    void Arrive();
    void ShowState();
    float ShownShare() const;
    Vector2 HiddenPosition() const;

    DisplayState _state = DisplayState::Hidden;
    bool _letsTouchesThrough = false; // whether touches go through the panel even while it is displayed
    RoutineHandle _slide;
    std::function<void()> _completion;
    std::optional<float> _secondsToDismiss;
};

inline constexpr EnumName DisplayStateNames[] = {{"Hidden", 0}, {"Shown", 2}};
template<> inline constexpr std::span<const EnumName> NamesOf<DisplayPanel::DisplayState> = DisplayStateNames;

} // namespace warren
