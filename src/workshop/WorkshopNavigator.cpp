/*
 * Takes the player to the builder, the validation scene or the replays of a level. The
 * asynchronous methods first ask whether the current scene may be left, and change nothing if it
 * may not. Then they get a level from the backend or from a local file, wrap it in a visit where
 * it is to be edited, and start a transition. Edits kept on this device influence the way: they
 * can replace a level that the backend no longer has, and they lead to the builder instead of
 * validation.
 */
#include "workshop/WorkshopNavigator.h"

#include "app/menu/profile/ProfilePageContent.h"
#include "app/navigation/ZBPSceneTransitioner.h"
#include "backend/LevelFileManager.h"
#include "backend/ServerContext.h"
#include "backend/kingdom/UserLevelManagers.h"
#include "backend/kingdom/ZBPRemoteLevelManager.h"
#include "backend/records/User.h"
#include "builder/BuilderContext.h"
#include "core/SharedRandom.h"
#include "core/StringExtensions.h"
#include "engine/RecordJson.h"
#include "level/LevelFactory.h"
#include "shell/App.h"
#include "shell/Program.h"
#include "shell/Toast.h"
#include "shell/loading/SceneTransitioner.h"
#include "shell/menu/PulloutMenuScene.h"
#include "workshop/builder/BuilderTransitions.h"
#include "workshop/publishing/MyLevelsPageContent.h"

#include <string>
#include <utility>

