/*
 * Turns typing into a search for players. A change of the text starts a short delay, the end of
 * the delay starts a request, and the response fills the list. Each step cancels what the previous
 * input left running, so results of an older term can't replace those of a newer one. The last
 * term is shared by all instances of the page, which is how a reopened page gets its text back.
 */
#include "app/menu/search/SearchPageContent.h"

#include "app/menu/search/ZiduzezoUserCell.h"
#include "backend/social/RemoteSearchManager.h"
#include "core/BehaviourExtensions.h"
#include "engine/PerGame.h"
#include "shell/App.h"
#include "shell/Toast.h"
#include "shell/links/Invitation.h"
#include "ui/Button.h"
#include "ui/Child.h"
#include "ui/Label.h"
#include "ui/TextField.h"

#include <utility>

namespace warren {

namespace {

constexpr Seconds SearchDelay = 0.3f;

PerGame<std::string> lastSearchTerm;

} // namespace

void SearchPageContent::OnCreate() {
    PulloutPageContent::OnCreate();
    _field = &Child<TextField>(*this, "field");
    _list = &Child<ScrollList>(*this, "list");
    _field->onValueChanged.AddForever([this](const std::string&) { DelayedSearch(); });
    Button& clear = Child<Button>(*this, "clear");
    clear.onClick.AddForever([this] {
        // Searches at once instead of after the delay. FetchSearchResults also stops a delay that
        // the change of text may have started.
        _field->SetText("");
        FetchSearchResults();
    });
    const auto offerToClear = [&clear](const std::string& text) { clear.Owner().SetActive(!text.empty()); };
    // Sets the first state by hand, because the handler is added only afterwards and runs only on
    // changes.
    offerToClear("");
    _field->onValueChanged.AddForever(offerToClear);
    Button& invite = Child<Button>(*this, "invite");
    invite.Owner().SetActive(Invitation::IsPossible());
    invite.onClick.AddForever([&invite] { Invitation::CopyLink(invite); });
}

// Repeats the search if the menu was closed before the response arrived.
void SearchPageContent::OnEnable() {
    if (_field->Text() != _shownTerm)
        DelayedSearch();
}

void SearchPageContent::OnStart() {
    PulloutPageContent::OnStart();
    // Puts the hint in place before the former term is entered.
    Show({}, false);
    _field->SetText(*lastSearchTerm);
}

// Each change restarts the wait: keys at 0, 0.2 and 0.4 seconds lead to one search, at 0.7.
void SearchPageContent::DelayedSearch() {
    _delay.Stop();
    _delay = BehaviourExtensions::InSeconds(*this, SearchDelay, [this] { FetchSearchResults(); });
}

// Starts the search, and cancels the previous one.
void SearchPageContent::FetchSearchResults() {
    _delay.Stop();
    _search.Stop();
    // A stopped routine doesn't reach its own End(), and the guard is a member, so the activity
    // view is ended here.
    _busy.End();
    *lastSearchTerm = _field->Text();
    // Stays empty until a search succeeds. OnEnable can thus tell that an interrupted or failed
    // search has to be repeated.
    _shownTerm.clear();
    if (lastSearchTerm->empty())
        Show({}, false);
    else
        _search = StartRoutine(Fetch(*lastSearchTerm));
}

// Owns its term, because the shared one may change during the await.
Routine SearchPageContent::Fetch(std::string term) {
    _busy = ActivityView::Display(_list->Owner());
    auto result = co_await AppOf(*this).Client<RemoteSearchManager>().GetSearchResults(term, this);
    _busy.End();
    if (!result.success) {
        Show({}, false);
        Toast::DisplayFailure(*result.failure);
        co_return;
    }
    _shownTerm = term;
    Show(std::move(result.success->responseObject.users), true);
}

void SearchPageContent::Show(std::vector<ZiduzezoUser> users, bool hasSearched) {
    // Stored before the list is shown, because the cells read the member by index, also after this
    // method has returned.
    _users = std::move(users);
    Child<Element>(*this, "nobody").Owner().SetActive(_users.empty());
    // The text is visible only when there are no users: either nothing was found, or no search has
    // been completed.
    Child<Label>(*this, "nobody/Text").SetTerm(hasSearched ? "Search/NO_RESULTS" : "Search/HINT");
    _list->Show<ZiduzezoUserCell>("user_row", _users.size(), [this](ZiduzezoUserCell& cell, int index) {
        cell.Configure(_users[static_cast<size_t>(index)], "SEARCH");
    });
}

} // namespace warren
