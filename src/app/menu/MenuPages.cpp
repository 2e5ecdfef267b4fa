#include "app/menu/MenuPages.h"

#include "app/menu/settings/SettingsPageContent.h"
#include "ui/Canvas.h"
#include "ui/pullout/PulloutNavBar.h"
#include "ui/pullout/PulloutPageContent.h"
#include "ui/pullout/PulloutPageData.h"

namespace warren::MenuPages {

PulloutPageContent& Make(const PulloutPageData& page, SceneObject& area) {
    Canvas& canvas = *area.GetComponent<Element>()->GetCanvas();
    if (page.name == "zbp_settings_page")
        return canvas.Make<SettingsPageContent>(page.pageContentTemplate, &area);
    return canvas.Make<PulloutPageContent>(page.pageContentTemplate, &area);
}

const PulloutPageData* First(const PulloutNavBar& navBar) {
    for (int i = 0; navBar.GetPageNavButton(i); ++i) {
        if (const PulloutPageData* page = navBar.GetPageData(i))
            return page;
    }
    return nullptr;
}

} // namespace warren::MenuPages
