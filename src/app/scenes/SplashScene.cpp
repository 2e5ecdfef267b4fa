/*
 * Brings the player from program start into a level. Run awaits five steps in turn, each through
 * UntilItWorks, and a step returns either nothing or the Trouble that stopped it. The order
 * counts: AwaitBackend may set the server address that later requests need, and Login comes before
 * a level is asked for.
 */
#include "app/scenes/SplashScene.h"

#include "app/App.h"
#include "backend/Credential.h"
#include "backend/FileManager.h"
#include "backend/HttpCache.h"
#include "backend/ServerContext.h"
#include "backend/kingdom/KingdomContext.h"
#include "core/Logger.h"
#include "engine/DataFolder.h"

namespace warren {

namespace {

// True for 400 to 499: 401 is a refusal, 503 isn't. Login uses it to tell a rejected account from
// a server in trouble.
bool IsRefusal(const RequestFailureInfo& failure) {
    return failure.statusCode >= 400 && failure.statusCode < 500;
}

} // namespace

void SplashScene::OnStart() {
    KingdomContext::Instance().Reset();
    App::Instance()->Transitioner().GetTransitionScreen().Bar().SetProgressAnimated(0.5f, 1);
    StartRoutine(Run());
}

Routine SplashScene::Run() {
    SystemModals& modals = App::Instance()->Modals();
    co_await modals.UntilItWorks([this] { return FindRoom(); });
    co_await modals.UntilItWorks([this] { return AwaitBackend(); });
    co_await modals.UntilItWorks([this] { return GetReferenceData(); });
    co_await modals.UntilItWorks([this] { return Login(); });
    co_await modals.UntilItWorks([this] { return EnterFirstLevel(); });
}

Task<SplashScene::Outcome> SplashScene::FindRoom() {
    // Decimal megabytes: 50 of them.
    constexpr uint64_t BytesToPlayWith = 50'000'000;
    if (FileManager::CheckDiskSpace(BytesToPlayWith))
        co_return std::nullopt;
    co_return Trouble{"OutOfDiskSpaceModal"};
}

Task<SplashScene::Outcome> SplashScene::AwaitBackend() {
    OwnBackend* own = App::Instance()->GetOwnBackend();
    // Without a backend of its own the program keeps the address that ServerContext already has.
    if (!own)
        co_return std::nullopt;
    const Result<std::string> url = co_await own->Url();
    if (url) {
        ServerContext::Instance().url = *url;
        co_return std::nullopt;
    }
    Logger::Error("SplashScene", "The player's own backend can't start: " + url.Error());
    co_return Trouble{.modal = "DataFolderModal", .place = DataFolder::Path().string()};
}

Task<SplashScene::Outcome> SplashScene::GetReferenceData() {
    const auto result = co_await App::Instance()->GetServer().referenceDataManager.GetReferenceData(this);
    if (result.success)
        co_return std::nullopt;
    // Dropped after a failure, so that the next attempt isn't answered with the stored copy.
    HttpCache::Instance().RemoveEntry(RemoteReferenceDataManager::ReferenceDataPath);
    co_return Trouble::Of(result.failure);
}

// Whoever changed his password elsewhere plays on as a guest, and finds the way back to his account in the menu.
Task<SplashScene::Outcome> SplashScene::Login() {
    RemoteUserManager& users = App::Instance()->GetServer().userManager;
    // A stored credential with an empty password doesn't count as an account.
    const bool hasAccount = Credential::CachedCredential() && !Credential::CachedCredential()->password.empty();
    auto result = co_await users.AutoLogin();
    // Only a refused account is replaced by a guest. After a 503 the failure is reported instead,
    // so a player with an account isn't turned into a guest by an outage.
    if (hasAccount && result.failure && IsRefusal(*result.failure))
        result = co_await users.LoginAsGuest(this);
    co_return result.success ? std::nullopt : std::optional(Trouble::Of(result.failure));
}

Task<SplashScene::Outcome> SplashScene::EnterFirstLevel() {
    App& app = *App::Instance();
    ZBPRemoteLevelManager& levels = app.GetServer().levelManager;
    // An empty link means that nothing was played yet, and the first kingdom level is opened.
    // Otherwise the backend is asked to resume.
    const bool hasPlayed = !ZBPUserAppData::Current().lastActivityDeepLink.empty();
    auto result = hasPlayed
                      ? co_await levels.ResumeKingdomPlay(this)
                      : co_await levels.PlayKingdomLevel(KingdomContext::Instance().GetFirstKingdomLevelId(), this);
    if (!result.success)
        co_return Trouble::Of(result.failure);
    app.TransitionToKingdomPlayScene(result.success->responseObject);
    co_return std::nullopt;
}

} // namespace warren