namespace warren {

namespace {

// Opens the list of the player's levels, and offers to buy a slot for another one. False if the backend offers none.
bool OfferLevelSlot(App& app, const RequestFailureInfo& failure) {
    const JsonText* product = failure.info.Find("storeProduct");
    auto* scene = app.GetProgram().GetScene().Find<PulloutMenuScene>();
    if (!product || !scene)
        return false;
    // Parsed before the menu opens, so that an unreadable product leaves the screen as it is and
    // the caller shows the failure.
    const auto slot = FromJson<StoreProduct>(product->text);
    if (!slot)
        return false;
    scene->DisplayPulloutMenu();
    SubPageContent* levels = ProfilePageContent::DisplayOwnLevels(scene->Menu());
    // The cast isn't checked. It relies on AddWorkshop() having registered MyLevelsPageContent for
    // the page of the player's levels.
    if (levels)
        static_cast<MyLevelsPageContent*>(levels)->DisplayBuyLevelSlotActionSheet(*slot);
    return levels != nullptr;
}

void OpenBuilder(App& app, const Level& level, std::filesystem::path file = {}) {
    ZBPSceneTransitioner::TransitionToBuilderScene(app, ZBPSceneTransitioner::BeginVisit(level, std::move(file)));
}

// Opens a level that was deleted on another device, if this device still has edits of it. Returns null otherwise.
std::shared_ptr<BuilderContext> BeginVisitOfLost(const std::string& levelId) {
    const auto kept = UnsavedEdits::OfLevel(levelId);
    auto visit = kept ? ZBPSceneTransitioner::BeginVisit(*kept) : nullptr;
    // Null if nothing was kept, or if no visit could begin from it.
    if (visit)
        visit->OnLost();
    return visit;
}

// Whether this device has unsaved edits that the player must first finish, restore or discard in the builder.
bool HasOwnEdits(const BuilderContext& visit) {
    const auto kept = UnsavedEdits::OfLevel(visit.level->id);
    // Kept edits matter only if they differ from the level that was opened. With a kept hash of 10
    // and a definition hash of 10, both are the same and nothing is asked; with 10 and 11, the
    // player has to decide.
    const bool isAsked = kept && kept->hasEdits && kept->definitionHash != visit.definition->GetHashCode();
    return visit.HasChanges() || isAsked;
}

// Opens the validation scene, or the builder if there are unsaved edits.
void OpenToTry(App& app, const std::shared_ptr<BuilderContext>& visit) {
    // A null visit also goes to the validation transition.
    if (visit && HasOwnEdits(*visit))
        ZBPSceneTransitioner::TransitionToBuilderScene(app, visit);
    else
        ZBPSceneTransitioner::TransitionToValidationScene(app, visit);
}

// Fetches the level as its author last edited it. The backend remembers the level for ResumeBuildLevel(). Returns null
// after an error, which the player has been shown.
Task<std::shared_ptr<BuilderContext>> FetchVisit(App& app, std::string levelId) {
    // Lives until the coroutine returns, so the activity view covers the whole request.
    const ActivityView::Guard busy = app.DisplayActivityView();
    const auto answer = co_await app.Client<ZBPRemoteLevelManager>().BuildLevel(levelId, nullptr);
    if (answer.success)
        co_return ZBPSceneTransitioner::BeginVisit(answer.success->responseObject);
    // Only a level that is gone is replaced by kept edits. After another failure it may still
    // exist, so the failure is shown instead. An answer with neither success nor failure gives
    // null without a message.
    auto lost = answer.failure && answer.failure->IsGone() ? BeginVisitOfLost(levelId) : nullptr;
    if (!lost && answer.failure)
        Toast::DisplayFailure(*answer.failure);
    co_return lost;
}

// The id is taken by value, because the coroutine needs it after it was suspended, when the
// caller's string may be gone. The result is false if the player stays, and also if there was no
// level to open.
Task<bool> OpenInBuilder(App& app, std::string levelId, bool isWarned) {
    const auto leave = co_await app.Transitioner().AskToLeave();
    if (!leave)
        co_return false;
    const auto visit = co_await FetchVisit(app, levelId);
    if (visit)
        visit->ignoreEditPublishedLevelWarning = isWarned;
    ZBPSceneTransitioner::TransitionToBuilderScene(app, visit);
    co_return visit != nullptr;
}

// Id of a local level that has unsaved edits, but was never saved as a file. Empty if there is none.
std::string FindNeverSaved() {
    std::error_code error;
    for (const std::string& id : UnsavedEdits::LevelIds()) {
        // With an error code, exists() returns false instead of throwing, so a path that can't be
        // checked counts as never saved.
        if (id.starts_with("local.") && !std::filesystem::exists(*LevelFileManager::LevelFileName(id), error))
            return id;
    }
    return {};
}

// Returns why a local level can't be opened: "not found", or a general failure if its file exists but is damaged.
RequestFailureInfo NoSuchLevel(const std::optional<std::filesystem::path>& file) {
    constexpr int NotFound = 404;
    std::error_code error;
    const std::string message = ServerContext::Instance().Localized("Errors/DAMAGED_LEVEL");
    // Both results carry the same text; the status is what tells them apart.
    return file && std::filesystem::exists(*file, error) ? RequestFailureInfo(message)
                                                         : RequestFailureInfo::Refusal(NotFound, message);
}

// Lets administrators try out objects that only lobbies of the kingdom can have.
void MakeLobbyForAdmin(Level& level) {
    if (User::Current().isAdmin)
        level.isKingdom = level.isLobby = true;
}

} // namespace

Task<bool> WorkshopNavigator::CreateLevel() {
    const auto leave = co_await _app.Transitioner().AskToLeave();
    if (!leave)
        co_return false;
    ActivityView::Guard busy = _app.DisplayActivityView();
    const Level level = LevelFactory::TemplateLevel(SharedRandom::Generator());
    const auto result = co_await _app.Client<ZBPRemoteLevelManager>().CreateLevel(level, nullptr);
    // Ends the activity view before a transition, a purchase offer or a message appears, not only
    // when the coroutine returns.
    busy.End();
    // Opens the level from the answer, not the local template that was sent.
    if (result.success)
        OpenBuilder(_app, result.success->responseObject);
    else if (result.failure && !OfferLevelSlot(_app, *result.failure))
        Toast::DisplayFailure(*result.failure);
    co_return result.success.has_value();
}

Task<std::optional<RequestFailureInfo>> WorkshopNavigator::ResumeBuildLevel() {
    const auto leave = co_await _app.Transitioner().AskToLeave();
    if (!leave)
        co_return std::nullopt;
    ActivityView::Guard busy = _app.DisplayActivityView();
    const auto result = co_await _app.Client<ZBPRemoteLevelManager>().ResumeBuildLevel(nullptr);
    busy.End();
    if (result.success)
        OpenToTry(_app, ZBPSceneTransitioner::BeginVisit(result.success->responseObject));
    // Only a level that is gone leads on to a new one. Other failures aren't shown here but
    // returned to the caller.
    if (!result.failure || !result.failure->IsGone())
        co_return result.failure;
    (void)co_await CreateLevel();
    // CreateLevel() asks about leaving again and shows its own failures, so its result isn't
    // passed on.
    co_return std::nullopt;
}

Task<bool> WorkshopNavigator::BuildLevel(std::string levelId) {
    // Not a coroutine itself: the id moves into the task that OpenInBuilder() returns.
    return OpenInBuilder(_app, std::move(levelId), false);
}

Task<bool> WorkshopNavigator::BuildLevelAsWarned(App& app, std::string levelId) {
    return OpenInBuilder(app, std::move(levelId), true);
}

Task<bool> WorkshopNavigator::TryLevel(std::string levelId) {
    const auto leave = co_await _app.Transitioner().AskToLeave();
    if (!leave)
        co_return false;
    const auto visit = co_await FetchVisit(_app, levelId);
    OpenToTry(_app, visit);
    co_return visit != nullptr;
}

// Opens the file of the level if it can be loaded. Otherwise "local" starts from a template, and
// so does the id of a level that was never saved; other names are refused. For example,
// "local.x7Q" without a file, but with unsaved edits, equals `neverSaved` and gets a template with
// that id.
Task<std::optional<RequestFailureInfo>> WorkshopNavigator::BuildLocalLevel(std::string name) {
    const auto leave = co_await _app.Transitioner().AskToLeave();
    if (!leave)
        co_return std::nullopt;
    constexpr int LengthOfName = 3;
    const auto file = name == "local" ? LevelFileManager::LastLevelFile() : LevelFileManager::LevelFileName(name);
    std::optional<Level> kept = file ? LevelFileManager::Load(*file) : std::nullopt;
    if (kept) {
        MakeLobbyForAdmin(*kept);
        OpenBuilder(_app, *kept, *file);
        co_return std::nullopt;
    }
    const std::string neverSaved = FindNeverSaved();
    if (name != "local" && name != neverSaved)
        co_return NoSuchLevel(file);
    if (name == "local" && file)
        Toast::DisplayError("Errors/DAMAGED_LEVEL"); // the damaged file isn't deleted
    Level level = LevelFactory::TemplateLevel(SharedRandom::Generator());
    // Reusing the id matters because unsaved edits are looked up by it. Only if there is none does
    // the level get a new one, such as "local.x7Q".
    level.id = neverSaved;
    if (level.id.empty())
        level.id = "local." + StringExtensions::RandomAlphaNumericString(LengthOfName);
    level.name = level.id;
    MakeLobbyForAdmin(level);
    // value() throws if the id gives no file name.
    OpenBuilder(_app, level, LevelFileManager::LevelFileName(level.id).value());
    co_return std::nullopt;
}

void WorkshopNavigator::BuildLevel(const Level& level) {
    Level free = level;
    free.isKingdom = true; // kingdom levels can use all objects
    OpenBuilder(_app, free, LevelFileManager::LevelFileName(level.id).value());
}

// Null if the current scene has no visit. The visit holds the level, so don't keep the pointer
// beyond it.
const Level* WorkshopNavigator::VisitedLevel() const {
    const auto* scene = _app.GetProgram().GetScene().Find<IBuilderVisitScene>();
    return scene && scene->Visit() ? scene->Visit()->level.get() : nullptr;
}

std::string WorkshopNavigator::VisitedLevelId() const {
    const Level* level = VisitedLevel();
    return level ? level->id : std::string();
}

Task<bool> WorkshopNavigator::WatchLevel(std::string levelId) {
    const auto leave = co_await _app.Transitioner().AskToLeave();
    if (!leave)
        co_return false;
    const ActivityView::Guard busy = _app.DisplayActivityView();
    const auto watched = co_await _app.Client<RemoteUserLevelSessionManager>().GetSessions(levelId, nullptr);
    if (watched.failure) {
        Toast::DisplayFailure(*watched.failure);
        co_return false;
    }
    // A level without sessions is a successful answer, so it needs its own message.
    if (!watched.success || watched.success->responseObject.sessions.empty()) {
        Toast::DisplayError("Errors/NO_REPLAYS_AVAILABLE");
        co_return false;
    }
    // Refers into `watched`, which must stay alive until the transition has been started.
    const SessionsResponse& response = watched.success->responseObject;
    ZBPSceneTransitioner::TransitionToSpectateScene(_app, response.level, response.sessions);
    co_return true;
}

} // namespace warren
