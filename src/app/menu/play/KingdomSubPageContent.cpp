/*
 * Shows the kingdom's realms as rows of a scroll list, unfolds one of them into packs, levels and
 * rewards, and starts or resumes play from there. SetUpCellData() derives _cellData from
 * KingdomContext and _selectedRealmId, and the list's delegate methods read it by index, so every
 * rebuild after OnCreate() is followed by a reload of the list. OnStart() fetches the kingdom's
 * progress, which can lead on to FetchRealmProgress() and then SelectRealm(). Requests go through
 * the PageLoader, whose fetch function is replaced depending on what has to be loaded.
 */
#include "app/menu/play/KingdomSubPageContent.h"

#include "app/menu/play/ProgressCells.h"
#include "app/modals/quests/Quests.h"
#include "app/modals/quests/RewardWaitsBadge.h"
#include "app/modals/rewards/RewardModal.h"
#include "backend/kingdom/KingdomContext.h"
#include "backend/kingdom/RemoteKingdomManager.h"
#include "backend/kingdom/RemoteRealmManager.h"
#include "backend/records/UserAppSession.h"
#include "shell/App.h"
#include "shell/LevelNavigator.h"
#include "shell/Toast.h"
#include "shell/links/DeepLinks.h"
#include "shell/loading/SceneName.h"
#include "shell/loading/SceneTransitioner.h"
#include "shell/menu/PageLoader.h"
#include "shell/menu/PulloutMenuScene.h"
#include "ui/Button.h"
#include "ui/Child.h"
#include "ui/Label.h"
#include "ui/Picture.h"
#include "ui/pullout/PulloutPage.h"

#include <algorithm>
#include <utility>

