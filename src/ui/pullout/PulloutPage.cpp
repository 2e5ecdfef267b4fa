/*
 * Fills the part of the menu below the navigation bar with one page at a time. OnCreate() looks up
 * the fixed parts once; after that, LoadPageContent() resets what the pages share (selection,
 * action sheet, back button, title bar), destroys the old header and content, and creates the new
 * ones. A page must ask for its back button after it was loaded, because loading hides the button
 * and drops its callback. A click on that button may itself load a page, so LoadPageContent() can
 * run inside the button's handler.
 */
#include "ui/pullout/PulloutPage.h"

#include "core/Ancestors.h"
#include "core/TransformExtensions.h"
#include "ui/Button.h"
#include "ui/Canvas.h"
#include "ui/Child.h"
#include "ui/Label.h"
#include "ui/SelectionExtensions.h"
#include "ui/keys/IKeyListener.h"
#include "ui/keys/KeyListenerLayer.h"
#include "ui/keys/KeyListenerManager.h"
#include "ui/pullout/PulloutMenu.h"
#include "ui/pullout/PulloutPageContent.h"
#include "ui/pullout/PulloutPageData.h"

#include <utility>

namespace warren {

void PulloutPage::OnCreate() {
    _titleText = &Child<Label>(*this, "title");
    _backButton = &Child<Button>(*this, "back");
    KeyListenerExtensions::SetKeyListenerLayerRecursive(Child<Element>(*this, "bar"), KeyListenerLayer::PulloutMenu, 0);
    _pageHeaderArea = &Child<Element>(*this, "header");
    _pageContentArea = &Child<Element>(*this, "content");
    _notificationPanel = &Child<NotificationPanel>(*this, "toast");
    _actionSheet = &Child<PulloutActionSheet>(*this, "action_sheet");
    _pulloutMenu = Ancestors::Find<PulloutMenu>(Owner().Parent());
}

// Deselects a control of this page before the page is replaced or hidden.
void PulloutPage::Deselect(std::string_view operation) const {
    Canvas& canvas = *GetComponent<Element>()->GetCanvas();
    // A selection outside of this page stays as it is.
    if (Ancestors::Contain(canvas.Selected(), Owner()))
        LoggingSelector::DeselectCurrent(canvas, operation);
}

PulloutPageContent& PulloutPage::LoadPageContent(const PulloutPageData& page) {
    // Comes first, while the selected control of the old page still exists.
    Deselect("PulloutPage.LoadPageContent");
    _actionSheet->Owner().SetActive(false);
    _backButton->Owner().SetActive(false);
    SetBarDisplayed(true);
    // Otherwise OnBackButtonPressed() would still report the callback of the previous page.
    _onBackButtonPressed = {};
    _titleText->SetTerm(page.titleTerm);
    TransformExtensions::DestroyChildren(_pageHeaderArea->Owner());
    TransformExtensions::DestroyChildren(_pageContentArea->Owner());
    Canvas& canvas = *GetComponent<Element>()->GetCanvas();
    _pageHeaderArea->Owner().SetActive(!page.pageHeaderTemplate.empty());
    if (!page.pageHeaderTemplate.empty())
        canvas.Make(page.pageHeaderTemplate, &_pageHeaderArea->Owner());
    SceneObject& area = _pageContentArea->Owner();
    // A factory set in the menu takes precedence over the template of the page. Both receive the
    // content area as the parent.
    PulloutPageContent& content = _pulloutMenu->makePageContent
                                      ? _pulloutMenu->makePageContent(page, area)
                                      : canvas.Make<PulloutPageContent>(page.pageContentTemplate, &area);
    const KeyListenerManager* keys = KeyListenerManager::Find(GetScene());
    // The content joins the layer that is active at this moment, or 0 if the scene has no manager,
    // while the bar got 0 in OnCreate().
    KeyListenerExtensions::SetKeyListenerLayerRecursive(content, KeyListenerLayer::PulloutMenu,
                                                        keys ? keys->CurrentActiveLayer() : 0);
    _pageContent = &content;
    return content;
}

void PulloutPage::SetBarDisplayed(bool isDisplayed) const {
    _titleText->Owner().Parent()->SetActive(isDisplayed);
}

// The callback must not be empty, because the click handler calls it without a test.
void PulloutPage::DisplayBackButton(std::function<void()> onBackButtonPressed) {
    _onBackButtonPressed = std::move(onBackButtonPressed);
    // Handlers would pile up otherwise: after three calls, one click would run the callback three
    // times.
    _backButton->onClick.Clear();
    _backButton->onClick.AddForever([this] {
        // Copied, because the callback may load another page, which replaces `_onBackButtonPressed`.
        const std::function<void()> pressed = _onBackButtonPressed;
        pressed();
    });
    _backButton->Owner().SetActive(true);
    // The button is part of the bar, so it would stay invisible if the page had hidden the bar.
    SetBarDisplayed(true);
}

// Keeps a reference to `backPage`, which must therefore outlive the handler, as the results of
// PulloutPageData::Find() do. On a click, `onBackButtonPressed` runs before the other page is
// loaded, and `onPageContentCreated` after it, unless loading returned null.
void PulloutPage::DisplayBackButton(const PulloutPageData& backPage, std::function<void()> onBackButtonPressed,
                                    std::function<void(PulloutPageContent&)> onPageContentCreated) {
    DisplayBackButton(
        [this, &backPage, pressed = std::move(onBackButtonPressed), created = std::move(onPageContentCreated)] {
            if (pressed)
                pressed();
            PulloutPageContent* content = _pulloutMenu->LoadPageData(&backPage);
            if (created && content)
                created(*content);
        });
}

// Clears only what is temporary. The content, the title and the back button remain for the next
// time the page is shown.
void PulloutPage::OnDisable() {
    if (IsDestroyed())
        return;
    _notificationPanel->Dismiss({.slide = 0});
    _actionSheet->Owner().SetActive(false);
    Deselect("PulloutPage.OnDisable");
}

} // namespace warren
