#pragma once

#include "engine/Component.h"
#include "engine/Event.h"
#include "engine/SceneObject.h"

#include <functional>
#include <string>
#include <vector>

namespace warren {

class EventToggleGroup;
class Toggle;

// Several contents of which one is alive. Below it stand an `EventToggleGroup`, with a toggle for each, and an object
// named "content", in which the chosen one is made.
class Tabs final : public Component {
public:
    // The index and what was made. Its components are created and wait to be configured.
    Event<int, SceneObject&> onOpened;

    static const Record<Tabs>& Settings();

    // Makes a content whose class the template can't name. Without it `contents` says what there is.
    std::function<SceneObject&(int index, SceneObject& place)> make;

    int Index() const { return _index; } // -1 before the first
    void Open(int index);
    Toggle* ToggleAt(int index) const;

    void OnCreate() override;
    void OnStart() override;

private:
    void KeepSelection(int index) const;
    void Show(int index);

    std::vector<std::string> _contents; // templates
    int _index = -1;
    EventToggleGroup* _group = nullptr;
    SceneObject* _place = nullptr;
    Ref<SceneObject> _content;
};

} // namespace warren
