/*
 * Fills the "admin_screen" template with a list, its actions and one record form, and decides
 * which of them are visible. OnCreate() finds the parts that the other methods use, so it has to
 * run first. A new list replaces the rows at once, but selecting and scrolling wait for an update.
 * Opening or closing a record sets flags and the page's record, from which Arrange() works out the
 * layout, also when the screen changes. Leaving is only announced through events, so that the
 * owner can ask about unsaved changes before it closes anything.
 */
#include "admin/toolkit/AdminScreen.h"

#include "backend/Env.h"
#include "core/BehaviourExtensions.h"
#include "core/Logger.h"
#include "engine/ListenWhileAlive.h"
#include "shell/App.h"
#include "shell/Interface.h"
#include "shell/loading/SceneTransitioner.h"
#include "ui/Button.h"
#include "ui/ButtonExtensions.h"
#include "ui/Canvas.h"
#include "ui/Child.h"
#include "ui/Label.h"
#include "ui/Layout.h"
#include "ui/Scroll.h"
#include "ui/ScrollList.h"
#include "ui/SelectionExtensions.h"
#include "ui/SparedWhenLow.h"
#include "ui/keys/KeyListenerLayer.h"
#include "ui/keys/ScrollerFormNavigation.h"
#include "ui/panels/NotificationPanel.h"

#include <algorithm>
#include <array>
#include <utility>

