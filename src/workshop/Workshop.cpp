#include "workshop/Workshop.h"

#include "shell/App.h"
#include "workshop/WorkshopWays.h"
#include "workshop/builder/ZBPBuilderScene.h"

namespace warren {

void AddWorkshop(App& app) {
    app.Transitioner().AddScene<ZBPBuilderScene>(SceneName::Builder);
    app.SetBuilder(std::make_unique<WorkshopWays>());
}

} // namespace warren
