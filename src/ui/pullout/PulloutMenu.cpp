/*
 * Decides which page the menu shows, and moves the menu while the player drags it. Requests from
 * the navigation bar, from OnEnable() and from outside meet in LoadPageData(), which may replace
 * the page, updates the bar and loads the content. A drag changes a single offset; its end either
 * raises onTouchDismiss or starts a slide back, which Update() advances. Closing the menu is left
 * to the listeners of onTouchDismiss.
 */
#include "ui/pullout/PulloutMenu.h"

#include "core/BehaviourExtensions.h"
#include "engine/Duration.h"
#include "engine/Scene.h"
#include "ui/Child.h"
#include "ui/Control.h"
#include "ui/Element.h"
#include "ui/keys/KeyListenerLayer.h"
#include "ui/keys/KeyListenerManager.h"
#include "ui/panels/ActivityView.h"
#include "ui/panels/ModalDisplayer.h"
#include "ui/pullout/PulloutNavBar.h"
#include "ui/pullout/PulloutPage.h"
#include "ui/pullout/PulloutPageContent.h"
#include "ui/pullout/PulloutPageData.h"

#include <algorithm>

#include <utility>

namespace warren {

namespace {

constexpr RealSeconds TimeToSnapBack = 0.19f;

} // namespace

void PulloutMenu::OnCreate() {
    _navBar = &Child<PulloutNavBar>(*this, "nav_bar");
    _pulloutPage = &Child<PulloutPage>(*this, "page");
    _navBar->onDismissPressed.AddForever([this] { onTouchDismiss.Raise(); });
    _navBar->onPageSelect.AddForever([this](int, const PulloutPageData& page) { LoadPageData(&page); });
    // A disabled page is requested like any other, which gives `replacementPageData` the chance to
    // offer another one.
    _navBar->onDisabledPageSelect.AddForever([this](int, const PulloutPageData& page) { LoadPageData(&page); });
}

void PulloutMenu::OnEnable() {
    // The override is used up here, and wins even over a page that is already open. Without it, a
    // menu that is opened again keeps its page.
    if (const PulloutPageData* page = std::exchange(overrideInitialPageData, nullptr))
        LoadPageData(page);
    else if (!_currentPageData)
        LoadPageData(initialPageData);
}

void PulloutMenu::OnDisable() {
    SetIsLoading(false, false);
    _isDragged = false;
    // Otherwise the menu would appear at the dragged position the next time.
    MoveTo(0);
}

// Loads the page, unless it is already open. If the player may not see the page yet, loads another one instead, such as
// the login page. After the login, the next request for the page opens it.
PulloutPageContent* PulloutMenu::LoadPageData(const PulloutPageData* pageData) {
    if (!pageData)
        return nullptr;
    // Compares the requested page, before any replacement. If the login page was shown in place of
    // a shop page, the current page is the login page, so a new request for the shop gets past
    // this check.
    if (pageData == _currentPageData && !pageData->reloadOnReselect)
        return _pulloutPage->PageContent();
    if (replacementPageData)
        pageData = replacementPageData(*pageData);
    if (!pageData)
        return nullptr;
    _busy.End();
    if (modalDisplayer && modalDisplayer->DisplayedModal())
        modalDisplayer->DismissModal();
    _currentPageData = pageData;
    // Doesn't notify, because onPageSelect would call this method again.
    _navBar->OnPageNavButtonSelected(_navBar->PageIndex(*pageData), false);
    PulloutPageContent& content = _pulloutPage->LoadPageContent(*pageData);
    if (IsActiveAndEnabled()) {
        // Waits so that the caller can configure the returned content first. Another page may have
        // replaced the content by then, hence the Ref.
        BehaviourExtensions::OnUpdate(*this, [this, loaded = Ref(&content)] {
            if (loaded)
                onPageContentLoaded.Raise(*loaded);
        });
    }
    return &content;
}

void PulloutMenu::SetIsLoading(bool isLoading, bool isAnimated) {
    _isLoading = isLoading;
    if (!isLoading)
        _busy.End();
    else if (isAnimated)
        _busy = ActivityView::Display(Owner());
}

void PulloutMenu::MoveTo(float x) {
    // Replaces a slide back that may still be running, which would otherwise pull against the
    // player's drag.
    _offset = FloatEaser(x, x, 0, EaseFunction::Linear);
    ShowOffset();
}

void PulloutMenu::ShowOffset() const {
    Owner().SetLocalPosition({_offset.current, 0, 0});
    if (companion)
        companion->SetLocalPosition({_offset.current, 0, 0});
}

void PulloutMenu::OnBeginDrag(const PointerEvent&) {
    _isDragged = true;
}

void PulloutMenu::OnDrag(const PointerEvent& event) {
    // Keeps the menu between its usual place and one full width to the left. With a width of 400,
    // an offset of -390 and a movement of -30, it stops at -400.
    if (_isDragged)
        MoveTo(std::clamp(_offset.current + event.movement.x, -GetComponent<Element>()->Size().x, 0.f));
}

void PulloutMenu::OnEndDrag(const PointerEvent&) {
    // OnDisable() clears the flag, so the end of a drag that it interrupted has no effect.
    if (!std::exchange(_isDragged, false))
        return;
    // The offset is negative to the left: -60 dismisses the menu, while exactly -50 still slides
    // back.
    if (-_offset.current > DragToDismissThreshold)
        onTouchDismiss.Raise();
    else
        SnapBack();
}

void PulloutMenu::SnapBack() {
    _offset = FloatEaser(_offset.current, 0, TimeToSnapBack.seconds, EaseFunction::SinusoidalOut);
}

// Makes sure that a control is selected while the player uses keys or a controller: after a page has loaded, and after
// the selected control has disappeared.
void PulloutMenu::KeepSelection() const {
    const KeyListenerManager* keys = KeyListenerManager::Find(GetScene());
    if (!keys || !keys->AreKeysInUse() || !keys->IsActive(KeyListenerLayer::PulloutMenu) || _isLoading)
        return;
    const SceneObject* chosen = GetComponent<Element>()->GetCanvas()->Selected();
    const Control* control = chosen ? chosen->GetComponent<Control>() : nullptr;
    PulloutPageContent* content = _pulloutPage->PageContent();
    if (content && !(control && control->IsActiveAndEnabled()) && !ActivityView::IsCovered(*this))
        content->SelectDefaultSelectable(false); // not a text field, because the player may just have left one
}

void PulloutMenu::Update() {
    KeepSelection();
    if (_isDragged || _offset.IsComplete())
        return;
    // Unscaled, so that the slide doesn't depend on the speed of the game's clock.
    _offset.Update(GetScene().clock.unscaledDelta);
    ShowOffset();
}

} // namespace warren
