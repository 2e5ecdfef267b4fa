#include "shell/start/SplashScene.h"

#include "backend/AppConfig.h"
#include "backend/HttpCache.h"
#include "backend/ServerContext.h"
#include "backend/kingdom/KingdomContext.h"
#include "backend/kingdom/ZBPRemoteReferenceDataManager.h"
#include "backend/records/ServerStatus.h"
#include "backend/records/UserData.h"
#include "backend/records/UserDevice.h"
#include "backend/social/RemoteBugReportManager.h"
#include "core/Benchmark.h"
#include "core/Logger.h"
#include "engine/DataFolder.h"
#include "shell/App.h"
#include "shell/LevelNavigator.h"
#include "shell/OwnBackend.h"
#include "shell/Toast.h"
#include "shell/art/BundledArt.h"
#include "shell/links/DeepLinks.h"
#include "shell/loading/SceneTransitioner.h"
#include "shell/modals/SystemModals.h"
#include "shell/session/LevelLoadMarker.h"
#include "shell/start/CommunityInvitation.h"
#include "shell/start/StartLogin.h"
#include "ui/Label.h"

#include <utility>

namespace warren {

namespace {

constexpr float ShareOfStart = 0.5f; // part of the progress bar; the rest is for the transition to the first scene
constexpr float SecondsToShareOfStart = 32;

BlockingError NoFolder() {
    return {.modal = "DataFolderModal", .place = DataFolder::Path().string()};
}

void ShowArtProgress(TransitionScreen& screen, int percentComplete) {
    if (percentComplete >= 100)
        return screen.DisplayRandomSubText();
    screen.EncouragementText().SetTerm("DOWNLOADING_ASSETS");
    screen.EncouragementText().SetParam("PROGRESS", std::to_string(percentComplete));
}

// Shows the error after the transition to the lobby. Runs on the transitioner, because the transition destroys the
// splash scene.
Routine ShowFailureInLobby(App& app, RequestFailureInfo failure) {
    while (app.Transitioner().IsTransitioning())
        co_await NextFrame();
    app.Links().OnDeepLinkFailure(failure);
}

} // namespace

void SplashScene::OnStart() {
    KingdomContext::Instance().Reset();
    AppOf(*this).Transitioner().GetTransitionScreen().Bar().SetProgressAnimated(ShareOfStart, SecondsToShareOfStart);
    StartRoutine(Run());
}

Routine SplashScene::Run() {
    SystemModals& modals = AppOf(*this).Modals();
    co_await modals.UntilItWorks([this] { return CheckDiskSpace(); });
    co_await modals.UntilItWorks([this] { return CheckDataFolder(); });
    co_await modals.UntilItWorks([this] { return AwaitBackend(); });
    AppOf(*this).LoadConfig();
    _art = UpdateRemoteBundles(); // starts a download that continues during the next steps
    co_await modals.UntilItWorks([this] { return GetReferenceData(); });
    if (_isOffline)
        co_return;
    co_await modals.UntilItWorks([this] { return Login(); });
    ReportRecoveredData();
    co_await modals.UntilItWorks([this] { return AwaitArt(); });
    if (LevelLoadMarker::IsThere()) // doesn't resume a level that has crashed the game
        ZBPUserAppData::Current().lastActivityDeepLink = AppConfig::Instance().url.deepLinkScheme;
    (void)LevelLoadMarker::Report(AppOf(*this).Client<RemoteBugReportManager>());
    co_await InviteToCommunity(modals, AppConfig::Instance().url.discordServer);
    co_await FollowDeepLink();
    co_await modals.UntilItWorks([this] { return Resume(); });
}

Task<SplashScene::Outcome> SplashScene::CheckDiskSpace() {
    co_return BlockingError::OfDisk();
}

// Checks whether files can be saved. Otherwise the next start wouldn't know the player, who would have to start from
// scratch.
Task<SplashScene::Outcome> SplashScene::CheckDataFolder() {
    if (UserDevice::EnsureSaved())
        co_return std::nullopt;
    co_return NoFolder();
}

Task<SplashScene::Outcome> SplashScene::AwaitBackend() {
    OwnBackend* own = AppOf(*this).GetOwnBackend();
    if (!own)
        co_return std::nullopt;
    const Result<std::string> url = co_await own->Url();
    if (url) {
        ServerContext::Instance().url = *url;
        co_return std::nullopt;
    }
    Logger::Error("SplashScene", "The player's own backend can't start: " + url.Error());
    co_return url.Error() == OwnBackend::NeedsNewerGame ? BlockingError::OfOldGame() : NoFolder();
}

Task<bool> SplashScene::UpdateRemoteBundles() {
    App& app = AppOf(*this);
    const Subscription progress =
        app.RemoteArt().OnUpdateProgress().Add([transitioner = Ref(&app.Transitioner())](int percentComplete) {
            if (transitioner && transitioner->IsTransitionScreenLoaded()) // the transitioner is null after quitting
                ShowArtProgress(transitioner->GetTransitionScreen(), percentComplete);
        });
    co_return co_await app.RemoteArt().Update(ServerContext::Instance().AddressOf(app.GetConfig().cdnURL),
                                              ServerContext::Instance().AddressOf(app.GetConfig().cdnBackupURL));
}

// Waits for the download that has been started. Each further attempt starts a new one.
Task<SplashScene::Outcome> SplashScene::AwaitArt() {
    Task<bool> art = _art ? *std::exchange(_art, std::nullopt) : UpdateRemoteBundles();
    co_return co_await art ? std::nullopt : std::optional(BlockingError{"NoInternetModal"});
}

Task<SplashScene::Outcome> SplashScene::GetReferenceData() {
    const Ref<SplashScene> self = this;
    const Benchmark benchmark;
    const auto result = co_await AppOf(*this).Client<ZBPRemoteReferenceDataManager>().GetReferenceData(this);
    benchmark.Stop(result.success ? "Reference data downloaded" : "Reference data failed to download", 0);
    if (!self) // the player has quit
        co_return std::nullopt;
    const std::string movedTo = result.failure ? result.failure->movedTo : std::string();
    if (ServerContext::Instance().MoveTo(movedTo))
        co_return co_await GetReferenceData();
    if (!movedTo.empty())
        co_return BlockingError{"ErrorModal",
                                ServerContext::Instance().Localized("Pullout/Play/OTHER_SERVER") + " " + movedTo};
    _isOffline = result.failure && !result.failure->hasRecord && AppOf(*this).Navigator().PlayOffline();
    if (result.success || _isOffline)
        co_return std::nullopt;
    // Removes the cached data, so that the next attempt fetches all of it. Keeps it during maintenance, because it may
    // still be valid.
    if (!result.failure->Says(ServerStatus::UnderMaintenance))
        HttpCache::Instance().RemoveEntry(RemoteReferenceDataManager::ReferenceDataPath);
    co_return BlockingError::Of(result.failure);
}

Task<SplashScene::Outcome> SplashScene::Login() {
    const Benchmark benchmark;
    const auto result = co_await LogInAtStart(AppOf(*this));
    benchmark.Stop(result.success ? "Login succeeded" : "Login failed", 0);
    co_return result.success ? std::nullopt : std::optional(BlockingError::Of(result.failure));
}

// Tells the player that damaged data was recovered, and where the old file is: some of it may be missing.
void SplashScene::ReportRecoveredData() {
    const OwnBackend* own = AppOf(*this).GetOwnBackend();
    const std::string file = own ? own->DamagedFile() : std::string();
    if (!file.empty())
        Toast::DisplaySuccess("Account/DATA_RESCUED", {"0", file});
}

// Follows the link with which the game was started. A link that only redeems something opens no scene, so the player
// continues in the last one. If the link can't be followed, the player gets to the kingdom's lobby.
Routine SplashScene::FollowDeepLink() {
    App& app = AppOf(*this);
    DeepLinks& links = app.Links();
    const std::string link = std::exchange(links.lastDeepLinkReceived, {});
    if (link.empty())
        co_return;
    const DeepLinks::Failure failure = co_await links.HandleDeepLinkURI(link);
    if (!failure)
        co_return;
    if ((co_await app.Navigator().PlayKingdomLobby(false)).success) {
        app.Transitioner().StartRoutine(ShowFailureInLobby(app, *failure));
        co_return;
    }
    links.OnDeepLinkFailure(*failure);
    // Waits until the player has closed the message. The next scene takes the keys, and then only the mouse could close
    // it.
    while (app.Modals().Displayer().DisplayedModal())
        co_await NextFrame();
}

Task<SplashScene::Outcome> SplashScene::Resume() {
    App& app = AppOf(*this);
    if (app.Transitioner().IsTransitioning())
        co_return std::nullopt;
    const DeepLinks::Failure failure = co_await app.Navigator().ResumeLastActivity();
    co_return failure ? std::optional(BlockingError::Of(failure)) : std::nullopt;
}

} // namespace warren
