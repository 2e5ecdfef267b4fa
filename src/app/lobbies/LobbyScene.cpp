#include "app/lobbies/LobbyScene.h"

#include "app/items/InventoryHeader.h"
#include "app/menu/UserExtensions.h"
#include "app/modals/quests/QuestsButton.h"
#include "backend/Credential.h"
#include "backend/accounts/RemoteUserManager.h"
#include "backend/kingdom/KingdomContext.h"
#include "backend/kingdom/UnsentPlays.h"
#include "backend/records/User.h"
#include "backend/records/UserData.h"
#include "core/BehaviourExtensions.h"
#include "core/IntExtensions.h"
#include "engine/ListenWhileAlive.h"
#include "presentation/LevelView.h"
#include "presentation/camera/ZBCamera.h"
#include "presentation/messages/LevelMessages.h"
#include "shell/App.h"
#include "shell/Program.h"
#include "shell/Toast.h"
#include "shell/loading/SceneTransitioner.h"
#include "shell/menu/ZBPageData.h"
#include "simulation/entities/collision/CollisionComponent.h"
#include "simulation/entities/ground/PortalComponent.h"
#include "simulation/entities/items/ItemComponent.h"
#include "simulation/entities/items/ItemInventoryComponent.h"
#include "ui/pullout/PulloutNavBar.h"

#include <algorithm>
#include <array>
#include <utility>

