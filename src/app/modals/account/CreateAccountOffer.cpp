#include "app/modals/account/CreateAccountOffer.h"

#include "app/items/ItemSkeletonGraphic.h"
#include "app/modals/ReportBugModal.h"
#include "backend/records/UserAppSession.h"
#include "backend/records/UserData.h"
#include "shell/menu/ZBPageData.h"
#include "ui/Button.h"
#include "ui/Child.h"
#include "ui/pullout/PulloutMenu.h"

namespace warren::CreateAccountOffer {

void DisplayForBugReport(PulloutMenu& menu) {
    ModalDisplayer& displayer = *menu.modalDisplayer;
    Modal& modal = displayer.Create("CreateAccountBugModal");
    auto& rabbit = ItemSkeletonGraphic::In(modal, "rabbit"); // the player's own asks
    rabbit.Configure(UserData::Current().equippedRabbit, "front");
    rabbit.Play("celebrate_south");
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
