#pragma once

#include "admin/toolkit/AdminScreen.h"
#include "admin/toolkit/AwaitedRequests.h"
#include "admin/toolkit/PageTrail.h"
#include "admin/toolkit/SuspendedGame.h"
#include "backend/ContentHash.h"
#include "backend/RequestResult.h"
#include "shell/App.h"
#include "shell/Toast.h"
#include "shell/loading/ISceneReadyProvider.h"
#include "shell/menu/PulloutMenuScene.h"

#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace warren {

struct ZBPLoginResponse;

// The base of all screens for administrators: a list on the left, and one record on the right. Other players can't get
// past the login.
//
// Show() opens a page, and the back button returns to the previous one. If a page can't be loaded, the current one
// stays.
class AdminManagerScene : public PulloutMenuScene, public ISceneReadyProvider {
public:
    // The name of the screen that the administrator opened last. Empty if there is none.
    static std::string& LastOpened();

    float PercentComplete() const override { return _isReady ? 1 : 0; }
    void OnCreate() override;
    void OnStart() override;
    void OnDestroy() override;

protected:
    // Called after the first login. Must show the first page.
    virtual void OnAdminLoginComplete() = 0;

    void Show(PageTrail::Page page) { _trail.Open(std::move(page)); }
    void ShowAgain() { _trail.OpenAgain(); }
    void GoBack();

    // Asks whether to save changes that `leave` would discard. Not needed for the rows of the list and the actions
    // above it, which ask by themselves.
    enum class Leaving { Record, Page, Scene };
    void AskBeforeLeaving(Leaving what, const std::function<void()>& leave);
    // Whether leaving discards unsaved changes.
    virtual bool LosesChanges(Leaving what) const;
    // Saves the changes. Returns false if they are invalid, and can't be sent.
    virtual bool SaveChanges() { return _screen->RecordForm().Submit(); }

    // Shows the list of the current page, and removes the actions above the previous list.
    static constexpr auto NothingYet = "Nothing is here yet. Make the first one above.";
    void SetList(std::string_view title, std::vector<AdminRow> rows, std::string_view whenEmpty = NothingYet);
    Button& AddListAction(std::string_view text, std::function<void()> onClick);
    // Adds a button that publishes. It refuses while there are unsaved changes, which players wouldn't get.
    Button& AddPublishAction(std::string_view text, std::function<void()> publish);
    // Adds a dropdown above the list, which chooses what the list shows.
    void AddListChoice(std::vector<std::string> names, int chosen, std::function<void(int)> onChange);
    // Scrolls to the row as soon as the next list is shown.
    void ScrollTo(size_t row) { _screen->ScrollTo(row); }
    void ScrollToEnd() { ScrollTo(AdminScreen::LastRow); }

    void EditRecord(std::string_view title, Form::Fill fill) { _screen->EditRecord(title, std::move(fill)); }
    void CloseRecord() { _screen->CloseRecord(); }
    // Sets the page's own record, which is shown while no other record is open. On an upright screen, a button opens
    // it.
    void SetPageRecord(std::string title, Form::Fill fill) {
        _screen->SetPageRecord(std::move(title), std::move(fill));
    }

    // A callback for failures. Returns false for failures that it doesn't handle, which are then shown to the
    // administrator.
    using Settle = std::function<bool(const RequestFailureInfo& failure)>;

    // Sends a request and blocks input until the response arrives. A failure is shown, and changes nothing. If the
    // scene is closed before the response, the response is dropped.
    template<class T>
    void Request(Task<RequestResult<T>> task, std::function<void(const T&)> then, Settle settle = {}) {
        StartRoutine(Await(std::move(task), std::move(then), std::move(settle)));
    }

    // Requests that are sent one after the other. If one fails, the remaining ones aren't sent.
    struct Steps {
        using Failure = std::optional<RequestFailureInfo>;
        std::vector<std::function<Task<Failure>()>> all;

        template<class Send> void Add(const Send& send) {
            all.push_back([send] { return FailureOf(send()); });
        }

    private:
        template<class T> static Task<Failure> FailureOf(Task<RequestResult<T>> task) {
            co_return (co_await std::move(task)).failure;
        }
    };
    void Request(Steps steps, std::function<void()> then) { StartRoutine(Await(std::move(steps), std::move(then))); }

    // A record as it was before editing, and the lines of a form that show it.
    template<class T> struct Opened {
        std::string name;
        T content;
        std::function<Form::Fill(const T& content)> lines;
    };
    // Saves a record. If another administrator has changed it since it was opened, shows those changes, and asks
    // whether to replace them.
    template<class T, class Answer>
    void Save(const Opened<T>& opened, const T& changed,
              const std::function<Task<RequestResult<Answer>>(const ContentHashes&)>& send,
              const std::function<void(const Answer&)>& then) {
        ContentHashes known = _unconfirmedVersions;
        known.push_back(ContentHash(opened.content));
        _unconfirmedVersions.push_back(ContentHash(changed));
        const auto finish = [this, then](const Answer& response) {
            _unconfirmedVersions.clear();
            then(response);
        };
        const auto settle = [this, opened, changed, send, then](const RequestFailureInfo& failure) {
            const JsonText* json = failure.info.Find("stored");
            const Result<T> stored = json ? FromJson<T>(json->text) : Failure{};
            if (stored) {
                ShowWhatIsNew();
                AskToReplace(opened.name, _screen->Compare(opened.lines(*stored), opened.lines(opened.content)),
                             [this, opened, stored = *stored, changed, send, then] {
                                 Save<T, Answer>({opened.name, stored, opened.lines}, changed, send, then);
                             });
            }
            return bool(stored);
        };
        Request<Answer>(send(known), finish, settle);
    }
    // Shows the page with the changes of another administrator. Text that is being edited stays.
    virtual void ShowWhatIsNew() { ShowAgain(); }

    // Loads the published data into this running game, too.
    void TakeOverPublished(const std::function<void()>& then = [] {});

    // Asks for confirmation before something is deleted for good, or reaches all players.
    void Ask(std::string_view question, std::string_view response, std::function<void()> yes,
             std::string_view details = {});

private:
    template<class T> Routine Await(Task<RequestResult<T>> task, std::function<void(const T&)> then, Settle settle) {
        ActivityView::Guard busy = AppOf(*this).DisplayActivityView();
        _awaited.Begin();
        const auto result = co_await std::move(task);
        busy.End();
        ShowConnection(result.failure);
        if (result.success)
            then(result.success->responseObject);
        else if (result.failure && !(settle && settle(*result.failure)))
            HandleFailure(*result.failure);
        _awaited.End();
    }

    void AskToReplace(const std::string& name, const std::vector<std::string>& news, std::function<void()> save);

    Routine Await(Steps steps, std::function<void()> then);

    bool StaysAfterLogin() const override { return true; }
    // Shows whether the last request had a connection.
    void ShowConnection(const std::optional<RequestFailureInfo>& failure) const;
    void HandleFailure(const RequestFailureInfo& failure);
    void OnLoginComplete();
    bool HasToSaveFirst() const;
    void ProtectUnsavedChanges(AdminRow& row);
    void LeaveRecord();
    void LeavePage();
    void AskBeforeSceneChange();

    AdminScreen* _screen = nullptr;
    std::optional<SuspendedGame> _suspendedGame;
    PageTrail _trail;
    AwaitedRequests _awaited;
    ContentHashes _unconfirmedVersions; // versions that were sent but got no response; the backend may have stored them
    bool _isReady = false;              // whether the first page or the login can be shown
    bool _isAdminIn = false;
    Subscription _login;
};

} // namespace warren
