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

// A screen of those who look after the game's content: a list on the left, one record on the right. Only administrators
// get behind the login.
//
// It is left and entered like a book: `Show` opens a page, and the back button the one before. A page that can't be had
// leaves the player where he was.
class AdminManagerScene : public PulloutMenuScene, public ISceneReadyProvider {
public:
    // The name of the one where the administrator was last; empty before the first.
    static std::string& LastOpened();

    float PercentComplete() const override { return _isReady ? 1 : 0; }
    void OnCreate() override;
    void OnStart() override;
    void OnDestroy() override;

protected:
    // The first page.
    virtual void OnAdminLoginComplete() = 0;

    void Show(PageTrail::Page page) { _trail.Open(std::move(page)); }
    void ShowAgain() { _trail.OpenAgain(); }
    void GoBack();

    // Nobody's work gets lost: whatever would take it away asks first whether to save it. What stands in the list and
    // above it does so by itself.
    enum class Leaving { Record, Page, Scene };
    void AskBeforeLeaving(Leaving what, const std::function<void()>& leave);
    // Whether that takes away what was changed and isn't saved.
    virtual bool LosesChanges(Leaving what) const;
    // False when they can't be sent as they are.
    virtual bool SaveChanges() { return _screen->RecordForm().Submit(); }

    // Of the page that is open; what was done on it before goes.
    static constexpr auto NothingYet = "Nothing is here yet. Make the first one above.";
    void SetList(std::string_view title, std::vector<AdminRow> rows, std::string_view whenEmpty = NothingYet);
    Button& AddListAction(std::string_view text, std::function<void()> onClick);
    // Not while there are changes that aren't saved: they would stay behind.
    Button& AddPublishAction(std::string_view text, std::function<void()> publish);
    // Which part of it is seen.
    void AddListChoice(std::vector<std::string> names, int chosen, std::function<void(int)> onChange);
    // Once the list is there.
    void ScrollTo(size_t row) { _screen->ScrollTo(row); }
    void ScrollToEnd() { ScrollTo(AdminScreen::LastRow); }

    void EditRecord(std::string_view title, Form::Fill fill) { _screen->EditRecord(title, std::move(fill)); }
    void CloseRecord() { _screen->CloseRecord(); }
    // What the page itself has to set, seen whenever no record is open. On an upright screen a button leads there.
    void SetPageRecord(std::string title, Form::Fill fill) {
        _screen->SetPageRecord(std::move(title), std::move(fill));
    }

    // Goes on in its own way after a failure that it knows; false for any other.
    using Settle = std::function<bool(const RequestFailureInfo& failure)>;

    // Nothing else can be pressed until the answer is there. A failure is told, and changes nothing; an answer that
    // comes when the scene has gone is dropped.
    template<class T>
    void Request(Task<RequestResult<T>> task, std::function<void(const T&)> then, Settle settle = {}) {
        StartRoutine(Await(std::move(task), std::move(then), std::move(settle)));
    }

    // One after the other, until one fails; `then` runs when none does.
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

    // What is being changed, as it was fetched, and how a form shows it.
    template<class T> struct Opened {
        std::string name;
        T content;
        std::function<Form::Fill(const T& content)> lines;
    };
    // Saves what takes its place. Two may be at it: whoever comes later is shown what the other has changed, and asked.
    template<class T, class Answer>
    void Save(const Opened<T>& opened, const T& changed,
              const std::function<Task<RequestResult<Answer>>(const ContentHashes&)>& send,
              const std::function<void(const Answer&)>& then) {
        ContentHashes known = _unanswered;
        known.push_back(ContentHash(opened.content));
        _unanswered.push_back(ContentHash(changed));
        const auto finish = [this, then](const Answer& response) {
            _unanswered.clear();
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
    // The page as it is stored by now; what is being written stays.
    virtual void ShowWhatIsNew() { ShowAgain(); }

    // What was published holds for this game too.
    void TakeOverPublished(const std::function<void()>& then = [] {});

    // Before something goes that can't be brought back, or reaches everybody.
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
    void ShowConnection(const std::optional<RequestFailureInfo>& failure) const; // as the last request found it
    void HandleFailure(const RequestFailureInfo& failure);
    void OnLoginComplete();
    bool HasToSaveFirst() const;
    void KeepChangesFrom(AdminRow& row);
    void LeaveRecord();
    void LeavePage();
    void AskWhoeverLeaves();

    AdminScreen* _screen = nullptr;
    std::optional<SuspendedGame> _suspendedGame;
    PageTrail _trail;
    AwaitedRequests _awaited;
    ContentHashes _unanswered; // of what was sent: it may have been stored all the same
    bool _isReady = false;     // to be seen: with its first page, or the login
    bool _isAdminIn = false;
    Subscription _login;
};

} // namespace warren
