#pragma once

#include "admin/toolkit/Form.h"
#include "backend/RequestResult.h"
#include "engine/Task.h"
#include "shell/App.h"
#include "shell/Toast.h"
#include "shell/loading/ISceneReadyProvider.h"
#include "shell/menu/PulloutMenuScene.h"
#include "ui/ScrollList.h"

#include <functional>
#include <string>
#include <utility>
#include <vector>

namespace warren {

// Beside a row's name there are up to three small buttons; those without an action aren't seen.
struct AdminRow {
    std::string title;
    std::string detail = {};
    std::function<void()> open = {};
    std::function<void()> moveUp = {};
    std::function<void()> moveDown = {};
    std::function<void()> remove = {};
};

// A screen of those who look after the game's content: a list on the left, one record on the right. Only administrators
// get behind the login.
//
// It is left and entered like a book: `Show` opens a page, and the back button the one before.
class AdminManagerScene : public PulloutMenuScene, public ISceneReadyProvider {
public:
    using Page = std::function<void()>;

    float PercentComplete() const override { return 1; }
    void OnCreate() override;
    void OnStart() override;
    void OnDestroy() override;

protected:
    // The first page.
    virtual void OnAdminLoginComplete() = 0;

    void Show(Page page);
    void ShowAgain() { _pages.back()(); }
    void GoBack();

    // Of the page that is open.
    void SetList(std::string_view title, std::vector<AdminRow> rows);
    void AddListAction(std::string_view text, std::function<void()> onClick);
    // What can be done with the record follows its lines. `fill` is asked again when a line decides about others.
    void EditRecord(std::string title, std::function<void(Form&)> fill);
    void CloseRecord();

    // Nothing else can be pressed until the answer is there. A failure is told, and changes nothing; an answer that
    // comes when the scene has gone is dropped.
    template<class T> void Request(Task<RequestResult<T>> task, std::function<void(const T&)> then) {
        StartRoutine(Await(std::move(task), std::move(then)));
    }

    // Before something goes that can't be brought back.
    void Ask(std::string question, std::string buttonTerm, std::function<void()> yes);

private:
    template<class T> Routine Await(Task<RequestResult<T>> task, std::function<void(const T&)> then) {
        ActivityView::Guard busy = App::Instance()->DisplayActivityView();
        const auto result = co_await std::move(task);
        busy.End();
        if (result.success)
            then(result.success->responseObject);
        else if (result.failure)
            Toast::DisplayFailure(*result.failure);
    }

    Routine WaitForAdmin();

    SceneObject* _screen = nullptr;
    ScrollList* _list = nullptr;
    Form* _listActions = nullptr;
    Form* _form = nullptr;
    std::vector<AdminRow> _rows;
    std::vector<Page> _pages;
};

} // namespace warren
