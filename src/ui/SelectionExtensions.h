#pragma once

#include "engine/Event.h"
#include "engine/SceneObject.h"

#include <string_view>

namespace warren {

class Canvas;

// Selects controls for keys and code, and logs each change. Does nothing on phones and tablets, where keys don't select
// controls.
namespace LoggingSelector {

inline bool logSelection = true;

Event<SceneObject&>& OnSelect();
Event<SceneObject&>& OnDeselect();

// Selects a control. Clears the selection if `object` is null or isn't a control. Ignores inactive controls.
void Select(Canvas& canvas, SceneObject* object, std::string_view loggingTag);
void DeselectCurrent(Canvas& canvas, std::string_view loggingTag);

// Like Select(), but works on phones and tablets, too. There, a text field is selected while the player types, and must
// be deselected when something opens over it.
void SelectAnywhere(Canvas& canvas, SceneObject* object, std::string_view loggingTag);

} // namespace LoggingSelector

namespace SceneObjectExtensions {

bool IsSelected(const SceneObject& object);
void Select(SceneObject& object, std::string_view loggingTag);
void DeselectIfSelected(const SceneObject& object, std::string_view loggingTag);

// Whether the object has a component of this type. False if the object is null.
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
