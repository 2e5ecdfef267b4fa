/*
 * Sets up what all scenes share and connects it by events: requests get the current language, and
 * a logout or a rejected session leads back to the splash scene. The constructor restores the
 * saved answers, settings and language before it opens the first scene, and the destructor saves
 * the answers and takes everything down in turn. The cached answers belong to a version of the
 * program, whose name is kept in the preferences to notice a change.
 */
#include "app/App.h"

#include "app/gameplay/KingdomPlayScene.h"
#include "app/lobbies/KingdomLobbyScene.h"
#include "app/lobbies/RealmLobbyScene.h"
#include "app/scenes/SplashScene.h"
#include "backend/AppVersion.h"
#include "backend/HttpCache.h"
#include "backend/ServerContext.h"
#include "backend/records/UserAppSession.h"
#include "core/LanguageHelper.h"
#include "core/Logger.h"
#include "engine/DataFolder.h"
#include "engine/Preferences.h"

namespace warren {

namespace {

constexpr std::string_view LanguageKey = "local_language";
constexpr std::string_view VersionKey = "app_version";

// Set for the lifetime of the one `App`, from the start of the constructor's body to the end of
// the destructor.
App* instance = nullptr;

// The object is persistent, so that the components on it survive a change of scene. That is why
// the destructor has to destroy it explicitly.
SceneObject& CreateObject(Scene& scene) {
    SceneObject& object = scene.Create("app");
    scene.SetPersistent(object);
    return object;
}

} // namespace

App* App::Instance() {
    return instance;
}

// The members are initialized in the order of their declaration: `_object` has to come before the
// server, the settings and the transitioner, which are built on it. An own backend is made only if
// no address is given.
App::App(Program& program, Interface& interface, const Options& options)
    : _program(program), _interface(interface),
      _ownBackend(options.serverUrl.empty() ? std::make_unique<OwnBackend>(DataFolder::Path() / "backend") : nullptr),
      _object(CreateObject(program.GetScene())), _server(_object), _settings(_object.AddComponent<SettingsSender>()),
      _transitioner(_object.AddComponent<SceneTransitioner>()), _modals(interface.FrontCanvas()) {
    instance = this;
    ServerContext::Instance().url = options.serverUrl;
    ServerContext::Instance().terms = &program.GetMedia().GetTerms();
    UserDevice::LoadUserDevice(program.GetWindow().GetScreen());
    OpenAsLeft();
    LoadAnswers();
    ApplyDeviceSettings();
    // A stored language wins over the preferred one. `SetLanguageCode` stores its result, so the
    // preference of the system matters only until then.
    SetLanguageCode(Preferences().GetString(LanguageKey, LanguageHelper::GetPreferredLanguageCode()));

    // The subscriptions are the last member and therefore destroyed first, before the members that
    // their handlers use.
    _subscriptions.push_back(program.OnFullScreenToggled().Add([this] { KeepWindow(); }));
    _subscriptions.push_back(program.OnPause().Add([] { SaveAnswers(); }));
    _subscriptions.push_back(
        RemoteObjectManagerAsyncImplementation::OnUnknownException().Add([](const std::exception& exception) {
            UserAppSession::AddErrorEvent("SEND_REQUEST", {{"message", exception.what()}});
        }));
    // The language is read for each request, so a change applies from the next request on.
    _subscriptions.push_back(RemoteObjectManagerAsync::OnRequestCreated().Add([this](WebRequest& request) {
        request.headers.Set("Accept-Language", _program.GetMedia().GetTerms().language);
    }));
    _subscriptions.push_back(RemoteObjectManagerAsync::OnRequestFailure().Add(
        [this](const RequestFailureInfo& failure) { HandleServerFailure(failure); }));
    _subscriptions.push_back(RemoteUserManager::OnLogin().Add([this](const User&) { ApplyDeviceSettings(); }));
    _subscriptions.push_back(RemoteUserManager::OnLogout().Add(
        [this](const User&) { _transitioner.ReplaceScene(std::string(SceneName::Splash)); }));

    _transitioner.Use(interface);
    // The scenes are registered under their names before the first of them is requested below.
    _transitioner.AddScene(std::string(SceneName::Splash),
                           [](Scene& scene) { scene.Create("splash").AddComponent<SplashScene>(); });
    _transitioner.AddScene(std::string(SceneName::KingdomPlay),
                           [](Scene& scene) { scene.Create("kingdom_play").AddComponent<KingdomPlayScene>(); });
    _transitioner.AddScene(std::string(SceneName::KingdomLobby),
                           [](Scene& scene) { scene.Create("kingdom_lobby").AddComponent<KingdomLobbyScene>(); });
    _transitioner.AddScene(std::string(SceneName::RealmLobby),
                           [](Scene& scene) { scene.Create("realm_lobby").AddComponent<RealmLobbyScene>(); });
    _transitioner.ReplaceScene(std::string(SceneName::Splash));
}

// The answers are saved while the player is still known. Then the scene is emptied, and only after
// that does the app's own object go. `instance` is cleared last, so whatever is destroyed before
// can still reach the app.
App::~App() {
    SaveAnswers();
    Scene& scene = _program.GetScene();
    scene.ReplaceWith([](Scene&) {});
    scene.EndFrame();
    scene.DestroyImmediately(_object);
    instance = nullptr;
}

// Those that another version saved may say less than this one needs, so its shipped ones take their place.
void App::LoadAnswers() {
    HttpCache& answers = HttpCache::Instance();
    // The shipped answers form the base. With an unchanged version the saved ones are laid over
    // them and win wherever both have an entry.
    if (const auto shipped = HttpCache::LoadBundledCache("data/http_cache"))
        answers.OverwriteEntriesWithCache(*shipped);
    Preferences preferences;
    if (preferences.GetString(VersionKey) != AppVersion()) {
        Logger::Info("App", "Detected a new app version, saving bundled cache as default.");
        (void)HttpCache::SaveAsDefaultCache();
        // From the next start on, the saved answers count again.
        preferences.SetString(VersionKey, AppVersion());
    } else if (const auto saved = HttpCache::LoadDefaultCache()) {
        answers.OverwriteEntriesWithCache(*saved);
    }
}

void App::SaveAnswers() {
    // Without a player nothing is written, and what was saved earlier stays.
    if (!User::Current().id.empty())
        (void)HttpCache::SaveAsDefaultCache();
}

// The code is first mapped to a supported one, and that is what gets stored. The terms have to
// change before the interface is shown anew, or it would appear in the old language.
void App::SetLanguageCode(std::string_view code) {
    const std::string_view language = LanguageHelper::SupportedLanguageCode(code);
    Preferences().SetString(LanguageKey, language);
    User::Current().language = language;
    _program.GetMedia().GetTerms().language = language;
    _interface.ShowAnew();
}

// A session that the backend no longer knows begins anew at the splash scene, which logs the player in again.
void App::HandleServerFailure(const RequestFailureInfo& failure) {
    // Other failures, such as status 500, are left to whoever made the request. At the splash
    // scene, or without a player, a rejection is ignored too, since a failed login would otherwise
    // start the splash scene again and again.
    const bool isForbidden = failure.statusCode == 401 || failure.statusCode == 403;
    if (!isForbidden || User::Current().id.empty() || _transitioner.SceneName() == SceneName::Splash)
        return;
    Logger::Warn("App", "Received Forbidden response for uri: " + failure.uri + ". Logging in again.");
    _transitioner.ReplaceScene(std::string(SceneName::Splash));
}

void App::TransitionToKingdomPlayScene(const PlayLevelResponse& response) {
    // The callbacks may run after this method has returned, so they hold a copy of the response.
    // The first one loads the level, the second one starts and reveals it.
    _transitioner.TransitionToScene(
        std::string(SceneName::KingdomPlay),
        [response](Scene& scene) { scene.Find<KingdomPlayScene>()->LoadLevel(response); },
        [](Scene& scene) { scene.Find<KingdomPlayScene>()->Play().Reveal(); });
}

} // namespace warren
