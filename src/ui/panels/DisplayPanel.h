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
    std::optional<RealSeconds> displayDuration = {}; // then it leaves by itself, counted from the latest display
    RealSeconds slide = 0.15f;                       // 0: at once
    std::function<void()> completion = {};           // never told when the slide is turned back
};

// Slides into view from beyond the edge it stands at, and out again. It always ends where it was last sent, from
// wherever it is then.
//
// Its place in the layout is where it is seen. While it is hidden it takes its room there, but shows and hears nothing.
class DisplayPanel : public Component {
public:
    enum class DisplayState { Hidden, AnimatingShown, Shown, AnimatingHidden };

    Direction displayDirection = Direction::South; // the way it moves when it appears
    DisplayState startingState = DisplayState::Hidden;

    // What lies behind it, and comes and goes with it.
    Ref<Element> backdrop;

    Event<> onDisplay; // also when it is shown already
    Event<> onDismiss;
    Event<> onDidDismiss;

    static const Record<DisplayPanel>& Settings();

    void Display(const SlideOptions& options = {});
    void Dismiss(const SlideOptions& options = {});
    // Does nothing while it slides.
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
    bool _letsTouchesThrough = false; // also while it is shown
    RoutineHandle _slide;
    std::function<void()> _completion;
    std::optional<float> _secondsToDismiss;
};

inline constexpr EnumName DisplayStateNames[] = {{"Hidden", 0}, {"Shown", 2}};
template<> inline constexpr std::span<const EnumName> NamesOf<DisplayPanel::DisplayState> = DisplayStateNames;

} // namespace warren
