/*
 * Registers scenes with the transitioner, each as a name and a function that builds it. Nothing is
 * built here: the object and its component are created when that function is called with a Scene.
 */
#include "app/loading/Scenes.h"

#include "app/community/CommunityPlayScene.h"
#include "app/community/EncounterScene.h"
#include "app/community/SpectateScene.h"
#include "app/gameplay/KingdomPlayScene.h"
#include "app/loading/SceneName.h"
#include "app/loading/SceneTransitioner.h"
#include "app/lobbies/KingdomLobbyScene.h"
#include "app/lobbies/RealmLobbyScene.h"
#include "app/scenes/SplashScene.h"
#include "engine/Scene.h"

namespace warren {

namespace {

// The function keeps only a view of the name, so the characters must outlive it. String literals,
// as in SceneName, live for the whole program.
template<class T> void Add(SceneTransitioner& transitioner, std::string_view name) {
    transitioner.AddScene(std::string(name),
                          [name](Scene& scene) { scene.Create(std::string(name)).AddComponent<T>(); });
}

} // namespace

void AddScenes(SceneTransitioner& transitioner) {
    Add<SplashScene>(transitioner, SceneName::Splash);
    Add<KingdomPlayScene>(transitioner, SceneName::KingdomPlay);
    Add<KingdomLobbyScene>(transitioner, SceneName::KingdomLobby);
    Add<RealmLobbyScene>(transitioner, SceneName::RealmLobby);
    Add<CommunityPlayScene>(transitioner, SceneName::CommunityPlay);
    Add<SpectateScene>(transitioner, SceneName::Spectate);
    Add<EncounterScene>(transitioner, SceneName::Encounter);
}

} // namespace warren
