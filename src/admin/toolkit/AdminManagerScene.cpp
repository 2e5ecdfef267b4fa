#include "admin/toolkit/AdminManagerScene.h"

#include "shell/LevelWays.h"
#include "shell/menu/ZBPageData.h"
#include "shell/session/NotificationPolling.h"
#include "ui/Button.h"
#include "ui/Child.h"
#include "ui/Label.h"
#include "ui/panels/ModalDisplayer.h"

namespace warren {

namespace {

class AdminCell final : public CellView {
public:
    void Configure(const AdminRow& row) {
        Child<Label>(*this, "Text").SetText(row.title);
        Child<Label>(*this, "detail").SetText(row.detail);
        SetAction(*GetComponent<Button>(), row.open);
        for (const auto& [name, action] :
             {std::pair{"up", &row.moveUp}, {"down", &row.moveDown}, {"remove", &row.remove}}) {
            auto& button = Child<Button>(*this, name);
            button.Owner().SetActive(static_cast<bool>(*action));
            SetAction(button, *action);
        }
    }

private:
    static void SetAction(Button& button, const std::function<void()>& action) {
        button.onClick.Clear();
        if (action)
            button.onClick.AddForever(action);
    }
};

} // namespace

// Whoever edits the game plays nothing meanwhile, and wants no news.
void AdminManagerScene::OnCreate() {
    PulloutMenuScene::OnCreate();
    _screen = &GetCanvas().Make("admin_screen");
    _screen->SetSiblingIndex(0);
    const Element& screen = *_screen->GetComponent<Element>();
    _list = &Child<ScrollList>(screen, "list");
    _listActions = &Child<Element>(screen, "list_actions").Owner().AddComponent<Form>();
    _form = &Child<Element>(screen, "form").Owner().AddComponent<Form>();
    Child<Button>(screen, "back").onClick.AddForever([this] { GoBack(); });
    CloseRecord();
    App::Instance()->Client<NotificationPolling>().SetEnabled(false);
}

void AdminManagerScene::OnDestroy() {
    App::Instance()->Client<NotificationPolling>().SetEnabled(true);
    PulloutMenuScene::OnDestroy();
}

void AdminManagerScene::OnStart() {
    PulloutMenuScene::OnStart();
    StartRoutine(WaitForAdmin());
}

Routine AdminManagerScene::WaitForAdmin() {
    if (!User::Current().isAdmin)
        DisplayPulloutMenu(ZBPageData::LoginPageData());
    while (!User::Current().isAdmin)
        co_await NextFrame();
    OnAdminLoginComplete();
}

void AdminManagerScene::Show(Page page) {
    _pages.push_back(std::move(page));
    CloseRecord();
    ShowAgain();
}

void AdminManagerScene::GoBack() {
    if (_pages.size() < 2)
        return (void)App::Instance()->Ways().PlayKingdomLobby();
    _pages.pop_back();
    CloseRecord();
    ShowAgain();
}

void AdminManagerScene::SetList(std::string_view title, std::vector<AdminRow> rows) {
    Child<Label>(*_screen->GetComponent<Element>(), "title").SetText(title);
    _listActions->Clear();
    _rows = std::move(rows);
    _list->Show<AdminCell>("admin_row", _rows.size(),
                           [this](AdminCell& cell, int index) { cell.Configure(_rows[static_cast<size_t>(index)]); });
}

void AdminManagerScene::AddListAction(std::string_view text, std::function<void()> onClick) {
    _listActions->AddButton(text, std::move(onClick));
}

void AdminManagerScene::EditRecord(std::string title, std::function<void(Form&)> fill) {
    const Element& screen = *_screen->GetComponent<Element>();
    Child<Element>(screen, "record").Owner().SetActive(true);
    Child<Label>(screen, "record_title").SetText(title);
    _form->onRebuild = [this, fill] {
        _form->Clear();
        fill(*_form);
    };
    _form->onRebuild();
}

void AdminManagerScene::CloseRecord() {
    _form->Clear();
    Child<Element>(*_screen->GetComponent<Element>(), "record").Owner().SetActive(false);
}

void AdminManagerScene::Ask(std::string question, std::string buttonTerm, std::function<void()> yes) {
    Modal& modal = Modals().Create("AdminQuestionModal");
    modal.HeaderText().SetText(question);
    Child<Label>(modal.ActionButton(), "text").SetTerm(buttonTerm);
    modal.onActionButtonPressed.AddForever([this, yes = std::move(yes)] { Modals().DismissModal(yes); });
    Modals().DisplayModal(modal);
}

} // namespace warren
