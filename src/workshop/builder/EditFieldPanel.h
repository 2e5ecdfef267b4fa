#pragma once

#include "engine/Component.h"
#include "engine/Event.h"
#include "engine/SceneObject.h"

#include <string>
#include <vector>

namespace warren {

class DisplayPanel;
class TextField;
class TouchListener;

// A panel with a text field that gets all keys while it's shown. A touch outside closes it. Made from a
// template with "field" and "submit".
class EditFieldPanel final : public Component {
public:
    Event<const std::string&> onSubmit;

    int keyListenerLayer = 0;                            // set before the first display
    std::vector<Ref<SceneObject>> allowableTouchObjects; // touching these doesn't close the panel

    TextField& InputField() const { return *_inputField; }
    DisplayPanel& Panel() const { return *_panel; }

    void Display();
    void Dismiss();
    void Submit();

    void OnCreate() override;

private:
    void OnTouch(Vector2 pixel);

    TextField* _inputField = nullptr;
    DisplayPanel* _panel = nullptr;
    Ref<TouchListener> _touchListener;
};

} // namespace warren
