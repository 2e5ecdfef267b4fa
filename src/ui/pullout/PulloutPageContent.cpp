/*
 * Gives the pages their shared behaviour for keys: a default selection, a start at a given row,
 * and a way back. The page and the menu are searched upwards from the content at each call, and
 * code here handles null for content outside of them. BeginAtRow() works by changing the default
 * of the form and then calling SelectDefaultSelectable().
 */
#include "ui/pullout/PulloutPageContent.h"

#include "core/BehaviourExtensions.h"
#include "engine/SceneObject.h"
#include "ui/Button.h"
#include "ui/ScrollList.h"
#include "ui/SelectionExtensions.h"
#include "ui/keys/FormNavigation.h"
#include "ui/keys/KeyListenerManager.h"
#include "ui/panels/ModalDisplayer.h"
#include "ui/pullout/PageNavButton.h"
#include "ui/pullout/PulloutMenu.h"
#include "ui/pullout/PulloutNavBar.h"
#include "ui/pullout/PulloutPage.h"
#include "ui/pullout/PulloutPageNav.h"

namespace warren {

void PulloutPageContent::OnCreate() {
    _formNavigation = GetComponent<FormNavigation>();
    // The component is optional. Without it, no back key is connected here, and
    // SelectDefaultSelectable() goes straight to the navigation bar.
    if (_formNavigation)
        _formNavigation->onBackPressed.AddForever([this] { OnBackPressed(); });
}

PulloutPage* PulloutPageContent::GetPulloutPage() const {
    return PulloutPageNav::FindPulloutPage(*this);
}

PulloutMenu* PulloutPageContent::GetPulloutMenu() const {
    return PulloutPageNav::FindPulloutMenu(*this);
}

void PulloutPageContent::SelectDefaultSelectable(bool mayBeField) {
    if (ModalDisplayer::AnyModalDisplayed(GetScene()))
        return; // the keys belong to the modal that covers the menu
    const Control* first = _formNavigation ? _formNavigation->FindDefault() : nullptr;
    // If the default is a text field that may not be selected, no other control of the page is
    // tried; the navigation bar is next.
    if (first && (mayBeField || !SceneObjectExtensions::IsInputField(&first->Owner()))) {
        _formNavigation->BeginSelection();
        return;
    }
    const KeyListenerManager* keys = KeyListenerManager::Find(GetScene());
    const PulloutMenu* menu = GetPulloutMenu();
    // The button in the bar is only selected for a player who is using keys, and only once the
    // menu has a current page.
    if (!keys || !keys->AreKeysInUse() || !menu || !menu->CurrentPageData())
        return;
    const PulloutNavBar& navBar = menu->NavBar();
    if (const PageNavButton* button = navBar.GetPageNavButton(navBar.PageIndex(*menu->CurrentPageData())))
        SceneObjectExtensions::Select(button->GetButton().Owner(), "PulloutPageContent.SelectDefaultSelectable");
}

void PulloutPageContent::BeginAtRow(ScrollList& list, int row) {
    constexpr float BelowTop = 0.3f;
    list.JumpTo(row, BelowTop);
    // `list` is captured by reference, so it must exist for as long as this callback can run.
    BehaviourExtensions::OnUpdate(*this, [this, &list, row] { // waits until the list has created its rows
        const CellView* cell = list.CellAt(row);
        if (!cell)
            return;
        _formNavigation->defaultSelection = SelectableExtensions::FindHighestSelectable(cell->Owner());
        SelectDefaultSelectable();
    });
}

void PulloutPageContent::OnBackPressed() {
    const PulloutPage* page = GetPulloutPage();
    if (!page)
        return;
    // LoadPageContent() hides the button, so it is active only if the page has asked for it.
    if (page->BackButton().IsActiveAndEnabled())
        page->BackButton().Click();
    else
        page->GetPulloutMenu().onTouchDismiss.Raise();
}

} // namespace warren
