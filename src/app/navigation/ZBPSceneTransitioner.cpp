#include "app/navigation/ZBPSceneTransitioner.h"

#include "app/community/CommunityPlayScene.h"
#include "app/community/EncounterScene.h"
#include "app/community/SpectateScene.h"
#include "app/gameplay/ZBPGameplayScene.h"
#include "app/lobbies/CutsceneActions.h"
#include "app/lobbies/LinkedLevelPackComponent.h"
#include "app/lobbies/LinkedRealmComponent.h"
#include "app/lobbies/LobbyScene.h"
#include "backend/kingdom/KingdomContext.h"
#include "backend/kingdom/RemoteKingdomManager.h"
#include "backend/kingdom/ZBPRemoteReferenceDataManager.h"
#include "level/LevelDefinition.h"
#include "shell/App.h"
#include "shell/LevelNavigator.h"
#include "shell/Toast.h"
#include "shell/loading/SceneName.h"
#include "shell/loading/SceneTransitioner.h"

#include <algorithm>
#include <utility>

namespace warren::ZBPSceneTransitioner {

namespace {

// The first portal wall whose id contains `linkedId`, or null.
TileObjectPtr FindWall(const LevelDefinition& lobby, std::string_view linkedId) {
    if (linkedId.empty())
        return nullptr;
    for (const auto& found : lobby.TileObjectsWithObstacleType(ObstacleType::PortalWall)) {
        if (found.object->id.find(linkedId) != std::string::npos)
            return found.object;
    }
    return nullptr;
}

void AddExit(Cutscene& cutscene, const TileObjectPtr& portal, Direction direction) {
    if (portal)
        cutscene.actions.push_back(std::make_unique<ExitPortalAction>(portal->startCoordinate, direction));
}

void AddNewlyWonPack(Cutscene& cutscene) {
    KingdomContext& context = KingdomContext::Instance();
    const std::string& packId = context.lastPackIdWonThisSession;
    if (packId.empty() || context.GetRealmIdForLevelPackId(packId) != context.RealmId())
        return;
    const auto pack = context.GetLevelPackProgress(packId);
    cutscene.asides.push_back(std::make_unique<AnimatePortalGemGetAction>(
        LinkedLevelPackComponent::GetTileObjectIdForLevelPackId(packId), 0, pack->progressState));
    if (pack->HasClaimableReward())
        cutscene.asides.push_back(std::make_unique<DisplayRewardSpawnAction>(packId));
    context.lastPackIdWonThisSession.clear();
}

// Shows a new gem on the realm's gate, which has one for each pack. The player can already move during the animation.
void AddNewGem(Cutscene& cutscene, const std::string& gateId) {
    KingdomContext& context = KingdomContext::Instance();
    const std::string packId = std::exchange(context.lastPackIdWonThisSession, {});
    const RealmIndex* realm = context.realmIndexById.Find(context.GetRealmIdForLevelPackId(packId));
    if (!realm || gateId != LinkedRealmComponent::GetTileObjectIdForRealmId(realm->id))
        return;
    const auto gem = static_cast<size_t>(std::ranges::find(realm->levelPacks, packId) - realm->levelPacks.begin());
    cutscene.asides.push_back(
        std::make_unique<AnimatePortalGemGetAction>(gateId, gem, context.GetLevelPackProgress(packId)->progressState));
}

std::shared_ptr<Cutscene> FromRealm(App& app, const LevelDefinition& lobby) {
    auto cutscene = std::make_shared<Cutscene>();
    KingdomContext& context = KingdomContext::Instance();
    // Finds the gate to the place that the player comes from. After a level of the community, the context may still
    // name another realm.
    const bool wasInCommunity = app.Transitioner().SceneName() == SceneName::CommunityPlay;
    const TileObjectPtr wall = FindWall(lobby, wasInCommunity ? std::string(CommunityRealmId) : context.RealmId());
    if (wall)
        AddNewGem(*cutscene, wall->id);
    if (wall && !context.lastRealmIdUnlockedThisSession.empty()) {
        cutscene->actions.push_back(
            std::make_unique<AnimatePortalWallOpenAction>(LinkedRealmComponent::GetTileObjectIdForRealmId(std::exchange(
                                                              context.lastRealmIdUnlockedThisSession, std::string())),
                                                          wall->id));
    }
    AddExit(*cutscene, wall, Direction::South);
    return cutscene;
}

std::shared_ptr<Cutscene> FromKingdomLobby(App&, const LevelDefinition& lobby) {
    auto cutscene = std::make_shared<Cutscene>();
    const auto portals = lobby.TileObjectsWithName("portal_ground_kingdom");
    const auto westernmost =
        std::ranges::min_element(portals, {}, [](const auto& found) { return found.object->startCoordinate.x; });
    if (westernmost != portals.end())
        AddExit(*cutscene, westernmost->object, Direction::North);
    AddNewlyWonPack(*cutscene);
    return cutscene;
}

std::shared_ptr<Cutscene> FromLevelPack(App&, const LevelDefinition& lobby) {
    auto cutscene = std::make_shared<Cutscene>();
    if (const auto& pack = KingdomContext::Instance().levelPackProgress)
        AddExit(*cutscene, FindWall(lobby, pack->id), Direction::South);
    AddNewlyWonPack(*cutscene);
    return cutscene;
}

std::shared_ptr<Cutscene> MakeCutscene(App& app, const Level& lobby,
                                       std::shared_ptr<Cutscene> (*make)(App&, const LevelDefinition&)) {
    const auto definition = lobby.LoadLevelDefinition();
    const std::shared_ptr<Cutscene> cutscene = definition ? make(app, **definition) : nullptr;
    return cutscene && !cutscene->IsEmpty() ? cutscene : nullptr;
}

void GoTo(App& app, std::string_view sceneName, std::function<void(Scene&)> onLoad) {
    app.Transitioner().TransitionToScene(std::string(sceneName), std::move(onLoad),
                                         [](Scene& scene) { scene.Find<GameplayScene>()->Play().Reveal(); });
}

// Leads from a damaged realm lobby to the kingdom's lobby. If that is damaged, opens the copy that ships with the game.
void LeaveUnreadableLobby(App& app, const std::string& sceneName, const PlayLevelResponse& response) {
    Toast::DisplayError("Errors/UNKNOWN");
    const std::optional<PlayLevelResponse> shipped = RemoteKingdomManager::ShippedLobby();
    if (sceneName != SceneName::KingdomLobby)
        (void)app.Navigator().PlayKingdomLobby(false);
    else if (shipped && shipped->level.jsonDefinition != response.level.jsonDefinition)
        TransitionToKingdomLobbyScene(app, *shipped, false);
}

void GoToLobby(App& app, std::string_view sceneName, const PlayLevelResponse& response,
               const std::shared_ptr<Cutscene>& cutscene, bool displayPullout) {
    app.Transitioner().TransitionToScene(
        std::string(sceneName),
        [response, cutscene, displayPullout](Scene& scene) {
            auto* lobby = scene.Find<LobbyScene>();
            lobby->queuedCutscene = cutscene;
            lobby->opensMenu = displayPullout;
            lobby->LoadLevel(response);
        },
        [&app, response, sceneName = std::string(sceneName)](Scene& scene) {
            auto* lobby = scene.Find<LobbyScene>();
            if (!lobby->Manager().gameState)
                return LeaveUnreadableLobby(app, sceneName, response);
            lobby->Play().Reveal();
        });
}

} // namespace

void TransitionToKingdomPlayScene(App& app, const PlayLevelResponse& response) {
    GoTo(app, SceneName::KingdomPlay,
         [response](Scene& scene) { scene.Find<ZBPGameplayScene>()->LoadLevel(response); });
}

void TransitionToKingdomLobbyScene(App& app, const PlayLevelResponse& response, bool displayPullout) {
    GoToLobby(app, SceneName::KingdomLobby, response, MakeCutscene(app, response.level, FromRealm), displayPullout);
}

void TransitionToRealmLobbyScene(App& app, const PlayLevelResponse& response) {
    const bool comesFromKingdomLobby = app.Transitioner().SceneName() == SceneName::KingdomLobby;
    GoToLobby(app, SceneName::RealmLobby, response,
              MakeCutscene(app, response.level, comesFromKingdomLobby ? FromKingdomLobby : FromLevelPack), false);
}

void TransitionToCommunityPlayScene(App& app, const PlayLevelResponse& response, const std::string& levelFilter) {
    GoTo(app, SceneName::CommunityPlay, [response, levelFilter](Scene& scene) {
        auto* play = scene.Find<CommunityPlayScene>();
        play->levelFilter = levelFilter;
        play->LoadLevel(response);
    });
}

void TransitionToSpectateScene(App& app, const LevelSessionResponse& session) {
    GoTo(app, SceneName::Spectate, [session](Scene& scene) { scene.Find<SpectateScene>()->Watch(session); });
}

void TransitionToSpectateScene(App& app, const Level& level, const std::vector<UserLevelSession>& sessions) {
    GoTo(app, SceneName::Spectate,
         [level, sessions](Scene& scene) { scene.Find<SpectateScene>()->Watch(level, sessions); });
}

void TransitionToEncounterSceneIfNeeded(App& app, const PlayLevelResponse& response,
                                        std::function<void()> onContinueToLevel) {
    const std::optional<Level>& market = app.Client<ZBPRemoteReferenceDataManager>().encounterLevel;
    if (!response.encounter || !market || !market->LoadLevelDefinition())
        return onContinueToLevel();
    GoTo(app, SceneName::Encounter,
         [encounter = *response.encounter, next = response.level, go = std::move(onContinueToLevel)](Scene& scene) {
             scene.Find<EncounterScene>()->Begin(encounter, next, go);
         });
}

} // namespace warren::ZBPSceneTransitioner
