#pragma once

#include "engine/Event.h"
#include "engine/SceneObject.h"

#include <string_view>

namespace warren {

class Canvas;

// How keys and code select a control: written to the log, and told to whoever marks the selected one. Where nothing is
// selected by keys, on phones and tablets, it does nothing.
namespace LoggingSelector {

inline bool logSelection = true;

Event<SceneObject&>& OnSelect();
Event<SceneObject&>& OnDeselect();

// Null selects nothing. An object that is away, or is no control, is left alone.
void Select(Canvas& canvas, SceneObject* object, std::string_view loggingTag);
void DeselectCurrent(Canvas& canvas, std::string_view loggingTag);

// Also on phones and tablets, where a field that is written in is selected too, and must be left when something opens
// over it.
void SelectAnywhere(Canvas& canvas, SceneObject* object, std::string_view loggingTag);

} // namespace LoggingSelector

namespace SceneObjectExtensions {

bool IsSelected(const SceneObject& object);
void Select(SceneObject& object, std::string_view loggingTag);
void DeselectIfSelected(const SceneObject& object, std::string_view loggingTag);

// What the object itself is; false without one.
bool IsInputField(const SceneObject* object);
bool IsSlider(const SceneObject* object);
bool IsButton(const SceneObject* object);
bool IsToggle(const SceneObject* object);

// The first button and the first toggle on the object or below it.
void SetInteractable(const SceneObject& object, bool isInteractable);

// Of the first label on the object or below it; false without one.
bool SetText(const SceneObject& object, std::string_view text);

} // namespace SceneObjectExtensions

} // namespace warren
