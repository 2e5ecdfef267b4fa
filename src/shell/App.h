#pragma once

#include "backend/Config.h"
#include "engine/Event.h"
#include "engine/SceneObject.h"
#include "engine/Task.h"
#include "shell/session/CrashReporter.h"
#include "shell/session/PlayersDevice.h"
#include "ui/panels/ActivityView.h"

#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace warren {

class BuilderNavigator;
class BundledArt;
class DeepLinks;
class Interface;
class IStoreProduct;
class LevelNavigator;
class OwnBackend;
class PageClasses;
class Program;
class SingleInstance;
class SceneTransitioner;
class SettingsSender;
class SystemModals;
struct AdProviders;
struct Purchase;
struct PurchaseResponse;
struct RequestFailureInfo;

// Everything that the scenes of the game share, and the navigation between them. The higher modules register their
// scenes and pages before the game begins:
//
//     App app(program, interface, options);
//     AddGame(app);
//     app.Begin();
class App {
public:
    struct Options {
        // Address of the backend to join. If empty, the game joins the server that the link names, or starts a backend
        // of its own.
        std::string serverUrl;
        // A link that is opened after the login.
        std::string deepLink = {};
        // Forwards the links of later starts to this game.
        const SingleInstance* singleInstance = nullptr;
        // E-mail addresses of the accounts that may administer the game's own backend.
        std::vector<std::string> admins = {};
    };

    // Raised after each purchase. The `Purchase` is null if the seller is another player.
    Event<const Purchase*, const IStoreProduct&, const PurchaseResponse&> onPurchaseSuccess;

    App(Program& program, Interface& interface, const Options& options);
    App(const App&) = delete;
    App& operator=(const App&) = delete;
    ~App();

    // Opens the splash scene.
    void Begin();

    // A client of the backend: `co_await AppOf(*this).Client<RemoteItemManager>().GetItems(this)`.
    template<class T> T& Client() const { return *_object.GetComponent<T>(); }

    Program& GetProgram() { return _program; }
    Interface& GetInterface() { return _interface; }
    SceneTransitioner& Transitioner() { return _transitioner; }
    SystemModals& Modals() { return *_modals; }
    DeepLinks& Links() { return *_links; }
    PageClasses& Pages() { return *_pages; }
    LevelNavigator& Navigator() { return *_navigator; }
    void SetNavigator(std::unique_ptr<LevelNavigator> navigator);
    // Null if the program has no builder.
    BuilderNavigator* Builder() { return _builder.get(); }
    void SetBuilder(std::unique_ptr<BuilderNavigator> builder);
    AdProviders& Ads() { return *_ads; }
    BundledArt& RemoteArt() { return _remoteArt; }
    // Null if the game has joined another backend.
    OwnBackend* GetOwnBackend() { return _ownBackend.get(); }

    // Loads the configuration. Call this when the backend's address is known. A newer copy from the server replaces the
    // configuration later.
    void LoadConfig();
    const Config& GetConfig() const { return _config; }

    // Whether to use development bundles. Always false; SetUseDevBundles() only stores the preference.
    static bool UseDevBundles() { return false; }
    static void SetUseDevBundles(bool usesThem);

    // Covers the screen while the player must wait for a response. Does nothing behind the loading screen, which
    // already shows that the game is busy.
    ActivityView::Guard DisplayActivityView();

    const PlayersDevice& Device() const { return _device; }
    SettingsSender& Settings() { return _settings; }

    std::string_view LanguageCode() const;
    // Sets the language of this device and of the player who is logged in.
    void SetLanguageCode(std::string_view code);

    // Logs out and restarts the game as a guest. Returns false if the player decides to stay, or if the backend can't
    // be reached; then the player has been told.
    Task<bool> Logout();

private:
    void UseConfig(const Config& config);
    void SendLastUpdate();
    void AddServerEventListeners();
    void ListenToProgram();
    bool AsksBeforeClosing();
    void HandleServerFailure(const RequestFailureInfo& failure);
    void ShowEnvironment();
    Routine OpenDeepLink(std::string link);
    Routine AskForRoom();
    void HandleTransitionTimeout(const std::string& sceneName);

    CrashReporter _crashReporter;
    Program& _program;
    Interface& _interface;
    PlayersDevice _device;
    std::unique_ptr<OwnBackend> _ownBackend;
    bool _isServerConfigured; // whether the server comes from the configuration, not from the player or a link
    SceneObject& _object;
    SettingsSender& _settings;
    SceneTransitioner& _transitioner;
    std::unique_ptr<SystemModals> _modals;
    std::unique_ptr<DeepLinks> _links;
    std::unique_ptr<LevelNavigator> _navigator;
    std::unique_ptr<BuilderNavigator> _builder;
    Config _config;
    std::unique_ptr<AdProviders> _ads;
    BundledArt& _remoteArt;
    std::unique_ptr<PageClasses> _pages;
    bool _isAskingForRoom = false;
    std::vector<Subscription> _subscriptions;
    std::weak_ptr<const void> _closing; // expires when the player has answered whether to close the window
};

// The game to which the component's scene belongs. Objects outside of a scene must be given the `App` instead.
App& AppOf(const Component& component);

} // namespace warren
