#pragma once

#include "app/Interface.h"
#include "app/OwnBackend.h"
#include "app/Program.h"
#include "app/Server.h"
#include "app/loading/SceneTransitioner.h"
#include "app/menu/settings/SettingsSender.h"
#include "app/modals/SystemModals.h"

#include <memory>
#include <string>
#include <string_view>

namespace warren {

namespace SceneName {

inline constexpr std::string_view Splash = "SplashScene";
inline constexpr std::string_view KingdomPlay = "KingdomPlayScene";
inline constexpr std::string_view KingdomLobby = "KingdomLobbyScene";
inline constexpr std::string_view RealmLobby = "RealmLobbyScene";

} // namespace SceneName

// The game around its scenes: whatever they share, and the ways between them. It begins with the splash scene.
class App {
public:
    struct Options {
        // Of the backend to join. Without one the player has a backend of his own.
        std::string serverUrl;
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
    // Null when another backend has been joined.
    OwnBackend* GetOwnBackend() { return _ownBackend.get(); }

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

    // Fetch a level and open its scene; the player sees that the game is busy. Only the way to a realm's lobby says
    // itself what went wrong.
    Task<RequestResult<PlayLevelResponse>> PlayKingdomLevel(std::string levelId);
    Task<RequestResult<PlayLevelResponse>> PlayRealmLobby(std::string realmId);
    Task<RequestResult<PlayLevelResponse>> PlayKingdomLobby(bool displayPullout = false);

private:
    static void LoadAnswers();
    static void SaveAnswers();
    void OpenAsLeft();
    void KeepWindow();
    void HandleServerFailure(const RequestFailureInfo& failure);

    Program& _program;
    Interface& _interface;
    std::unique_ptr<OwnBackend> _ownBackend;
    SceneObject& _object;
    Server _server;
    SettingsSender& _settings;
    SceneTransitioner& _transitioner;
    SystemModals _modals;
    std::vector<Subscription> _subscriptions;
};

} // namespace warren
