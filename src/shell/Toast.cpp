#include "shell/Toast.h"

#include "backend/records/StoreProduct.h"
#include "shell/App.h"
#include "shell/menu/PulloutMenuScene.h"
#include "ui/Label.h"
#include "ui/panels/NotificationPanel.h"
#include "ui/pullout/PulloutPage.h"

#include <functional>
#include <utility>

namespace warren::Toast {

namespace {

constexpr RealSeconds Duration = 3;

NotificationPanel* FindPanel(const Scene& scene) {
    const PulloutMenuScene* menu = scene.Find<PulloutMenuScene>();
    return menu && menu->IsPulloutMenuDisplayed() ? &menu->Menu().Page().Toast()
                                                  : NotificationPanel::FindMainPanel(scene);
}

Routine OnceItIsSeen(SceneTransitioner& transitioner, std::function<void(NotificationPanel&)> display) {
    while (transitioner.IsTransitionScreenLoaded() || !FindPanel(transitioner.GetScene()))
        co_await NextFrame();
    display(*FindPanel(transitioner.GetScene()));
}

void Display(std::function<void(NotificationPanel&)> display) {
    SceneTransitioner& transitioner = App::Instance()->Transitioner();
    transitioner.StartRoutine(OnceItIsSeen(transitioner, std::move(display)));
}

} // namespace

void DisplaySuccess(std::string term, std::string value) {
    Display([term = std::move(term), value = std::move(value)](NotificationPanel& panel) {
        panel.Text().SetParam("0", value);
        panel.DisplaySuccessTerm(term, Duration);
    });
}

void DisplaySuccessText(std::string text) {
    Display([text = std::move(text)](NotificationPanel& panel) { panel.DisplaySuccessText(text, Duration); });
}

void DisplayError(std::string term) {
    Display([term = std::move(term)](NotificationPanel& panel) { panel.DisplayErrorTerm(term, Duration); });
}

void DisplayFailure(const RequestFailureInfo& failure) {
    if (failure.IsForbidden() && User::IsLoggedIn())
        return; // the game begins anew, and says so
    const std::string words = failure.error ? failure.error->message : std::string();
    Display([words](NotificationPanel& panel) {
        if (words.empty())
            panel.DisplayErrorTerm("Errors/UNKNOWN", Duration);
        else
            panel.DisplayErrorText(words, Duration);
    });
}

void DisplayPurchase(const IStoreProduct& product, Component& buyer, const std::string& message) {
    if (message.empty())
        product.GetDisplayName(&buyer,
                               [](const std::string& name) { DisplaySuccess("Store/ITEM_PURCHASED_FORMAT", name); });
    else
        DisplaySuccessText(message);
}

} // namespace warren::Toast
