/*
 * Builds the invitation to create an account in its variants, which share one helper that shows
 * the rabbit, logs the press and opens a page after the modal is dismissed. DisplayOnce marks the
 * invitation as shown, which is what IsDue tests. The variants for the open menu leave that mark
 * alone.
 */
#include "app/modals/account/CreateAccountOffer.h"

#include "app/items/ItemSkeletonGraphic.h"
#include "app/modals/ReportBugModal.h"
#include "backend/accounts/UserRecordManagers.h"
#include "backend/records/User.h"
#include "backend/records/UserAppSession.h"
#include "backend/records/UserData.h"
#include "core/DateTimeExtensions.h"
#include "shell/App.h"
#include "shell/menu/PulloutMenuScene.h"
#include "shell/menu/ZBPageData.h"
#include "ui/Button.h"
#include "ui/Child.h"
#include "ui/pullout/PulloutMenu.h"

#include <string>
#include <string_view>
#include <utility>

namespace warren::CreateAccountOffer {

namespace {

Modal& Display(ModalDisplayer& displayer, std::string_view name, std::function<void()> openPage) {
    Modal& modal = displayer.Create(name);
    auto& rabbit = ItemSkeletonGraphic::In(modal, "rabbit"); // the player's own rabbit
    rabbit.Configure(UserData::Current().equippedRabbit, "front");
    rabbit.Play("celebrate_south");
    // The name is copied into a string, because the view may not outlive this call. It is logged
    // as the location, which tells the variants apart.
    modal.onActionButtonPressed.AddForever([&displayer, name = std::string(name), openPage = std::move(openPage)] {
        UserAppSession::AddButtonPressEvent("CREATE_ACCOUNT", {{"location", name}});
        displayer.DismissModal(openPage);
    });
    displayer.DisplayModal(modal);
    return modal;
}

} // namespace

bool IsDue() {
    return User::IsGuestUser() && ZBPUserAppData::Current().createAccountModalDisplayedAt.empty();
}

void DisplayOnce(PulloutMenuScene& scene, std::function<void()> onCreate, std::function<void()> onCancel) {
    // Set before the request is sent, and its result is ignored, so IsDue() is false from here on
    // even if the update fails.
    ZBPUserAppData::Current().createAccountModalDisplayedAt = DateTimeHelper::NowISO8601String();
    (void)AppOf(scene).Client<RemoteUserAppDataManager>().UpdateUserAppData({"createAccountModalDisplayedAt"}, nullptr);
    Modal& modal = Display(scene.Modals(), "CreateAccountModal", [&scene, onCreate = std::move(onCreate)] {
        // Runs before the menu opens, so the caller can prepare the scene for it.
        if (onCreate)
            onCreate();
        scene.DisplayPulloutMenu(ZBPageData::CreateAccountPageData());
    });
    // Tied to the close button only, so accepting the invitation doesn't run it.
    if (onCancel)
        modal.onCloseButtonPressed.AddForever(std::move(onCancel));
}

void Display(PulloutMenu& menu) {
    Display(*menu.modalDisplayer, "CreateAccountModal",
            [&menu] { menu.LoadPageData(ZBPageData::CreateAccountPageData()); });
}

void DisplayForBugReport(PulloutMenu& menu) {
    ModalDisplayer& displayer = *menu.modalDisplayer;
    const Modal& modal = Display(displayer, "CreateAccountBugModal",
                                 [&menu] { menu.LoadPageData(ZBPageData::CreateAccountPageData()); });
    // Opens the report form from the callback of the dismissal, so that the invitation makes way
    // first. Only the displayer is captured, because the invitation is on its way out by then.
    Child<Button>(modal, "without").onClick.AddForever([&displayer] {
        displayer.DismissModal([&displayer] { ReportBugModal::Display(displayer); });
    });
}

} // namespace warren::CreateAccountOffer
