/*
 * Registers the administrators' tools with the app in one place: a bar that comes up after scene
 * changes, five manager scenes known by name, and a console on the front canvas.
 */
#include "admin/Admin.h"

#include "admin/console/ClientConsoleComponent.h"
#include "admin/console/KeepLevelCommand.h"
#include "admin/console/PlayLevelCommand.h"
#include "admin/managers/AdminLevelBar.h"
#include "admin/managers/BuilderGroupManagerScene.h"
#include "admin/managers/BuilderItemManagerScene.h"
#include "admin/managers/KingdomManagerScene.h"
#include "admin/managers/RewardManagerScene.h"
#include "admin/managers/StoreManagerScene.h"
#include "shell/App.h"
#include "shell/Interface.h"
#include "shell/loading/SceneTransitioner.h"

namespace warren {

void AddAdmin(App& app) {
    AdminLevelBar::AddTo(app);
    SceneTransitioner& scenes = app.Transitioner();
    // AdminLevelBar opens this scene by the same string, so the two names have to match.
    scenes.AddScene<KingdomManagerScene>("KingdomManagerScene");
    scenes.AddScene<StoreManagerScene>("StoreManagerScene");
    scenes.AddScene<RewardManagerScene>("RewardManagerScene");
    scenes.AddScene<BuilderItemManagerScene>("BuilderItemManagerScene");
    scenes.AddScene<BuilderGroupManagerScene>("BuilderGroupManagerScene");
    auto& console = app.GetInterface().FrontCanvas().Make<ClientConsoleComponent>("admin_console");
    // Both commands share the console's object, so they exist wherever it does.
    console.Owner().AddComponent<KeepLevelCommand>();
    console.Owner().AddComponent<PlayLevelCommand>();
}

} // namespace warren
