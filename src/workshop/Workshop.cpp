/*
 * Registers the workshop with the app: its scenes, its pages, and the navigator through which
 * other code opens levels.
 */
#include "workshop/Workshop.h"

#include "app/menu/SubPageData.h"
#include "shell/App.h"
#include "shell/loading/SceneTransitioner.h"
#include "shell/menu/PageClasses.h"
#include "workshop/WorkshopNavigator.h"
#include "workshop/builder/ZBPBuilderScene.h"
#include "workshop/publishing/BuilderUpgradesPageContent.h"
#include "workshop/publishing/MyLevelsPageContent.h"
#include "workshop/publishing/ValidationScene.h"

namespace warren {

void AddWorkshop(App& app) {
    app.Transitioner().AddScene<ZBPBuilderScene>(SceneName::Builder);
    app.Transitioner().AddScene<ValidationScene>(SceneName::Validation);
    app.Pages().Add<BuilderUpgradesPageContent>("builder_upgrades_page");
    app.Pages().Add<MyLevelsPageContent>(SubPageData::MyLevelsPageData);
    // The app takes ownership of the navigator, which in turn keeps a reference to the app.
    app.SetBuilder(std::make_unique<WorkshopNavigator>(app));
}

} // namespace warren
