/*
 * Turns clicks and keys for a row of page buttons into events, and highlights the button of the
 * page that is shown. A button is known by its index among the children that have a PageNavButton.
 * Clicks, page keys and steps to a neighbour all end in OnPageNavButtonSelected(); the menu calls
 * it too, without notification, once it has settled on a page. The index remembered there is where
 * the next step starts.
 */
#include "ui/pullout/PulloutNavBar.h"

#include "core/PlayerActionExtensions.h"
#include "engine/Record.h"
#include "ui/Button.h"
#include "ui/SelectionExtensions.h"
#include "ui/keys/KeyListenerLayer.h"
#include "ui/keys/KeyListenerManager.h"
#include "ui/panels/NotificationBadge.h"
#include "ui/pullout/PageNavButton.h"
#include "ui/pullout/PulloutPageData.h"

#include <algorithm>

namespace warren {

PulloutNavBarActionSet::PulloutNavBarActionSet() {
    PlayerActionExtensions::AddControllerStartBinding(dismiss);
}

const Record<PulloutNavBar>& PulloutNavBar::Settings() {
    static const Record<PulloutNavBar> Fields = {Component::Settings(),
                                                 {"activeNavIconColor", &PulloutNavBar::_activeNavIconColor},
                                                 {"inactiveNavIconColor", &PulloutNavBar::_inactiveNavIconColor},
                                                 {"disabledNavIconColor", &PulloutNavBar::_disabledNavIconColor}};
    return Fields;
}

void PulloutNavBar::OnCreate() {
    KeyListenerExtensions::SetKeyListenerLayerRecursive(*this, KeyListenerLayer::PulloutMenu, 0);
    for (const auto& child : Owner().Children()) {
        PageNavButton* button = child->GetComponent<PageNavButton>();
        if (!button)
            continue;
        // Counts only the page buttons, so the index fits `_buttons` even if other children lie
        // between them.
        const int index = static_cast<int>(_buttons.size());
        button->GetButton().onClick.AddForever([this, index] { OnPageNavButtonSelected(index, true); });
        _buttons.push_back(button);
    }
}

// If several buttons lead to the page, the first one wins. The result is -1 if none does, which
// OnPageNavButtonSelected() accepts.
int PulloutNavBar::PageIndex(const PulloutPageData& page) const {
    const auto button = std::ranges::find_if(_buttons, [&](const PageNavButton* each) { return each->Leads(page); });
    return button == _buttons.end() ? -1 : static_cast<int>(button - _buttons.begin());
}

PageNavButton* PulloutNavBar::GetPageNavButton(int index) const {
    return index >= 0 && index < static_cast<int>(_buttons.size()) ? _buttons[static_cast<size_t>(index)] : nullptr;
}

const PulloutPageData* PulloutNavBar::GetPageData(int index) const {
    const PageNavButton* button = GetPageNavButton(index);
    return button ? button->PageData() : nullptr;
}

// An index without a button, such as -1, removes the highlight from all buttons but leaves the
// remembered index, so that stepping goes on from the last button.
void PulloutNavBar::OnPageNavButtonSelected(int index, bool notify) {
    PageNavButton* selected = GetPageNavButton(index);
    if (selected)
        _lastSelectedPageIndex = index;
    // A disabled button doesn't take the highlight, because its page may not open. Its event is
    // still raised below, and if a page is loaded in response, the menu's own call sets the
    // highlight.
    if (!selected || selected->isEnabled) {
        for (PageNavButton* button : _buttons)
            button->isActive = button == selected;
        ColorButtonIcons();
    }
    // A button without a page can be highlighted, but there is no page to report.
    if (!selected || !selected->PageData() || !selected->GetButton().IsInteractable())
        return;
    const KeyListenerManager* keys = KeyListenerManager::Find(GetScene());
    if (selected->isEnabled && keys && keys->AreKeysInUse())
        SceneObjectExtensions::Select(selected->GetButton().Owner(), "PulloutNavBar.OnPageNavButtonSelected");
    if (notify)
        (selected->isEnabled ? onPageSelect : onDisabledPageSelect).Raise(index, *selected->PageData());
}

// Skips indexes without a button. A button disabled here can still be clicked; it then raises
// onDisabledPageSelect instead of onPageSelect.
void PulloutNavBar::SetPageIndexesEnabled(const std::vector<int>& indexes, bool isEnabled) {
    for (const int index : indexes) {
        if (PageNavButton* button = GetPageNavButton(index))
            button->isEnabled = isEnabled;
    }
    ColorButtonIcons();
}

void PulloutNavBar::SetNotificationBadgeEnabled(int index, bool isEnabled) const {
    const PageNavButton* button = GetPageNavButton(index);
    if (const NotificationBadge* badge = button ? button->GetComponent<NotificationBadge>() : nullptr)
        badge->SetBadgeEnabled(isEnabled);
}

void PulloutNavBar::ColorButtonIcons() const {
    for (const PageNavButton* button : _buttons) {
        const std::string& enabled = button->isActive ? _activeNavIconColor : _inactiveNavIconColor;
        // The highlight outranks the disabled state: a disabled button has the active color while
        // its page is shown, and the disabled color otherwise.
        button->UpdateIconColor(button->isEnabled || button->isActive ? enabled : _disabledNavIconColor);
    }
}

void PulloutNavBar::UpdateActions(PulloutNavBarActionSet& actions) {
    KeyListener::UpdateActions(actions);
    // Handles at most one action per frame, and dismissing comes first.
    if (TakeRelease(actions.dismiss)) {
        onDismissPressed.Raise();
    } else if (TakePress(actions.selectPage)) {
        // Ignores a key that has no button, or whose button has no page.
        if (const int index = SelectPageKeyIndexPressed(); GetPageData(index))
            OnPageNavButtonSelected(index, true);
    } else if (TakeRelease(actions.previousPage)) {
        SelectNeighbour(-1);
    } else if (TakeRelease(actions.nextPage)) {
        SelectNeighbour(1);
    }
}

int PulloutNavBar::SelectPageKeyIndexPressed() const {
    const KeyListenerManager* keys = KeyListenerManager::Find(GetScene());
    // The position of the pressed binding serves as the button's index, so the bindings must be in
    // the order of the buttons.
    return PlayerActionExtensions::GetBindingIndexPressed(actionSet->selectPage, *keys->Devices());
}

// Selects the next existing page in that direction, and wraps around.
void PulloutNavBar::SelectNeighbour(int step) {
    const int count = static_cast<int>(_buttons.size());
    // Tries each other button once and never returns to the current one. With fewer than two
    // buttons the loop doesn't run, which also avoids a division by zero.
    for (int i = 1; i < count; ++i) {
        // The added square keeps the left side of % from becoming negative on steps to the left.
        // With 5 buttons, going left from index 0 gives (0 - 1 + 25) % 5 = 4, the last button.
        const int index = (_lastSelectedPageIndex + i * step + count * count) % count;
        if (GetPageData(index)) {
            OnPageNavButtonSelected(index, true);
            return;
        }
    }
}

} // namespace warren
