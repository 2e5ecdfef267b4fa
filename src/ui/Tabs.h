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

// Shows one of several contents. Below it are an `EventToggleGroup`, with a toggle for each content, and an object
// named "content", in which the current one is created.
class Tabs final : public Component {
public:
    // Raised with the index and the new content, whose components can be configured now.
    Event<int, SceneObject&> onOpened;

    static const Record<Tabs>& Settings();

    // Creates the content, if its class can't be named in a template. If empty, the templates in `contents` are used.
    std::function<SceneObject&(int index, SceneObject& place)> make;

    int Index() const { return _index; } // -1 until a content is opened
    void Open(int index);
    Toggle* ToggleAt(int index) const;

    void OnCreate() override;
    void OnStart() override;

private:
    void KeepSelection(int index) const;
    void Show(int index);

    std::vector<std::string> _contents; // names of templates
    int _index = -1;
    EventToggleGroup* _group = nullptr;
    SceneObject* _place = nullptr;
    Ref<SceneObject> _content;
};

} // namespace warren