namespace warren {

namespace {

// These template names also serve as the kind of a row: TemplateOf() returns one of them, and
// GetCellView() chooses the cell by it.
constexpr const char* RealmRow = "realm_progress_row";
constexpr const char* PackRow = "level_pack_row";
constexpr const char* LevelRow = "level_progress_row";
constexpr const char* RewardRow = "level_pack_reward_row";

} // namespace

void KingdomSubPageContent::OnCreate() {
    SubPageContent::OnCreate();
    _list = &Child<ScrollList>(*this, "list");
    _loader = &Owner().AddComponent<PageLoader>();
    // Renewing goes through Fetch() and not straight to the loader, whose fetch function may by
    // then load just one realm.
    _loader->renew = [this] { Fetch(); };
    auto& quests = Child<Button>(*this, "quests");
    quests.Owner().AddComponent<RewardWaitsBadge>();
    quests.onClick.AddForever([this] { Quests::Display(*GetScene().Find<PulloutMenuScene>()); });
    Child<Button>(*this, "enter").onClick.AddForever([this] { OnEnterKingdomPressed(); });
    Child<Button>(*this, "go_on").onClick.AddForever([this] { OnGoOnPressed(); });
    // The rows come from the index that KingdomContext already holds, so the list has data as soon
    // as it gets its delegate, before the first answer arrives.
    SetUpCellData();
    _list->SetDelegate(this);
}

void KingdomSubPageContent::OnStart() {
    SubPageContent::OnStart();
    Fetch();
}

void KingdomSubPageContent::Fetch() {
    // Set again each time, because ToggleRealm() and the reward modal replace it with a request
    // for a single realm.
    _loader->fetch = [this] { return FetchKingdomData(); };
    _loader->Begin();
}

void KingdomSubPageContent::SetUpCellData() {
    _cellData.clear();
    // Keeps the order of the index and puts the open realm's rows directly below its own. If that
    // realm has one pack of two levels, it takes five rows: realm, pack name, two levels, reward.
    for (const std::string& realmId : KingdomContext::Instance().kingdomIndex.realms) {
        if (realmId == CommunityRealmId)
            continue;
        _cellData.push_back({.realmId = realmId});
        if (realmId == _selectedRealmId)
            AddLevels(realmId);
    }
    // Both need the finished rows, and rebuilding has reset every isNext to false.
    MarkNextRealm();
    MarkNextLevel();
}

// Derives the kind of a row from the fields that are filled. A row with neither a level nor a pack
// id counts as a realm.
std::string_view KingdomSubPageContent::TemplateOf(const CellData& cell) {
    if (cell.level)
        return LevelRow;
    if (!cell.beginningPack.empty())
        return PackRow;
    if (!cell.rewardingPack.empty())
        return RewardRow;
    return RealmRow;
}

void KingdomSubPageContent::AddLevels(const std::string& realmId) {
    const KingdomContext& context = KingdomContext::Instance();
    const RealmIndex* realm = context.realmIndexById.Find(realmId);
    // The conditional yields a copy of the list, which lives until the loop ends. A realm that
    // isn't in the index adds no rows.
    for (const std::string& packId : realm ? realm->levelPacks : std::vector<std::string>()) {
        const LevelPackIndex* pack = context.levelPackIndexById.Find(packId);
        const auto packProgress = context.GetLevelPackProgress(packId);
        _cellData.push_back({.realmId = realmId, .beginningPack = packId});
        // A pack that isn't in the index still gets its name and reward rows, with no levels
        // between them. The use of pack->levels.back() is valid, since the body runs only if the
        // pack exists and has levels.
        for (const std::string& levelId : pack ? pack->levels : std::vector<std::string>()) {
            const auto level = context.GetLevelProgress(packProgress, levelId);
            _cellData.push_back({realmId, level, !context.IsLevelOpen(levelId), levelId == pack->levels.back()});
        }
        _cellData.push_back({.realmId = realmId, .rewardingPack = packId});
    }
}

bool KingdomSubPageContent::IsPlayingInKingdom() const {
    return AppOf(*this).Transitioner().SceneName() == SceneName::KingdomPlay;
}

// Marks the realm in which the player can go on. If the levels of that realm are shown, MarkNextLevel() marks one of
// them instead.
void KingdomSubPageContent::MarkNextRealm() {
    const std::string next = KingdomContext::Instance().GetNextRealmId();
    for (CellData& cell : _cellData) {
        // If realm "b" is next, its row is marked while it is closed. Once "b" is open, no realm
        // row is marked.
        if (TemplateOf(cell) == RealmRow)
            cell.isNext = cell.realmId == next && next != _selectedRealmId;
    }
}

// Marks the level that is being played, or the next one if the current level is complete. If the player is somewhere
// else, marks the first incomplete level of the open realm.
void KingdomSubPageContent::MarkNextLevel() {
    const KingdomContext& context = KingdomContext::Instance();
    // The context's level counts as current only while a kingdom level is being played. Elsewhere
    // the id stays empty.
    const std::string current = IsPlayingInKingdom() && context.levelProgress ? context.levelProgress->id : "";
    std::string next = current;
    if (context.GetRealmIdForLevelId(current) != _selectedRealmId)
        next = context.GetFirstIncompleteLevelIdInPack(context.GetFirstIncompleteLevelPackIdInRealm(_selectedRealmId));
    else if (ProgressStateExtensions::IsComplete(context.GetLevelProgress(current)->progressState))
        next = context.GetLevelIdAfter(current);
    // An id that has no row here, such as a level of a closed realm, marks nothing. A level that
    // is already complete isn't marked either.
    for (CellData& cell : _cellData) {
        if (cell.level && cell.level->id == next)
            cell.isNext = !ProgressStateExtensions::IsComplete(cell.level->progressState);
    }
}

Routine KingdomSubPageContent::FetchKingdomData() {
    const auto result = co_await AppOf(*this).Client<RemoteKingdomManager>().GetKingdomProgress(this);
    // On failure the rows stay as they were, and the loader offers to try again.
    if (!result.success) {
        _loader->OfferAnotherAttempt(*result.failure);
        co_return;
    }
    ShowNextLevel(result.success->responseObject.currentLevelId);
    SetUpCellData(); // creates the rows again, because there may be new realms
    ScrollListExtensions::ReloadDataWithDeselect(_list);
    // During play the realm of the current level opens by itself. Otherwise only a realm that was
    // already open is fetched again, and with none open all realms stay closed.
    if (const std::string open = IsPlayingInKingdom() ? KingdomContext::Instance().RealmId() : _selectedRealmId;
        !open.empty())
        co_await FetchRealmProgress(open);
}

void KingdomSubPageContent::ToggleRealm(const std::string& realmId) {
    // The realm opens only when its progress has arrived, so after a failure the previous one is
    // still open. Closing needs no request.
    if (realmId != _selectedRealmId) {
        _loader->fetch = [this, realmId] { return FetchRealmProgress(realmId); };
        _loader->Begin();
        return;
    }
    SelectRealm({});
}

// Shows the realm in the page's title, because its own row may be scrolled out of view.
void KingdomSubPageContent::SelectRealm(std::string realmId) {
    _selectedRealmId = std::move(realmId);
    Label& title = GetPulloutPage()->TitleText();
    if (_selectedRealmId.empty())
        title.SetTerm("KINGDOM");
    else
        title.SetText(
            [id = _selectedRealmId] { return KingdomContext::Instance().GetDisplayNameForRealmId(id, true); });
    // Must come after the new id is stored, because the rows and their markers are derived from
    // it.
    SetUpCellData();
    ScrollListExtensions::ReloadDataWithDeselect(_list);
}

// Owns its copy of the id, since the string that the caller passed may be gone when the answer
// arrives.
Routine KingdomSubPageContent::FetchRealmProgress(std::string realmId) {
    const auto result = co_await AppOf(*this).Client<RemoteRealmManager>().GetRealmProgress(realmId, this);
    if (!result.success) {
        _loader->OfferAnotherAttempt(*result.failure);
        co_return;
    }
    SelectRealm(std::move(realmId));
    // Comes after SelectRealm(), because the index refers to the rows that it has just built.
    if (!_loader->KeepsPlace())
        BeginAtLevel(GetLevelIndexToSelect());
}

// Scrolls to the level. Keeps the name of its realm visible, or at least that of its pack, if there is enough space.
void KingdomSubPageContent::BeginAtLevel(int row) {
    // This position remains if none of the names below fits together with the level.
    BeginAtRow(*_list, row);
    const float room = _list->GetComponent<Element>()->RectOnCanvas().height;
    // Goes from the top, so the realm's name is tried before those of its packs. If 600 units are
    // visible, the realm's row begins 700 above the end of the level's row and the pack's 200
    // above it, the list jumps to the pack.
    for (int head = 0; head < row; ++head) {
        const CellData& cell = _cellData[static_cast<size_t>(head)];
        const bool isName = !cell.level && cell.rewardingPack.empty() && cell.realmId == _selectedRealmId;
        // Measures to the start of the following row, so that the level's own row is fully visible
        // too.
        if (isName && _list->PositionOf(row + 1) - _list->PositionOf(head) <= room)
            return _list->JumpTo(head);
    }
}

// The row of the current level, or else of the first incomplete one.
int KingdomSubPageContent::GetLevelIndexToSelect() const {
    const auto& current = KingdomContext::Instance().levelProgress;
    const auto indexOf = [this](const auto& isIt) {
        const auto found =
            std::ranges::find_if(_cellData, [&](const CellData& cell) { return cell.level && isIt(cell); });
        return found == _cellData.end() ? -1 : static_cast<int>(found - _cellData.begin());
    };
    if (const int index = indexOf([&](const CellData& cell) { return current && current->id == cell.level->id; });
        index >= 0)
        return index;
    if (const int index = indexOf(
            [](const CellData& cell) { return !ProgressStateExtensions::IsComplete(cell.level->progressState); });
        index >= 0)
        return index;
    // If all levels are complete, takes the first level. If there are no level rows, the -1
    // becomes 0, the top of the list.
    return std::max(indexOf([](const CellData&) { return true; }), 0);
}

void KingdomSubPageContent::OnRealmPressed(const std::string& realmId) {
    // Recorded for closing a realm as well as for opening it.
    UserAppSession::AddButtonPressEvent("PLAY_REALM_CELL",
                                        {{"name", KingdomContext::Instance().GetNameForRealmId(realmId)}});
    ToggleRealm(realmId);
}

void KingdomSubPageContent::OnClaimButtonPressed(const CellData& present) {
    ModalDisplayer& modals = *GetPulloutMenu()->modalDisplayer;
    auto& modal = modals.Create<RewardModal>("RewardModal");
    // The claim button is active only for a pack with a claimable reward, so the pack's progress
    // exists here.
    modal.Configure(KingdomContext::Instance().GetLevelPackProgress(present.rewardingPack)->rewards,
                    [this, realmId = present.realmId] {
                        // Fetching the realm again leads to SelectRealm(), which rebuilds the
                        // rows, so the reward's row is configured from the new progress.
                        _loader->fetch = [this, realmId] { return FetchRealmProgress(realmId); };
                        _loader->Begin();
                    });
    modal.SetCloseButtonEnabled(true); // the player can open the present later
    modals.DisplayModal(modal);
}

// Shares ownership of the level, because _cellData may be rebuilt while the routine waits, and
// level->id is compared afterwards.
Routine KingdomSubPageContent::OnLevelPressed(std::shared_ptr<LevelProgress> level) {
    const auto result = co_await AppOf(*this).Navigator().PlayKingdomLevel(level->id);
    if (result.failure)
        AppOf(*this).Links().OnDeepLinkFailure(*result.failure);
    // Records the event only if this level has opened. If the level was withdrawn, a lobby opens instead.
    else if (result.success && result.success->responseObject.level.id == level->id)
        UserAppSession::AddButtonPressEvent("PLAY_LEVEL_CELL", {{"name", level->name}});
}

void KingdomSubPageContent::OnEnterKingdomPressed() {
    UserAppSession::AddButtonPressEvent("ENTER_KINGDOM", {{"location", PageEventId()}});
    if (AppOf(*this).Transitioner().SceneName() == SceneName::KingdomLobby)
        GetScene().Find<PulloutMenuScene>()->DismissPulloutMenu();
    else
        StartRoutine(EnterKingdom());
}

// Whether the button "go on" returns to the current level. It does if that level isn't complete, or if the whole
// kingdom is.
bool KingdomSubPageContent::StaysInLevel() const {
    const KingdomContext& context = KingdomContext::Instance();
    // A complete level counts as done only while some realm is incomplete. If there is no current
    // level, isDone is false, so the scene alone decides.
    const bool isDone = context.levelProgress && !context.GetFirstIncompleteRealmId().empty() &&
                        ProgressStateExtensions::IsComplete(context.levelProgress->progressState);
    return IsPlayingInKingdom() && !isDone;
}

void KingdomSubPageContent::ShowNextLevel(const std::string& currentLevelId) const {
    const KingdomContext& context = KingdomContext::Instance();
    // Must agree with OnGoOnPressed(): the label names the level that the menu would return to, or
    // else the one that the server reported as current.
    const std::string id = StaysInLevel() && context.levelProgress ? context.levelProgress->id : currentLevelId;
    auto& name = Child<Label>(*this, "go_on/level");
    name.Owner().SetActive(!id.empty());
    // The captured reference refers to the context itself and not to the local name, so it stays
    // valid after this method for as long as the context lives.
    name.SetText([&context, id] { return context.GetDisplayNameForLevel(id, {}); });
}

void KingdomSubPageContent::OnGoOnPressed() {
    UserAppSession::AddButtonPressEvent("GO_ON", {{"location", PageEventId()}});
    if (StaysInLevel())
        GetScene().Find<PulloutMenuScene>()->DismissPulloutMenu();
    else
        StartRoutine(GoOn());
}

Routine KingdomSubPageContent::GoOn() {
    const auto result = co_await AppOf(*this).Navigator().ResumeKingdomPlay();
    if (result.failure)
        AppOf(*this).Links().OnDeepLinkFailure(*result.failure);
}

Routine KingdomSubPageContent::EnterKingdom() {
    const auto result = co_await AppOf(*this).Navigator().PlayKingdomLobby();
    if (result.failure)
        Toast::DisplayFailure(*result.failure);
}

int KingdomSubPageContent::GetNumberOfCells(ScrollList&) {
    return static_cast<int>(_cellData.size());
}

// Uses TemplateOf() just as GetCellView() does, so that the height always belongs to the template
// that is shown.
float KingdomSubPageContent::GetCellViewSize(ScrollList& list, int dataIndex) {
    return list.HeightOf(TemplateOf(_cellData[static_cast<size_t>(dataIndex)]));
}

// The callbacks get copies of the ids, the row data or the shared level, never a reference into
// _cellData, because SetUpCellData() clears that vector.
CellView& KingdomSubPageContent::GetCellView(ScrollList& list, int dataIndex) {
    const CellData& data = _cellData[static_cast<size_t>(dataIndex)];
    const std::string_view name = TemplateOf(data);
    if (name == PackRow) {
        auto& cell = list.TakeCell<CellView>(name);
        Child<Label>(cell, "Text").SetText([id = data.beginningPack] {
            return KingdomContext::Instance().GetDisplayNameForLevelPackId(id);
        });
        return cell;
    }
    if (name == RewardRow) {
        auto& cell = list.TakeCell<LevelPackRewardCell>(name);
        cell.Configure(*KingdomContext::Instance().GetLevelPackProgress(data.rewardingPack),
                       [this, data] { OnClaimButtonPressed(data); });
        return cell;
    }
    if (name == RealmRow) {
        auto& cell = list.TakeCell<RealmProgressCell>(RealmRow);
        cell.Configure(*KingdomContext::Instance().GetRealmProgress(data.realmId), data.realmId == _selectedRealmId,
                       [this, realmId = data.realmId] { OnRealmPressed(realmId); });
        // Set for both cases, so the cell is right whatever it showed before.
        Child<Picture>(cell, "next").Owner().SetActive(data.isNext);
        return cell;
    }
    auto& cell = list.TakeCell<LevelProgressCell>(LevelRow);
    // Only the pack's last level can show the gem, and only once it is complete. In a pack of
    // three, completing the second level shows none.
    const bool hasGem = data.isLastInPack && ProgressStateExtensions::IsComplete(data.level->progressState);
    cell.Configure(*data.level, data.isLocked, hasGem,
                   [this, level = data.level] { StartRoutine(OnLevelPressed(level)); });
    Child<Picture>(cell, "next").Owner().SetActive(data.isNext);
    return cell;
}

} // namespace warren
