/*
 * Asks for a position with a dropdown in a panel that has its own key layer. A choice, a touch
 * beside the panel and the Escape key all end in `leave`, which gives the keys back to the
 * previous layer, dismisses the panel and destroys the object once that is complete.
 */
#include "admin/managers/PositionQuestion.h"

#include "engine/Scene.h"
#include "ui/Canvas.h"
#include "ui/Child.h"
#include "ui/Dropdown.h"
#include "ui/Label.h"
#include "ui/SelectionExtensions.h"
#include "ui/keys/FormNavigation.h"
#include "ui/keys/KeyListenerLayer.h"
#include "ui/keys/KeyListenerManager.h"
#include "ui/panels/DropdownPanel.h"
#include "ui/panels/NotificationPanel.h"
#include "ui/panels/TouchCatcher.h"

#include <utility>

namespace warren {

void AskForPosition(Canvas& canvas, const std::string& question, std::vector<std::string> places, size_t now,
                    std::function<void(size_t)> onChoose) {
    SceneObject& object = canvas.Make("admin_move");
    const auto& choice = Child<DropdownPanel>(*object.GetComponent<Element>(), "choice");
    KeyListenerManager& keys = *KeyListenerManager::Find(object.GetScene());
    const auto leave = [&object, &keys, &panel = *choice.panel] {
        keys.RestoreLastActiveKeyListenerLayer(KeyListenerLayer::PulloutActionSheet);
        panel.Dismiss({.completion = [&object] { object.GetScene().Destroy(object); }});
    };
    Child<TouchCatcher>(*object.GetComponent<Element>(), "beside").onTouch.AddForever(leave);
    choice.dropdown->SetOptions(std::move(places));
    // The value is an index into the options, so those have to be set first.
    choice.dropdown->SetValueSilently(static_cast<int>(now));
    // Leaves first, so that `onChoose` runs with the previous key layer active again.
    choice.dropdown->onValueChanged.AddForever([leave, onChoose = std::move(onChoose)](int place) {
        leave();
        onChoose(static_cast<size_t>(place));
    });
    choice.panel->Text().SetText(question);
    choice.panel->Display();

    auto& form = *object.GetComponent<FormNavigation>();
    form.keyListenerLayer = KeyListenerLayer::PulloutActionSheet;
    form.SetBackKey(Key::Escape);
    // Remembers the selected element before BeginSelection moves the selection into the form.
    // Escape selects it again.
    form.onBackPressed.AddForever([&canvas, leave, before = Ref(canvas.Selected())] {
        leave();
        LoggingSelector::Select(canvas, before.Get(), "AskForPlace");
    });
    keys.SetActiveKeyListenerLayer(KeyListenerLayer::PulloutActionSheet);
    form.BeginSelection();
}

} // namespace warren
