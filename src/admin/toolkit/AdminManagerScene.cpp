#include "admin/toolkit/AdminManagerScene.h"

#include "app/menu/account/LoginPageContent.h"
#include "backend/Env.h"
#include "backend/kingdom/ZBPRemoteReferenceDataManager.h"
#include "backend/records/User.h"
#include "core/BehaviourExtensions.h"
#include "core/Logger.h"
#include "shell/Interface.h"
#include "shell/LevelWays.h"
#include "shell/Program.h"
#include "shell/loading/SceneName.h"
#include "shell/loading/SceneTransitioner.h"
#include "shell/menu/ZBPageData.h"
#include "shell/session/NotificationPolling.h"
#include "shell/session/SceneTimer.h"
#include "ui/Button.h"
#include "ui/ButtonExtensions.h"
#include "ui/Child.h"
#include "ui/Dropdown.h"
#include "ui/Label.h"
#include "ui/Layout.h"
#include "ui/SelectionExtensions.h"
#include "ui/keys/KeyListenerLayer.h"
#include "ui/keys/ScrollerFormNavigation.h"
#include "ui/panels/ModalDisplayer.h"
#include "ui/panels/NotificationPanel.h"

#include <array>

namespace warren {

namespace {

struct Manager {
    const char* scene;
    const char* name;
};

constexpr std::array Managers = {Manager{"KingdomManagerScene", "Kingdom"}, Manager{"StoreManagerScene", "Store"},
                                 Manager{"RewardManagerScene", "Rewards"},
                                 Manager{"BuilderItemManagerScene", "Builder items"},
                                 Manager{"BuilderGroupManagerScene", "Toolbox"}};

} // namespace

// -- Coming and leaving

std::string& AdminManagerScene::LastOpened() {
    static std::string name;
    return name;
}

// Whoever edits the game plays nothing meanwhile, hears no music and wants no news.
void AdminManagerScene::OnCreate() {
    PulloutMenuScene::OnCreate();
    _screen = &GetCanvas().Make("admin_screen");
    _screen->SetSiblingIndex(0);
    const Element& screen = *_screen->GetComponent<Element>();
    _list = &Child<ScrollList>(screen, "list");
    _listActions = &Child<Element>(screen, "list_actions").Owner().AddComponent<Form>();
    _form = &Child<Element>(screen, "form").Owner().AddComponent<Form>();
    _form->buttons = &Child<Element>(screen, "record_actions").Owner();
    Child<Button>(screen, "back").onClick.AddForever([this] { LeavePage(); });
    Child<Button>(screen, "close").onClick.AddForever([this] { LeaveRecord(); });
    Child<Button>(screen, "about").onClick.AddForever([this] {
        _isListCovered = true;
        Arrange();
    });
    auto& keys = *_screen->GetComponent<ScrollerFormNavigation>();
    keys.keyListenerLayer = KeyListenerLayer::Base;
    keys.SetBackKey(Key::None); // it also edits texts
    keys.onBackPressed.AddForever([this] { Leave(); });
    _screenChanged = GetCanvas().onScreenChanged.Add([this] { Arrange(); });
    AddManagers();
    CloseRecord();
    App& app = *App::Instance();
    LastOpened() = app.Transitioner().SceneName();
    _checkIntervalBefore =
        std::exchange(app.Client<NotificationPolling>().notificationCheckInterval, RealSeconds(0)).seconds;
    app.Client<SceneTimer>().SetEnabled(false);
    app.Transitioner().keepInScene = [this](const std::string&, const std::function<void()>& leave) {
        const bool asks = LosesChanges(Leaving::Scene);
        if (asks)
            AskBeforeLeaving(Leaving::Scene, leave);
        return asks;
    };
    // Whoever closes the window once more, instead of answering, means it.
    app.GetProgram().keepOpen = [this] {
        const bool isAsked = _unsavedQuestion && Modals().DisplayedModal() == _unsavedQuestion.Get();
        const bool asks = LosesChanges(Leaving::Scene) && !isAsked;
        if (asks)
            AskBeforeLeaving(Leaving::Scene, [] { App::Instance()->GetProgram().Leave(); });
        return asks;
    };
    _musicBefore = app.GetProgram().Sound().Music();
    app.GetProgram().Sound().PlayMusic({});
}

void AdminManagerScene::OnDestroy() {
    App& app = *App::Instance();
    app.Transitioner().keepInScene = nullptr;
    app.GetProgram().keepOpen = nullptr;
    app.Client<NotificationPolling>().notificationCheckInterval = _checkIntervalBefore;
    app.Client<SceneTimer>().SetEnabled(true);
    app.GetProgram().Sound().PlayMusic(_musicBefore);
    PulloutMenuScene::OnDestroy();
}

void AdminManagerScene::AddManagers() {
    const Element& screen = *_screen->GetComponent<Element>();
    SceneTransitioner& transitioner = App::Instance()->Transitioner();
    for (const Manager& manager : Managers) {
        Button& button = GetCanvas().Make<Button>("admin_manager", &Child<Element>(screen, "managers").Owner());
        Child<Label>(button, "text").SetText(manager.name);
        if (transitioner.SceneName() == manager.scene)
            ButtonExtensions::MakeGoldButton(button);
        else
            button.onClick.AddForever([&transitioner, &manager] { transitioner.TransitionToScene(manager.scene); });
    }
    const std::string_view environment = NameOf(Env::FromDefines());
    if (Env::FromDefines() == Env::Type::Production)
        return;
    LogWarning(*this, "*** NOT IN PRODUCTION *** Connected to " + std::string(environment));
    Child<Element>(screen, "warning").Owner().SetActive(true);
}

void AdminManagerScene::OnStart() {
    PulloutMenuScene::OnStart();
    _login = LoginPageContent::OnLoginComplete().Add([this](const ZBPLoginResponse&) { HandleLogin(); });
    if (User::Current().isAdmin)
        return HandleLogin();
    DisplayPulloutMenu(ZBPageData::LoginPageData());
    _isReady = true;
}

// Whoever comes back after his session has ended finds his work as it was.
void AdminManagerScene::HandleLogin() {
    if (!User::Current().isAdmin)
        return Toast::DisplayErrorText("This account is no administrator's.");
    DismissPulloutMenu();
    if (!std::exchange(_isAdminIn, true))
        OnAdminLoginComplete();
}

void AdminManagerScene::HandleFailure(const RequestFailureInfo& failure) {
    _onSaved = {};
    if (failure.IsForbidden()) {
        DisplayPulloutMenu(ZBPageData::LoginPageData());
        Toast::DisplayErrorText("Your session has ended. Please log in again.");
    } else {
        Toast::DisplayFailure(failure);
    }
    if (!std::exchange(_isOpening, false))
        return;
    if (!_pagesSeen.empty()) {
        _pages = _pagesSeen;
    } else {
        SetList("", {}, "It could not be loaded.");
        AddListAction("Try again", [this] { ShowAgain(); });
    }
}

Routine AdminManagerScene::Await(Steps steps, std::function<void()> then) {
    ActivityView::Guard busy = App::Instance()->DisplayActivityView();
    ++_awaited;
    Steps::Failure failure;
    for (size_t i = 0; i < steps.all.size() && !failure; ++i)
        failure = co_await steps.all[i]();
    busy.End();
    if (failure)
        HandleFailure(*failure);
    else
        then();
    EndRequest();
}

void AdminManagerScene::EndRequest() {
    if (--_awaited == 0 && _onSaved)
        std::exchange(_onSaved, {})();
}

// Whoever makes the program ships it with what he has just published.
void AdminManagerScene::TakeOverPublished(const std::function<void()>& then) {
    auto& client = App::Instance()->Client<ZBPRemoteReferenceDataManager>();
    if (Env::FromDefines() != Env::Type::Development)
        return Request<ZBPReferenceData>(client.GetReferenceData(nullptr), [then](const ZBPReferenceData&) { then(); });
    Request<ZBPReferenceData>(client.BundleReferenceData(), [then](const ZBPReferenceData&) {
        Toast::DisplaySuccessText("Bundled reference data updated!");
        then();
    });
}

// -- Pages

void AdminManagerScene::Show(Page page) {
    _pages.push_back(std::move(page));
    ShowAgain();
}

void AdminManagerScene::ShowAgain() {
    _isOpening = true;
    const Page page = _pages.back(); // it may open another
    page();
}

void AdminManagerScene::Leave() {
    const bool isListSeen = Child<Element>(*_screen->GetComponent<Element>(), "side").Owner().IsActive();
    isListSeen ? LeavePage() : LeaveRecord();
}

void AdminManagerScene::LeaveRecord() {
    AskBeforeLeaving(Leaving::Record, [this] { CloseRecord(); });
}

void AdminManagerScene::LeavePage() {
    AskBeforeLeaving(Leaving::Page, [this, open = _pages.size()] {
        if (_pages.size() == open) // or saving has gone back already
            GoBack();
    });
}

void AdminManagerScene::GoBack() {
    App& app = *App::Instance();
    if (_pages.size() > 1) {
        _pages.pop_back();
        return ShowAgain();
    }
    if (!User::IsLoggedIn())
        return app.Transitioner().ReplaceScene(std::string(SceneName::Splash));
    (void)app.Client<ZBPRemoteReferenceDataManager>().GetReferenceData(nullptr); // instead of drafts
    (void)app.Ways().PlayKingdomLobby();
}

void AdminManagerScene::SetList(std::string_view title, std::vector<AdminRow> rows, std::string_view whenEmpty) {
    _isReady = true;
    const bool isAnother = _pages.size() != _pagesSeen.size();
    if (std::exchange(_isOpening, false))
        _pagesSeen = _pages;
    if (isAnother) {
        _pageRecord.reset();
        CloseRecord();
    }
    Child<Label>(*_screen->GetComponent<Element>(), "title").SetText(title);
    SayIfNothingIsThere(rows.empty(), whenEmpty);
    _listActions->Clear();
    for (AdminRow& row : rows)
        KeepChangesFrom(row);
    _rows = std::move(rows);
    _list->Show<AdminCell>("admin_row", _rows.size(),
                           [this](AdminCell& cell, int index) { cell.Configure(_rows, static_cast<size_t>(index)); });
    BehaviourExtensions::OnUpdate(*this, [this] { KeepSelection(); });
    constexpr float BelowTop = 0.3f;
    if (const auto row = std::exchange(_wantedRow, std::nullopt)) // once it has its place
        BehaviourExtensions::OnUpdate(
            *this, [this, index = std::min(*row, _rows.size())] { _list->JumpTo(static_cast<int>(index), BelowTop); });
}

// What he pressed has gone with the page before, or was made anew.
void AdminManagerScene::KeepSelection() const {
    const bool areKeysInUse = App::Instance()->GetInterface().Keys().AreKeysInUse();
    const Control* first = SelectableExtensions::FindHighestSelectable(_listActions->Owner());
    if (areKeysInUse && first && !GetCanvas().Selected())
        LoggingSelector::Select(GetCanvas(), &first->Owner(), "AdminManagerScene.KeepSelection");
}

// Other rows are ordered by the list as it was shown, which saving may change.
void AdminManagerScene::KeepChangesFrom(AdminRow& row) {
    if (row.open)
        row.open = [this, open = std::move(row.open)] { AskBeforeLeaving(Leaving::Record, open); };
    if (row.moveTo)
        row.moveTo = [this, moveTo = std::move(row.moveTo)](size_t place) {
            if (!HasToSaveFirst())
                moveTo(place);
        };
    if (row.remove)
        row.remove = [this, remove = std::move(row.remove)] {
            if (!HasToSaveFirst())
                remove();
        };
}

void AdminManagerScene::SayIfNothingIsThere(bool isEmpty, std::string_view words) const {
    const Element& screen = *_screen->GetComponent<Element>();
    auto& note = Child<Label>(screen, "none");
    note.Owner().SetActive(isEmpty);
    note.SetText(words);
    Child<Element>(screen, "nothing/empty").Owner().SetActive(!isEmpty); // it speaks of the list
}

Button& AdminManagerScene::AddListAction(std::string_view text, std::function<void()> onClick) {
    return _listActions->AddButton(
        text, [this, onClick = std::move(onClick)] { AskBeforeLeaving(Leaving::Record, onClick); });
}

void AdminManagerScene::AddPublishAction(std::string_view text, std::function<void()> publish) {
    _listActions->AddButton(text, [this, publish = std::move(publish)] {
        if (!HasToSaveFirst())
            publish();
    });
}

void AdminManagerScene::AddListChoice(std::vector<std::string> names, int chosen, std::function<void(int)> onChange) {
    Dropdown& choice = GetCanvas().Make<Dropdown>("dropdown", &_listActions->Owner());
    choice.SetOptions(std::move(names));
    choice.SetValueSilently(chosen);
    choice.onValueChanged.AddForever([this, &choice, chosen, onChange = std::move(onChange)](int index) {
        if (LosesChanges(Leaving::Record)) // he may stay
            choice.SetValueSilently(chosen);
        AskBeforeLeaving(Leaving::Record, [onChange, index] { onChange(index); });
    });
}

// -- Records

bool AdminManagerScene::LosesChanges(Leaving) const {
    return _form->IsChanged();
}

void AdminManagerScene::AskBeforeLeaving(Leaving what, const std::function<void()>& leave) {
    if (!LosesChanges(what))
        return leave();
    Modal& modal = Modals().Create("AdminUnsavedModal");
    _unsavedQuestion = &modal;
    modal.onActionButtonPressed.AddForever([this, leave] {
        Modals().DismissModal([this, leave] {
            _onSaved = leave;
            if (!SaveChanges())
                _onSaved = {};
        });
    });
    Child<Button>(modal, "discard").onClick.AddForever([this, leave] {
        Modals().DismissModal([this, leave] {
            CloseRecord();
            leave();
        });
    });
    Modals().DisplayModal(modal);
}

// For what goes by the record as it is stored.
bool AdminManagerScene::HasToSaveFirst() const {
    const bool hasTo = LosesChanges(Leaving::Record);
    if (hasTo)
        Toast::DisplayErrorText("Save what you have changed first.");
    return hasTo;
}

void AdminManagerScene::EditRecord(std::string_view title, Form::Fill fill) {
    const Record record{std::string(title), std::move(fill)};
    _isRowOpen = _isListCovered = true;
    ShowRecord(&record);
}

void AdminManagerScene::CloseRecord() {
    _isRowOpen = _isListCovered = false;
    ShowPageRecord();
}

void AdminManagerScene::SetPageRecord(std::string title, Form::Fill fill) {
    _pageRecord = {std::move(title), std::move(fill)};
    if (!_isRowOpen)
        return ShowPageRecord();
    Arrange();
    if (!_form->IsChanged())
        _form->Rebuild(); // it may have another place among the others now
}

void AdminManagerScene::ShowRecord(const Record* record) {
    Arrange();
    const Element& screen = *_screen->GetComponent<Element>();
    if (record)
        Child<Label>(screen, "record_title").SetText(record->title);
    Child<Scroll>(screen, "scroll").SetScrollPosition(0); // wherever the one before was left
    _form->Show(record ? record->fill : Form::Fill());
}

// An upright screen has room for the list or for a record.
void AdminManagerScene::Arrange() const {
    const Element& screen = *_screen->GetComponent<Element>();
    const Screen& window = GetCanvas().GetScreen();
    const bool isUpright = window.width < window.height;
    const bool hasRecord = _isRowOpen || _pageRecord;
    const bool isRecordSeen = hasRecord && (_isListCovered || !isUpright);
    const auto show = [&screen](const char* part, bool isSeen) {
        Child<Element>(screen, part).Owner().SetActive(isSeen);
    };
    show("side", !isUpright || !isRecordSeen);
    show("about", isUpright && _pageRecord);
    show("record", isRecordSeen);
    show("close", _isRowOpen || isUpright);
    show("nothing", !hasRecord && !isUpright);
    const float listWidth = isUpright ? 350 : 384;
    Child<Element>(screen, "side").EditPlace().width = listWidth;
    Child<Element>(screen, "record").EditPlace().maxWidth = isUpright ? listWidth : 0;
    Child<Grid>(screen, "record_actions").columns = isUpright ? 2 : 5;
    auto& managers = Child<Grid>(screen, "managers");
    managers.columns = isUpright ? 3 : static_cast<int>(Managers.size());
    managers.cellWidth = isUpright ? 93 : 124;
    managers.GetComponent<Element>()->Invalidate();

    // The toast covers neither the managers nor the way back.
    Place& toast = NotificationPanel::FindMainPanel(GetScene())->GetComponent<Element>()->EditPlace();
    toast.x = isUpright ? AlignX::Center : AlignX::Right;
    toast.width = isUpright ? 210 : 340;
    toast.margin.right = isUpright ? 0 : 66;
    toast.margin.top = isUpright ? 126 : 12;
}

void AdminManagerScene::Ask(std::string_view question, std::string_view answer, std::function<void()> yes) {
    Modal& modal = Modals().Create("AdminQuestionModal");
    modal.HeaderText().SetText(question);
    Child<Label>(modal.ActionButton(), "text").SetText(answer);
    modal.onActionButtonPressed.AddForever([this, yes = std::move(yes)] { Modals().DismissModal(yes); });
    Modals().DisplayModal(modal);
}

} // namespace warren
