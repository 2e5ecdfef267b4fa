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

// One line to write on, which has the keys while it is shown. A touch beside it closes it. Made from a template with
// "field" and "submit".
class EditFieldPanel final : public Component {
public:
    Event<const std::string&> onSubmit;

    int keyListenerLayer = 0;                            // set before the first display
    std::vector<Ref<SceneObject>> allowableTouchObjects; // that don't close it, besides its own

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
