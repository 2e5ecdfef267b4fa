#include "shell/Toast.h"

#include "backend/records/StoreProduct.h"
#include "backend/records/User.h"
#include "engine/PerGame.h"
#include "shell/loading/SceneTransitioner.h"
#include "shell/menu/PulloutMenuScene.h"
#include "ui/Button.h"
#include "ui/Canvas.h"
#include "ui/Label.h"
#include "ui/panels/NotificationPanel.h"
#include "ui/pullout/PulloutMenu.h"
#include "ui/pullout/PulloutPage.h"

#include <algorithm>
#include <functional>
#include <utility>

namespace warren::Toast {

namespace {

// The open page of the menu; null while the menu is closed.
PulloutPage* FindOpenPage(const Scene& scene) {
    const PulloutMenuScene* menu = scene.Find<PulloutMenuScene>();
    return menu && menu->IsPulloutMenuDisplayed() ? &menu->Menu().Page() : nullptr;
}

NotificationPanel* FindPanel(const Scene& scene) {
    PulloutPage* page = FindOpenPage(scene);
    return page ? &page->Toast() : NotificationPanel::FindMainPanel(scene);
}

// Places the toast beside the menu, where it covers no controls. An upright phone has no space there: then it covers
// the title of the page, but not the back button.
void PlaceBesideMenu(const PulloutMenu& menu) {
    constexpr float MinWidth = 220;
    constexpr float Gap = 14;
    constexpr float Top = 10;
    constexpr float BackButton = 46;
    const Element& frame = *menu.GetComponent<Element>();
    const float page = menu.Page().GetComponent<Element>()->Size().x;
    const float edge = frame.Size().x + frame.GetPlace().margin.left;
    const float room = frame.GetCanvas()->Root().Size().x - edge - 2 * Gap;
    const NotificationPanel& toast = menu.Page().Toast();
    Place& place = toast.GetComponent<Element>()->EditPlace();
    if (room < MinWidth) { // checked each time, because the phone may have been rotated
        place.x = toast.usualPlace.x;
        place.width = toast.usualPlace.width;
        place.margin = toast.usualPlace.margin;
        if (menu.Page().BackButton().Owner().IsActive()) {
            place.width -= BackButton;
            place.margin.left += BackButton;
        }
        return;
    }
    place.x = AlignX::Left;
    place.width = std::min(toast.usualPlace.width, room);
    place.margin = {.left = page + frame.GetPlace().padding.right + Gap, .top = Top};
}

Routine DisplayOnceVisible(SceneTransitioner& transitioner, std::function<void(NotificationPanel&)> display) {
    while (transitioner.IsTransitionScreenLoaded() || !FindPanel(transitioner.GetScene()))
        co_await NextFrame();
    const Scene& scene = transitioner.GetScene();
    Dismiss(); // hides the previous message, both in the menu and in the scene
    display(*FindPanel(scene));
    if (FindOpenPage(scene))
        PlaceBesideMenu(scene.Find<PulloutMenuScene>()->Menu());
}

// The scene transitioner of this game, which exists longer than any scene.
SceneTransitioner*& Transitioner() {
    static PerGame<SceneTransitioner*> transitioner;
    return *transitioner;
}

// The panel that shows the last success message; null if another message followed.
Ref<NotificationPanel>& LastSuccess() {
    static PerGame<Ref<NotificationPanel>> panel;
    return *panel;
}

void SetParam(Label& text, const Param& param) {
    if (param.isRich)
        text.SetRichParam(param.name, param.value);
    else
        text.SetParam(param.name, param.value);
}

void Display(std::function<void(NotificationPanel&)> display) {
    Transitioner()->StartRoutine(DisplayOnceVisible(*Transitioner(), std::move(display)));
}

} // namespace

void Use(SceneTransitioner& transitioner) {
    Transitioner() = &transitioner;
}

void DisplaySuccess(std::string term, Param param) {
    Display([term = std::move(term), param = std::move(param)](NotificationPanel& panel) {
        SetParam(panel.Text(), param);
        panel.DisplaySuccessTerm(term, Usual);
        LastSuccess() = &panel;
    });
}

void DisplayError(std::string term, Param param, Duration duration) {
    Display([term = std::move(term), param = std::move(param), duration](NotificationPanel& panel) {
        SetParam(panel.Text(), param);
        panel.DisplayErrorTerm(term, duration);
        LastSuccess() = nullptr;
    });
}

void DisplaySuccessText(std::string text) {
    Display([text = std::move(text)](NotificationPanel& panel) {
        panel.DisplaySuccessText(text, Usual);
        LastSuccess() = &panel;
    });
}

void DisplayInfoText(std::string text) {
    Display([text = std::move(text)](NotificationPanel& panel) {
        panel.DisplayInfoText(text, Usual);
        LastSuccess() = nullptr;
    });
}

void DisplayErrorText(std::string text, Duration duration) {
    Display([text = std::move(text), duration](NotificationPanel& panel) {
        panel.DisplayErrorText(text, duration);
        LastSuccess() = nullptr;
    });
}

void DisplayFailure(const RequestFailureInfo& failure) {
    if (failure.IsForbidden() && User::IsLoggedIn())
        return; // after a forbidden request the game restarts, and shows a message about that
    if (failure.error && !failure.error->message.empty())
        DisplayErrorText(failure.error->message);
    else
        DisplayError("Errors/UNKNOWN");
}

std::string_view CauseOf(const RequestFailureInfo& failure) {
    switch (failure.failureReason) {
    case Networking::FailureReason::NoInternet:
        return "Errors/NO_INTERNET";
    case Networking::FailureReason::UnderMaintenance:
        return "Errors/UNDER_MAINTENANCE";
    default:
        return "Errors/UNKNOWN";
    }
}

void DisplayPurchase(const IStoreProduct& product, Component& buyer, const std::string& message) {
    if (message.empty())
        product.GetDisplayName(
            &buyer, [](const std::string& name) { DisplaySuccess("Store/ITEM_PURCHASED_FORMAT", {"0", name}); });
    else
        DisplaySuccessText(message);
}

// Hides the message. Checks the panel of the menu and that of the scene, because the message may have been shown before
// the menu was opened.
void Dismiss() {
    const Scene& scene = Transitioner()->GetScene();
    for (NotificationPanel* panel : {FindPanel(scene), NotificationPanel::FindMainPanel(scene)}) {
        if (panel)
            panel->Dismiss();
    }
}

bool IsSuccessDisplayed() {
    const Ref<NotificationPanel>& panel = LastSuccess();
    return panel && panel->IsActiveAndEnabled() && panel->IsDisplayedOrDisplaying();
}

} // namespace warren::Toast
