/*
 * Registers the game's scenes under their SceneName values, adds the menu pages and two named
 * interface types, and finally hands the app its navigator.
 */
#include "app/Game.h"

#include "app/community/CommunityPlayScene.h"
#include "app/community/EncounterScene.h"
#include "app/community/SpectateScene.h"
#include "app/gameplay/KingdomPlayScene.h"
#include "app/items/OwnCoat.h"
#include "app/items/OwnRabbit.h"
#include "app/lobbies/KingdomLobbyScene.h"
#include "app/lobbies/RealmLobbyScene.h"
#include "app/menu/MenuPages.h"
#include "app/navigation/GameLevelNavigator.h"
#include "shell/App.h"
#include "shell/Interface.h"
#include "shell/loading/SceneName.h"
#include "shell/loading/SceneTransitioner.h"

namespace warren {

void AddGame(App& app) {
    SceneTransitioner& scenes = app.Transitioner();
    scenes.AddScene<KingdomPlayScene>(SceneName::KingdomPlay);
    scenes.AddScene<KingdomLobbyScene>(SceneName::KingdomLobby);
    scenes.AddScene<RealmLobbyScene>(SceneName::RealmLobby);
    scenes.AddScene<CommunityPlayScene>(SceneName::CommunityPlay);
    scenes.AddScene<SpectateScene>(SceneName::Spectate);
    scenes.AddScene<EncounterScene>(SceneName::Encounter);
    AddMenuPages(app.Pages());
    // The string is what gets registered, so renaming the C++ class alone leaves the registered
    // name unchanged.
    app.GetInterface().Types().Add<OwnRabbit>("OwnRabbit");
    app.GetInterface().Types().Add<OwnCoat>("OwnCoat");
    // The navigator is built from the same app that then receives ownership of it through the
    // moved unique_ptr.
    app.SetNavigator(std::make_unique<GameLevelNavigator>(app));
}

} // namespace warren
