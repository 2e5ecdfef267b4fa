#include "shell/App.h"

#include "backend/AppConfig.h"
#include "backend/Credential.h"
#include "backend/Encryption.h"
#include "backend/FileManager.h"
#include "backend/ServerContext.h"
#include "backend/WebTransport.h"
#include "backend/Worker.h"
#include "backend/accounts/ForgetPlayer.h"
#include "backend/accounts/RemoteUserManager.h"
#include "backend/accounts/UserPreferences.h"
#include "backend/accounts/UserRecordManagers.h"
#include "backend/records/ServerStatus.h"
#include "backend/records/User.h"
#include "backend/records/UserAppSession.h"
#include "backend/records/UserDevice.h"
#include "core/IntExtensions.h"
#include "core/LanguageHelper.h"
#include "core/Logger.h"
#include "engine/Preferences.h"
#include "shell/BuilderNavigator.h"
#include "shell/Clients.h"
#include "shell/Interface.h"
#include "shell/LevelNavigator.h"
#include "shell/OwnBackend.h"
#include "shell/PlatformServices.h"
#include "shell/Program.h"
#include "shell/Toast.h"
#include "shell/ads/AdProviders.h"
#include "shell/art/BundledArt.h"
#include "shell/audio/ZBPMusicProvider.h"
#include "shell/levels/GameplayScene.h"
#include "shell/links/DeepLinks.h"
#include "shell/links/ForwardedLinks.h"
#include "shell/loading/SceneName.h"
#include "shell/loading/SceneTransitioner.h"
#include "shell/menu/PageClasses.h"
#include "shell/menu/PulloutMenuScene.h"
#include "shell/menu/ZBPageData.h"
#include "shell/modals/SystemModals.h"
#include "shell/session/AccountWatch.h"
#include "shell/session/LoginMigration.h"
#include "shell/session/MachineLog.h"
#include "shell/session/NotificationPolling.h"
#include "shell/session/SceneTimer.h"
#include "shell/session/SettingsSender.h"
#include "shell/session/StoredAnswers.h"
#include "shell/start/SplashScene.h"
#include "ui/ColorPalette.h"
#include "ui/Label.h"
#include "ui/SelectionExtensions.h"
#include "ui/keys/KeyBadge.h"
#include "ui/panels/Waiting.h"

#include <algorithm>
#include <cctype>
#include <chrono>
#include <stdexcept>
#include <thread>

