#include "ui/panels/DisplayPanel.h"

#include "core/FloatExtensions.h"
#include "core/VectorEaserExtensions.h"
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
    ShowState();
}

void DisplayPanel::Display(const SlideOptions& options) {
    Owner().SetActive(true);
    if (options.displayDuration)
        _secondsToDismiss = options.displayDuration->seconds;
    // Accepts touches before the event is raised, so that listeners can select a control in the panel.
    GetComponent<Element>()->isTouchable = !_letsTouchesThrough;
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
    constexpr float TicksPerSecond = 60;
    const bool isShowing = end == DisplayState::Shown;
    const Vector3 position = Owner().LocalPosition();
    const Vector2 from = _state == DisplayState::Hidden ? HiddenPosition() : Vector2{position.x, position.y};
    _state = isShowing ? DisplayState::AnimatingShown : DisplayState::AnimatingHidden;
    _completion = options.completion;
    _slide.Stop();
    const int ticks = IsActiveAndEnabled() ? FloatExtensions::RoundToInt(options.slide.seconds * TicksPerSecond) : 0;
    const RoutineHandle slide = VectorEaserExtensions::AnimateAnchoredPosition(
        *this, Owner(), ticks, from, isShowing ? Vector2{} : HiddenPosition(), [this] { Arrive(); });
    // Doesn't store a slide that has already ended, because a listener may have started another one.
    if (slide.IsRunning())
        _slide = slide;
    ShowState();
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
    // Counts at most 0.25 seconds for each frame, because the player can't read while the game hangs.
    constexpr float LongestFrame = 0.25f;
    if (_secondsToDismiss && (*_secondsToDismiss -= std::min(GetScene().clock.unscaledDelta, LongestFrame)) <= 0)
        Dismiss();
    ShowState();
}

// Ends the slide immediately, because a disabled panel isn't animated.
void DisplayPanel::OnDisable() {
    const bool isSliding = _state == DisplayState::AnimatingShown || _state == DisplayState::AnimatingHidden;
    if (!isSliding || IsDestroyed())
        return;
    _slide.Stop();
    if (_state == DisplayState::AnimatingShown)
        Owner().SetLocalPosition({});
    Arrive();
    ShowState();
}

void DisplayPanel::ShowState() {
    if (IsDestroyed())
        return; // a listener of one of the events may have destroyed the panel
    Element& element = *GetComponent<Element>();
    element.isTouchable = !_letsTouchesThrough && IsDisplayedOrDisplaying();
    element.tint.a = _state == DisplayState::Hidden ? 0 : 1;
    if (backdrop)
        backdrop->tint.a = ShownShare();
}

// How much of the panel is visible, from 0 to 1. Adding x and y works because a slide changes only one of them.
float DisplayPanel::ShownShare() const {
    if (_state == DisplayState::Hidden || _state == DisplayState::Shown)
        return _state == DisplayState::Shown ? 1 : 0;
    const Vector2 hidden = HiddenPosition();
    const Vector3 position = Owner().LocalPosition();
    return 1 - (position.x + position.y) / (hidden.x + hidden.y);
}

// The position of the hidden panel, relative to the visible one: beyond the edge from which it slides in.
Vector2 DisplayPanel::HiddenPosition() const {
    const Element& element = *GetComponent<Element>();
    if (Canvas* canvas = element.GetCanvas())
        canvas->UpdateLayout();
    const Insets& margin = element.GetPlace().margin;
    const Vector2 way = DirectionExtensions::ToVector2(displayDirection);
    return {-way.x * (element.Size().x + margin.Width()), -way.y * (element.Size().y + margin.Height())};
}

} // namespace warren
