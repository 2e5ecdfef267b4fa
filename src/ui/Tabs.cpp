/*
 * Links a group of toggles to the content that they show. Open() activates a toggle; the group
 * then reports the index, and the listener from OnCreate() calls Show(), which replaces the old
 * content and raises onOpened. OnCreate() has to run first, because it finds the group and the
 * place for the content. Without a group, Open() does nothing.
 */
#include "ui/Tabs.h"

#include "core/Ancestors.h"
#include "engine/Record.h"
#include "engine/Scene.h"
#include "ui/Canvas.h"
#include "ui/Child.h"
#include "ui/EventToggleGroup.h"
#include "ui/SelectionExtensions.h"
#include "ui/keys/KeyListenerManager.h"

namespace warren {

const Record<Tabs>& Tabs::Settings() {
    static const Record<Tabs> Fields = {Component::Settings(), {"contents", &Tabs::_contents}};
    return Fields;
}

void Tabs::OnCreate() {
    _place = &Child<Element>(*this, "content").Owner();
    const auto groups = Owner().GetComponentsInChildren<EventToggleGroup>(true);
    if (groups.empty())
        return;
    _group = groups.front();
    _group->onActiveTogglesChanged.AddForever([this](ToggleGroup&, Toggle&, int index) {
        // The group may report the tab that is open already. Its content isn't built again then,
        // and keeps its state.
        if (index != _index)
            Show(index);
    });
}

// Opens the first content, unless another is open already.
void Tabs::OnStart() {
    if (_index < 0)
        Open(0);
}

void Tabs::Open(int index) {
    if (_group)
        _group->ActivateToggleIndex(index);
}

Toggle* Tabs::ToggleAt(int index) const {
    const bool exists = _group && index >= 0 && index < static_cast<int>(_group->Toggles().size());
    return exists ? _group->Toggles()[static_cast<size_t>(index)].Get() : nullptr;
}

// If the player uses keys, and the selected control is about to be destroyed with the old content, selects the tab.
void Tabs::KeepSelection(int index) const {
    Canvas& canvas = *GetComponent<Element>()->GetCanvas();
    const KeyListenerManager* keys = KeyListenerManager::Find(GetScene());
    const Toggle* tab = ToggleAt(index);
    if (tab && keys && keys->AreKeysInUse() && Ancestors::Contain(canvas.Selected(), *_content))
        LoggingSelector::Select(canvas, &tab->Owner(), "Tabs.KeepSelection");
}

void Tabs::Show(int index) {
    // For an index without a template, the old content stays. The upper bound applies to templates
    // only; `make` gets each index from 0 on.
    if (index < 0 || (!make && index >= static_cast<int>(_contents.size())))
        return;
    _index = index;
    if (_content) {
        // Has to precede Destroy(), because it checks whether the selected control is inside the
        // old content.
        KeepSelection(index);
        GetScene().Destroy(*_content);
    }
    SceneObject& content =
        make ? make(index, *_place)
             : GetComponent<Element>()->GetCanvas()->Make(_contents[static_cast<size_t>(index)], _place);
    _content = &content;
    onOpened.Raise(index, content);
}

} // namespace warren