namespace warren {

namespace {

// `scene` is both compared with the current scene's name and passed to the transitioner; `name` is
// just the text on the button.
struct Manager {
    const char* scene;
    const char* name;
};

// The distance between the top of the list and the row that it scrolls to, as a share of the list's height.
constexpr float BelowTop = 0.3f;

// The click handlers keep references to these entries, so the array has to outlive the buttons.
// Its size is also the number of columns on a wide screen.
constexpr std::array Managers = {Manager{"KingdomManagerScene", "Kingdom"}, Manager{"StoreManagerScene", "Store"},
                                 Manager{"RewardManagerScene", "Rewards"},
                                 Manager{"BuilderItemManagerScene", "Builder items"},
                                 Manager{"BuilderGroupManagerScene", "Toolbox"}};

} // namespace

void AdminScreen::OnCreate() {
    _list = &Child<ScrollList>(*this, "list");
    _listActions = &Child<Element>(*this, "list_actions").Owner().AddComponent<Form>();
    _form = &Child<Element>(*this, "form").Owner().AddComponent<Form>();
    _form->buttons = &Child<Element>(*this, "record_actions").Owner();
    _form->title = &Child<Label>(*this, "record_title");
    Child<Button>(*this, "back").onClick.AddForever([this] { onLeaveList.Raise(); });
    Child<Button>(*this, "close").onClick.AddForever([this] { onLeaveRecord.Raise(); });
    // Covers the list without setting `_isRowOpen`, so the page's own record counts as shown, not
    // a row's. CloseRecord() uncovers the list again.
    Child<Button>(*this, "about").onClick.AddForever([this] {
        _isListCovered = true;
        Arrange();
    });
    auto& keys = *GetComponent<ScrollerFormNavigation>();
    keys.keyListenerLayer = KeyListenerLayer::Base;
    keys.SetBackKey(Key::None); // the default, Backspace, also deletes text
    keys.onBackPressed.AddForever([this] { Leave(); });
    _screenChanged = ListenWhileAlive(*this, GetCanvas().onScreenChanged, [this] { Arrange(); });
    AddManagers();
    // Comes last because it arranges the parts and empties the form, which needs `_form`.
    CloseRecord();
}

Canvas& AdminScreen::GetCanvas() const {
    return *GetComponent<Element>()->GetCanvas();
}

void AdminScreen::AddManagers() {
    SceneTransitioner& transitioner = AppOf(*this).Transitioner();
    for (const Manager& manager : Managers) {
        Button& button = GetCanvas().Make<Button>("admin_manager", &Child<Element>(*this, "managers").Owner());
        Child<Label>(button, "text").SetText(manager.name);
        // The current scene's button is highlighted and gets no click handler, so pressing it
        // doesn't open the same scene again.
        if (transitioner.SceneName() == manager.scene)
            ButtonExtensions::MakeGoldButton(button);
        else
            button.onClick.AddForever([&transitioner, &manager] { transitioner.TransitionToScene(manager.scene); });
    }
    const std::string_view environment = NameOf(Env::FromDefines());
    if (Env::FromDefines() == Env::Type::Production)
        return;
    LogWarning(*this, "*** NOT IN PRODUCTION *** Connected to " + std::string(environment));
    Child<Element>(*this, "warning").Owner().SetActive(true);
}

// The back key leaves whatever is in front. On a wide screen the list is always visible, so the
// key leaves the page even while a record is open. On an upright screen with a record over the
// list, it leaves the record.
void AdminScreen::Leave() {
    const bool isListSeen = Child<Element>(*this, "side").Owner().IsActive();
    (isListSeen ? onLeaveList : onLeaveRecord).Raise();
}

// -- The list

void AdminScreen::ShowList(std::string_view title, std::vector<AdminRow> rows, std::string_view whenEmpty) {
    Child<Label>(*this, "title").SetText(title);
    // Has to be read before Clear(), while the old buttons still exist. Callers add the new
    // actions after ShowList() returns, which is why the selection is restored in an update and
    // not here.
    const std::string chosen = ChosenAction();
    _listActions->Clear();
    _rows = std::move(rows);
    for (size_t i = 0; i < _rows.size(); ++i) {
        // Notes the target and direction before moving, for the next ShowList() to pick up. Moving
        // row 3 to place 2 gives "up", to place 4 "down". An empty `moveTo` stays empty, since a
        // wrapper would make it look callable.
        if (_rows[i].moveTo)
            _rows[i].moveTo = [this, i, move = std::move(_rows[i].moveTo)](size_t place) {
                _movedRow = {place, place < i ? "up" : "down"};
                move(place);
            };
    }
    ShowNoteIfEmpty(whenEmpty);
    _list->Show<AdminCell>("admin_row", _rows.size(),
                           [this](AdminCell& cell, int index) { cell.Configure(_rows, static_cast<size_t>(index)); });
    // Taking `_movedRow` out here means that just one list follows the move. FollowRow() goes
    // first: KeepSelection() does nothing once something is selected, so the moved row wins over
    // the actions.
    BehaviourExtensions::OnUpdate(*this, [this, chosen, moved = std::exchange(_movedRow, std::nullopt)] {
        if (moved)
            FollowRow(*moved);
        KeepSelection(chosen);
    });
    // The wish is used up by this list. The limit turns LastRow, which doesn't fit an int, into
    // the number of rows, for example 5 for five rows.
    if (const auto row = std::exchange(_wantedRow, std::nullopt)) // scrolls once the list is laid out
        BehaviourExtensions::OnUpdate(
            *this, [this, index = std::min(*row, _rows.size())] { _list->JumpTo(static_cast<int>(index), BelowTop); });
}

void AdminScreen::ShowNoteIfEmpty(std::string_view words) const {
    auto& note = Child<Label>(*this, "none");
    note.Owner().SetActive(_rows.empty());
    note.SetText(words);
    // This note asks the user to choose a row, which is impossible if the list is empty.
    Child<Element>(*this, "nothing/empty").Owner().SetActive(!_rows.empty());
}

void AdminScreen::DisplayNoInternetGlyph(bool isShown) const {
    Child<Element>(*this, "no_internet").Owner().SetActive(isShown);
}

// Returns the text and not the button, because the actions are created anew with each list and a
// pointer would not survive that.
std::string AdminScreen::ChosenAction() const {
    for (const Button* action : _listActions->Owner().GetComponentsInChildren<Button>()) {
        if (GetCanvas().Selected() == &action->Owner())
            return Child<Label>(*action, "text").Shown();
    }
    return {};
}

// Selects the same button on the moved row, so that the next press moves this row again.
void AdminScreen::FollowRow(const MovedRow& row) const {
    if (!AppOf(*this).GetInterface().Keys().AreKeysInUse())
        return;
    // Jumps first, so that the moved row's cell is among the visible ones searched below. If row 1
    // moves up to place 0, its "up" button is hidden there, and the cell itself is selected
    // instead.
    _list->JumpTo(static_cast<int>(row.place), BelowTop);
    for (CellView* cell : _list->VisibleCells()) {
        if (cell->dataIndex != static_cast<int>(row.place))
            continue;
        SceneObject& same = Child<Button>(*cell, row.button).Owner(); // the first row hides "up", the last row "down"
        LoggingSelector::Select(GetCanvas(), same.IsActive() ? &same : &cell->Owner(), "AdminScreen.FollowRow");
    }
}

// Called after the actions were created again. Selects the action with the same text as before, or the first one.
void AdminScreen::KeepSelection(const std::string& action) const {
    const bool areKeysInUse = AppOf(*this).GetInterface().Keys().AreKeysInUse();
    const auto actions = _listActions->Owner().GetComponentsInChildren<Button>();
    const auto same = std::ranges::find_if(
        actions, [&](const Button* button) { return Child<Label>(*button, "text").Shown() == action; });
    const Control* next =
        same != actions.end() ? *same : SelectableExtensions::FindHighestSelectable(_listActions->Owner());
    // Leaves an existing selection alone, be it from FollowRow() or the user, and selects nothing
    // while the keys aren't in use.
    if (areKeysInUse && next && !GetCanvas().Selected())
        LoggingSelector::Select(GetCanvas(), &next->Owner(), "AdminScreen.KeepSelection");
}

// -- The record

void AdminScreen::EditRecord(std::string_view title, Form::Fill fill) {
    const Record record{std::string(title), std::move(fill)};
    // Both flags have to be set before ShowRecord(), which arranges the screen by them. The record
    // isn't stored in `_pageRecord`, so the page's own one returns on closing.
    _isRowOpen = _isListCovered = true;
    ShowRecord(&record);
}

// Replaces the form's content without asking, so unsaved changes are gone afterwards. Callers have
// to ask before.
void AdminScreen::CloseRecord() {
    _isRowOpen = _isListCovered = false;
    ShowPageRecord();
}

void AdminScreen::SetPageRecord(std::string title, Form::Fill fill) {
    _pageRecord = {std::move(title), std::move(fill)};
    if (!_isRowOpen && !_form->IsChanged()) // doesn't replace a record that is open or being edited
        return ShowPageRecord();
    // The "about" button may have to appear now that the page has a record, even if another record
    // stays open. The new page record is then shown once that one is closed.
    Arrange();
    if (!_form->IsChanged())
        _form->Rebuild(); // updates the item's position, which may have changed
}

// Fills one hidden form with both versions in turn and compares the resulting lines, so the record
// being edited isn't touched. The form is created on first use, reused later and emptied after
// each comparison.
std::vector<std::string> AdminScreen::Compare(Form::Fill now, Form::Fill before) const {
    SceneObject& unseen = Child<Element>(*this, "compared").Owner();
    Form& form = unseen.GetComponent<Form>() ? *unseen.GetComponent<Form>() : unseen.AddComponent<Form>();
    form.Show(std::move(before));
    const std::vector<std::string> known = form.Lines();
    form.Show(std::move(now));
    std::vector<std::string> lines = form.Lines();
    form.Show({});
    // With A, A known and A, A, A, B now, A and B remain. Lines that only the earlier version has
    // are not reported.
    for (const std::string& line : known) { // erases one line for each known one, because equal lines can occur twice
        if (const auto same = std::ranges::find(lines, line); same != lines.end())
            lines.erase(same);
    }
    return lines;
}

// Null empties the form. The old title then stays, but it isn't seen, because Arrange() hides the
// record part when there is no record.
void AdminScreen::ShowRecord(const Record* record) {
    Arrange();
    if (record)
        _form->ShowTitle(record->title);
    Child<Scroll>(*this, "scroll").SetScrollPosition(0); // back to the top
    _form->Show(record ? record->fill : Form::Fill());
}

// -- Layout

void AdminScreen::Arrange() const {
    const Screen& window = GetCanvas().GetScreen();
    const bool isUpright = window.width < window.height;
    const bool hasRecord = _isRowOpen || _pageRecord;
    // On an upright screen exactly one of list and record is seen. At 800 by 1200 with just a page
    // record, the list and the "about" button show; pressing that button swaps the list for the
    // record. On a wide or square screen the list always shows, with any record beside it.
    const bool isRecordSeen = hasRecord && (_isListCovered || !isUpright);
    const auto show = [this](const char* part, bool isSeen) { Child<Element>(*this, part).Owner().SetActive(isSeen); };
    show("side", !isUpright || !isRecordSeen);
    show("about", isUpright && _pageRecord);
    show("record", isRecordSeen);
    // On a wide screen the page's own record can't be closed, as it covers nothing. On an upright
    // one, closing is the way back to the list.
    show("close", _isRowOpen || isUpright);
    show("nothing", !hasRecord && !isUpright);
    const float listWidth = isUpright ? 350 : 384;
    Child<Element>(*this, "side").EditPlace().width = listWidth;
    Child<Element>(*this, "record").EditPlace().maxWidth = isUpright ? listWidth : 0;
    Child<Grid>(*this, "record_actions").columns = isUpright ? 2 : SparedWhenLow::IsLow(GetCanvas()) ? 4 : 5;
    ArrangeManagers(isUpright);
    PlaceToast(isUpright);
}

void AdminScreen::ArrangeManagers(bool isUpright) const {
    auto& managers = Child<Grid>(*this, "managers");
    // The five managers take two rows on an upright screen, three and then two, and a single row
    // otherwise.
    managers.columns = isUpright ? 3 : static_cast<int>(Managers.size());
    managers.cellWidth = isUpright ? 93 : 124;
    managers.GetComponent<Element>()->Invalidate();
}

// Shows messages where they cover neither the buttons for the managers nor the back button.
void AdminScreen::PlaceToast(bool isUpright) const {
    constexpr float RoomForBoth = 1080;
    // Writes to the panel's own settings. Each case sets all four values, so nothing remains from
    // the previous layout when the screen is turned.
    const auto place = [&toast = NotificationPanel::FindMainPanel(GetScene())->usualPlace](AlignX x, float width,
                                                                                           float right, float top) {
        toast.x = x;
        toast.width = width;
        toast.margin.right = right;
        toast.margin.top = top;
    };
    if (isUpright)
        place(AlignX::Center, 210, 0, 126);
    else if (GetCanvas().Root().Size().x > RoomForBoth)
        place(AlignX::Right, 340, 66, 12); // beside the buttons for the managers
    else
        place(AlignX::Right, 260, 74, 68); // over the title of the open record
}

} // namespace warren
