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

// The game around its scenes: whatever they share, and the ways between them. The rooms above hand in what they have
// before it begins:
//
//     App app(program, interface, options);
//     AddGame(app);
//     app.Begin();
class App {
public:
    struct Options {
        // Of the backend to join. Without one the player has a backend of his own, unless the link names another.
        std::string serverUrl;
        // To follow once the player is logged in.
        std::string deepLink = {};
        // Whom later starts hand their links to.
        const SingleInstance* singleInstance = nullptr;
        // Who administers the player's own backend: e-mail addresses of accounts.
        std::vector<std::string> admins = {};
    };

    // After each purchase in the game. There is no `Purchase` when another player sells.
    Event<const Purchase*, const IStoreProduct&, const PurchaseResponse&> onPurchaseSuccess;

    App(Program& program, Interface& interface, const Options& options);
    App(const App&) = delete;
    App& operator=(const App&) = delete;
    ~App();

    // With the splash scene.
    void Begin();

    // Of the backend: `co_await AppOf(*this).Client<RemoteItemManager>().GetItems(this)`.
    template<class T> T& Client() const { return *_object.GetComponent<T>(); }

    Program& GetProgram() { return _program; }
    Interface& GetInterface() { return _interface; }
    SceneTransitioner& Transitioner() { return _transitioner; }
    SystemModals& Modals() { return *_modals; }
    DeepLinks& Links() { return *_links; }
    PageClasses& Pages() { return *_pages; }
    LevelNavigator& Navigator() { return *_navigator; }
    void SetNavigator(std::unique_ptr<LevelNavigator> navigator);
    // Null in a program without a builder.
    BuilderNavigator* Builder() { return _builder.get(); }
    void SetBuilder(std::unique_ptr<BuilderNavigator> builder);
    AdProviders& Ads() { return *_ads; }
    BundledArt& RemoteArt() { return _remoteArt; }
    // Null when another backend has been joined.
    OwnBackend* GetOwnBackend() { return _ownBackend.get(); }

    // Once the backend's address is known. A remote copy replaces it later.
    void LoadConfig();
    const Config& GetConfig() const { return _config; }

    // Always false: the game fetches its bundles. Setting it only stores the preference.
    static bool UseDevBundles() { return false; }
    static void SetUseDevBundles(bool usesThem);

    // While everything waits for an answer. The loading screen says it already.
    ActivityView::Guard DisplayActivityView();

    const PlayersDevice& Device() const { return _device; }
    SettingsSender& Settings() { return _settings; }

    std::string_view LanguageCode() const;
    // For this device and for the player who is logged in.
    void SetLanguageCode(std::string_view code);

    // The game begins anew as a guest's. False when the player stays, or the backend can't be told: then he is told.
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
    bool _isServerConfigured; // the configuration names the server; neither the player nor a link has chosen one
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
    std::weak_ptr<const void> _closing; // the question whether to close the window
};

// The game in whose scene that is: scenes, pages, messages and all else in them reach it so. Whatever stands in no
// scene is handed it.
App& AppOf(const Component& component);

} // namespace warren
