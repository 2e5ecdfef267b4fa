#pragma once

#include "engine/Event.h"
#include "engine/SceneObject.h"

#include <string_view>

namespace warren {

class Canvas;

// Selects controls for keys and code. Logs each change, and tells listeners that mark the selected control. Does
// nothing on phones and tablets, where keys don't select.
namespace LoggingSelector {

inline bool logSelection = true;

Event<SceneObject&>& OnSelect();
Event<SceneObject&>& OnDeselect();

// Null, or an object that is no control, clears the selection. An inactive control is ignored.
void Select(Canvas& canvas, SceneObject* object, std::string_view loggingTag);
void DeselectCurrent(Canvas& canvas, std::string_view loggingTag);

// The same, but on phones and tablets, too. There, a text field is selected while the player types, and must be
// deselected when something opens over it.
void SelectAnywhere(Canvas& canvas, SceneObject* object, std::string_view loggingTag);

} // namespace LoggingSelector

namespace SceneObjectExtensions {

bool IsSelected(const SceneObject& object);
void Select(SceneObject& object, std::string_view loggingTag);
void DeselectIfSelected(const SceneObject& object, std::string_view loggingTag);

// Whether the object has such a component. False if it is null.
bool IsInputField(const SceneObject* object);
bool IsSlider(const SceneObject* object);
bool IsButton(const SceneObject* object);
bool IsToggle(const SceneObject* object);

// Changes the first button and the first toggle on the object or below it.
void SetInteractable(const SceneObject& object, bool isInteractable);

// Changes the first label on the object or below it. Returns false if there is none.
bool SetText(const SceneObject& object, std::string_view text);

} // namespace SceneObjectExtensions

} // namespace warren
