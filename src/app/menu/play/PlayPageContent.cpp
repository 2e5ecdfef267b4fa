#include "app/menu/play/PlayPageContent.h"

#include "app/menu/SubPageData.h"
#include "app/menu/play/CommunitySubPageContent.h"
#include "app/menu/play/KingdomSubPageContent.h"
#include "shell/App.h"

namespace warren {

void PlayPageContent::OnCreate() {
    TabbedPageContent::OnCreate();
    AddTab<KingdomSubPageContent>(SubPageData::KingdomPageData);
    AddTab<CommunitySubPageContent>(SubPageData::CommunityPageData);
}

void PlayPageContent::OnStart() {
    TabbedPageContent::OnStart();
    if (App::Instance()->Transitioner().SceneName() == SceneName::CommunityPlay)
        SelectSubPageData(SubPageData::CommunityPageData);
}

} // namespace warren
