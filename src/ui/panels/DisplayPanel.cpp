#include "ui/panels/DisplayPanel.h"

#include "engine/Record.h"
#include "engine/Scene.h"
#include "ui/Canvas.h"

#include <algorithm>
#include <utility>

namespace warren {

const Record<DisplayPanel>& DisplayPanel::Settings() {
    static const Record<DisplayPanel> Fields = {Component::Settings(),
                                                {"displayDirection", &DisplayPanel::displayDirection},
                                                {"startingState", &DisplayPanel::startingState}};
    return Fields;
}

void DisplayPanel::OnCreate() {
    _letsTouchesThrough = !GetComponent<Element>()->isTouchable;
    _state = startingState;
    _shown.current = IsDisplayedOrDisplaying() ? 1 : 0;
    ShowPlace();
}

void DisplayPanel::Display(const SlideOptions& options) {
    Owner().SetActive(true);
    if (options.displayDuration)
        _secondsToDismiss = options.displayDuration->seconds;
    GetComponent<Element>()->isTouchable = !_letsTouchesThrough; // whoever hears it may want to select something
    onDisplay.Raise();
    if (IsHiddenOrHiding())
        SlideTo(DisplayState::Shown, options);
    else if (options.completion)
        options.completion();
}

void DisplayPanel::Dismiss(const SlideOptions& options) {
    if (IsHiddenOrHiding())
        return;
    _secondsToDismiss.reset();
    onDismiss.Raise();
    SlideTo(DisplayState::Hidden, options);
}

void DisplayPanel::ToggleDisplay() {
    if (_state == DisplayState::Shown)
        Dismiss();
    else if (_state == DisplayState::Hidden)
        Display();
}

void DisplayPanel::SlideTo(DisplayState end, const SlideOptions& options) {
    const bool isShowing = end == DisplayState::Shown;
    _state = isShowing ? DisplayState::AnimatingShown : DisplayState::AnimatingHidden;
    _completion = options.completion;
    const float target = isShowing ? 1 : 0;
    _shown = FloatEaser(_shown.current, target, options.slide.seconds, EaseFunction::QuadraticOut);
    if (options.slide.seconds <= 0 || !IsActiveAndEnabled()) {
        _shown.current = target;
        Arrive();
    }
    ShowPlace();
}

void DisplayPanel::Arrive() {
    const bool isShown = _state == DisplayState::AnimatingShown;
    _state = isShown ? DisplayState::Shown : DisplayState::Hidden;
    const auto completion = std::exchange(_completion, {});
    if (!isShown)
        onDidDismiss.Raise();
    if (completion)
        completion();
}

void DisplayPanel::LateUpdate() {
    constexpr float LongestFrame = 0.25f; // nobody has read anything in a longer one
    const float seconds = std::min(GetScene().clock.unscaledDelta, LongestFrame);
    if (_secondsToDismiss && (*_secondsToDismiss -= seconds) <= 0)
        Dismiss();
    if (_state == DisplayState::AnimatingShown || _state == DisplayState::AnimatingHidden) {
        _shown.Update(seconds);
        if (_shown.IsComplete())
            Arrive();
    }
    ShowPlace();
}

// Nobody moves it now, so it is where it was sent.
void DisplayPanel::OnDisable() {
    const bool isSliding = _state == DisplayState::AnimatingShown || _state == DisplayState::AnimatingHidden;
    if (!isSliding || IsDestroyed())
        return;
    _shown.current = _shown.end;
    Arrive();
    ShowPlace();
}

// Beyond the edge by its own size, whatever that is now.
void DisplayPanel::ShowPlace() {
    if (IsDestroyed())
        return; // by whoever was told that it has arrived
    Element& element = *GetComponent<Element>();
    element.isTouchable = !_letsTouchesThrough && IsDisplayedOrDisplaying();
    element.tint.a = _state == DisplayState::Hidden ? 0 : 1;
    if (backdrop)
        backdrop->tint.a = _shown.current;
    if (_state == DisplayState::Hidden)
        return;
    if (Canvas* canvas = element.GetCanvas())
        canvas->UpdateLayout();
    const Insets& margin = element.GetPlace().margin;
    const Vector2 way = DirectionExtensions::ToVector2(displayDirection);
    const Vector2 size = element.Size() + Vector2{margin.Width(), margin.Height()};
    const float hidden = _shown.current - 1;
    Owner().SetLocalPosition({way.x * size.x * hidden, way.y * size.y * hidden, 0});
}

} // namespace warren
