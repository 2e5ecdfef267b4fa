/*
 * Fetches the player's levels, shows them in a scroll list and carries out what the buttons of an
 * opened cell ask for. The list builds its cells from _levels, _selectedId, _selectedDisplay and
 * _stats, so methods change these first and reload the list afterwards. Backend requests run as
 * routines that find their level again by id once the answer is there, because list and selection
 * may have changed meanwhile. Questions to the player share the action sheet of the pullout page.
 * OnCreate has to run before OnStart, which starts the first fetch through the loader.
 */
#include "workshop/publishing/MyLevelsPageContent.h"

#include "app/menu/items/BuyButton.h"
#include "app/menu/items/PurchaseCoordinatorDelegate.h"
#include "app/menu/items/Shop.h"
#include "app/menu/profile/ProfilePageContent.h"
#include "backend/kingdom/ZBPRemoteLevelManager.h"
#include "backend/records/Item.h"
#include "backend/records/PriceExtensions.h"
#include "backend/records/UserAppSession.h"
#include "builder/BuilderContext.h"
#include "core/BehaviourExtensions.h"
#include "engine/ListenWhileAlive.h"
#include "shell/App.h"
#include "shell/BuilderNavigator.h"
#include "shell/LevelNavigator.h"
#include "shell/Toast.h"
#include "shell/links/Invitation.h"
#include "shell/menu/PageLoader.h"
#include "shell/menu/ZBPageData.h"
#include "ui/Button.h"
#include "ui/ButtonExtensions.h"
#include "ui/Child.h"
#include "ui/ColorPalette.h"
#include "ui/Label.h"
#include "ui/keys/FormNavigation.h"
#include "ui/pullout/PulloutPage.h"
#include "workshop/WorkshopNavigator.h"
#include "workshop/builder/BuilderTransitions.h"
#include "workshop/builder/LevelSaving.h"

#include <algorithm>
#include <utility>

