#include "app/menu/MenuPages.h"

#include "app/menu/ZBPageData.h"
#include "app/menu/items/ConfirmSellItemPageContent.h"
#include "app/menu/items/ItemsPageContent.h"
#include "app/menu/items/SellItemPageContent.h"
#include "app/menu/settings/SettingsPageContent.h"
#include "backend/records/User.h"
#include "engine/TextMap.h"
#include "ui/Canvas.h"
#include "ui/pullout/PulloutNavBar.h"
#include "ui/pullout/PulloutPageContent.h"

namespace warren::MenuPages {

namespace {

using Maker = PulloutPageContent& (*)(Canvas& canvas, const std::string& templateName, SceneObject& area);

template<class Content>
PulloutPageContent& MakeContent(Canvas& canvas, const std::string& templateName, SceneObject& area) {
    return canvas.Make<Content>(templateName, &area);
}

// The class behind each page of `content/pages.json`; those without one only show their template.
const TextMap<Maker> Makers = {
    {"confirm_sell_item_page", MakeContent<ConfirmSellItemPageContent>},
    {"items_page", MakeContent<ItemsPageContent>},
    {"sell_item_page", MakeContent<SellItemPageContent>},
    {"zbp_settings_page", MakeContent<SettingsPageContent>},
};

} // namespace

PulloutPageContent& Make(const PulloutPageData& page, SceneObject& area) {
    const auto maker = Makers.find(page.name);
    const Maker make = maker == Makers.end() ? MakeContent<PulloutPageContent> : maker->second;
    return make(*area.GetComponent<Element>()->GetCanvas(), page.pageContentTemplate, area);
}

const PulloutPageData* ReplacementFor(const PulloutPageData& page) {
    return page.requiresLogin && !User::IsLoggedIn() ? ZBPageData::LoginPageData() : &page;
}

const PulloutPageData* First(const PulloutNavBar& navBar) {
    for (int i = 0; navBar.GetPageNavButton(i); ++i) {
        if (const PulloutPageData* page = navBar.GetPageData(i))
            return page;
    }
    return nullptr;
}

} // namespace warren::MenuPages