namespace warren {

namespace {

// Lets components find the game through their scene.
struct AppLink final : Component {
    App* app = nullptr;
};

SceneObject& CreateObject(Scene& scene, App& app) {
    SceneObject& object = scene.Create("app");
    scene.SetPersistent(object);
    object.AddComponent<AppLink>().app = &app;
    AddClients(object);
    return object;
}

// The address of the backend to join; empty if the game should start its own. Prefers the server that the player has
// chosen, then the server that the link belongs to.
std::string ServerToJoin(const App::Options& options) {
    if (!options.serverUrl.empty() || !options.admins.empty())
        return options.serverUrl;
    const std::string meant = DeepLinks::ServerOf(options.deepLink);
    if (!meant.empty())
        return OwnBackend::IsAddress(meant) ? std::string() : meant;
    return Config::LoadConfig(Env::FromDefines()).appServerURL;
}

// Joins a server, or creates the game's own backend. Also selects the folder with the player's files for this backend.
std::unique_ptr<OwnBackend> ChooseBackend(const App::Options& options) {
    ServerContext::Instance() = {};
    ServerContext::Instance().url.clear(); // stays empty until the game's own backend has started
    const std::string server = ServerToJoin(options);
    LoginMigration::SeparateLogins(options.serverUrl);
    if (server.empty())
        return std::make_unique<OwnBackend>(options.admins);
    ServerContext::Instance().Join(server);
    return nullptr;
}

BundledArt& UseBundledArt(Media& media) {
    auto art = std::make_unique<BundledArt>(media, ServerContext::Instance().FileOf("remote_bundles"));
    BundledArt& used = *art;
    media.remoteArt = std::move(art);
    return used;
}

bool IsLoggingIn(const Scene& scene) {
    const auto* menuScene = scene.Find<PulloutMenuScene>();
    const PulloutPageData* page =
        menuScene && menuScene->IsPulloutMenuDisplayed() ? menuScene->Menu().CurrentPageData() : nullptr;
    return page && (page == ZBPageData::LoginPageData() || page == ZBPageData::ForgotPasswordPageData() ||
                    page == ZBPageData::ConfirmEmailPageData());
}

} // namespace

App& AppOf(const Component& component) {
    for (const auto& root : component.GetScene().Roots()) {
        if (const AppLink* link = root->GetComponent<AppLink>())
            return *link->app;
    }
    throw std::logic_error("this scene belongs to no game");
}

App::App(Program& program, Interface& interface, const Options& options)
    : _program(program), _interface(interface), _device(program, interface), _ownBackend(ChooseBackend(options)),
      _isServerConfigured(!_ownBackend && options.serverUrl.empty() && DeepLinks::ServerOf(options.deepLink).empty()),
      _object(CreateObject(program.GetScene(), *this)), _settings(_object.AddComponent<SettingsSender>()),
      _transitioner(_object.AddComponent<SceneTransitioner>()),
      _modals(std::make_unique<SystemModals>(interface.FrontCanvas())), _links(std::make_unique<DeepLinks>(*this)),
      _ads(std::make_unique<AdProviders>(interface.FrontCanvas(), [this] { return _config.adProviderPriority; })),
      _remoteArt(UseBundledArt(program.GetMedia())), _pages(std::make_unique<PageClasses>()) {
    Toast::Use(_transitioner);
    Encryption::SetUpLog();
    LoggingSelector::logSelection = AppConfig::Instance().logSelection;
    LogMachine(program.GetWindow().GetScreen());
    WebTransport::Instance(); // created at the start, because this takes longer than a frame may last
    ServerContext::Instance().terms = &program.GetMedia().GetTerms();
    UserDevice::LoadUserDevice(program.GetWindow().GetScreen());
    _device.RestoreWindow();
    StoredAnswers::Load();
    _device.ApplyDeviceSettings();
    Preferences preferences;
    SetLanguageCode(UserPreferences(preferences).LocalLanguageCode());
    PlatformServices::InitializeAttribution(Env::FromDefines());
    PlatformServices::RegisterForPushNotifications();

    _transitioner.Use(interface);
    _transitioner.AddScene<SplashScene>(SceneName::Splash);
    _transitioner.transitionTimeoutFallbackSceneName = SceneName::KingdomLobby;
    _transitioner.onTransitionDidTimeout = [this](const std::string& sceneName) { HandleTransitionTimeout(sceneName); };
    AddServerEventListeners();
    ListenToProgram();
    _links->OnDeepLinkActivated(options.deepLink);
    if (options.singleInstance)
        _object.AddComponent<ForwardedLinks>().ListenTo(*options.singleInstance, [this](const std::string& link) {
            _transitioner.StartRoutine(OpenDeepLink(link));
        });
    ShowEnvironment();
}

void App::Begin() {
    _transitioner.ReplaceScene(std::string(SceneName::Splash));
}

void App::SetNavigator(std::unique_ptr<LevelNavigator> navigator) {
    _navigator = std::move(navigator);
}

void App::SetBuilder(std::unique_ptr<BuilderNavigator> builder) {
    _builder = std::move(builder);
}

App::~App() {
    _program.keepOpen = nullptr;
    StoredAnswers::Save();
    Scene& scene = _program.GetScene();
    scene.ReplaceWith([](Scene&) {});
    scene.EndFrame();
    SendLastUpdate();
    // Ends unfinished tasks first, because they use the objects that are destroyed below.
    Worker::Instance().Finish();
    WebTransport::Instance().GiveUp();
    scene.DestroyImmediately(_object);
    ForgetPlayer(); // clears global data, because tests start several games in one process
}

// Sends the last data, and waits up to 0.3 seconds for the response. That is enough for the game's own backend, and a
// slow server mustn't delay quitting.
void App::SendLastUpdate() {
    using Clock = std::chrono::steady_clock;
    constexpr auto Patience = std::chrono::milliseconds(300);
    UserAppSession::AddViewEvent("QUIT");
    const Task<bool> update = _object.GetComponent<SceneTimer>()->SendRemoteUpdateIfNeeded();
    for (const auto end = Clock::now() + Patience; !update.IsDone() && Clock::now() < end;) {
        WebTransport::Instance().Look();
        Worker::Instance().Deliver();
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
}

void App::AddServerEventListeners() {
    const ColorPalette& palette = _interface.FrontCanvas().Media().palette;
    RemoteObjectManagerAsync::GetLogColor() = {palette.gemsColor, palette.altTextColor, palette.successColor,
                                               palette.errorColor};
    _subscriptions.push_back(
        RemoteObjectManagerAsyncImplementation::OnUnknownException().Add([](const std::exception& exception) {
            UserAppSession::AddErrorEvent("SEND_REQUEST", {{"message", exception.what()}});
        }));
    _subscriptions.push_back(RemoteObjectManagerAsyncImplementation::OnInvalidResponseSignature().Add(
        [](const std::string& url) { UserAppSession::AddErrorEvent("INVALID_RESPONSE_SIGNATURE", {{"url", url}}); }));
    _subscriptions.push_back(RemoteObjectManagerAsync::OnRequestCreated().Add(
        [this](WebRequest& request) { request.headers.Set("Accept-Language", LanguageCode()); }));
    _subscriptions.push_back(RemoteObjectManagerAsync::OnRequestFailure().Add(
        [this](const RequestFailureInfo& failure) { HandleServerFailure(failure); }));
    _subscriptions.push_back(OnWaiting().Add([] {
        // Only for remote servers, because the game's own backend always responds.
        if (!ServerContext::Instance().folder.empty())
            WebTransport::Instance().FailStalledRequests();
    }));
    _subscriptions.push_back(RemoteUserManager::OnLogin().Add([this](const User& user) {
        SetLanguageCode(std::string(user.language));
        _device.ApplyDeviceSettings();
        _ads->LoadAds();
    }));
    _subscriptions.push_back(RemoteUserManager::OnLogout().Add([this](const User&) {
        if (PulloutMenuScene::StaysAfterLogin(_program.GetScene()))
            _transitioner.TransitionToScene(std::string(_transitioner.SceneName()));
        else
            _transitioner.ReplaceScene(std::string(SceneName::Splash));
    }));
}

void App::ListenToProgram() {
    _program.keepOpen = [this] { return AsksBeforeClosing(); };
    _object.AddComponent<AccountWatch>();
    SceneTimer& timer = _object.AddComponent<SceneTimer>();
    timer.ListenTo(_transitioner, Client<RemoteUserAppSessionManager>());
    _subscriptions.push_back(
        _transitioner.onSceneDidTransition.Add([this](const std::string&, const std::string& sceneName) {
            ZBPMusicProvider::PlayDefaultMusic(_program.Sound(), _program.GetScene(), sceneName);
        }));
    NotificationPolling& polling = _object.AddComponent<NotificationPolling>();
    _subscriptions.push_back(_program.OnFullScreenToggled().Add([this] { _device.StoreWindowMode(); }));
    _subscriptions.push_back(_program.OnPause().Add([&timer, &polling] {
        polling.SetEnabled(false);
        UserAppSession::AddViewEvent("BACKGROUNDED");
        (void)timer.SendRemoteUpdateIfNeeded();
        StoredAnswers::Save();
    }));
    _subscriptions.push_back(_program.OnResume().Add([this, &polling] {
        Client<AccountWatch>().Doubt();
        UserAppSession::AddViewEvent("FOREGROUNDED");
        polling.SetEnabled(true);
    }));
    _subscriptions.push_back(FileManager::OnSaveFailed().Add([this] { _transitioner.StartRoutine(AskForRoom()); }));
    _subscriptions.push_back(
        _interface.onDeepLinkPressed.Add([this](const std::string& link) { _links->OnDeepLinkActivated(link); }));
}

// Waits until there is disk space again. Other problems with writing files are reported at the next start.
Routine App::AskForRoom() {
    if (std::exchange(_isAskingForRoom, true))
        co_return;
    co_await _modals->UntilItWorks([]() -> Task<std::optional<BlockingError>> { co_return BlockingError::OfDisk(); });
    Credential::SaveAgain(); // stores the login again, because it may be missing on the disk
    UserDevice::Save();
    _isAskingForRoom = false;
}

// Asks the player before the window closes. If the player tries to close the window again instead of answering, it
// closes.
bool App::AsksBeforeClosing() {
    if (!_transitioner.keepInScene || !_closing.expired())
        return false;
    const auto question = std::make_shared<int>(); // exists as long as the question is displayed
    _closing = question;
    return _transitioner.keepInScene({}, [this, question] { _program.Leave(); });
}

// Opens a link. If a transition is in progress, waits for its end, because no other scene can be opened before. Doesn't
// wait before the login, when the link is only stored.
Routine App::OpenDeepLink(std::string link) {
    _program.GetWindow().Raise();
    while (User::IsLoggedIn() && _transitioner.IsTransitionScreenLoaded())
        co_await NextFrame();
    _links->OnDeepLinkActivated(link);
}

void App::HandleTransitionTimeout(const std::string& sceneName) {
    const GameplayScene* play = _program.GetScene().Find<GameplayScene>();
    const std::string levelName = play && play->GetLevel() ? play->GetLevel()->name : std::string();
    LogError(_transitioner, sceneName + " load timed out. Level in context: " + levelName);
    UserAppSession::AddErrorEvent("SCENE_TRANSITION_TIMEOUT", {{"sceneName", sceneName}, {"levelName", levelName}});
    _transitioner.Reset();
    (void)_navigator->PlayKingdomLobby();
}

void App::LoadConfig() {
    UseConfig(Config::LoadConfig(Env::FromDefines(), [this, isThere = Ref(&_transitioner)](const Config& remote) {
        if (isThere)
            UseConfig(remote);
    }));
}

void App::UseConfig(const Config& config) {
    _config = config;
    if (_isServerConfigured && !config.appServerURL.empty())
        ServerContext::Instance().url = config.appServerURL;
}

void App::SetUseDevBundles(bool usesThem) {
    Preferences().SetInt("use_dev_bundles", usesThem ? 1 : 0);
}

// Shows which environment this build is for. Shows nothing in production and in recordings.
void App::ShowEnvironment() {
    if (Env::FromDefines() == Env::Type::Production || KeyBadge::HideKeyBadges)
        return;
    std::string name(Env::EnvironmentShortName(Env::FromDefines()));
    std::ranges::transform(name, name.begin(), [](unsigned char letter) { return std::toupper(letter); });
    _interface.FrontCanvas().Make<Label>("environment_badge").SetText(name);
    _interface.FrontCanvas().Make("frame_rate");
}

ActivityView::Guard App::DisplayActivityView() {
    return _transitioner.IsTransitionScreenLoaded() ? ActivityView::Guard()
                                                    : ActivityView::DisplayOverAll(_interface.FrontCanvas());
}

std::string_view App::LanguageCode() const {
    return _program.GetMedia().GetTerms().language;
}

void App::SetLanguageCode(std::string_view code) {
    const std::string_view language = LanguageHelper::SupportedLanguageCode(code);
    Preferences preferences;
    UserPreferences(preferences).SetLocalLanguageCode(language);
    User::Current().language = language;
    _program.GetMedia().GetTerms().language = language;
    IntExtensions::SetLanguage(language);
    Logger::Info("App", "Set language to: " + std::string(language));
    _interface.ShowAnew();
}

Task<bool> App::Logout() {
    const auto leave = co_await _transitioner.AskToLeave();
    if (!leave)
        co_return false;
    const ActivityView::Guard busy = DisplayActivityView();
    const auto failure = co_await Client<RemoteUserManager>().Logout();
    if (failure)
        Toast::DisplayFailure(*failure);
    else if (!Credential::IsKept()) // the old login is still stored, so the next start will use it again
        Toast::DisplayError("Errors/NOT_KEPT");
    co_return !failure;
}

// If the backend no longer knows the session, restarts at the splash scene, which logs the player in again. Doesn't
// interrupt players who are just logging in, for example with a new password.
void App::HandleServerFailure(const RequestFailureInfo& failure) {
    if (!failure.IsForbidden()) // checks the account, which the failed request or another device may have changed
        Client<AccountWatch>().Doubt();
    if (failure.Says(ServerStatus::FullDisk) && _ownBackend)
        _transitioner.StartRoutine(AskForRoom());
    const Scene& scene = _program.GetScene();
    if (!failure.IsForbidden() || !User::IsLoggedIn() || _transitioner.SceneName() == SceneName::Splash ||
        PulloutMenuScene::StaysAfterLogin(scene) || IsLoggingIn(scene))
        return;
    Logger::Warn("App", "Received Forbidden response for uri: " + failure.uri + ". Logging in again.");
    _transitioner.ReplaceScene(std::string(SceneName::Splash));
    // Shown in the next scene, because this one is about to be destroyed.
    Toast::DisplayError("Account/SESSION_ENDED");
}

} // namespace warren