namespace warren {

void MyLevelsPageContent::OnCreate() {
    SubPageContent::OnCreate();
    _list = &Child<ScrollList>(*this, "list");
    _loader = &Owner().AddComponent<PageLoader>();
    // The loader gets its fetch routine here, before OnStart calls Begin on it through Reload.
    _loader->fetch = [this] { return FetchData(); };
    _loader->ShowIn(*_list, *this);
    Child<Button>(*this, "create").onClick.AddForever([this] {
        UserAppSession::AddButtonPressEvent("CREATE_LEVEL", {{"location", Owner().name}});
        StartRoutine(CreateLevel());
    });
    // Without page data for the upgrades, the button gets no handler.
    if (const PulloutPageData* upgrades = ZBPageData::BuilderUpgradesPageData())
        Child<Button>(*this, "upgrades").onClick.AddForever([this, upgrades] {
            GetPulloutMenu()->LoadPageData(upgrades);
        });
}

void MyLevelsPageContent::OnStart() {
    SubPageContent::OnStart();
    // This page must belong to a ProfilePageContent, because static_cast doesn't check that.
    _shop = &static_cast<ProfilePageContent*>(GetTabbedPageContent())->GetShop();
    // Completes what DisplayBuyLevelSlotActionSheet begins: that method just calls Buy, and the
    // level is created here once the purchase has succeeded. Products of other classes from the
    // same shop are ignored.
    _purchased = ListenWhileAlive(*this, _shop->Results().onPurchaseSuccess, [this](const IStoreProduct& product) {
        if (product.ItemClassName() == ItemClass::LevelSlot)
            StartRoutine(CreateLevel());
    });
    Reload();
}

// Called whenever the menu opens.
void MyLevelsPageContent::OnEnable() {
    BehaviourExtensions::OnUpdate(*this, [this] { DisplaySaveChangesPrompt(); });
}

ZBPRemoteLevelManager& MyLevelsPageContent::Levels() const {
    return AppOf(*this).Client<ZBPRemoteLevelManager>();
}

void MyLevelsPageContent::Reload() {
    _loader->Begin();
}

// Fetches the list of levels. If that fails, the old list stays.
Routine MyLevelsPageContent::FetchData() {
    const auto result = co_await Levels().GetWorkshopPageContent(this);
    if (result.success) {
        const GetWorkshopPageContentResponse& content = result.success->responseObject;
        // With 2 drafts and 3 published levels, indexes 0 and 1 are drafts and 2 to 4 are
        // published. AddLost then inserts its levels before them, so the check for an empty list
        // has to come after it: a single lost level is enough to hide "nothing".
        _levels = content.draftLevels;
        _levels.insert(_levels.end(), content.publishedLevels.begin(), content.publishedLevels.end());
        AddLost();
        CountPublished();
        Child<Element>(*this, "nothing").Owner().SetActive(_levels.empty());
    } else if (result.failure) {
        _loader->Fail(*result.failure);
    }
    // Also runs after a failure, when the cells are built again from the old _levels.
    ScrollListExtensions::ReloadDataWithDeselect(_list);
}

// Adds levels that were deleted on another device, but still have unsaved edits on this one.
void MyLevelsPageContent::AddLost() {
    // _levels has just been replaced, so the ids from the last fetch no longer apply.
    _lostIds.clear();
    for (const std::string& id : UnsavedEdits::LevelIds()) {
        const bool isThere = std::ranges::find(_levels, id, &Level::id) != _levels.end();
        // Edits are looked up only for levels that the fetched list lacks. Those without a value,
        // kingdom levels and ids that start with "local." are skipped.
        auto kept = isThere ? std::nullopt : UnsavedEdits::OfLevel(id);
        if (!kept || kept->isKingdom || id.starts_with("local."))
            continue;
        kept->publishedAt.clear();
        // Inserting at the front reverses the order: the ids A and B end up as B, A, followed by
        // the drafts.
        _levels.insert(_levels.begin(), std::move(*kept));
        _lostIds.push_back(id);
    }
}

bool MyLevelsPageContent::IsLost(const std::string& levelId) const {
    return std::ranges::find(_lostIds, levelId) != _lostIds.end();
}

// Called after a fetch and after a deletion, so that the manager's count follows _levels.
void MyLevelsPageContent::CountPublished() const {
    Levels().SetPublishedLevelsCount(static_cast<int32_t>(std::ranges::count_if(_levels, &Level::IsPublished)));
}

// -- The list

LevelCell::Display MyLevelsPageContent::DisplayOf(const Level& level) const {
    // At most one id is selected, so opening a level closes the one that was open before.
    return level.id == _selectedId ? _selectedDisplay : LevelCell::Display::Closed;
}

int MyLevelsPageContent::GetNumberOfCells(ScrollList&) {
    return static_cast<int>(_levels.size());
}

float MyLevelsPageContent::GetCellViewSize(ScrollList& list, int dataIndex) {
    // Has to use the same template as GetCellView, or the row's height wouldn't fit its cell. Both
    // derive it from DisplayOf.
    return list.HeightOf(LevelCell::TemplateFor(DisplayOf(_levels[static_cast<size_t>(dataIndex)])));
}

CellView& MyLevelsPageContent::GetCellView(ScrollList& list, int dataIndex) {
    const auto index = static_cast<size_t>(dataIndex);
    const LevelCell::Display display = DisplayOf(_levels[index]);
    auto& cell = list.TakeCell<LevelCell>(LevelCell::TemplateFor(display));
    cell.delegate = this;
    cell.Configure(_levels[index], display, IsLost(_levels[index].id));
    // Null until RefreshStats has stored an answer and reloaded the list.
    if (display == LevelCell::Display::Stats)
        cell.ShowStats(_stats ? &*_stats : nullptr);
    return cell;
}

// Every change of the selection goes through here. The whole list is reloaded, because another
// display means another template and height. An empty levelId closes the open cell.
void MyLevelsPageContent::Select(const std::string& levelId, LevelCell::Display display) {
    _selectedId = levelId;
    _selectedDisplay = display;
    _list->ReloadData();
    BehaviourExtensions::OnUpdate(*this, [this] { ShowSelected(); }); // waits until the list has its new rows
}

// Scrolls until the options of the selected level are visible.
void MyLevelsPageContent::ShowSelected() {
    // After closing a cell, _selectedId is empty and matches no level, so the list doesn't scroll.
    const auto selected = std::ranges::find(_levels, _selectedId, &Level::id);
    if (selected != _levels.end())
        _list->Reveal(static_cast<int>(selected - _levels.begin()));
}

void MyLevelsPageContent::CellDidToggle(LevelCell& cell) {
    // Read before Select, which changes the result of DisplayOf. Options and Stats both count as
    // open, so a click in either state closes the cell.
    const bool isOpen = DisplayOf(cell.GetLevel()) != LevelCell::Display::Closed;
    // The conditional yields a copy of the id, so it stays valid even if the reload configures
    // this cell for another level.
    Select(isOpen ? std::string() : cell.GetLevel().id, LevelCell::Display::Options);
    if (!isOpen)
        BehaviourExtensions::OnEndOfFrame(*this, [this] { BeginWithFirstOption(); }); // waits until the cell is open
}

// The cell of the selected level. Null if it's scrolled out of view.
LevelCell* MyLevelsPageContent::SelectedCell() const {
    const auto selected = std::ranges::find(_levels, _selectedId, &Level::id);
    return static_cast<LevelCell*>(_list->CellAt(static_cast<int>(selected - _levels.begin())));
}

// Selects the first option of the opened level, for keyboard players.
void MyLevelsPageContent::BeginWithFirstOption() {
    const LevelCell* cell = SelectedCell();
    if (!cell)
        return;
    GetFormNavigation()->defaultSelection = &Child<Button>(*cell, "PlayButton");
    GetFormNavigation()->BeginSelection();
}

// -- Options of a level

// The scene behind the menu, if this level is edited or tried out there. Otherwise null.
IBuilderVisitScene* MyLevelsPageContent::SceneWith(const std::string& levelId) const {
    // Other scenes, and visits to another level, both give null, so callers need just one check.
    auto* scene = GetScene().Find<IBuilderVisitScene>();
    return scene && scene->Visit()->level->id == levelId ? scene : nullptr;
}

// Fills and shows the page's action sheet. It is not dismissed here, so `yes` or the work it
// starts has to do that. `level` is read only during this call; callbacks run later and need their
// own copy of the id.
void MyLevelsPageContent::Ask(std::string_view term, const Level& level, std::string_view buttonTerm,
                              PulloutActionSheet::Callback yes) {
    PulloutActionSheet& sheet = GetPulloutPage()->ActionSheet();
    sheet.Configure(std::move(yes));
    sheet.Text().SetTerm(std::string(term));
    sheet.Text().SetParam("LEVEL_NAME", level.name);
    sheet.Text().SetColor(MediaOf(*this).palette.errorColor);
    Child<Label>(sheet.PrimaryButton(), "text").SetTerm(std::string(buttonTerm));
    sheet.Display();
}

// Offers to save the current level, because the player may open another one from here.
void MyLevelsPageContent::DisplaySaveChangesPrompt() {
    const auto* scene = GetScene().Find<IBuilderVisitScene>();
    if (!scene || !scene->Visit()->HasUnsavedChanges())
        return;
    Ask("Modal/LEAVE_BUILDER_DESC", *scene->Visit()->level, "SAVE", [this](PulloutActionSheet& sheet) {
        // The sheet stays open until Save calls back. The page may be gone by then, so it is
        // reached through a Ref that is tested before the reload.
        GetScene().Find<LevelSaving>()->Save([self = Ref(this), &sheet] {
            sheet.Dismiss();
            if (self)
                self->Reload();
        });
    });
}

void MyLevelsPageContent::CellDidPressEdit(LevelCell& cell) {
    const Level& level = cell.GetLevel();
    // Drafts open at once. For a published level, the player has to confirm a warning first.
    if (!level.IsPublished())
        return (void)AppOf(*this).Builder()->BuildLevel(level.id);
    Ask("Workshop/EDIT_PUBLISHED_LEVEL_DESC", level, "OK", [id = level.id](PulloutActionSheet& sheet) {
        sheet.Dismiss();
        (void)WorkshopNavigator::BuildLevelAsWarned(AppOf(sheet), id);
    });
}

void MyLevelsPageContent::CellDidPressPlay(LevelCell& cell) {
    (void)AppOf(*this).Builder()->TryLevel(cell.GetLevel().id);
}

void MyLevelsPageContent::CellDidEndRenaming(LevelCell& cell, const std::string& name) {
    Level level = cell.GetLevel();
    level.name = name;
    StartRoutine(Rename(std::move(level)));
}

// Takes the level by value, because the routine goes on after the cell's callback has returned.
// The new name enters _levels only after the backend has accepted it.
Routine MyLevelsPageContent::Rename(Level level) {
    ActivityView::Guard busy = AppOf(*this).DisplayActivityView();
    const auto result = co_await Levels().UpdateLevelName(level, this);
    busy.End();
    if (result.success) {
        // Searched only now, because a fetch may have replaced _levels during the request.
        const auto renamed = std::ranges::find(_levels, level.id, &Level::id);
        if (renamed != _levels.end())
            renamed->name = level.name;
        // The scene behind the menu has its own Level object, which would otherwise keep the old
        // name.
        if (IBuilderVisitScene* scene = SceneWith(level.id)) {
            scene->Visit()->level->name = level.name;
            scene->OnLevelUpdated();
        }
        Toast::DisplaySuccess("LEVEL_NAME_SAVED");
    } else if (result.failure) {
        Toast::DisplayFailure(*result.failure);
    }
    // Needed after a failure too: the cell then shows the old name again, which _levels still has.
    _list->ReloadData();
    if (!result.failure)
        co_return;
    co_await NextFrame(); // waits until the list has its new rows
    // The player may have scrolled the cell away or opened another level during the request. Then
    // the rejected name is dropped.
    if (LevelCell* cell = SelectedCell(); cell && _selectedId == level.id)
        cell->BeginNameEdit(level.name); // lets the player correct the name that wasn't saved
}

void MyLevelsPageContent::CellDidPressLink(LevelCell& cell) {
    Invitation::CopyLevelLink(cell.GetLevel().sharingToken, Child<Button>(cell, "LinkButton"));
}

void MyLevelsPageContent::CellDidPressStats(LevelCell& cell) {
    // A copy, because Select reloads the list and the cell may then hold another level.
    const std::string levelId = cell.GetLevel().id;
    // A second press on the button leads back to the options.
    if (DisplayOf(cell.GetLevel()) == LevelCell::Display::Stats)
        return Select(levelId, LevelCell::Display::Options);
    // Has to come before Select, whose reload would otherwise show the last level's numbers in
    // this cell.
    _stats.reset();
    Select(levelId, LevelCell::Display::Stats);
    StartRoutine(RefreshStats(levelId));
}

Routine MyLevelsPageContent::RefreshStats(std::string levelId) {
    UserAppSession::AddViewEvent("LEVEL_STATS");
    co_await NextFrame(); // waits until the list has its new rows
    const LevelCell* cell = SelectedCell();
    // Lives until the routine ends. If the cell is out of view, an empty guard takes its place and
    // the request runs without an indicator.
    const auto busy = cell ? ActivityView::Display(Child<Element>(*cell, "stats").Owner()) : ActivityView::Guard();
    const auto result = co_await Levels().GetLevelStats(levelId, this);
    if (result.failure)
        Toast::DisplayFailure(*result.failure);
    // Drops late answers: if A's statistics are requested and B is opened before they arrive,
    // _selectedId is B and A's numbers are not stored.
    if (!result.success || levelId != _selectedId)
        co_return;
    _stats = result.success->responseObject;
    // Hands the numbers over through GetCellView instead of `cell`, which may be outdated after
    // the wait.
    _list->ReloadData();
}

void MyLevelsPageContent::CellDidPressReplays(LevelCell& cell) {
    (void)AppOf(*this).Builder()->WatchLevel(cell.GetLevel().id);
}

void MyLevelsPageContent::CellDidPressDelete(LevelCell& cell) {
    // The sheet stays open while Delete runs and is dismissed there only once the level is gone.
    // After a failure it is still displayed.
    Ask("DELETE_LEVEL", cell.GetLevel(), "DELETE",
        [this, id = cell.GetLevel().id](PulloutActionSheet&) { StartRoutine(Delete(id)); });
    // Select "cancel", so that a key pressed once too often doesn't delete the level.
    const PulloutActionSheet& sheet = GetPulloutPage()->ActionSheet();
    Child<FormNavigation>(sheet, "sheet").BeginSelectionAt(&sheet.SecondaryButton());
}

// Deletes a level. If it's open behind the menu, the player is taken to the kingdom's lobby.
Routine MyLevelsPageContent::Delete(std::string levelId) {
    // The backend no longer has a lost level, so only the local traces are removed.
    if (!IsLost(levelId)) {
        const ActivityView::Guard busy = AppOf(*this).DisplayActivityView();
        const auto result = co_await Levels().DeleteLevel(levelId, this);
        // Counts as success, because the level is gone either way and only the local cleanup is
        // left.
        const bool isGone = result.failure && result.failure->IsGone(); // deleted on another device
        if (result.failure && !isGone)
            Toast::DisplayFailure(*result.failure);
        // Also ends the routine if there is neither success nor failure, so unsaved edits are
        // forgotten only when the level is really gone.
        if (!result.success && !isGone)
            co_return;
    }
    UnsavedEdits::Forget(levelId);
    std::erase_if(_levels, [&levelId](const Level& level) { return level.id == levelId; });
    _list->ReloadData();
    CountPublished();
    GetPulloutPage()->ActionSheet().Dismiss();
    // If the level isn't open there, the page stays and fetches the list again. Otherwise the
    // visit learns of the deletion before the scene is left.
    IBuilderVisitScene* scene = SceneWith(levelId);
    if (!scene)
        co_return Reload();
    scene->Visit()->OnDeleted();
    (void)AppOf(*this).Navigator().PlayKingdomLobby(true);
}

// -- New levels

Routine MyLevelsPageContent::CreateLevel() {
    // Shared by the "create" button and the purchase listener in OnStart.
    co_await AppOf(*this).Builder()->CreateLevel();
}

void MyLevelsPageContent::DisplayBuyLevelSlotActionSheet(const StoreProduct& slot) {
    PulloutActionSheet& sheet = GetPulloutPage()->ActionSheet();
    // Copies `slot`, because the reference may be invalid by the time the player confirms. Buy
    // reports its success to the listener from OnStart, so _shop must be set by then.
    sheet.Configure([this, slot](PulloutActionSheet& asked) {
        asked.Dismiss();
        _shop->Buy(slot);
    });
    sheet.Text().SetTerm("Workshop/COSTS_PRICE");
    const Color ink = BuyButton::InkOf(slot.AskingPrice(), MediaOf(*this).palette);
    sheet.Text().SetRichParam("PRICE", PriceExtensions::ToRichTextFormattedPriceString(slot, ink));
    Child<Label>(sheet.PrimaryButton(), "text").SetTerm("Workshop/CONFIRM_CREATE_LEVEL");
    sheet.Display();
}

} // namespace warren
