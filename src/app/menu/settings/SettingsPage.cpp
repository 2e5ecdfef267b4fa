#include "app/menu/settings/SettingsPage.h"

#include "app/menu/settings/SettingsPageContent.h"
#include "engine/ListenWhileAlive.h"
#include "shell/App.h"
#include "shell/menu/ZBPageData.h"
#include "shell/session/AccountWatch.h"
#include "ui/Button.h"
#include "ui/Canvas.h"
#include "ui/Child.h"
#include "ui/SelectionExtensions.h"
#include "ui/pullout/PulloutMenu.h"
#include "ui/pullout/PulloutPage.h"

namespace warren {

// Adds a back button, unless the page already has one.
void SettingsPage::OnStart() {
    PulloutPageContent::OnStart();
    _news = ListenWhileAlive(*this, AppOf(*this).Client<AccountWatch>().onNews, [this] {
        const Canvas& canvas = *GetComponent<Element>()->GetCanvas();
        if (!SceneObjectExtensions::IsInputField(canvas.Selected())) // no reload while the player types a gift code
            ShowAnew();
    });
    rows.AddRabbit();
    Child<ScrollList>(*this, "list").SetDelegate(&rows);
    const PulloutPageData* settings = ZBPageData::ZBPSettingsPageData();
    PulloutPage& page = *GetPulloutPage();
    if (GetPulloutMenu()->CurrentPageData() != settings && !page.BackButton().IsActiveAndEnabled())
        page.DisplayBackButton(*settings, {}, [from = GetPulloutMenu()->CurrentPageData()](PulloutPageContent& back) {
            if (auto* all = dynamic_cast<SettingsPageContent*>(&back))
                all->BeginAt(from);
        });
}

// Updates the rows, because a setting may have been changed by a key while the menu was closed.
void SettingsPage::OnEnable() {
    ShowAnew();
}

void SettingsPage::ShowAnew() const {
    Child<ScrollList>(*this, "list").ReloadData();
}

} // namespace warren
