/*
 * Changes which object a canvas has selected, and tells listeners about it. A request for an
 * object finds the canvas through the object's Element, then passes Select, which stops it where
 * Device::SelectionEnabled is false, and ends in SelectAnywhere, which logs, changes the canvas
 * and raises the events. The two events aren't tied to a canvas. The other functions look for
 * controls and labels on an object.
 */
#include "ui/SelectionExtensions.h"

#include "core/Device.h"
#include "core/Logger.h"
#include "core/StringExtensions.h"
#include "engine/PerGame.h"
#include "engine/Scene.h"
#include "ui/Button.h"
#include "ui/ButtonExtensions.h"
#include "ui/Canvas.h"
#include "ui/Label.h"
#include "ui/Slider.h"
#include "ui/TextField.h"
#include "ui/Toggle.h"

#include <string>

namespace warren {

namespace LoggingSelector {

namespace {

// The parts are joined without separators, so `what` must bring its own spaces.
void Log(const Canvas& canvas, std::string_view what, const SceneObject& object, std::string_view loggingTag) {
    if (!logSelection)
        return;
    std::string line = StringExtensions::Bracketed(std::to_string(canvas.Owner().GetScene().clock.frame));
    line.append(what).append(object.name);
    if (!loggingTag.empty())
        line += " " + StringExtensions::Bracketed(loggingTag);
    Logger::Info("LoggingSelector", line);
}

} // namespace

Event<SceneObject&>& OnSelect() {
    // Built at the first call, so listeners needn't care about the order in which globals are
    // initialised.
    static PerGame<Event<SceneObject&>> onSelect;
    return *onSelect;
}

Event<SceneObject&>& OnDeselect() {
    static PerGame<Event<SceneObject&>> onDeselect;
    return *onDeselect;
}

void Select(Canvas& canvas, SceneObject* object, std::string_view loggingTag) {
    if (Device::SelectionEnabled)
        SelectAnywhere(canvas, object, loggingTag);
}

void SelectAnywhere(Canvas& canvas, SceneObject* object, std::string_view loggingTag) {
    // Listeners may destroy objects, so both the old and the new one are held as Ref and tested
    // again after calls that can run listeners.
    const Ref<SceneObject> previous = canvas.Selected();
    const Control* control = object ? object->GetComponent<Control>() : nullptr;
    if (!control) {
        if (!previous)
            return;
        Log(canvas, " Deselecting ", *previous, loggingTag);
        canvas.Select(nullptr);
        if (previous)
            OnDeselect().Raise(*previous);
        return;
    }
    // An inactive control is refused before anything is cleared, so the previous selection stays.
    if (!control->IsActiveAndEnabled())
        return;
    Log(canvas, " Selecting ", *object, loggingTag);
    const Ref<SceneObject> next = object;
    // Selecting the object that is already selected clears and sets it again, and raises OnSelect
    // without OnDeselect.
    canvas.Select(nullptr);
    if (previous && !(previous == next))
        OnDeselect().Raise(*previous);
    if (!next)
        return;
    canvas.Select(next.Get());
    if (next)
        OnSelect().Raise(*next);
}

// Goes through the check in Select, so where selection is off, it leaves even a text field
// selected.
void DeselectCurrent(Canvas& canvas, std::string_view loggingTag) {
    Select(canvas, nullptr, loggingTag);
}

} // namespace LoggingSelector

namespace SceneObjectExtensions {

namespace {

// Null without an Element, which makes the callers below do nothing or answer false.
Canvas* CanvasOf(const SceneObject& object) {
    const Element* element = object.GetComponent<Element>();
    return element ? element->GetCanvas() : nullptr;
}

} // namespace

bool IsSelected(const SceneObject& object) {
    // False where selection is off, even for a text field that SelectAnywhere has selected.
    const Canvas* canvas = Device::SelectionEnabled ? CanvasOf(object) : nullptr;
    return canvas && canvas->Selected() == &object;
}

void Select(SceneObject& object, std::string_view loggingTag) {
    if (Canvas* canvas = CanvasOf(object))
        LoggingSelector::Select(*canvas, &object, loggingTag);
}

void DeselectIfSelected(const SceneObject& object, std::string_view loggingTag) {
    Canvas* canvas = CanvasOf(object);
    if (canvas && canvas->Selected() == &object)
        LoggingSelector::DeselectCurrent(*canvas, loggingTag);
}

bool IsInputField(const SceneObject* object) {
    return object && object->GetComponent<TextField>();
}
bool IsSlider(const SceneObject* object) {
    return object && object->GetComponent<Slider>();
}
bool IsButton(const SceneObject* object) {
    return object && object->GetComponent<Button>();
}
bool IsToggle(const SceneObject* object) {
    return object && object->GetComponent<Toggle>();
}

void SetInteractable(const SceneObject& object, bool isInteractable) {
    if (Button* button = ButtonExtensions::GetButton(&object))
        button->SetInteractable(isInteractable);
    if (Toggle* toggle = ButtonExtensions::GetToggle(&object))
        toggle->SetInteractable(isInteractable);
}

bool SetText(const SceneObject& object, std::string_view text) {
    const std::vector<Label*> labels = object.GetComponentsInChildren<Label>(true);
    if (labels.empty())
        return false;
    labels.front()->SetText(text);
    return true;
}

} // namespace SceneObjectExtensions

} // namespace warren
