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

namespace warren::CreateAccountOffer {

namespace {

// The player's own rabbit asks.
Modal& Create(ModalDisplayer& displayer, std::string_view name) {
    Modal& modal = displayer.Create(name);
    auto& rabbit = ItemSkeletonGraphic::In(modal, "rabbit");
    rabbit.Configure(UserData::Current().equippedRabbit, "front");
    rabbit.Play("celebrate_south");
    return modal;
}

} // namespace

bool IsDue() {
    return User::IsGuestUser() && ZBPUserAppData::Current().createAccountModalDisplayedAt.empty();
}

void Display(PulloutMenuScene& scene) {
    ZBPUserAppData::Current().createAccountModalDisplayedAt = DateTimeHelper::NowISO8601String();
    (void)AppOf(scene).Client<RemoteUserAppDataManager>().UpdateUserAppData({"createAccountModalDisplayedAt"}, nullptr);
    ModalDisplayer& displayer = scene.Modals();
    Modal& modal = Create(displayer, "CreateAccountModal");
    modal.onActionButtonPressed.AddForever([&scene, &displayer] {
        UserAppSession::AddButtonPressEvent("CREATE_ACCOUNT", {{"location", "CreateAccountModal"}});
        displayer.DismissModal([&scene] { scene.DisplayPulloutMenu(ZBPageData::CreateAccountPageData()); });
    });
    Child<Button>(modal, "without").onClick.AddForever([&modal] { modal.Close(); });
    displayer.DisplayModal(modal);
}

void DisplayForBugReport(PulloutMenu& menu) {
    ModalDisplayer& displayer = *menu.modalDisplayer;
    Modal& modal = Create(displayer, "CreateAccountBugModal");
    modal.onActionButtonPressed.AddForever([&menu, &displayer] {
        UserAppSession::AddButtonPressEvent("CREATE_ACCOUNT", {{"location", "CreateAccountBugModal"}});
        displayer.DismissModal([&menu] { menu.LoadPageData(ZBPageData::CreateAccountPageData()); });
    });
    Child<Button>(modal, "without").onClick.AddForever([&displayer] {
        displayer.DismissModal([&displayer] { ReportBugModal::Display(displayer); });
    });
    displayer.DisplayModal(modal);
}

} // namespace warren::CreateAccountOffer
