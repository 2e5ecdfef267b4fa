/*
 * Runs a bar whose options panel opens and closes with a button or the quit key, and turns clicks
 * on its log-out and quit buttons into events. Opening the options gives the keys to a layer of
 * their own and starts listening for touches on the screen; closing them undoes both. That cleanup
 * hangs on the panel's onDismiss, so code that wants to close the options only has to dismiss the
 * panel.
 */
#include "ui/panels/PCQuitNavBar.h"

#include "core/Ancestors.h"
#include "core/PlayerActionExtensions.h"
#include "core/SceneObjectExtensions.h"
#include "core/TouchListener.h"
#include "ui/Button.h"
#include "ui/Canvas.h"
#include "ui/Child.h"
#include "ui/SelectionExtensions.h"
#include "ui/keys/FormNavigation.h"
#include "ui/keys/KeyBadge.h"
#include "ui/keys/KeyListenerLayer.h"
#include "ui/keys/KeyListenerManager.h"

#include <algorithm>

namespace warren {

PCQuitActionSet::PCQuitActionSet() {
    PlayerActionExtensions::AddControllerSelectBinding(openQuitMenu);
}

void PCQuitNavBar::OnCreate() {
    keyListenerLayer = KeyListenerLayer::PulloutMenu;
    _panel = &Child<DisplayPanel>(*this, "bar");
    _options = &Child<DisplayPanel>(*this, "options");
    _optionsForm = &Child<FormNavigation>(*this, "options");
    _optionsButton = &Child<Button>(*this, "quit_options");
    _logoutButton = &Child<Button>(*this, "log_out");
    // The options get a layer apart from the bar's, so that OnOptionsDisplayed() can switch the
    // keys over to them.
    _optionsForm->keyListenerLayer = KeyListenerLayer::PCQuitPanel;

    _panel->onDismiss.AddForever([this] { _options->Dismiss(); });
    _options->onDisplay.AddForever([this] { OnOptionsDisplayed(); });
    _options->onDismiss.AddForever([this] { OnOptionsDismissed(); });
    _optionsForm->onBackPressed.AddForever([this] { _options->Dismiss(); });
    _optionsForm->SetBackKey(Key::Escape);
    _optionsButton->onClick.AddForever([this] { OnQuitOptionsButtonPressed(); });
    _logoutButton->onClick.AddForever([this] {
        _options->Dismiss(); // closes the options, because logging out may open a question
        onLogoutPressed.Raise();
    });
    Child<Button>(*this, "quit").onClick.AddForever([this] { onQuitPressed.Raise(); });
}

void PCQuitNavBar::OnActionSetCreated() {
    if (KeyBadge* badge = KeyBadge::Of(*_optionsButton))
        badge->BindToPlayerAction(actionSet->openQuitMenu);
}

void PCQuitNavBar::UpdateActions(PCQuitActionSet& actions) {
    KeyListener::UpdateActions(actions);
    // The key clicks the button instead of opening the options itself, so that it also passes the
    // decision about the log-out button. While the bar is hidden or closing, the press isn't
    // taken.
    if (_panel->IsDisplayedOrDisplaying() && TakePress(actions.openQuitMenu))
        _optionsButton->Click();
}

void PCQuitNavBar::OnQuitOptionsButtonPressed() const {
    // Asked again at each click, because the answer may change while the bar exists. The test for
    // an empty function comes first, since calling one would throw.
    _logoutButton->Owner().SetActive(!shouldDisplayLogout || shouldDisplayLogout());
    _options->ToggleDisplay();
}

void PCQuitNavBar::OnOptionsDisplayed() {
    KeyListenerManager* keys = KeyListenerManager::Find(GetScene());
    if (!keys)
        return;
    keys->SetActiveKeyListenerLayer(KeyListenerLayer::PCQuitPanel);
    _optionsForm->BeginSelection();
    auto& listener = SceneObjectExtensions::AddComponentIfMissing<TouchListener>(Owner());
    listener.devices = keys->Devices();
    // The listener may be left from an earlier display. Without clearing it, OnScreenTouch() would
    // be registered twice.
    listener.onTouch.Clear();
    listener.onTouch.AddForever([this](Vector2 pixel) { OnScreenTouch(pixel); });
}

void PCQuitNavBar::OnOptionsDismissed() {
    if (KeyListenerManager* keys = KeyListenerManager::Find(GetScene()))
        keys->RestoreLastActiveKeyListenerLayer(KeyListenerLayer::PCQuitPanel);
    SceneObjectExtensions::RemoveComponentIfAttached<TouchListener>(Owner());
    // If the player uses keys, selects the button that opened the options.
    Canvas* canvas = IsDestroyed() ? nullptr : GetComponent<Element>()->GetCanvas();
    // Only if the selection is still inside the options, so that a selection made elsewhere isn't
    // taken away.
    if (canvas && Ancestors::Contain(canvas->Selected(), _options->Owner()))
        LoggingSelector::Select(*canvas, &_optionsButton->Owner(), "PCQuitNavBar.OnOptionsDismissed");
}

void PCQuitNavBar::OnScreenTouch(Vector2 pixel) const {
    const Canvas& canvas = *GetComponent<Element>()->GetCanvas();
    const std::vector<SceneObject*> hits = canvas.SceneObjectHits(canvas.FromPixels(pixel));
    // A touch counts as inside if the options panel is among the objects under it, even when a
    // button in the panel lies on top.
    if (std::ranges::find(hits, &_options->Owner()) == hits.end())
        _options->Dismiss();
}

} // namespace warren
