#pragma once

#include "app/Interface.h"
#include "app/OwnBackend.h"
#include "app/Program.h"
#include "app/Server.h"
#include "app/ads/AdProviders.h"
#include "app/links/DeepLinks.h"
#include "app/links/RunningGame.h"
#include "app/loading/SceneName.h"
#include "app/loading/SceneTransitioner.h"
#include "app/menu/settings/SettingsSender.h"
#include "app/modals/SystemModals.h"
#include "backend/Config.h"
#include "backend/records/PlayLevel.h"
#include "backend/records/UserLevelSession.h"
#include "ui/panels/ActivityView.h"

#include <memory>
#include <string>
#include <string_view>

namespace warren {

class BundledArt;

// The game around its scenes: whatever they share, and the ways between them. It begins with the splash scene.
class App {
public:
    struct Options {
        // Of the backend to join. Without one the player has a backend of his own.
        std::string serverUrl;
        // To follow once the player is logged in.
        std::string deepLink = {};
        // Whom later starts hand their links to.
        const RunningGame* runningGame = nullptr;
    };

    App(Program& program, Interface& interface, const Options& options);
    App(const App&) = delete;
    App& operator=(const App&) = delete;
    ~App();

    // Null while there is none.
    static App* Instance();

    Program& GetProgram() { return _program; }
    Interface& GetInterface() { return _interface; }
    Server& GetServer() { return _server; }
    SceneTransitioner& Transitioner() { return _transitioner; }
    SystemModals& Modals() { return _modals; }
    DeepLinks& Links() { return _links; }
    AdProviders& Ads() { return _ads; }
    BundledArt& RemoteArt() { return _remoteArt; }
    // Null when another backend has been joined.
    OwnBackend* GetOwnBackend() { return _ownBackend.get(); }

    // Once the backend's address is known. A remote copy replaces it later; where the backend is, it doesn't change.
    void LoadConfig();
    const Config& GetConfig() const { return _config; }

    // While everything waits for an answer. The loading screen says it already.
    ActivityView::Guard DisplayActivityView();

    UserDeviceSettings& DeviceSettings();
    // Makes the sound, the controllers and the number of frames follow them, and those of the player.
    void ApplyDeviceSettings();
    // Makes the window follow them.
    void ApplyGraphicsSettings();
    SettingsSender& Settings() { return _settings; }

    std::string_view LanguageCode() const { return _program.GetMedia().GetTerms().language; }
    // For this device and for the player who is logged in.
    void SetLanguageCode(std::string_view code);

    void TransitionToKingdomPlayScene(const PlayLevelResponse& response);

    // Fetch a level and open its scene; the player sees that the game is busy. Only the ways to a realm's lobby say
    // themselves what went wrong. Who resumes goes to where he was last.
    Task<RequestResult<PlayLevelResponse>> PlayKingdomLevel(std::string levelId);
    Task<RequestResult<PlayLevelResponse>> ResumeKingdomPlay();
    Task<RequestResult<PlayLevelResponse>> PlayRealmLobby(std::string realmId);
    Task<RequestResult<PlayLevelResponse>> ResumeRealmLobbyPlay();
    // To whatever the player did last; at first to the first level.
    Task<DeepLinks::Failure> ResumeLastActivity();
    Task<RequestResult<PlayLevelResponse>> PlayKingdomLobby(bool displayPullout = false);
    // Afterwards the game begins anew.
    Task<bool> LogOut();
    // Without a backend: there is one place to walk about in. Once the backend answers, the game begins anew. False
    // when not even that place is known.
    bool PlayOffline();

    // What other players have built. A level that can't be played is passed over when there are others of the sort.
    Task<RequestResult<CommunityPlayLevelResponse>> PlayCommunityLevel(std::string filter);
    Task<RequestResult<PlayLevelResponse>> PlaySharedLevel(std::string sharingToken);
    // Watches how they play.
    Task<RequestResult<LevelSessionResponse>> Spectate();

private:
    void OpenAsLeft();
    void SendLastUpdate();
    void ListenToBackend();
    void ListenToProgram();
    void KeepWindow();
    void HandleLogin();
    Routine ResumeAsLoggedIn();
    Routine ReturnOnline();
    void HandleServerFailure(const RequestFailureInfo& failure);
    void ShowEnvironment();
    Routine OpenDeepLink(std::string link);
    void HandleTransitionTimeout(const std::string& sceneName);

    Program& _program;
    Interface& _interface;
    std::unique_ptr<OwnBackend> _ownBackend;
    SceneObject& _object;
    Server _server;
    SettingsSender& _settings;
    SceneTransitioner& _transitioner;
    SystemModals _modals;
    DeepLinks _links;
    Config _config;
    AdProviders _ads;
    BundledArt& _remoteArt;
    std::vector<Subscription> _subscriptions;
};

} // namespace warren