namespace warren {

void LobbyScene::OnCreate() {
    ZBPGameplayScene::OnCreate();
    Session().isEnabled = User::IsLoggedIn();
    if (User::IsLoggedIn())
        GetCanvas().Make<QuestsButton>("quests_button", &Hud());
    else
        DisablePagesWithLogin();
}

// Disables the pages that need a login until the player is logged in. The menu opens on the settings instead.
void LobbyScene::DisablePagesWithLogin() {
    PulloutMenu& menu = Menu();
    menu.initialPageData = ZBPageData::ZBPSettingsPageData();
    std::vector<int> closed;
    for (int i = 0; i < static_cast<int>(menu.NavBar().GetPageNavButtons().size()); ++i) {
        if (const PulloutPageData* page = menu.NavBar().GetPageData(i); page && page->requiresLogin)
            closed.push_back(i);
    }
    menu.NavBar().SetPageIndexesEnabled(closed, false);
    _login = ListenWhileAlive(*this, RemoteUserManager::OnLogin(),
                              [&menu, closed](const User&) { menu.NavBar().SetPageIndexesEnabled(closed, true); });
}

bool LobbyScene::LoadLevel(const PlayLevelResponse& response) {
    if (!response.userLevelData)
        StartRoutine(ShowConnectionError());
    const bool isPlayable = ZBPGameplayScene::LoadLevel(response);
    Teach();
    return isPlayable;
}

// Tells the player that the backend can't be reached. A player who isn't logged in can only walk around until it
// responds.
Routine LobbyScene::ShowConnectionError() {
    while (AppOf(*this).Transitioner().IsTransitionScreenLoaded())
        co_await NextFrame();
    if (User::IsLoggedIn())
        Toast::DisplayError("Errors/NO_INTERNET", {}, RealSeconds(5));
    else
        Toast::DisplayError("Errors/GOES_ON_ONCE_CONNECTED", {}, Toast::TimeToRead);
}

// Says why the gates are closed, each time the rabbit comes to one.
void LobbyScene::ExplainClosedGates() {
    const LevelEnvironment& environment = Manager().Environment();
    const LevelEntity* rabbit = environment.localPlayer;
    const std::optional<Coordinate> here = rabbit ? NearestCoordinate(rabbit) : std::nullopt;
    const bool isAtGate =
        here &&
        std::ranges::any_of(environment.EntitiesWithStartCoordinate(here->CoordinateInDirection(Direction::North)),
                            [](const LevelEntity* entity) { return entity->portalComponent != nullptr; });
    if (!std::exchange(_isAtGate, isAtGate) && isAtGate)
        Toast::DisplayError("Errors/GOES_ON_ONCE_CONNECTED", {}, Toast::TimeToRead);
}

void LobbyScene::Update() {
    ZBPGameplayScene::Update();
    if (!User::IsLoggedIn())
        ExplainClosedGates();
    if (_language == AppOf(*this).LanguageCode())
        return;
    _language = AppOf(*this).LanguageCode();
    for (const Ref<LobbyPortal>& portal : _portals)
        portal->UpdateNameDisplay();
}

LevelView& LobbyScene::View() const {
    return Play().Stage().GetView();
}

ZBCamera& LobbyScene::Camera() const {
    return Play().Stage().Camera();
}

void LobbyScene::PlaySound(std::string_view name) const {
    AppOf(*this).GetProgram().Sound().Play(name, {.group = SoundGroup::UI});
}

void LobbyScene::OnRabbitEntityAdded(LevelEntity& rabbit) {
    ZBPGameplayScene::OnRabbitEntityAdded(rabbit);
    _pickUps = rabbit.itemInventoryComponent->onItemPickedUp.Add(
        [this](const ItemComponent& item) { OnItemPickedUp(*item.entity); });
    if (!queuedCutscene)
        DisplayPlayerName();
}

void LobbyScene::DisplayPlayerName() const {
    const LevelEntity* rabbit = Manager().Environment().localPlayer;
    if (!rabbit)
        return;
    UserExtensions::ShowUsername(Messages(), *rabbit, ToZiduzezoUser(User::Current(), UserData::Current()));
}

// Updates the name over the rabbit, because the player may have changed it in the menu.
void LobbyScene::OnPulloutMenuDismissed() {
    ZBPGameplayScene::OnPulloutMenuDismissed();
    opensMenu = false; // the player has already opened the menu
    if (!queuedCutscene)
        DisplayPlayerName();
}

void LobbyScene::OnEnvironmentSetUpComplete() {
    ZBPGameplayScene::OnEnvironmentSetUpComplete();
    LinkPortals();
    OpenMarket();
    ProcessPortals();
    if (queuedCutscene)
        queuedCutscene->SetUp(*this);
}

void LobbyScene::LinkPortals() {
    for (const Ref<LobbyPortal>& portal : _portals)
        GetScene().Destroy(portal->Owner());
    _portals.clear();
    for (LevelEntity* entity : LevelEnvironment::Entities(Manager().Environment().AllEntities())) {
        if (!entity->portalComponent)
            continue;
        if (LobbyPortal* portal = LobbyPortal::Make(*this, *entity))
            _portals.emplace_back(portal);
        else if (entity->portalComponent->isEndGoal)
            entity->portalComponent->Close(); // entering a portal without a destination would end the lobby
    }
}

// The market stall in the lobby opens the items page of the menu.
void LobbyScene::OpenMarket() {
    const LevelEntity* stall = Manager().Environment().EntityWithName("building_rabbit_market");
    if (!stall || !User::IsLoggedIn())
        return;
    Messages().DisplayPermanentMessage(*stall, "MARKET", true);
    ShowPurse();
    _marketTouched = stall->collisionComponent->onCollisionEnter.Add([this](const LevelEntity& other) {
        if (&other == Manager().Environment().localPlayer)
            DisplayPulloutMenu(ZBPageData::ItemsPageData());
    });
}

void LobbyScene::OnEnvironmentSpawnComplete() {
    ZBPGameplayScene::OnEnvironmentSpawnComplete();
    if (queuedCutscene)
        StartRoutine(PlayCutscene());
    else
        OpenMenuIfAsked();
}

void LobbyScene::OpenMenuIfAsked() {
    if (std::exchange(opensMenu, false) && !IsPulloutMenuDisplayed())
        DisplayPulloutMenu();
}

// Gives the controls back to the player after ten seconds at most, even if the cutscene hangs.
Routine LobbyScene::PlayCutscene() {
    constexpr Seconds Longest = 10;
    GameplayActionSet& controls = Play().Game().Controls().actionSet;
    ReplayModule& record = Manager().replayModule;
    controls.isEnabled = record.recordsMoves = false;
    const std::shared_ptr<Cutscene> cutscene = queuedCutscene;
    RoutineHandle playing = StartRoutine(Cutscene::Play(cutscene->actions, *this));
    const RoutineHandle limit = BehaviourExtensions::InSeconds(*this, Longest, {});
    while (playing.IsRunning() && limit.IsRunning())
        co_await NextFrame();
    playing.Stop();
    queuedCutscene.reset();
    controls.isEnabled = record.recordsMoves = true;
    Session().startCoordinate = NearestCoordinate(Manager().Environment().localPlayer);
    DisplayPlayerName();
    OpenMenuIfAsked();
    co_await Cutscene::Play(cutscene->asides, *this);
    Camera().FollowRabbit();
}

// Follows the rabbit, so that the player sees where it goes.
void LobbyScene::OnRoundStart() {
    ZBPGameplayScene::OnRoundStart();
    Camera().FollowRabbit();
}

void LobbyScene::ShowPurse() {
    if (_purse)
        return;
    _purse = &GetCanvas().Make<InventoryHeader>("lobby_purse", &Hud());
}

void LobbyScene::OnItemPickedUp(const LevelEntity& item) {
    if (item.entityName == "gem")
        StartRoutine(CollectGem());
}

// Adds the gem to the purse after the rabbit has held it up. If the backend can't be reached, the gem is added later.
Routine LobbyScene::CollectGem() {
    constexpr Seconds HeldUp = 0.6f;
    const int32_t before = UserData::Current().inventory.gem;
    (void)co_await SubmitGemFoundUpdate();
    const int32_t found = IntExtensions::ToInt32(int64_t{UserData::Current().inventory.gem} - before);
    if (found <= 0)
        co_return;
    ShowPurse();
    InventoryHeaderBadge& gems = *_purse->GetBadge(ItemClass::Gem);
    gems.Await(found);
    co_await HeldUp;
    gems.Await(-found); // takes back the Await() above, because DisplayChangeCount() calls it, too
    const Vector2 half = GetCanvas().Root().Size() * 0.5f;
    if (const LevelEntity* rabbit = Manager().Environment().localPlayer)
        _purse->DisplayChangeCount(ItemClass::Gem, found, half + Play().OnScreen(rabbit->WorldCenter()) * half.y);
}

// Does nothing if the player isn't logged in, because there is no record in which to store the gem.
Task<std::optional<RequestFailureInfo>> LobbyScene::SubmitGemFoundUpdate() {
    std::optional<UserLevelData>& data = LevelData().userLevelData;
    if (!data || data->id.empty())
        co_return std::nullopt;
    data->gemFoundMask = static_cast<int32_t>(Manager().gameState->GemFoundMask());
    UnsentPlays& plays = AppOf(*this).Client<UnsentPlays>();
    plays.Keep(
        data->id,
        {.userId = User::Current().id, .levelId = LevelId(), .data = data, .changes = {"gemFoundMask"}, .session = {}});
    co_return co_await plays.Send(data->id);
}

// Opens the menu, so that the player can log in. If this device knows an account, only says that the game logs in by
// itself once the backend responds.
void LobbyScene::DisplayMustBeSignedInToPlay() {
    constexpr RealSeconds Duration = 5;
    if (!Credential::KnownEmail().empty())
        return Toast::DisplayError("Errors/GOES_ON_ONCE_CONNECTED", {}, Duration);
    DisplayPulloutMenu();
    Toast::DisplayError("Errors/SIGN_IN_TO_PLAY", {}, Duration);
}

} // namespace warren
