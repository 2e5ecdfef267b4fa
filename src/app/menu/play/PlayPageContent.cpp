/*
 * Sets up the play page with its kingdom and community tabs.
 */
#include "app/menu/play/PlayPageContent.h"

#include "app/menu/SubPageData.h"
#include "shell/App.h"
#include "shell/loading/SceneName.h"
#include "shell/loading/SceneTransitioner.h"

namespace warren {

void PlayPageContent::OnCreate() {
    TabbedPageContent::OnCreate();
    HideTitleIfLow();
    SetTabs(AppOf(*this).Pages(), {SubPageData::KingdomPageData, SubPageData::CommunityPageData});
}

void PlayPageContent::OnStart() {
    TabbedPageContent::OnStart();
    // A player who is in a community level gets the community tab. In other scenes the base
    // class's choice stays.
    if (AppOf(*this).Transitioner().SceneName() == SceneName::CommunityPlay)
        SelectSubPageData(SubPageData::CommunityPageData);
}

} // namespace warren
