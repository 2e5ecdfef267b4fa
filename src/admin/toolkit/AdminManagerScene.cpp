#include "admin/toolkit/AdminManagerScene.h"

#include "app/menu/account/LoginPageContent.h"
#include "backend/Env.h"
#include "backend/kingdom/ZBPRemoteReferenceDataManager.h"
#include "backend/records/User.h"
#include "engine/ListenWhileAlive.h"
#include "engine/PerGame.h"
#include "shell/LevelNavigator.h"
#include "shell/loading/SceneName.h"
#include "shell/loading/SceneTransitioner.h"
#include "shell/menu/ZBPageData.h"
#include "ui/Button.h"
#include "ui/Child.h"
#include "ui/Dropdown.h"
#include "ui/Label.h"
#include "ui/panels/ModalDisplayer.h"

#include <utility>

namespace warren {

// -- Opening and leaving the scene

std::string& AdminManagerScene::LastOpened() {
    static PerGame<std::string> name;
    return *name;
}

void AdminManagerScene::OnCreate() {
    PulloutMenuScene::OnCreate();
    _screen = &GetCanvas().Make<AdminScreen>("admin_screen");
    _screen->Owner().SetSiblingIndex(0);
    _screen->onLeaveList.AddForever([this] { LeavePage(); });
    _screen->onLeaveRecord.AddForever([this] { LeaveRecord(); });
    LastOpened() = AppOf(*this).Transitioner().SceneName();
    _suspendedGame.emplace(AppOf(*this));
    AskBeforeSceneChange();
}

void AdminManagerScene::OnDestroy() {
    AppOf(*this).Transitioner().keepInScene = nullptr;
    _suspendedGame.reset();
    PulloutMenuScene::OnDestroy();
}

// Asks about unsaved changes before another scene opens, or the game ends.
void AdminManagerScene::AskBeforeSceneChange() {
    AppOf(*this).Transitioner().keepInScene = [this](const std::string&, const std::function<void()>& leave) {
        const bool asks = LosesChanges(Leaving::Scene);
        if (asks)
            AskBeforeLeaving(Leaving::Scene, leave);
        return asks;
    };
}

void AdminManagerScene::OnStart() {
    PulloutMenuScene::OnStart();
    _login = ListenWhileAlive(*this, LoginPageContent::OnLoginComplete(),
                              [this](const ZBPLoginResponse&) { OnLoginComplete(); });
    if (User::Current().isAdmin)
        return OnLoginComplete();
    DisplayPulloutMenu(ZBPageData::LoginPageData());
    _isReady = true;
}

// Shows the first page after the first login. When the session has expired, another login keeps unsaved changes.
void AdminManagerScene::OnLoginComplete() {
    if (!User::Current().isAdmin)
        return Toast::DisplayErrorText("This account is no administrator's.");
    if (IsPulloutMenuDisplayed())
        // Opens another page first, because the menu would otherwise show the login page again.
        DisplayPulloutMenu(ZBPageData::ZBPProfilePageData());
    DismissPulloutMenu();
    if (!std::exchange(_isAdminIn, true))
        OnAdminLoginComplete();
}

void AdminManagerScene::ShowConnection(const std::optional<RequestFailureInfo>& failure) const {
    _screen->DisplayNoInternetGlyph(failure && failure->failureReason == Networking::FailureReason::NoInternet);
}

void AdminManagerScene::HandleFailure(const RequestFailureInfo& failure) {
    _awaited.Break();
    if (failure.IsForbidden()) {
        DisplayPulloutMenu(ZBPageData::LoginPageData());
        Toast::DisplayErrorText("Your session has ended. Please log in again.");
    } else {
        Toast::DisplayFailure(failure);
    }
    if (_trail.Stay())
        return;
    SetList("", {}, "It could not be loaded.");
    AddListAction("Try again", [this] { ShowAgain(); });
}

Routine AdminManagerScene::Await(Steps steps, std::function<void()> then) {
    ActivityView::Guard busy = AppOf(*this).DisplayActivityView();
    _awaited.Begin();
    Steps::Failure failure;
    for (size_t i = 0; i < steps.all.size() && !failure; ++i)
        failure = co_await steps.all[i]();
    busy.End();
    ShowConnection(failure);
    if (failure)
        HandleFailure(*failure);
    else
        then();
    _awaited.End();
}

// Loads the published data into this game. A development build also stores it in the cache that ships with the game.
void AdminManagerScene::TakeOverPublished(const std::function<void()>& then) {
    auto& client = AppOf(*this).Client<ZBPRemoteReferenceDataManager>();
    if (Env::FromDefines() != Env::Type::Development)
        return Request<ZBPReferenceData>(client.GetReferenceData(nullptr), [then](const ZBPReferenceData&) { then(); });
    Request<ZBPReferenceData>(client.BundleReferenceData(), [then](const ZBPReferenceData&) {
        Toast::DisplaySuccessText("Bundled reference data updated!");
        then();
    });
}

// -- Pages

void AdminManagerScene::LeaveRecord() {
    AskBeforeLeaving(Leaving::Record, [this] { CloseRecord(); });
}

void AdminManagerScene::LeavePage() {
    AskBeforeLeaving(Leaving::Page, [this, open = _trail.Length()] {
        if (_trail.Length() == open) // otherwise saving has already left the page
            GoBack();
    });
}

void AdminManagerScene::GoBack() {
    if (_trail.OpenPrevious())
        return;
    App& app = AppOf(*this);
    if (!User::IsLoggedIn())
        return app.Transitioner().ReplaceScene(std::string(SceneName::Splash));
    // Replaces the drafts in this game by the published data.
    (void)app.Client<ZBPRemoteReferenceDataManager>().GetReferenceData(nullptr);
    (void)app.Navigator().PlayKingdomLobby();
}

void AdminManagerScene::SetList(std::string_view title, std::vector<AdminRow> rows, std::string_view whenEmpty) {
    _isReady = true;
    if (_trail.Arrive()) {
        _screen->RemovePageRecord();
        _screen->BeginAtTop();
        CloseRecord();
    }
    for (AdminRow& row : rows)
        ProtectUnsavedChanges(row);
    _screen->ShowList(title, std::move(rows), whenEmpty);
}

// Opening another row offers to save. Moving and removing don't: they use positions in the shown list, which saving
// could change. So the administrator must save before.
void AdminManagerScene::ProtectUnsavedChanges(AdminRow& row) {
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

Button& AdminManagerScene::AddListAction(std::string_view text, std::function<void()> onClick) {
    return _screen->ListActions().AddButton(
        text, [this, onClick = std::move(onClick)] { AskBeforeLeaving(Leaving::Record, onClick); });
}

Button& AdminManagerScene::AddPublishAction(std::string_view text, std::function<void()> publish) {
    return _screen->ListActions().AddButton(text, [this, publish = std::move(publish)] {
        if (!HasToSaveFirst())
            publish();
    });
}

void AdminManagerScene::AddListChoice(std::vector<std::string> names, int chosen, std::function<void(int)> onChange) {
    Dropdown& choice = GetCanvas().Make<Dropdown>("dropdown", &_screen->ListActions().Owner());
    choice.SetOptions(std::move(names));
    choice.SetValueSilently(chosen);
    choice.onValueChanged.AddForever([this, &choice, chosen, onChange = std::move(onChange)](int index) {
        if (LosesChanges(Leaving::Record)) // shows the old choice again, because the administrator may decide to stay
            choice.SetValueSilently(chosen);
        AskBeforeLeaving(Leaving::Record, [onChange, index] { onChange(index); });
    });
}

// -- Unsaved changes

bool AdminManagerScene::LosesChanges(Leaving) const {
    return _screen->RecordForm().IsChanged();
}

void AdminManagerScene::AskBeforeLeaving(Leaving what, const std::function<void()>& leave) {
    if (!LosesChanges(what))
        return leave();
    Modal& modal = Modals().Create("AdminUnsavedModal");
    modal.onActionButtonPressed.AddForever([this, leave] {
        Modals().DismissModal([this, leave] {
            _awaited.Then(leave);
            if (!SaveChanges())
                _awaited.Break();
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

// Whether there are unsaved changes. If so, tells the administrator to save them first. Used by actions that apply to
// the stored record.
bool AdminManagerScene::HasToSaveFirst() const {
    const bool hasTo = LosesChanges(Leaving::Record);
    if (hasTo)
        Toast::DisplayErrorText("Save what you have changed first.");
    return hasTo;
}

// Shows the changes of another administrator, and asks whether to replace them. If the administrator cancels, the
// unsaved changes stay on the screen.
void AdminManagerScene::AskToReplace(const std::string& name, const std::vector<std::string>& news,
                                     std::function<void()> save) {
    _awaited.Break();
    std::string lines;
    for (const std::string& line : news)
        lines += (lines.empty() ? "New there:\n" : "\n") + line;
    Ask("Somebody else has changed " + name + " since you opened it. Save yours in its place?", "Save mine",
        std::move(save), lines);
}

void AdminManagerScene::Ask(std::string_view question, std::string_view response, std::function<void()> yes,
                            std::string_view details) {
    Modal& modal = Modals().Create("AdminQuestionModal");
    modal.HeaderText().SetText(question);
    modal.DescriptionText().SetText(details);
    modal.DescriptionText().Owner().SetActive(!details.empty());
    Child<Label>(modal.ActionButton(), "text").SetText(response);
    modal.onActionButtonPressed.AddForever([this, yes = std::move(yes)] { Modals().DismissModal(yes); });
    Modals().DisplayModal(modal);
}

} // namespace warren
